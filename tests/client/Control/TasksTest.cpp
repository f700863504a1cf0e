#include <gtest/gtest.h>

#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/Movement.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/WorldClock.h"
#include "client/World/Follower.h"
#include "data/IES/IESObject.h"
#include "rules/GameCommon/Company.h"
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
    tree.ResetState();
    tree.Behave(&owner, 0.1);
    return tree.LastResult;
  }
  template <class Owner>
  ReturnCode Do(Owner& owner, const char* task, const char* args = "") {
    return Pass(*Tree(task, args), owner);
  }
  // How near the pet comes to its owner while it follows him for so many frames.
  double Follow(Follower& pet, const char* distance, int frames) {
    double nearest = 100;
    for (int i = 0; i < frames; ++i) {
      Do(pet, "OwnerTracking", distance);
      Do(pet, "SpeedControlAfterCheckTargetDistance");
      Run(0.02);
      nearest = std::min(nearest, pet.Position().DistanceTo(Player().Position()));
    }
    return nearest;
  }
};

TEST(Tasks, OfAnyTree) {
  Tasks field;
  FieldObject& player = field.Player();
  EXPECT_EQ(field.Do(player, "GetPropertyBool", "X"), Failure);
  EXPECT_EQ(field.Do(player, "GetPropertyBool", "X, false"), Success);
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
  field.client.Clock->Advance(2);
  EXPECT_EQ(field.Pass(*wait, player), Running);
  field.client.Clock->Advance(0.1);
  EXPECT_EQ(field.Pass(*wait, player), Success);
}

TEST(Tasks, APetIsSeenWhereItWasWhileItsZoneIsLeft) {
  Tasks field;
  const auto pet = *field.client.Followers().Find(20);
  field.client.ClearFollowers();
  EXPECT_LT(pet->Position().DistanceTo({2, 0}), 0.01);
}

TEST(Tasks, APetFollowsItsOwner) {
  Tasks field;
  Follower& pet = field.Pet();
  field.Player().LookDir({0, 1});
  EXPECT_EQ(field.Do(pet, "CheckDistanceAsOwner", "1"), Success);
  EXPECT_EQ(field.Do(pet, "CheckDistanceAsOwner", "2"), Failure);
  EXPECT_EQ(field.Do(pet, "OwnerTracking", "3"), Success);
  EXPECT_LT(pet.MoveDestination().DistanceTo({0, -3}), 0.01);
  field.client.AddFollower({EIdspace::Companion, pet.BaseClass, 21, 1, {2, -2}, {}});
  Follower& second = *field.client.GetFollower(21);
  EXPECT_EQ(field.Do(second, "OwnerTracking", "3"), Success);
  EXPECT_GT(second.MoveDestination().DistanceTo({0, -3}), 2);  // beside the first
  EXPECT_EQ(field.Do(pet, "IsOwnerMoveAndOwnerTracking"), Success);
  field.Player().Position({0, 1});
  EXPECT_EQ(field.Do(pet, "OwnerTracking", "3"), Success);  // not so soon again
  EXPECT_LT(pet.MoveDestination().DistanceTo({0, -3}), 0.01);
  field.Player().Position({20, 0});
  EXPECT_EQ(field.Do(pet, "OwnerTracking"), Failure);
  EXPECT_LT(pet.Position().DistanceTo({20, 0}), 2);
  EXPECT_GT(pet.Position().DistanceTo({20, 0}), 0.9) << "inside its owner";

  // It waits for the end of its stroll, and one second more.
  EXPECT_EQ(field.Do(pet, "SetRandomMoveDest", "5"), Success);
  EXPECT_LT(pet.MoveDestination().DistanceTo({20, 0}), 5.01);
  EXPECT_GT(pet.MoveDestination().DistanceTo({20, 0}), 0.9) << "inside its owner";
  field.table.Set("WaitForSeconds", 3);
  const auto wait = field.Tree("WaitForSeconds_Pet", "1");
  EXPECT_EQ(field.Pass(*wait, pet), Running);
  field.client.Clock->Advance(3.9);
  EXPECT_EQ(field.Pass(*wait, pet), Running);
  field.Do(pet, "CancelWaitForSeconds_Pet");
  EXPECT_EQ(field.Pass(*wait, pet), Failure);

  EXPECT_EQ(field.Do(pet, "IsPetOwnerDead"), Failure);
  field.Player().ActionFSM->ChangeState(ACTIONFSMSTATE::DEAD);
  EXPECT_EQ(field.Do(pet, "IsPetOwnerDead"), Success);
}

