// The wolf of the sample world with its own tree.
#include <gtest/gtest.h>

#include <fstream>

#include "base/ProjectDir.h"
#include "tests/support/LogLines.h"
#include "tests/zone/Ai/Mind.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharMove.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace {

struct WolfTest : testing::Test {
  // The log is built before mind, so it also catches what is logged while the world is built. The
  // constructor throws those lines away at its end, which lets the tests expect an empty log.
  LogLines log;
  Mind mind;
  FieldObject &wolf = mind.Wolf, &player = mind.Player;

  WolfTest() {
    Think("wolf");
    // This is 28 from the wolf's birthplace, so that no test begins with a wolf that has already
    // noticed the player.
    Place({30, 0});
    log.Take();
  }
  // Under another name, because the wolves of other tests need no tree.
  void Think(std::string_view tree) {
    std::ifstream file(Format("{0}/content/shared_client_zone/load_when_boot/server_bt/npc_{1}.xml", ProjectDir, tree).c_str());
    const std::string text(std::istreambuf_iterator<char>(file), {}), name = Format("test_{0}", tree);
    // The parsed tree is kept under the new name, and SetBehavior then finds it by that name, so
    // parsing has to come first.
    BehaviorTree::BTObjectManager::ParseFromString(text, name, BehaviorLib::BehaviorLibrary::Library);
    mind.Host.SetBehavior(name);
  }
  void Place(Vec2 position) { player.Mobility()->WarpToDest(position, {1, 0}); }
};

TEST_F(WolfTest, NoticesWhoComesNearAndBites) {
  Place({13, 0});
  mind.Run(5);
  EXPECT_FALSE(wolf.ChaseTarget());
  // The wolf may have wandered in the 5 seconds before, so the distance of 9 is taken from where
  // it stands now.
  Place(wolf.Position() + Vec2(9, 0));
  mind.Run(1.3);
  EXPECT_EQ(wolf.ChaseTarget(), Ptr<FieldObject>(&player));
  const float hp = player.HP();
  // Small steps end the loop soon after the first bite, so that the loss of 6 is that of a single
  // one. The limit of 5 seconds keeps a wolf that never bites from hanging the test.
  for (double time = 0; player.HP() == hp && time < 5; time += 0.1) mind.Run(0.1);
  EXPECT_EQ(player.HP(), hp - 6);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(WolfTest, RunsHomeWhenItIsLuredAway) {
  Place({8, 0});
  mind.Run(1.5);
  // Without a wound, the full HP further down would not show that running home heals.
  wolf.HP(50);
  // The player stays a little ahead of the wolf.
  for (int i = 0; i < 100 && wolf.ChaseTarget(); ++i) {
    // The bait is 6 ahead in each round, until the wolf drops its target or 100 rounds, which are
    // 30 seconds, have passed.
    Place(wolf.Position() + Vec2(6, 0));
    mind.Run(0.3);
  }
  EXPECT_GT(wolf.Position().DistanceTo({2, 0}), 15);
  EXPECT_EQ(wolf.AggroTable()->GetHighestAggroTarget(), nullptr);
  mind.Run(0.7);
  EXPECT_TRUE(wolf.HasBuff("ReturnToMonGenPos_Buff"));
  EXPECT_EQ(wolf.HP(), wolf.MaxHP());
  for (double time = 0; wolf.Position().DistanceTo({2, 0}) > 0.1 && time < 10; time += 0.1) mind.Run(0.1);
  // Once it has arrived, the wolf still needs a moment to turn.
  mind.Run(0.3);
  EXPECT_NEAR(wolf.LookDirection().Y, -1, 1e-9) << "as it was born";
  EXPECT_EQ(log.Take(), "");
}

// Minds that think again in the middle of a fight.
struct FightingMindTest : WolfTest {
  void Fight(std::string_view tree) {
    Think(tree);
    wolf.Set("FleeRange", 6);
    Place(wolf.Position() + Vec2(5, 0));
    for (double time = 0; !wolf.ChaseTarget() && time < 5; time += 0.1) mind.Run(0.1);
    mind.Run(3);
    // The player now stands 1 from the wolf, so a large distance measured afterwards comes from
    // the wolf's own retreat.
    Place(wolf.Position() + Vec2(1, 0));
  }
  // The farthest that the two come apart.
  double Apart(double seconds) {
    double farthest = 0;
    // The distance is sampled each 0.1 seconds, because a wolf that flees and returns would look
    // unmoved at the end.
    for (double time = 0; time < seconds; time += 0.1) {
      mind.Run(0.1);
      farthest = std::max(farthest, wolf.Position().DistanceTo(player.Position()));
    }
    return farthest;
  }
};

TEST_F(FightingMindTest, AnArcherKeepsAway) {
  Fight("archer");
  EXPECT_GT(Apart(8), 3.5);
}

TEST_F(FightingMindTest, ACowardTakesFrightOnceAndComesBack) {
  Fight("coward");
  EXPECT_LT(Apart(4), 3.5) << "unhurt";
  wolf.HP(wolf.MaxHP() / 2);
  EXPECT_GT(Apart(4), 4);
  const float hp = player.HP();
  // The player may regenerate meanwhile, so the loop waits for a loss and not for just any change.
  for (double time = 0; player.HP() >= hp && time < 10; time += 0.1) mind.Run(0.1);
  EXPECT_LT(player.HP(), hp);
  // The wolf has been wounded all this time, and still it must not flee again.
  EXPECT_LT(Apart(8), 3.5);
}

TEST_F(FightingMindTest, AGhostFadesOnceItIsStruck) {
  Fight("ghost");
  EXPECT_FALSE(wolf.HasBuff("Faded"));
  wolf.HP(wolf.MaxHP() / 2);
  for (double time = 0; !wolf.HasBuff("Faded") && time < 3; time += 0.1) mind.Run(0.1);
  // While it is faded, nobody can target it. Its next successful attack has to find that ended, as
  // the last check shows.
  EXPECT_FALSE(wolf.IsAbleToTargeting());
  EXPECT_GT(Apart(3), 4);
  const float hp = player.HP();
  for (double time = 0; player.HP() >= hp && time < 6; time += 0.1) mind.Run(0.1);
  EXPECT_LT(player.HP(), hp);
  EXPECT_TRUE(wolf.IsAbleToTargeting());
}

TEST_F(FightingMindTest, APartnerLeavesAFightOnceHisHeroHasGoneOn) {
  wolf.Set("HandleOfEmployer", player.Handle());
  wolf.Set("SummonerChaseRange", 5);
  wolf.Set("TargetOffset", 1);
  Think("fellow");
  for (const double way : {15.5, -25.0}) {  // he runs after him, or is at once beside him
    FieldObject& prey = mind.Add("Npc", "Wolf", wolf.Position() + Vec2(-2, 0));
    // The hero is 9 from the prey, more than the chase range of 5, and the partner still fights
    // on. Moving the hero 15.5 or 25 away from the prey is what calls him off.
    Place(prey.Position() + Vec2(0, 9));
    wolf.ChaseTarget(&prey);
    mind.Run(5);
    ASSERT_EQ(wolf.ChaseTarget(), Ptr<FieldObject>(&prey)) << "his hero shoots from afar";
    Place(prey.Position() + Vec2(way, 0));
    mind.Run(5);
    EXPECT_LT(wolf.Position().DistanceTo(player.Position()), 5) << way;
    EXPECT_FALSE(wolf.ChaseTarget());
  }
}

}  // namespace
