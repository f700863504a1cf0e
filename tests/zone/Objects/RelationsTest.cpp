/*
 * Checks in a small fight how objects stand to each other, summons included, and how long a chase
 * target is held.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"

using namespace ZoneServerLib;
using namespace Tests;
using GameCommon::Relation;

namespace {

TEST(Relations, SummonsTakeTheirOwnersSide) {
  Fight fight;
  FieldObject& summon = fight.Add("Npc", "Wolf", {1, 0});
  summon.Faction("Summon");
  LogLines log;
  EXPECT_EQ(summon.GetRelation(&fight.Wolf), Relation::Neutral);  // it has no owner
  EXPECT_NE(log.Take().find("Invalid OwnerHandle"), std::string::npos);
  // The summon gets its owner's handle and faction, and from then on it stands to the wolf as the
  // player does.
  summon.Set("OwnerHandle", fight.Player.Handle());
  summon.Set("OwnerFaction", fight.Player.Faction());

  const struct {
    FieldObject &from, &to;
    Relation relation;
  } cases[] = {
      {fight.Player, fight.Player, Relation::Self}, {fight.Player, fight.Wolf, Relation::Enemy}, {fight.Player, summon, Relation::Summon},
      {summon, fight.Player, Relation::Self},       {summon, fight.Wolf, Relation::Enemy},       {fight.Wolf, summon, Relation::Enemy},
  };
  // The pointer difference is the index of the case, which names the failing row.
  for (const auto& c : cases) EXPECT_EQ(c.from.GetRelation(&c.to), c.relation) << &c - cases;
  EXPECT_TRUE(summon.IsEffectiveByRelation(&fight.Wolf, "Enemy"));
  EXPECT_FALSE(fight.Player.IsEffectiveByRelation(&summon, "Enemy"));
  EXPECT_FALSE(fight.Player.IsEffectiveByRelation(&fight.Wolf, "Nothing"));
  EXPECT_EQ(log.Take(), "E IsEffectiveByRelation: Invalid Data - Relation:Nothing\n");
}

TEST(Relations, TargetsAreKeptUntilTheyLeave) {
  Fight fight;
  EXPECT_THROW(fight.Player.GetDistanceToTarget(), InvalidOperationError);
  fight.Player.ChaseTarget(&fight.Wolf);
  EXPECT_TRUE(fight.Player.GetBool("Peaceful"));
  EXPECT_EQ(fight.Player.GetDistanceToTarget(), 2);
  EXPECT_TRUE(fight.Player.IsInRange(fight.Wolf.Position(), 2));
  // After the wolf has left the map, the target reads as null and its handle as 0. A chaser has to
  // check this before asking for the distance, which throws without a target.
  fight.Map->RemoveFieldObject(fight.Wolf, false);
  fight.Frame();
  EXPECT_FALSE(fight.Player.ChaseTarget());
  EXPECT_EQ(fight.Player.ChaseTargetHandle(), 0);
}

}  // namespace
