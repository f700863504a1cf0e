#include "tests/support/Play.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "base/Text.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "engine/PlayerPrefs.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/terminal/Session.h"
#include "services/LocalServices/Guides.h"

namespace Tests {

Play::Play(Func<void(bool isOver)> onFrame, const Str& hero, const Str& dataRoot)
    : dataRoot_(dataRoot), file_(std::filesystem::temp_directory_path() / Format("play{0}.json", getpid()).c_str()) {
  engine::PlayerPrefs::Open("");
  std::filesystem::remove(file_);
  StartService();
  session_ =
      std::make_unique<Terminal::Session>(Terminal::Session::Options{.DataRoot = dataRoot,
                                                                     .Hero = hero,
                                                                     .Tell = [this](const Str& line) { Story += std::string(line) + '\n'; },
                                                                     .OnFrame = std::move(onFrame)});
  ClientLib::Globals::Stowlet().DeleteAll();  // what the player of an earlier test has chosen
}

Play::~Play() {
  session_.reset();
  IES::IESTableManager::Clear();
  std::filesystem::remove(file_);
}

void Play::StartService(int32_t port) {
  auto options = LocalServices::WebGameServer::Options::OfData(dataRoot_);
  options.File = file_;
  options.Operators = R"(["operator"])";
  options.Port = port;
  LocalServices::KnowGuides(options);
  // Tests put the sword on themselves.
  options.Characters = Replace(options.Characters, R"("ClassId": 10201, "Idspace": "Item", "IsEquipped": true, "Slot": 0)",
                               R"("ClassId": 10201, "Idspace": "Item")");
  // Here the crown takes paid TP. Players have none, so nothing in the game asks for them.
  options.Shop = Replace(options.Shop, R"("ClassId": 75,)", R"("ClassId": 75, "IsPurchaseCashTP": true,)");
  Service = std::make_unique<LocalServices::WebGameServer>(std::move(options));
}

void Play::Enter() { session_->EnterField(session_->Login(Service->Url(), "me", "Rovers", "Hero")); }

void Play::AcceptWish(int32_t quest) {
  ClientLib::Client& client = session_->Client;
  session_->WaitUntil(
      "wish", [&] { return std::ranges::any_of(client.Quests->Records(), [&](const auto& each) { return each.questId == quest; }); });
  auto& script = *client.QuestAutoPlay;
  script.IsDialogAutoSkip = script.AcceptAllSubQuests = true;
  ReqStartSubQuest(client, quest);
  session_->WaitUntil("its quest", [&] { return !!GetProgressChecker(client, "Quest", quest); });
  script.IsDialogAutoSkip = script.AcceptAllSubQuests = false;
}
void Play::Populate(int32_t monsters, bool withWolves) {
  using enum IES::IESParseOptions::ResolveAction;
  const int32_t wolves = withWolves ? monsters / 10 : 0, boars = (monsters - wolves) / 2;
  const Str groups = Format(R"x(<idspace id="test_field">
    <category name="Npc">
      <class ClassId="1" SpawnClassName="test_slime" AnchorList="{{a,b,g,h}}" ConcurrentLimit="{0}" SpawnRange="18"/>
      <class ClassId="2" SpawnClassName="test_boar" AnchorList="{{a,b,g,h}}" ConcurrentLimit="{1}" SpawnRange="18"/>
      <class ClassId="6" SpawnClassName="Wolf" AnchorList="{{f}}" ConcurrentLimit="{2}" SpawnRange="15"/>
    </category>
    <category name="Anchor">
      <class ClassId="17" class_group="g" AnchorPos="(25,0,-25)" AnchorDir="0"/>
      <class ClassId="18" class_group="h" AnchorPos="(-25,0,-25)" AnchorDir="0"/>
    </category></idspace>)x",
                            monsters - wolves - boars, boars, wolves);
  IES::IESTableManager::ParseFromString(groups, {Merge, Merge, Replace});
}

}  // namespace Tests
