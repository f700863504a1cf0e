/*
 * Types cheats into the chat as a player and checks what they do to the player, the map and the
 * records of the web service. A line that starts with two at signs goes through the normal chat
 * handler; the service is asked whether the player may cheat, and some commands are passed on to
 * it as well. The fixture answers both questions itself. The last test feeds every command odd
 * words and then checks that the local game service knows the names that were passed on.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <set>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "data/IES/IESTableManager.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "services/WebGameService/AllRecords.h"
#include "services/WebRequestHelper/RequestHelper.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Console/CheatHandlerModule.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Objects/FieldObject_Extend.h"
#include "zone/Quests/FocQuestMain.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

// The handlers read the members at the time of each question, so a test can turn succeeds off
// halfway. It decides the answer to commands only; the right to cheat is always granted, and
// checks counts how often it was asked for.
struct Cheats : testing::Test {
  Tests::Owner owner;
  std::atomic<int32_t> checks = 0;
  std::atomic<bool> succeeds = true;

  Cheats() {
    owner.Service.On<Web::CheatAuthCheck>([this](auto&, const Web::CheatAuthCheck&) {
      ++checks;
      return Web::CheatAuthCheck::Response{true};
    });
    owner.Service.On<Web::CheatCommand>([this](auto&, const Web::CheatCommand&) { return Web::CheatCommand::Response{succeeds}; });
  }
  void Say(std::string_view line) {
    PKS_CZ_CHAT chat;
    chat.message = line;
    FieldObject_Extend::OnChatMessage(owner.Player, chat);
    // Tests look at the result right after Say, so the service's answers must have been dealt with
    // before it returns.
    owner.Settle();
  }
  ptrdiff_t Count(std::string_view className) {
    return std::ranges::count_if(owner.Map->Objects(), [&](const auto& fo) { return fo->ClassName() == className; });
  }
};

TEST_F(Cheats, AreNamedByTheFirstWord) {
  Say("@@CreateMonster test_slime 1 3");
  EXPECT_EQ(Count("test_slime"), 3);
  EXPECT_EQ(checks, 1);
  Say("@@createmonster test_slime 1 1");
  EXPECT_EQ(checks, 1) << "the right is known";
  Say("@@nonsense 1");
  EXPECT_EQ(checks, 1) << "nobody needs a right to nothing";
  LogLines log;
  Say("@@warpdest 1 here");
  EXPECT_NE(log.TakeErrors().find("PacketParser"), std::string::npos) << "also on the first use, after the service's answer";
}

TEST_F(Cheats, SplitStacksAddUp) {
  const auto ore = owner.Give("Ore", 10);
  // Splitting 7 off 10 leaves 3, and five seconds later both are one stack of 10 again. The
  // player's bag and the service's record must agree on that.
  Say(Format("@@item_split {0} 7", ore->Handle()));
  owner.Run(5);
  owner.Settle();
  EXPECT_EQ(owner.Held(), "Ore:10 0$") << "merged again";
  EXPECT_EQ(owner.Stored(), "Ore:10 0$");
}

TEST_F(Cheats, TakeNoPlayerOffTheMap) {
  const std::string self = Format("@@removefieldobject {0}", owner.Player.Handle()).c_str();
  // The player is named by handle, included in "all" and swept up with the map; none of these may
  // remove it.
  for (const std::string& line : {self, std::string("@@removefieldobject all"), std::string("@@clearfieldmap")}) {
    owner.Add("Npc", "test_slime", {1, 1});
    Say(line);
    EXPECT_EQ(owner.Player.CurrentMap(), owner.Map.get()) << line;
  }
  // Only the player is left, so the commands did clear away the monsters.
  EXPECT_EQ(owner.Map->Objects().size(), 1u);
}

TEST_F(Cheats, GiveTheLevelThatTheyName) {
  // The second round goes down from 3 to 1, so a level can be lowered as well as raised.
  for (const int32_t level : {3, 1}) {
    Say(Format("@@setlevel {0}", level));
    EXPECT_EQ(owner.Player.Level(), level);
  }
}

TEST_F(Cheats, RefusalsChangeNothing) {
  owner.Player.SetGameMoney(50);
  owner.Player.JobInventory()->SyncJobExpByWeb(150);
  owner.Family.SetLevel(owner.Player.Buffs(), 300, false);
  // The starting values are set first, and only then does the service begin to refuse. Each
  // command would raise one of them if it acted without waiting for a yes.
  succeeds = false;
  for (const char* line : {"@@addgamemoney 5", "@@joblevelup", "@@familylevelup 1", "@@levelup"}) Say(line);
  EXPECT_EQ(owner.Player.GameMoney(), 50);
  EXPECT_EQ(owner.Player.JobInventory()->CurrentJob()->JobLevel(), 2);
  EXPECT_EQ(owner.Family.Level(), 3);
}

TEST_F(Cheats, ForgetNoQuestsWhenNoneWereKept) {
  owner.Data.Add(R"(<idspace id="Quest"><class ClassId="1" ClassName="q" MainQuest="true" QuestType="Kill" trigger="slime"/></idspace>)");
  auto& quests = *owner.Player.QuestMain();
  quests.LoadProgressChecker({{.ClassId = 1, .Idspace = "Quest", .Props = {{"Status", 0}, {"Value", 0}}}});
  owner.Frame();
  // The test stops here if the quest did not load, since the check after the cheat would then
  // prove nothing.
  ASSERT_TRUE(quests.GetProgressChecker(1));
  Say("@@pushquestrecord {}");
  EXPECT_TRUE(quests.GetProgressChecker(1));
}

TEST_F(Cheats, AreTracedWithTheWholeFrame) {
  using namespace ChromeProfileAspect;
  // The process id keeps test runs at the same time out of each other's folder.
  const auto folder = std::filesystem::temp_directory_path() / Format("zone_trace_{0}", getpid()).c_str();
  ChromeProfileManager::OutputPath = folder.string();
  ChromeProfileManager::Enabled(true);
  owner.Add("Npc", "test_slime", {1, 1});
  Scripting::BuffHelper::Add(&owner.Player, "AttackUp", {.applyType = "Force"});
  owner.Run(1);
  // Tracing covers just the second that was run and is switched off before the trace is written.
  ChromeProfileManager::Enabled(false);
  ASSERT_TRUE(ChromeProfileManager::SaveToFile("zone.json"));
  std::ifstream file(folder / "zone.json");
  const std::string text(std::istreambuf_iterator<char>(file), {});
  for (const char* name :
       {"GameEngine.RunFrame", "FieldMap.Update", "FieldObject.Update", "MessageTarget.HandleMsg", "Script.", "FieldMap.UpdateNavMesh"})
    EXPECT_NE(text.find(name), text.npos) << name;
  // The path is shared by the whole process, so it is reset for the tests that follow.
  ChromeProfileManager::OutputPath = "";
  std::filesystem::remove_all(folder);
}

TEST_F(Cheats, ShowOnlyWhatChanges) {
  owner.Map->RemoveFieldObject(owner.Wolf, true);
  for (int i = 0; i < 4; ++i) owner.Add("Npc", "test_slime", {5.1 + i, 5.3});
  Say("@@_debug");
  Say("@@aggrotable true");
  // What the two commands sent at once is dropped, so only messages from the next two seconds
  // count. Nothing moves, hence no positions. The player and four slimes make five tables, and at
  // most three rounds of them fit, which gives 15.
  owner.Client.Received.clear();
  owner.Run(2, 1 / 60.0);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_DEBUGMSG_POSITION>().size(), 0u);
  EXPECT_LE(owner.Client.Take<PKS_ZC_FIELDOBJECT_AGGRO_TABLE>().size(), 15u) << "five tables, once a second";
}

TEST(CheatsOfAllKinds, BearAnyWords) {
  LogLines log;
  // The names are copied into strings because the engine, and the module with it, is gone when the
  // lambda returns.
  const auto commands = [] {
    const ZoneServerLib::Modules::CheatHandlerModule* module = nullptr;
    std::vector<std::string> names;
    GameEngine engine;
    module = engine.ProbeForModule<ZoneServerLib::Modules::CheatHandlerModule>().get();
    for (const auto& [name, run] : module->GetCheatHandler()) names.emplace_back(name);
    std::ranges::sort(names);
    return names;
  }();
  // This number changes with each command that is added or removed.
  EXPECT_EQ(commands.size(), 170u);
  std::set<std::string> passedOn;  // with the service's lock
  // No words, plain numbers, a number too large for 32 bits, and a negative one with empty quotes.
  // Each set gets a new owner, as the commands before may have changed nearly anything.
  for (const char* words : {"", "1 1 1 1", "test_slime 99999999999 -1 (0,0)", "-1 x \"\" true"}) {
    Tests::Owner owner;
    owner.Service.On<Web::CheatAuthCheck>([](auto&, const Web::CheatAuthCheck&) { return Web::CheatAuthCheck::Response{true}; });
    owner.Service.On<Web::CheatCommand>([&passedOn](auto&, const Web::CheatCommand& command) {
      passedOn.emplace(command.Command);
      return Web::CheatCommand::Response{true};
    });
    for (const std::string& command : commands) {
      PKS_CZ_CHAT chat;
      chat.message = Format("@@{0} {1}", command, words);
      FieldObject_Extend::OnChatMessage(owner.Player, chat);
      owner.Settle();
    }
  }

  // The stand-in knows each of them.
  auto options = LocalServices::WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str());
  options.Operators = R"(["*"])";
  LocalServices::WebGameServer service(options);
  const auto ask = [&service](const auto& question) {
    auto request = WebRequestHelper::RequestHelper::GetRequest(question);
    request.Headers.Set("Authorization", "local-me");
    service.Answer(request);
  };
  // The account needs a family and a character before commands can act on them.
  ask(Web::FamilyCreate{"Wolves"});
  ask(Web::CharacterCreate{.Name = "Hero", .PcId = 1});
  // Guards the loop below, which would pass without checking anything if no names had been
  // collected.
  EXPECT_GT(passedOn.size(), 90u);
  for (const std::string& command : passedOn) ask(Web::CheatCommand{command, {command}});
  service.With("me", [](const LocalServices::Account& account) {
    for (const auto& event : account.Events)
      EXPECT_EQ(event.ExtraData.view().find("no such command"), std::string_view::npos) << event.ExtraData.view();
  });
}

}  // namespace