TEST(Tasks, PetsStepAsideWhereTheyHideSomebody) {
  Tasks field;
  field.tables.Add(R"(<idspace id="StaticNpc"><class ClassId="1" ClassName="Smith" Radius="1.6"/></idspace>)");
  Follower& pet = field.Pet();
  EXPECT_EQ(field.Do(pet, "StepAside"), Failure);
  field.Enter(Tests::Info(EIdspace::StaticNpc, 5, 1, {2, 0}));  // where the pet rests
  field.client.AddFollower({EIdspace::Companion, pet.BaseClass, 21, 1, {2, 0}, {}});
  Follower& second = *field.client.GetFollower(21);
  for (Follower* each : {&pet, &second}) {
    EXPECT_EQ(field.Do(*each, "StepAside"), Success);
    EXPECT_GT(each->MoveDestination().DistanceTo({2, 0}), 0.8);
    EXPECT_GT(each->MoveDestination().DistanceTo({0, 0}), 0.8);
    EXPECT_EQ(field.Do(*each, "StepAside"), Failure) << "it is on its way";
  }
  EXPECT_GT(pet.MoveDestination().DistanceTo(second.MoveDestination()), 0.8);
}

TEST(Tasks, PetsWalkRoundWhoeverStandsInTheirWay) {
  Tasks field;
  field.tables.Add(R"(<idspace id="StaticNpc"><class ClassId="1" ClassName="Smith" Radius="1.6"/></idspace>)");
  Follower& pet = field.Pet();  // at (2, 0)
  field.Player().LookDir({1, 0});
  const Vec2 smith{-1, -0.3};
  field.Enter(Tests::Info(EIdspace::StaticNpc, 5, 1, smith));
  EXPECT_EQ(field.Do(pet, "OwnerTracking", "5"), Success);
  EXPECT_GT(pet.MoveDestination().DistanceTo(smith), 1.2);
  EXPECT_GT(pet.MoveDestination().X, -2) << "not yet at its place";
}

TEST(Tasks, PetsWalkRoundTheirOwnerWhoStands) {
  Tasks field;
  Follower& pet = field.Pet();  // at (2, 0)
  field.Player().LookDir({1, 0});
  const double nearest = field.Follow(pet, "3", 200);
  EXPECT_LT(pet.Position().X, -1);
  EXPECT_GT(nearest, 0.8);
}

TEST(Tasks, PetsLetTheirOwnerPass) {
  Tasks field;
  Follower& pet = field.Pet();  // at (2, 0)
  ASSERT_TRUE(field.client.Movement->GoTo({Vec2(20, 0), 0}, false));
  const double nearest = field.Follow(pet, "1.4", 100);
  EXPECT_GT(field.Player().Position().X, 5);
  EXPECT_LT(pet.Position().X, field.Player().Position().X) << "it follows again";
  EXPECT_GT(nearest, 0.7);
}

TEST(Tasks, PetsMakeRoomForWhoRunsUpFromBehind) {
  Tasks field;
  Follower& pet = field.Pet();  // at (2, 0)
  FieldObject& partner = field.Enter(Tests::Info(EIdspace::Npc, 5, 1, {1, 0.2}));
  partner.LookDir({1, 0});
  partner.LastProcessed.state = 1;
  field.Player().Position({6, 0});
  field.Player().LookDir({1, 0});
  field.Player().LastProcessed.state = 1;
  EXPECT_EQ(field.Do(pet, "OwnerTracking", "1.4"), Success);
  EXPECT_GT(pet.MoveDestination().X, 4) << "it follows all the same";
  EXPECT_LT(pet.MoveDestination().Y, -0.8);
}

