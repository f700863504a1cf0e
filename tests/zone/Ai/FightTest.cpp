#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Format.h"
#include "base/ProjectDir.h"
#include "data/IES/IESTableManager.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/Ai/Mind.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace {

struct Fights : testing::Test {
  Mind mind;
  FieldObject &wolf = mind.Wolf, &player = mind.Player;
  FocAICombat& combat = *wolf.AICombat();

  Fights() {
    wolf.SkillCaster()->InitAnimControllerInfo();
    wolf.SkillInventory()->DefaultActiveSkill(true);
  }
  void Place(FieldObject& fo, Vec2 position) { fo.Mobility()->WarpToDest(position, {1, 0}); }
  // Calls the step in each pass, without a tree.
  template <class Step>
  ReturnCode Fight(double seconds, Step step) {
    ReturnCode result = Running;
    for (double time = 0; time < seconds && result == Running; time += 0.3) {
      mind.Run(0.3);
      result = step();
    }
    return result;
  }
  ReturnCode AroundPos(double seconds, double radius = 20) {
    return Fight(seconds, [&] { return combat.FightWithChaseTargetAroundPos(0.3, 2, 0, radius); });
  }
  ReturnCode UntilDead(double seconds) {
    return Fight(seconds, [&] { return combat.FightWithChaseTargetUntilDead(0.3, 2, 0, 20); });
  }
};

TEST_F(Fights, TheWolfRunsUpAndBites) {
  for (const bool aroundPos : {true, false}) {
    Place(player, {-8, 3});
    Place(wolf, {2, 0});
    wolf.ChaseTarget(&player);
    player.HP(140);
    wolf.SkillInventory()->Reset();
    for (int32_t i = 0; i < 14 && !wolf.IsInAttack(); ++i) EXPECT_EQ(aroundPos ? AroundPos(.3) : UntilDead(.3), Running);
    EXPECT_LT(wolf.Position().DistanceTo(player.Position()), 4.1);
    ASSERT_TRUE(wolf.IsInAttack());
    EXPECT_EQ(wolf.CurrentSkillInstance()->ClassName(), "Bite");
    player.HP(0);
    EXPECT_EQ(aroundPos ? AroundPos(1) : UntilDead(1), Success);
    EXPECT_FALSE(wolf.ChaseTarget());
    player.HP(140);
    mind.Run(5);
  }
}

// With the mind of the sample world. Each runs up on its own line, and would stop on it, however near the others' are.
TEST(Packs, BiteFromSeveralPlaces) {
  const std::string mindOfWolves = ReadFile(Format("{0}/content/shared_client_zone/load_when_boot/server_bt/npc_wolf.xml", ProjectDir));
  constexpr int kFights = 10;
  constexpr double kSeconds = 40;
  double together = 0;
  for (int fight = 0; fight < kFights; ++fight) {
    Mind mind;
    BehaviorTree::BTObjectManager::ParseFromString(mindOfWolves, "pack_test", BehaviorLib::BehaviorLibrary::Library);
    Util::RAND::Inst() = Util::Random(fight + 1);
    const auto start = [] { return Vec2(Util::RAND::Range(6., 9.), Util::RAND::Range(-2., 2.)); };
    FieldObject* const pack[] = {&mind.Wolf, &mind.Add("Npc", "Wolf", start()), &mind.Add("Npc", "Wolf", start())};
    mind.Run(0.3);
    mind.Player.Mobility()->WarpToDest({0, 0}, {1, 0});
    mind.Wolf.Mobility()->WarpToDest(start(), {1, 0});
    for (FieldObject* each : pack) {
      for (const char* column : {"GenPos3dX", "GenPos3dY", "GenPos3dZ", "GenPosPolyId"}) each->Set(column, mind.Wolf.Get(column));
      each->SkillCaster()->InitAnimControllerInfo();
      each->SkillInventory()->DefaultActiveSkill(true);
      each->BTHost()->SetBehavior("pack_test");
    }
    bool hasBitten[3] = {};
    for (double time = 0; time < kSeconds; time += 0.1) {
      mind.Frame();
      mind.Player.HP(140);
      bool isAnyInAnother = false;
      for (int i = 0; i < 3; ++i) {
        hasBitten[i] |= pack[i]->IsInAttack();
        for (int other = 0; other < i; ++other)
          isAnyInAnother |= hasBitten[i] && hasBitten[other] && pack[i]->Position().DistanceTo(pack[other]->Position()) < 0.5;
      }
      together += isAnyInAnother * 0.1;
    }
    for (const bool each : hasBitten) EXPECT_TRUE(each) << fight;
  }
  // A mind that knows nothing of the others has two in each other for three quarters of the time.
  EXPECT_LT(together / kFights, 5);
}

