// Each task by itself: conditions, and effects on the NPC.
#include <gtest/gtest.h>

#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/LogLines.h"
#include "tests/zone/Ai/Mind.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace {

// The wolf stands at (2, 0), the player at (0, 0).
struct AiTasks : testing::Test {
  Mind mind;
  FieldObject &wolf = mind.Wolf, &player = mind.Player;
  FocAggro& aggro = *wolf.AggroTable();

  AiTasks() {
    wolf.SkillCaster()->InitAnimControllerInfo();
    wolf.SkillInventory()->DefaultActiveSkill(true);
  }
  // Builds a new task and calls it once, so nothing that the task object itself keeps lasts until
  // the next Do. A test that follows a task over several calls holds the result of mind.Task
  // instead.
  ReturnCode Do(std::string_view task, std::string_view args = "") { return mind.Task(task, args)(); }
  void Place(FieldObject& fo, Vec2 position) { fo.Mobility()->WarpToDest(position, {1, 0}); }
  std::string Handle(FieldObject& fo) { return std::to_string(fo.Handle()); }
};

// Each gives Failure before its change and Success after it.
TEST_F(AiTasks, Conditions) {
  const std::string hero = Handle(player);
  FieldObject& peer = mind.Add("Npc", "Wolf", {20, 0});
  const auto chase = [&] { wolf.ChaseTarget(&player); };
  const auto comeHome = [&] { Place(wolf, {2, 0}); };
  // The changes run later, inside the loop, and capture by reference. Their ranges fit the places
  // set there: with the wolf at (12, 0) and its birthplace at (2, 0), a range of 6 fails at a
  // distance of 10 and holds at 0 after comeHome. For the player at (0, 0), a range of 4 fails at
  // 12 and holds at 2.
  struct {
    const char* task;
    std::string args;
    Func<void()> change;
  } const cases[] = {
      {"IsHPLow", "", [&] { wolf.HP(39); }},
      {"IsMyHpOfLowerOrEqual", "39", [&] { wolf.HP(39); }},
      {"IsHpOfLowerOrEqual", hero + ",50", [&] { player.HP(player.MaxHP() / 2); }},
      {"IsFieldCharDead", hero, [&] { player.HP(0); }},
      {"HasTarget", "", chase},
      {"IsChaseTargetAlive", "", chase},
      {"IsChaseTargetInRangeOf", "12", chase},
      {"IsChaseTargetInRangeFromGenPos", "2", chase},
      {"IsChaseTargetOfFoAliveAndHostile", Handle(peer), [&] { peer.ChaseTarget(&player); }},
      {"IsHandleValidAndAlive", hero, [&] { aggro.AddAggro(player.Handle(), 3); }},
      {"AnyAggroBiggerThan", "2", [&] { aggro.AddAggro(player.Handle(), 3); }},
      {"IsInRangeFromGenPos", "6", comeHome},
      {"IsInGeneratedLocationNaive", "6", comeHome},
      {"IsInRangeFromGivenPos", "6,2,0", comeHome},
      {"IsFoInRangeOf", hero + ",4", comeHome},
      {"IsSurroundedBy", "2", [&] { mind.AddPlayer(wolf.Position()); }},
      {"CanChosenSkillBeUsedNow", "", [&] { Do("TryToChooseASkillDefault", "0"); }},
  };
  // Each case has to begin with its condition false, whatever the case before it did. The peer's
  // chase and the added player aren't undone here, so the place of a new case in the table can
  // matter.
  for (const auto& each : cases) {
    SCOPED_TRACE(each.task);
    wolf.HP(100);
    player.HP(player.MaxHP());
    for (FieldObject* fo : {&wolf, &player}) fo->ClearTarget();
    aggro.ClearAggro();
    Place(wolf, {12, 0});
    EXPECT_EQ(Do(each.task, each.args), Failure);
    each.change();
    EXPECT_EQ(Do(each.task, each.args), Success);
  }
  // The last case leaves the wolf at (12, 0), so the player is 12 away, beyond the 4.
  EXPECT_EQ(Do("IsFoOutOfRange", hero + ",4"), Success);
  EXPECT_EQ(Do("IsFieldCharDead", "999"), Failure) << "gone is not dead";
}

// Within the range, once in each cycle; the nearest first.
TEST_F(AiTasks, NoticingPlayers) {
  const char around[] = "10,Next,1";
  // Seen from the wolf at (2, 0), this one is 1 away, the fixture's player 2, and the one at (14,
  // 0) is 12 away, outside the 10. The second candidate's cost of 4 matches the square of its
  // distance.
  FieldObject& near = mind.AddPlayer({3, 0}).Player();
  mind.AddPlayer({14, 0});
  EXPECT_EQ(Do("CollectPCsByProbingNeighborSectors", around), Success);
  const auto found = aggro.CandidatesForNextAggroTargets();
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0].Handle, near.Handle());
  EXPECT_EQ(found[1].Cost, 4);
  // No time has passed since the last probe. As Do makes a new task for each call, the moment of
  // that probe has to be kept outside the task object.
  EXPECT_EQ(Do("CollectPCsByProbingNeighborSectors", around), Failure);
  // Probing has just collected candidates; this step gives them aggro, and the next one picks the
  // target from it, so the order matters.
  EXPECT_EQ(Do("UpdateAggroWhenHostile", "10"), Success);
  EXPECT_EQ(Do("TargetHighestAggro"), Success);
  EXPECT_TRUE(wolf.ChaseTarget());
  // This is longer than the cycle of 1 second, so the Failure below comes from the two deaths and
  // not from waiting.
  mind.Run(1.1);
  for (FieldObject* player : {&near, &this->player}) player->HP(0);
  EXPECT_EQ(Do("CollectPCsByProbingNeighborSectors", around), Failure) << "the dead don't count";

  LogLines log;
  EXPECT_EQ(Do("CollectPCsByProbingNeighborSectors", "1000,Next,1"), Failure);
  EXPECT_NE(log.Take().find("is Bigger Than SectorSize"), std::string::npos);
}

