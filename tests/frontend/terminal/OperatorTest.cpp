// What operators type into the chat, from the client's words to what the next login finds.
#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Evening.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"
#include "zone/Console/CommandHandler.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Objects/FieldObject.h"

namespace {

struct Operator : testing::Test {
  Tests::Play play;

  void Enter(const char* account) { play->EnterField(play->Login(play.Service->Url(), account, account, account)); }
  void Say(const char* line) {
    ReqZoneChat(play->Client, 0, line);
    play->Run(1);
    play->AwaitServices();
    play->Run(0.5);
  }
  int32_t Slimes() {
    int32_t count = 0;
    for (const auto& [handle, fo] : play->Client.GetFieldObjectList()) count += fo->ClassName() == "test_slime";
    return count;
  }
  size_t Swords() { return play->Client.ItemInventory->FindAllByClassId(3).size(); }
};

TEST_F(Operator, MakesMonstersLevelsAndItems) {
  Tests::Play::Populate(0, false);
  Enter("operator");
  const int32_t slimes = Slimes();
  const size_t swords = Swords();
  Say("@@createmonster test_slime 1 3");
  EXPECT_EQ(Slimes(), slimes + 3);
  Say("@@levelup");
  EXPECT_EQ(play->Client.Player->Level(), 2);
  Say("@@createitem 3");
  EXPECT_EQ(Swords(), swords + 1);
  play->LeaveField();
  play->EnterField("operator");
  EXPECT_EQ(play->Client.Player->Level(), 2);
  EXPECT_EQ(Swords(), swords + 1);
}

// Each time, the next login finds what the zone has been told.
TEST_F(Operator, ImprovesWhatTheHeroWearsAndKnows) {
  Tests::Play::Populate(0, false);
  Enter("operator");
  Terminal::EquipSword(*play);
  const auto sword = [this] { return play->Client.ItemInventory->FindByClassName("ShortSword"); };
  const auto value = [&](const char* name) { return sword()->GetIntOrDefault(name); };
  const int32_t level = value("Level");
  const auto jobExp = [&] { return play->Client.Character->Job()->JobExp(); };
  Say("@@item_levelup 2");
  Say("@@item_reinforce 3");
  Say("@@item_transcendence 1");
  Say(Format("@@item_option {0} 1 1 7", sword()->Handle).c_str());
  Say(Format("@@item_durability_zero {0}", sword()->Handle).c_str());
  Say("@@acquirejob Duelist");
  Say("@@setjobexp99");
  Say("@@createitemat 3");
  for (const char* login : {"before", "after"}) {
    SCOPED_TRACE(login);
    EXPECT_EQ(value("Level"), level + 2);
    EXPECT_EQ(value("Reinforce"), 3);
    EXPECT_EQ(value("TranscendenceValue"), 1);
    EXPECT_EQ(value("OptionSlotValue1"), 7);
    EXPECT_EQ(jobExp(), 99);
    EXPECT_EQ(play->Client.Character->Job()->ClassName(), "Duelist");
    EXPECT_GT(Swords(), 0u);
    play->LeaveField();
    play->EnterField("operator");
  }
}

TEST_F(Operator, LetsAFellowGrow) {
  Enter("operator");
  Say("@@setlevel 9");
  Terminal::SummonFellow(*play);
  Say("@@fellowlevelup 3");
  const auto fellow = [this] { return play->Client.FamilyData->Fellows->EquipFellow(); };
  EXPECT_EQ(fellow()->Level(), 4);
  play->LeaveField();
  play->EnterField("operator");
  EXPECT_EQ(fellow()->Level(), 4);
}

// What a formula decides is refused. Who was stored with such a value all the same gets in.
TEST_F(Operator, LocksNobodyOutOfTheField) {
  Enter("operator");
  const auto use = [this](auto use) {
    return play.Service->With("operator", [&](auto& account) { return use(account.Characters.Edit().begin()->Props); });
  };
  const auto isKept = [&](const char* name) { return use([&](auto& props) { return props.contains(name); }); };
  Say("@@changeproperty MoveSpeed 9");
  Say("@@addproperty MaxHP 9");
  Say("@@changeproperty Luck 9");
  EXPECT_FALSE(isKept("MoveSpeed") || isKept("MaxHP"));
  EXPECT_TRUE(isKept("Luck"));
  const double speed = play->Client.Player->GetOrDefault("MoveSpeed");
  use([](auto& props) { props.Set("MoveSpeed", 9); });
  play->LeaveField();
  play->EnterField("operator");
  EXPECT_EQ(play->Client.Player->GetOrDefault("MoveSpeed"), speed);
}

TEST_F(Operator, IsNobodyElse) {
  Tests::Play::Populate(0, false);
  Enter("nobody");
  const int32_t slimes = Slimes();
  Say("@@createmonster test_slime 1 3");
  Say("@@levelup");
  EXPECT_EQ(Slimes(), slimes);
  EXPECT_EQ(play->Client.Player->Level(), 1);
}

TEST_F(Operator, ClosesAMapWithoutLossToItsPlayers) {
  Enter("operator");
  LogLines log;
  auto& engine = static_cast<ZoneServerLib::GameEngine&>(*play->Client.LocalServer()->GetEngine());
  const auto console = [&](const char* line) {
    engine.CommandHandler().ProcessInput(line);
    play->Run(0.1);
    return log.Take();
  };
  EXPECT_NE(console("map list pc").find("test_field[C:0](Z:1001)"), std::string::npos);
  const auto stored = [&] { return play.Service->With("operator", [](auto& account) { return account.Family.CurrentGameMoney; }); };
  const int32_t money = stored();
  engine.ClientMng().Clients()[0]->Player()->FamilyCash()->AddGameMoneyByZone(70);
  EXPECT_THROW(console("map rem test_field 0"), Terminal::Disconnected);
  play->Restart();
  EXPECT_EQ(stored(), money + 70);
  play->LoginAgain();
  play->EnterField("operator");
}

}  // namespace
