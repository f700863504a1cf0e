/*
 * Puts obstacles on the map of a staged fight and checks how they push enemies out, shorten dashes
 * and shift spawn points inward. The fixture owns the fight and builds the colliders; the tests
 * then query the map. A new obstacle needs an UpdateCollision pass before the query, while a
 * removal counts at once for dashes. Dash and area queries return a displacement, not a position.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "tests/support/Fight.h"
#include "zone/Combat/FocCollider.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/Scripting/INpcScript.h"

using namespace ZoneServerLib;
using Tests::Fight;

namespace {

struct Ear : Scripting::IFieldObjectScript {
  std::string heard;
  void OnReceiveScriptMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase>) override { heard += msgId; }
};

struct Collision : testing::Test {
  Fight fight;
  // Bound to the map inside fight, so fight has to be declared, and thus constructed, first.
  FieldMap& map = *fight.Map;

  FieldObject& AddObstacle(Vec2 place, std::string_view type, double size, bool isReversal = false) {
    const auto fo = fight.Make("Npc", "test_boar", place);
    fo->Set("ColliderType", type);
    // The size is a full width for an Obb but a radius for a Circle: at x = 10, an Obb of 10
    // begins at x = 5 and a Circle of 4 at x = 6.
    fo->Set(type == "Obb" ? "ColliderWidth" : "ColliderRadius", size);
    fo->Set("ColliderHeight", size);
    fo->Set("Reversal", isReversal);
    auto& collider = *fo->Collider();
    collider.Passive(false);
    collider.CollideHostileOnly(true);
    collider.ResponseEnabled(false);
    map.Add(*fo, nullptr);
    return *fo;
  }
};

}  // namespace

TEST_F(Collision, EnemiesArePushedOutOfObstacles) {
  const auto walk = [&](Vec2 place) -> FieldObject& {
    const auto fo = fight.Make("Npc", "Wolf", place);
    fo->Set("Faction", "Law");
    fo->Set("Radius", 0.5);
    map.SendMsg(fo.get(), "_entering_map");
    map.Add(*fo, nullptr);
    fo->Mobility()->MoveDirection({1, 0});
    fo->Mobility()->CurrentMovementType(MovementRequestType::Dir);
    return *fo;
  };
  FieldObject& wall = AddObstacle({10, 0}, "Circle", 3);
  // The wall's edge is at 10 - 3 = 7, so a walker of radius 0.5 is clear at 6.5. From 7 it is
  // moved back by 0.5; at 6.55 the overlap is just 0.05 and it stays.
  FieldObject &inside = walk({7, 0}), &friendly = walk({7, 0}), &touching = walk({6.55, 0});
  friendly.Set("Faction", "Monster");
  const auto script = std::make_shared<Ear>();
  inside.ScriptClass(script);
  map.UpdateCollision(0);
  EXPECT_EQ(script->heard, "_collided");
  EXPECT_NEAR(inside.Position().X, 6.5, 1e-3);
  EXPECT_EQ(friendly.Position(), Vec2(7, 0));
  EXPECT_EQ(touching.Position(), Vec2(6.55, 0)) << "a push that is too small";
  EXPECT_EQ(wall.Position(), Vec2(10, 0));
}

TEST_F(Collision, DashesEndAtObstacles) {
  struct Case {
    const char* type;
    Vec2 place;
    double size;
    bool isReversal;
    Vec2 start, way, result;
  };
  fight.Player.Set("Radius", 1);
  // The result is the part of the way that a body of radius 1 can cover. The first Obb stops it at
  // 10 - 5 - 1 = 4. A reversed collider keeps it inside: from 15 it gets to 20 - 1 = 19, a way of
  // 4.
  for (const Case& c : std::initializer_list<Case>{
           {"Obb", {10, 0}, 10, false, {0, 0}, {10, 0}, {4, 0}},
           {"Obb", {10, 0}, 10, false, {0, 0}, {-10, 0}, {-10, 0}},
           {"Circle", {10, 0}, 4, false, {0, 0}, {10, 0}, {5, 0}},
           {"Circle", {10, 0}, 4, false, {0, 0}, {-10, 0}, {-10, 0}},  // away from it
           {"Circle", {10, 0}, 4, false, {0, 0}, {3, 0}, {3, 0}},
           {"Circle", {10, 0}, 4, false, {10, -9}, {0, 8}, {0, 4}},  // straight up
           {"Circle", {0, 0}, 20, true, {15, 0}, {10, 0}, {4, 0}},   // out of an arena
           {"Circle", {0, 0}, 20, true, {15, 0}, {-30, 0}, {-30, 0}},
           {"Obb", {0, 0}, 20, true, {0, 0}, {0, -30}, {0, -9}},
       }) {
    FieldObject& obstacle = AddObstacle(c.place, c.type, c.size, c.isReversal);
    map.UpdateCollision(0);
    const Vec2 way = map.RecalcPosition(fight.Player, c.start, c.way);
    EXPECT_NEAR((way - c.result).magnitude(), 0, 1e-6) << c.type << " " << c.way.X << " " << c.way.Y << " -> " << way.X << " " << way.Y;
    map.Remove(obstacle, true);
    EXPECT_EQ(map.RecalcPosition(fight.Player, c.start, c.way), c.way);
  }
}

TEST_F(Collision, SummonsStayInTheArea) {
  EXPECT_EQ(map.IsInCollisionArea({18, 0}, 5), Vec2(0, 0));
  FieldObject& area = AddObstacle({0, 0}, "Circle", 20);
  EXPECT_EQ(map.IsInCollisionArea({18, 0}, 5), Vec2(0, 0)) << "not before the next pass";
  map.UpdateCollision(0);
  // A body of 5 fits while its centre is within 20 - 5 = 15. The shift leads to that limit from
  // both sides, -3 from 18 and +5 from 10, but a centre outside the circle gets none.
  EXPECT_EQ(map.IsInCollisionArea({18, 0}, 5), Vec2(-3, 0));
  EXPECT_EQ(map.IsInCollisionArea({10, 0}, 5), Vec2(5, 0));
  EXPECT_EQ(map.IsInCollisionArea({30, 0}, 5), Vec2(0, 0));
  map.Remove(area, true);
  AddObstacle({0, 0}, "Obb", 20);
  map.UpdateCollision(0);
  // Each axis has its own limit of 10 - 5 = 5, so 8 goes to 5 and -9 to -5.
  EXPECT_EQ(map.IsInCollisionArea({8, -9}, 5), Vec2(-3, 4));
}

TEST_F(Collision, RandomPlacesLieInTheirRing) {
  for (const double part : {0.1, 0.5, 0.9}) {
    const Tests::Dice dice(part);
    const double distance = map.GetRandomPointAroundCircle({5, 5}, 3, 3).DistanceTo({5, 5});
    EXPECT_GE(distance, 3);
    EXPECT_LE(distance, 4);
    EXPECT_LE(map.GetRandPos({5, 5}, 10, 2).Point2D().DistanceTo({5, 5}), 2);
  }
}