// A helper stops when its peer has no enemy left, or when that is the helper itself.
TEST_F(AiTasks, Crossfire) {
  FieldObject& peer = mind.Add("Npc", "Wolf", {4, 0});
  auto help = mind.Task("Crossfire", Handle(peer));
  EXPECT_EQ(help(), Failure);
  peer.ChaseTarget(&player);
  EXPECT_EQ(help(), Running);
  EXPECT_EQ(wolf.ChaseTarget(), Ptr<FieldObject>(&player));
  peer.ChaseTarget(&wolf);
  EXPECT_EQ(help(), Success);
}

// The number of NPCs that chase a target is right, however a chase ends.
TEST_F(AiTasks, HuntersCountThemselves) {
  const auto pressure = [&] { return player.GetOrDefault("_Pressure"); };
  {
    // The block destroys this task before the count is read for the last time. Neither that nor a
    // Kill that fails on a dead target may change the count again.
    auto kill = mind.Task("Kill", Handle(player));
    EXPECT_EQ(kill(), Running);
    EXPECT_EQ(pressure(), 1);
    player.HP(0);
    EXPECT_EQ(kill(), Success);
    EXPECT_EQ(pressure(), 0);
  }
  EXPECT_EQ(Do("Kill", Handle(player)), Failure);
  EXPECT_EQ(pressure(), 0);
}

// Begins with the given key; the basic attack comes last.
TEST_F(AiTasks, ChoosingASkillThatIsReady) {
  auto& skills = *wolf.SkillInventory();
  wolf.MP(1000);
  for (const auto& [key, name] : {std::pair{0, "Bite"}, {1, "Smash"}, {2, "Cry"}}) {
    // Key 0 needs no new instance, because the fixture has already given the wolf its default
    // skill.
    if (key) {
      const auto skill = SkillFactory::CreateInstance(mind.Engine, name);
      skills.AddSkill(skill, false);
      skills.CooldownGroupManager.Add(*skill);
    }
    skills.SetStartSkill(key, name);
  }
  const struct {
    const char* start;
    std::vector<const char*> cooling;
    const char* chosen;
  } cases[] = {{"0", {}, "Bite"},       {"1", {}, "Smash"},      {"2", {}, "Cry"},
               {"1", {"Smash"}, "Cry"}, {"2", {"Cry"}, "Smash"}, {"2", {"Smash", "Cry"}, "Bite"}};
  // From key 2 with Cry cooling, the search goes round to key 1 and finds Smash; with both
  // cooling, it falls back to Bite at key 0. Stamps outlast a case, so they are all reset first.
  for (const auto& each : cases) {
    for (const auto skill : skills.GetEnumerator()) skill->SetCooldownStamp(wolf.Time_Total(), 0);
    for (const char* name : each.cooling) skills.FindSkillByClassName(name)->SetCooldownStamp(wolf.Time_Total(), 5);
    EXPECT_EQ(Do("TryToChooseASkillForNoCoolTimeLeft", each.start), Success);
    EXPECT_EQ(skills.FindSkillByClassID(wolf.ChosenSkillClassId())->ClassName(), Str(each.chosen)) << each.start << each.cooling.size();
  }
}

TEST_F(AiTasks, WaitsThatAHitEnds) {
  const auto passes = [&](std::string_view task, bool isHit) {
    // A Sequence goes on to its second task when the first succeeds, so Waited turns true just
    // when the wait has passed.
    mind.Think(Format("<Sequence><Task func='{0}' arg='1'/><Task func='SetTrue' arg='Waited'/></Sequence>", task));
    auto& table = *mind.Host.BT()->DataTable();
    table.Set("Waited", false);
    mind.Run(0.6);
    // A wait of 1 second that began at the start is over within the 1.6 seconds in all. A hit
    // after 0.6 has to keep the wait without hits from passing in the second that remains.
    if (isHit) wolf.Battle()->RecentHitData({.timeStamp = mind.Map->Time_Total()});
    mind.Run(1);
    return table.GetBool("Waited");
  };
  EXPECT_TRUE(passes("WaitForSeconds", true));
  EXPECT_TRUE(passes("WaitForSecondsWithoutHit", false));
  EXPECT_FALSE(passes("WaitForSecondsWithoutHit", true));
}

}  // namespace
