/*
 * Checks the map's spatial queries: which objects a circle or area finds, in what order, which one
 * is nearest, and where a free place is. The fixture adds objects with a chosen radius to a staged
 * map, because several of these queries measure to the edge of a body and not to its centre.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/AreaDefiner.h"
#include "tests/support/Stage.h"
#include "zone/Maps/FieldMoveInfo.h"

using namespace ZoneServerLib;
using Tests::Stage;

namespace {

struct FieldMapRange : testing::Test {
  Stage stage;
  FieldMap& map = *stage.Map;

  FieldObject& Add(std::string_view type, std::string_view name, Vec2 position, double radius = 0.5) {
    FieldObject& fo = stage.Add(type, name, position);
    fo.Set("Radius", radius);
    return fo;
  }
  template <class T>
  static std::string Names(const Seq<Ptr<T>>& objects) {
    std::string text;
    for (const auto fo : objects) text += Format("{0}@{1} ", fo->ClassName(), fo->Position().X);
    return text;
  }
};

}  // namespace

TEST_F(FieldMapRange, ObjectsComeRowByRow) {
  Add("Npc", "test_boar", {10, 20});
  Add("Npc", "test_slime", {20, -20});
  Add("StaticNpc", "test_villager", {-20, -20});
  Add("Npc", "test_slime", {11, 20});
  stage.AddPlayer({0, 0});
  // The order follows the position, not the order of adding: rows by rising Y, and rising X within
  // a row. Names prints X alone, so -20 and 20 come from the row at Y = -20.
  EXPECT_EQ(Names(map.EnumerateObjectsInRange({0, 0}, 1000)), "test_villager@-20 test_slime@20 Warrior@0 test_boar@10 test_slime@11 ");
  EXPECT_EQ(Names(map.EnumerateObjectsInRange({2000, 0}, 5)), "");
  EXPECT_EQ(Names(map.EnumerateFC({0, 0}, 1000)), "test_slime@20 Warrior@0 test_boar@10 test_slime@11 ");
  EXPECT_EQ(map.EnumerateStaticNPC({0, 0}, 1000).size(), 1u);
  EXPECT_EQ(map.EnumeratePCCount({0, 0}, 1000), 1);
  EXPECT_EQ(map.EnumerateNPC({0, 0}, 1000).size(), 5u) << "everything";
  int visited = 0;
  // Returning false lets the walk go on, so all five are visited.
  map.ForEachFieldObjectInRange({0, 0}, 1000, [&](FieldObject&) { return ++visited, false; });
  EXPECT_EQ(visited, 5);
  visited = 0;
  // The slime at 11 is 1 away and its body of 0.5 would reach into the circle of 0.6, but here the
  // centre decides.
  map.ForEachFieldObjectInArea(*Util::AreaDefiner::CreateRadial(10, 20, 0.6), [&](FieldObject&) { ++visited; });
  EXPECT_EQ(visited, 1);
}

TEST_F(FieldMapRange, BodiesReachIntoTheCircle) {
  Add("Npc", "test_boar", {3, 4}, 2);
  // The centre is 5 away and the body has radius 2, so a circle of 3 ends exactly at its edge, and
  // touching does not count.
  EXPECT_EQ(map.EnumerateFCCount({0, 0}, 3), 0) << "they only touch";
  EXPECT_EQ(map.EnumerateFCCount({0, 0}, 3.01), 1);
  EXPECT_EQ(map.EnumerateFCCount({3, 5.9}, 0), 1);
  EXPECT_EQ(map.EnumerateFCCount({3, 6.1}, 0), 0);
}

TEST_F(FieldMapRange, TheNearestIsTheFirstOfTheNearest) {
  FieldObject& west = Add("Npc", "test_boar", {-4, 0});
  FieldObject& east = Add("Npc", "test_boar", {4, 0});
  FieldObject& far = Add("Npc", "test_slime", {8, 0});
  // West and east are both 4 away; the tie goes to west, which was added first and also has the
  // lower X.
  EXPECT_EQ(map.SelectNearestObject({0, 0}, 20), &west);
  EXPECT_EQ(map.SelectNearestObject({0, 0}, 20, {}, {west.Handle()}), &east);
  EXPECT_EQ(map.SelectNearestObject({0, 0}, 20, [](FieldObject& fo) { return fo.ClassName() == "test_slime"; }), &far);
  EXPECT_FALSE(map.SelectNearestObject({0, 0}, 20, [](FieldObject&) { return false; }));
}

TEST_F(FieldMapRange, FreePlacesLieAroundTheWantedOne) {
  FieldMoveInfo moves(map);
  EXPECT_EQ(moves.GetNearestPossibleDest({5, 5}), Vec2(5, 5));
  moves.SetDest(1, {5, 5});
  EXPECT_EQ(moves.GetNearestPossibleDest({5, 5}), Vec2(6.4, 5));
  FieldObject& boar = Add("Npc", "test_boar", {6.4, 5});
  const Vec2 next = moves.GetNearestPossibleDest({5, 5});
  // With the wanted place and the one 1.4 to its right both taken, the search turns 60 degrees on
  // the same circle: 5 + 1.4 * 0.5 = 5.7.
  EXPECT_NEAR(next.X, 5.7, 1e-6);
  EXPECT_NEAR(next.Y, 5 + 1.4 * std::sqrt(0.75), 1e-6);
  boar.Set("Radius", 10);
  // The boar now covers the places around the wanted one, so the search falls back to the wanted
  // point itself, although that is occupied too.
  EXPECT_EQ(moves.GetNearestPossibleDest({5, 5}), Vec2(5, 5)) << "nothing is free";
  EXPECT_EQ(map.GetOccupyingObjectAt({5, 5}), &boar);
  EXPECT_FALSE(map.GetOccupyingObjectAt({500, 5}));
}
