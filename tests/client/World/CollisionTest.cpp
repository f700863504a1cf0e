/*
 * Checks how the player collides with the fixed circles and boxes of a field and is pushed free of
 * them. Test works out whether two objects touch and by which vector they would part;
 * UpdateCollider applies this to the player against the colliders around. Reversed colliders work
 * the other way round and keep the player inside. The first tests call Test directly, the later
 * ones let UpdateCollider or whole frames move the player.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "client/Control/Movement.h"
#include "client/World/ObjectUpdate.h"
#include "tests/client/Meadow.h"

namespace ClientLib {
namespace {

using GameCommon::ACTIONFSMSTATE;
using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;

// ColliderRadius takes precedence over Radius, as Pond shows with 3 against 1. Thread has no
// height and Ghost an unknown type; neither may ever be hit.
struct CollisionTest : testing::Test {
  Tests::Meadow field{R"(<idspace id="StaticNpc">
      <class ClassId="1" ClassName="Rock" ColliderType="Circle" Radius="1"/>
      <class ClassId="2" ClassName="Pond" ColliderType="Circle" Radius="1" ColliderRadius="3"/>
      <class ClassId="3" ClassName="Arena" ColliderType="Circle" ColliderRadius="5" Reversal="true"/>
      <class ClassId="4" ClassName="Wall" ColliderType="Obb" ColliderWidth="4" ColliderHeight="2"/>
      <class ClassId="5" ClassName="Room" ColliderType="Obb" ColliderWidth="8" ColliderHeight="8" Reversal="true"/>
      <class ClassId="6" ClassName="Thread" ColliderType="Obb" ColliderWidth="4"/>
      <class ClassId="7" ClassName="Ghost" ColliderType="Mist" Radius="9"/>
    </idspace>)"};

  // The handle follows from the class (Wall is 14), so adding a class again uses the same handle
  // again.
  FieldObject& Add(int32_t classId, Vec2 at = {}, Vec2 look = {1, 0}) {
    auto info = Info(EIdspace::StaticNpc, 10 + classId, 0, at);
    info.classid = classId;
    info.lookInfo->lookX = static_cast<float>(look.X);
    info.lookInfo->lookY = static_cast<float>(look.Y);
    return field.Enter(info);
  }
};

TEST_F(CollisionTest, HowThePlayerComesFree) {
  const struct {
    int32_t classId;
    Vec2 player;  // its radius is 0.5
    bool isHit;
    // For a circle the depth is the sum of the radii less the distance: Rock at distance 1 gives 1
    // + 0.5 - 1 = 0.5. Merely touching at 1.5 is no hit. Inside Arena the limit is 5 - 0.5 = 4.5,
    // where a hit has no depth yet. There the vector points outwards, so it has to be subtracted
    // to bring the player back.
    Vec2 depth;
  } cases[] = {
      {1, {1.5, 0}, false, {}},
      {1, {0, -1}, true, {0, -0.5}},
      {1, {}, true, {0.5, 0}},  // without a direction along X
      {2, {0, 3}, true, {0, 0.5}},
      {3, {4.4, 0}, false, {}},
      {3, {4.5, 0}, true, {}},
      {3, {5, 0}, true, {0.5, 0}},
      {4, {2.4, 0}, true, {0.1, 0}},
      {4, {0, -1.2}, true, {0, -0.3}},
      {4, {0, 1.6}, false, {}},
      {6, {}, false, {}},
      {7, {}, false, {}},
  };
  for (const auto& c : cases) {
    FieldObject& collider = Add(c.classId);
    field.Player().Position(c.player);
    const auto [depth, isHit] = field.Player().Test(collider, collider.Collider().IsReversal);
    EXPECT_EQ(isHit, c.isHit) << collider.ClassName().c_str() << c.player.ToString().c_str();
    EXPECT_LT(depth.DistanceTo(c.depth), 1e-5) << collider.ClassName().c_str() << c.player.ToString().c_str() << ": "
                                               << depth.ToString().c_str();
  }
  field.Player().Position({2.4, 0});
  EXPECT_LT(Add(4).Test(field.Player(), false).depth.DistanceTo({-0.1, 0}), 1e-5);  // how the wall would come free
  FieldObject& room = Add(5);
  field.Player().Position({3.8, 0});
  // The room reaches to 4, and 3.8 + 0.5 sticks out by 0.3. With the roles swapped the sign is
  // swapped as well.
  EXPECT_LT(room.Test(field.Player(), true).depth.DistanceTo({-0.3, 0}), 1e-5);
}

TEST_F(CollisionTest, ABoxIsBuiltWhenItIsFirstTouched) {
  FieldObject& wall = Add(4, {0, 0}, {});
  field.Player().Position({0, 1.8});
  EXPECT_FALSE(field.Player().Test(wall, false).collided);  // it looks nowhere yet
  wall.LookDir({0, -1});
  EXPECT_TRUE(field.Player().Test(wall, false).collided);  // across now
  wall.LookDir({1, 0});
  wall.Position({2, 0});
  // The box stays as it was at the first touch. Built anew at (2, 0) and looking along X, it would
  // reach only 1 + 0.5 up along Y and miss the player at 1.8.
  EXPECT_TRUE(field.Player().Test(wall, false).collided);
}

TEST_F(CollisionTest, ThePlayerIsPushedOutEachFrame) {
  Add(1, {10, 0});
  Add(2, {10, 4});
  field.Player().MoveTo({10, 1});
  field.SayAction(1, ACTIONFSMSTATE::KNOCKBACK);
  UpdateCollider(field.client);
  // Rock pushes up by 0.5 and Pond down by 0.5. Both are measured from the same position and then
  // added; pushing one after the other would leave the player elsewhere.
  EXPECT_LT(field.Player().Position().DistanceTo({10, 1}), 1e-5);  // as much from below as from above
  field.Player().MoveTo({10, -1});
  UpdateCollider(field.client);
  EXPECT_LT(field.Player().Position().DistanceTo({10, -1.5}), 1e-5);
  field.Run(0.01);
  EXPECT_LT(field.Player().Position().DistanceTo({10, -1.5}), 0.01);  // the agent has come along
}

TEST_F(CollisionTest, ByTheStickThePlayerSlidesAlong) {
  Add(4, {10, 0});
  field.client.ZoneId(7);
  field.client.LastSyncZoneIdOfPlayer = 7;
  field.Player().MoveTo({9, -1.5});
  for (int frames = 0; frames < 40; ++frames) {
    field.client.Movement->Steer({1, 1});  // as a held stick does in each frame
    field.Run(0.01);
  }
  // In 40 frames of 0.01 seconds, at speed 5, the X part of the diagonal makes about 1.41, while
  // the wall's lower edge takes away the Y part.
  EXPECT_NEAR(field.Player().Position().X, 9 + 0.4 * 5 * std::sqrt(0.5), 0.15);
  EXPECT_NEAR(field.Player().Position().Y, -1.5, 0.05);
}

TEST_F(CollisionTest, WhoLeavesAnArenaFarBehindIsFree) {
  Add(3, {10, 0});
  field.Player().MoveTo({15, 0});
  UpdateCollider(field.client);
  EXPECT_LT(field.Player().Position().DistanceTo({14.5, 0}), 1e-5);
  // At 6 from the centre the player's circle is wholly outside the radius of 5, and nothing pulls
  // the player back.
  field.Player().MoveTo({16, 0});
  UpdateCollider(field.client);
  EXPECT_EQ(field.Player().Position(), Vec2(16, 0));
}

}  // namespace
}  // namespace ClientLib