TEST_F(Fights, TheLeashHolds) {
  Place(player, {15, 0});
  wolf.ChaseTarget(&player);
  wolf.AggroTable()->AddAggro(player.Handle(), 5);
  EXPECT_EQ(AroundPos(10, 5), Failure);
  EXPECT_NEAR(wolf.Position().X, 8, 1);
  EXPECT_FALSE(wolf.ChaseTarget());
  EXPECT_EQ(wolf.AggroTable()->GetHighestAggroTarget(), nullptr);
}

TEST_F(Fights, ReachBeginsAtTheEdgeOfTheTarget) {
  const struct {
    double distance;
    FocAICombat::Reach reach;
    bool attacks;
  } cases[] = {{4, {0.5, 3}, true}, {4.01, {0.5, 3}, false}, {1.5, {0.5, 3}, true}, {1.4, {0.5, 3}, false}, {0.2, {0, 3}, true}};
  for (const auto& each : cases) EXPECT_EQ(FocAICombat::NeedToAttack({}, {each.distance, 0}, 1, each.reach), each.attacks) << each.distance;
}

// Each row has one condition, which is checked before and after the change that fulfils it.
TEST_F(Fights, ConditionsOfSkillSets) {
  const struct {
    const char* column;
    Func<void()> change;
    bool before = false;
  } cases[] = {
      {"SkillName='Bite'", {}, true},
      {"ActivateCondition_HP='{a:lt:30}'", [&] { player.HP(20); }},
      {"RelationsAndNumbersNearbyChecklist='{Enemy:2}'", [&] { player.HP(0); }},
      {"TargetPropertyChecklist='{Mood:bad}'", [&] { player.Set("Mood", "bad"); }},
      {"ActivateCondition_IsTargetInRange='5'",
       [&] {
         Place(player, {6, 0});
       }},
      {"ActivateCondition_HasStackBuff='AttackUp:2'", [&] { wolf.FindBuff("AttackUp")->StackCount(2); }},
      {"CombinationSkillList='{Smash}' SkillName='Bite'", [&] { wolf.MP(1000); }, true},
      {"UnusedFirstAttack='true'", [&] { AroundPos(4); }},
  };
  Scripting::BuffHelper::Add(&wolf, "AttackUp", {.applyType = "Force"});
  std::string rows;
  for (const auto& each : cases) rows += Format("<class ClassId='{0}' ClassName='Row{0}' {1}/>", &each - cases, each.column);
  mind.Data.Add("<idspace id='BT_SkillSet'>" + rows + "</idspace>");
  for (const auto& each : cases) {
    SCOPED_TRACE(each.column);
    player.HP(140);
    Place(player, {9, 0});
    Place(wolf, {2, 0});
    wolf.ChaseTarget(&player);
    const GameCommon::SkillCond cond(*IES::IESTableManager::GetClass("BT_SkillSet", Format("Row{0}", &each - cases)));
    EXPECT_EQ(combat.SkillUseCondition(cond), each.before);
    if (each.change) each.change();
    EXPECT_TRUE(combat.SkillUseCondition(cond));
  }
}

// A helper chooses by his set, but only among what is on his buttons: else he stands and watches.
TEST(Helpers, HaveAButtonForEachSkillThatTheyChoose) {
  using IES::IESTableManager::GetByCategory;
  const ContentTables tables;
  int helpers = 0;
  for (const auto& npc : IES::IESTableManager::GetTable("Npc")->Rows()) {
    const Str set = npc->GetStringOrDefault("BT_SkillSet");
    if (npc->GetStringOrDefault("Type") != "Fellow" || set.empty()) continue;
    ++helpers;
    for (const auto& chosen : GetByCategory("BT_SkillSet", set)) {
      const Str skill = chosen->GetStringOrDefault("SkillName");
      bool hasButton = false;
      for (const auto& slot : GetByCategory("SkillSlot", npc->GetStringOrDefault("SkillSlot")))
        hasButton |= slot->GetStringOrDefault("SkillName") == skill;
      EXPECT_TRUE(hasButton) << Format("{0}: {1}", npc->ClassName(), skill);
    }
  }
  EXPECT_GT(helpers, 3);
}

}  // namespace
