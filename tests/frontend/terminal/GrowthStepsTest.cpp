// What the hero learns and wears: at once, in the service, and after the next login.
#include <gtest/gtest.h>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/SkillManager.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"

namespace {

using LocalServices::Account;

constexpr int32_t kEndurance = 10201, kWolfCard = 10203;

struct GrowthStepsTest : testing::Test {
  LogLines log;
  Tests::Play play;

  // As a hero with what `give` adds to the new account.
  void Enter(auto give) {
    const Str name = play->Login(play.Service->Url(), "me", "Rovers", "Hero");
    play.Service->With("me", give);
    play->EnterField(name);
  }
  auto Stored(auto look) { return play.Service->With("me", look); }
  ClientLib::Client& Client() { return play->Client; }
  int32_t Stat(const char* name) { return Client().Player->GetIntOrDefault(name); }
  Str SkillOn(GameCommon::ButtonType button) {
    const auto skill = Client().SkillManager->FindSkillByInputButton(button);
    return skill ? skill->ClassName() : Str("none");
  }
};

TEST_F(GrowthStepsTest, AnAbilityCostsMoneyAndIsKept) {
  Enter([](Account& account) {
    account.Player().Level = 3;
    account.Player().Exp = 300;
    account.Family.CurrentGameMoney = 205;
  });
  const int32_t hp = Stat("MaxHP");
  Terminal::LearnAbility(*play);
  Terminal::LearnAbility(*play);
  Terminal::LearnAbility(*play);  // he hasn't the money
  const int32_t trained = Stat("MaxHP");
  EXPECT_NEAR(trained, hp * 1.2, 1);
  EXPECT_EQ(Client().FamilyData->GameMoney, 5);

  Terminal::LeaveAndComeBack(*play);
  EXPECT_EQ(Stat("MaxHP"), trained);
  EXPECT_EQ(Stored([](Account& account) { return account.Player().Abilities.Find(kEndurance)->Level; }), 2);
}

TEST_F(GrowthStepsTest, EachJobHasItsSkillsAndItsExperience) {
  using enum GameCommon::ButtonType;
  play.Enter();
  Terminal::WinFight(*play);
  Terminal::ChangeJob(*play);
  const auto jobExp = [&] { return Client().Character->Job()->JobExp(); };
  EXPECT_EQ(Client().Player->JobName(), "Duelist");
  EXPECT_EQ(jobExp(), 0);
  play->Run(0.1);
  EXPECT_EQ(SkillOn(Skill1), "Cry");
  Terminal::WinFight(*play);
  EXPECT_EQ(jobExp(), 20);

  Terminal::LeaveAndComeBack(*play);
  EXPECT_EQ(Client().Player->JobName(), "Duelist");
  EXPECT_EQ(jobExp(), 20);
  EXPECT_EQ(SkillOn(Skill1), "Cry");
  Terminal::WinFight(*play);
  EXPECT_EQ(jobExp(), 40);

  Terminal::ChangeJob(*play);
  EXPECT_EQ(Client().Player->JobName(), "Recruit");
  EXPECT_EQ(jobExp(), 20);
  play->Run(0.1);
  EXPECT_EQ(SkillOn(Skill1), "Smash");
  Terminal::WinFight(*play);
  EXPECT_EQ(log.TakeErrors(), "");
}

TEST_F(GrowthStepsTest, SwordAndCardMakeTheHeroStronger) {
  play.Enter();
  const int32_t bare = Stat("AttackPower");
  Terminal::EquipSword(*play);
  const int32_t armed = Stat("AttackPower");
  EXPECT_GE(armed, bare + 10);
  Terminal::SocketCard(*play);
  const int32_t strongest = Stat("AttackPower");
  EXPECT_GT(strongest, armed);

  for (const char* evening : {"first", "second"}) {
    SCOPED_TRACE(evening);
    Terminal::LeaveAndComeBack(*play);
    EXPECT_EQ(Stat("AttackPower"), strongest);
    EXPECT_TRUE(Client().ItemInventory->FindByClassName("Cloak")->ExistsCard(kWolfCard));
    EXPECT_EQ(Client().Character->EquipSlots().size(), 2u);
    Terminal::EquipSword(*play);
    EXPECT_TRUE(Terminal::TakeCardOut(*play));
    EXPECT_EQ(Stat("AttackPower"), armed);
    Terminal::SocketCard(*play);
    EXPECT_EQ(Stat("AttackPower"), strongest);
  }
  EXPECT_EQ(log.TakeErrors(), "");
}

// The first one may be sold, or be melted into a better one.
TEST_F(GrowthStepsTest, AnySwordWillDo) {
  constexpr int32_t kShortSword = 10201, kIronSword = 27101;
  Enter([](Account& account) {
    for (auto& item : account.Player().Items.Edit())
      if (item.ClassId == kShortSword) item.ClassId = kIronSword;
  });
  Terminal::EquipSword(*play);
  EXPECT_EQ(Client().Character->SlotOf(Client().ItemInventory->FindByClassName("IronSword")), 0);
}

}  // namespace