// Whom he leads along and who fights at his side have their own ways behind him.
TEST(Tasks, PetsWalkBesideWhoGoesAlongWithTheirOwner) {
  for (int way = 0; way < 360; way += 45) {
    SCOPED_TRACE(way);
    Tasks field;
    Follower& pet = field.Pet();
    field.client.AddFollower({EIdspace::Companion, pet.BaseClass, 21, 1, {2, -2}, {}});
    Follower& second = *field.client.GetFollower(21);
    FieldObject &led = field.Enter(Tests::Info(EIdspace::Npc, 5, 1, {0, 0})),
                &fellow = field.Enter(Tests::Info(EIdspace::Npc, 6, 1, {0, 0}));
    const Vec2 look = Vec2(1, 0).RotateAngle(way);
    for (FieldObject* each : {&led, &fellow}) each->LastProcessed.state = 1;
    ASSERT_TRUE(field.client.Movement->GoTo({look * 40, 0}, false));
    for (int frame = 0; frame < 350; ++frame) {
      const Vec2 place = field.Player().Position();
      for (FieldObject* each : {&led, &fellow}) each->LookDir(look);
      led.Position(place - look * 3);
      fellow.Position(place - look.RotateAngle(20) * 4);
      for (Follower* each : {&pet, &second}) {
        field.Do(*each, "OwnerTracking", "1.4");
        field.Do(*each, "SpeedControlAfterCheckTargetDistance");
      }
      field.Run(0.02);
      if (frame < 150) continue;
      for (const Follower* each : {&pet, &second}) {
        ASSERT_LT(each->Position().DistanceTo(place), 7) << "it stays behind";
        for (const FieldObject* other : {&led, &fellow}) ASSERT_GT(each->Position().DistanceTo(other->Position()), 0.9) << frame;
      }
      ASSERT_GT(pet.Position().DistanceTo(second.Position()), 0.9) << frame;
    }
  }
}

// With its whole tree, from wherever it is when its owner stops to talk.
TEST(Tasks, PetsEndUpInNobodysWay) {
  for (int i = 0; i < 100; ++i) {
    SCOPED_TRACE(i);
    Tasks field;
    field.tables.Add(R"(<idspace id="StaticNpc"><class ClassId="1" ClassName="Smith" Radius="1.6"/></idspace>)");
    field.Enter(Tests::Info(EIdspace::StaticNpc, 5, 1, {1.1, 1.1}));
    field.Player().LookDir({1, 1});
    Follower& pet = field.Pet();
    pet.Navigator->SetPosition(Vec2(i % 2 ? 1.5 : 3, 0).RotateAngle(i * 15));
    field.Enter(Tests::Info(EIdspace::Npc, 6, 1, Vec2(1.5 + i % 5 * 0.6, 0).RotateAngle(i * 37)));
    field.client.AddFollower({EIdspace::Companion, pet.BaseClass, 21, 1, Vec2(1.5 + i % 3 * 0.7, 0).RotateAngle(i * 101), {}});
    const auto tree = BehaviorTree::BTLoader{&BehaviorLib::ClientBehaviorLib}.LoadBTObject(
        Format("{0}/content/clientlib/load_when_boot/client_bt/pet.xml", ProjectDir));
    tree->DataTable(&field.table);
    for (int frame = 0; frame < 700; ++frame) {
      field.Pass(*tree, pet);
      field.Run(0.01);
    }
    EXPECT_FALSE(CompanyOf(field.Player(), pet.Handle).IsInTheWay(pet.Position())) << pet.Position().X << " " << pet.Position().Y;
  }
}

TEST(Tasks, ThePlayersInputKeepsTheAutomationOut) {
  Tasks field;
  FieldObject& player = field.Player();
  EXPECT_EQ(field.Do(player, "CheckPlayerInput"), Success);
  field.client.AutoPlay->Mode(PlayerAutoMode::AutoCombat);
  EXPECT_EQ(field.Do(player, "CheckPlayerInput"), Failure);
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
