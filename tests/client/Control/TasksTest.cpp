/*
 * Runs the client's behavior tree tasks one at a time, on the player or on a pet, and then whole
 * trees of the sample world. The fixture adds a follower with handle 20 at (2, 0), whose owner is
 * the player. Tree wraps one task and its arguments into a parsed tree, Pass lets a tree act once
 * and returns its result, and Do joins the two. Trees built by Tree share the fixture's table,
 * through which one task can leave values for the next.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/Movement.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/WorldClock.h"
#include "client/World/Follower.h"
#include "data/IES/IESObject.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/client/Meadow.h"

namespace ClientLib {
namespace {

using BehaviorTree::ReturnCode;
using enum BehaviorTree::ReturnCode;
using GameCommon::ACTIONFSMSTATE;
using GameCommon::EIdspace;
using Util::Vec2;

struct Tasks : Tests::Meadow {
  IES::IESObject table;

  Tasks()
      : Meadow{R"(<idspace id="Companion"><class ClassId="1" ClassName="Dog" ActorPreset="Small"/></idspace>)",
               R"(<idspace id="ActorPresetList"><class ClassId="1" ClassName="Small" Animator="S"/></idspace>)"} {
    client.AddFollower({EIdspace::Companion, IES::IESTableManager::GetClass("Companion", 1), 20, 1, {2, 0}, {}});
  }
  Follower& Pet() { return *client.GetFollower(20); }
  // A tree of one task, and its results in a row.
  Ref<BehaviorTree::BTObject> Tree(const char* task, const char* args = "") {
    const auto tree = BehaviorTree::BTLoader{&BehaviorLib::ClientBehaviorLib}.ParseBTObject(
        Format("<BTObject><Task func='{0}' arg='{1}'/></BTObject>", task, args));
    tree->DataTable(&table);
    return tree;
  }
  template <class Owner>
  static ReturnCode Pass(BehaviorTree::BTObject& tree, Owner& owner) {
    // The state is reset before each pass, yet a wait goes on from where it was: its start is not
    // lost by this.
    tree.ResetState();
    tree.Behave(&owner, 0.1);
    return tree.LastResult;
  }
  template <class Owner>
  ReturnCode Do(Owner& owner, const char* task, const char* args = "") {
    // The tree is gone once Pass has returned. A wait needs the same tree again, so the tests of
    // waiting hold one from Tree.
    return Pass(*Tree(task, args), owner);
  }
};

TEST(Tasks, OfAnyTree) {
  Tasks field;
  FieldObject& player = field.Player();
  EXPECT_EQ(field.Do(player, "GetPropertyBool", "X"), Failure);
  // The second argument is the value expected, so an X that was never set passes for false.
  EXPECT_EQ(field.Do(player, "GetPropertyBool", "X, false"), Success);
  // Without a third argument the setters end in Failure, and with 0 in Success.
  EXPECT_EQ(field.Do(player, "SetProperty", "X, true"), Failure);
  EXPECT_EQ(field.Do(player, "SetProperty", "X, true, 0"), Success);
  EXPECT_EQ(field.Do(player, "GetPropertyBool", "X"), Success);
  EXPECT_EQ(field.Do(player, "SetStringNull", "$X"), Failure);
  EXPECT_EQ(field.Do(player, "SetStringNull", "$X, 0"), Success);
  EXPECT_EQ(field.table.GetString("X"), "");
  EXPECT_EQ(field.Do(player, "IsLowerThan", "1, 2"), Success);
  EXPECT_EQ(field.Do(player, "OwnerTracking"), Failure);  // the player is no pet

  const auto wait = field.Tree("WaitForSeconds", "2");
  EXPECT_EQ(field.Pass(*wait, player), Running);
  // The two seconds have to be exceeded: at exactly 2 the wait still runs, and 2.1 ends it.
  field.client.Clock->Advance(2);
  EXPECT_EQ(field.Pass(*wait, player), Running);
  field.client.Clock->Advance(0.1);
  EXPECT_EQ(field.Pass(*wait, player), Success);
}

TEST(Tasks, APetIsSeenWhereItWasWhileItsZoneIsLeft) {
  Tasks field;
  // A copy of the list's entry, so that the pet can still be asked after the list is cleared.
  const auto pet = *field.client.Followers().Find(20);
  field.client.ClearFollowers();
  EXPECT_LT(pet->Position().DistanceTo({2, 0}), 0.01);
}

TEST(Tasks, APetFollowsItsOwner) {
  Tasks field;
  Follower& pet = field.Pet();
  field.Player().LookDir({1, 0});
  // The pet is 2 away, which is farther than 1 but not farther than 2.
  EXPECT_EQ(field.Do(pet, "CheckDistanceAsOwner", "1"), Success);
  EXPECT_EQ(field.Do(pet, "CheckDistanceAsOwner", "2"), Failure);
  // The owner looks along x from the origin, so 3 behind it is (-3, 0).
  EXPECT_EQ(field.Do(pet, "OwnerTracking", "3"), Success);
  EXPECT_LT(pet.MoveDestination().DistanceTo({-3, 0}), 0.01);
  EXPECT_EQ(field.Do(pet, "IsOwnerMoveAndOwnerTracking"), Success);
  field.Player().Position({1, 0});
  EXPECT_EQ(field.Do(pet, "OwnerTracking", "3"), Success);  // not so soon again
  EXPECT_LT(pet.MoveDestination().DistanceTo({-3, 0}), 0.01);
  // Left this far behind, the pet is not sent walking but set down at its owner, and the task
  // reports Failure.
  field.Player().Position({20, 0});
  EXPECT_EQ(field.Do(pet, "OwnerTracking"), Failure);
  EXPECT_LT(pet.Position().DistanceTo({20, 0}), 0.01);

  // It waits for the end of its stroll, and one second more.
  EXPECT_EQ(field.Do(pet, "SetRandomMoveDest", "5"), Success);
  EXPECT_LT(pet.MoveDestination().DistanceTo({20, 0}), 5.01);
  // 3 from the table and 1 from the argument make 4 seconds, so 3.9 is still too short.
  field.table.Set("WaitForSeconds", 3);
  const auto wait = field.Tree("WaitForSeconds_Pet", "1");
  EXPECT_EQ(field.Pass(*wait, pet), Running);
  field.client.Clock->Advance(3.9);
  EXPECT_EQ(field.Pass(*wait, pet), Running);
  // The cancelling task runs in a tree of its own and still ends the wait, so the wait cannot be
  // known to its own tree alone.
  field.Do(pet, "CancelWaitForSeconds_Pet");
  EXPECT_EQ(field.Pass(*wait, pet), Failure);

  EXPECT_EQ(field.Do(pet, "IsPetOwnerDead"), Failure);
  field.Player().ActionFSM->ChangeState(ACTIONFSMSTATE::DEAD);
  EXPECT_EQ(field.Do(pet, "IsPetOwnerDead"), Success);
}

// With the trees of the sample world, from the moment in which they come up within him.
TEST(Tasks, PetsLeaveTheirOwnersBodyAndEachOther) {
  Tasks field;
  struct Mind {
    Follower& pet;
    Ref<BehaviorTree::BTObject> tree;
    // Each pet has its own table, since two trees writing into one would overwrite each other's
    // values.
    Ref<IES::IESObject> table = Ref<IES::IESObject>::New();
  };
  field.Player().LookDir({1, 0});
  std::vector<Mind> pets;
  for (const char* name : {"pet", "kupole"}) {
    const int32_t handle = 30 + static_cast<int32_t>(pets.size());
    field.client.AddFollower({EIdspace::Companion, field.Pet().BaseClass, handle, 1, field.Player().Position(), {}});
    const Str file = Format("{0}/content/clientlib/load_when_boot/client_bt/{1}.xml", ProjectDir, name);
    const auto tree = BehaviorTree::BTLoader{&BehaviorLib::ClientBehaviorLib}.LoadBTObject(file);
    pets.push_back({*field.client.GetFollower(handle), tree});
    // Comes after push_back, because the table is made by Mind's initializer when the entry is
    // built.
    pets.back().tree->DataTable(pets.back().table);
  }
  const auto run = [&](double seconds) {
    // 50 frames of 0.02 seconds make one second, so run(2) takes 100 frames. In each, the pets
    // decide before the world moves on.
    for (int frame = 0; frame < seconds * 50; ++frame) {
      for (const Mind& each : pets) field.Pass(*each.tree, each.pet);
      field.Run(0.02);
    }
  };
  const auto areApart = [&] {
    const Vec2 owner = field.Player().Position(), first = pets[0].pet.Position(), second = pets[1].pet.Position();
    // The smaller of the two distances speaks for both pets.
    EXPECT_GT(std::min(first.DistanceTo(owner), second.DistanceTo(owner)), 0.9);
    EXPECT_GT(first.DistanceTo(second), 0.9);
  };
  run(2);
  areApart();
  ASSERT_TRUE(field.client.Movement->GoTo({Vec2(20, 5), 0}, false));
  run(7);
  // The way is about 20.6 long. Checked first, so that the pets are measured around an owner who
  // has arrived.
  ASSERT_LT(field.Player().Position().DistanceTo({20, 5}), 0.5);
  areApart();
}

TEST(Tasks, ThePlayersInputKeepsTheAutomationOut) {
  Tasks field;
  FieldObject& player = field.Player();
  // Success means that the automation has to keep out, which is also the answer while no automatic
  // mode is on.
  EXPECT_EQ(field.Do(player, "CheckPlayerInput"), Success);
  field.client.AutoPlay->Mode(PlayerAutoMode::AutoCombat);
  EXPECT_EQ(field.Do(player, "CheckPlayerInput"), Failure);
  // Fresh input turns the answer back to Success and moves the centre of the automatic mode to the
  // player. With a walk under way, the centre is its destination, (5, 5), before the player gets
  // there.
  field.client.VirtualPlayerInput->SetPlayerInputTimestamp(field.client.Clock->Now());
  player.Position({3, 0});
  EXPECT_EQ(field.Do(player, "CheckPlayerInput"), Success);
  EXPECT_EQ(field.client.AutoPlay->Center(), Vec2(3, 0));
  ASSERT_TRUE(field.client.Movement->GoTo({Vec2(5, 5), 0}, false));
  EXPECT_EQ(field.Do(player, "CheckPlayerInput"), Success);
  EXPECT_EQ(field.client.AutoPlay->Center(), Vec2(5, 5));
}

}  // namespace
}  // namespace ClientLib
