// The wolf of a fight with a tree, or with one of its tasks:
//
//   Mind mind;
//   mind.Think("<Sequence><Task func='IsDead'/></Sequence>");
//   mind.Run(5);
//   auto walk = mind.Task("WalkToGivenPos", "5,0,0,0,0");
//   EXPECT_EQ(walk(), Running);
#pragma once

#include "base/Format.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "behavior/BehaviorTree/Task.h"
#include "data/IES/IESObject.h"
#include "tests/support/Fight.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Ai/Walks.h"

namespace Tests {

using BehaviorTree::ReturnCode;
using enum BehaviorTree::ReturnCode;

// A task between the passes of its tree.
struct RunningTask {
  ZoneServerLib::FieldObject& npc;
  Ref<BehaviorTree::BTObject> tree = Ref<BehaviorTree::BTObject>::New();
  Ref<BehaviorTree::Task> node;

  RunningTask(ZoneServerLib::FieldObject& fo, std::string_view name, std::string_view args)
      : npc(fo), node(Ref<BehaviorTree::Task>::New(BehaviorLib::BehaviorLibrary::Library.Get(Sym(name)), args)) {
    tree->DataTable(fo.IES());
  }
  ReturnCode operator()() {
    return node->LastResult = node->Behave({.BT = tree.get(), .Owner = Ptr<ZoneServerLib::FieldObject>(&npc), .DeltaTime = 0.2});
  }
};

struct Mind : Fight {
  ZoneServerLib::AI::Component::FocBTHost& Host = *Wolf.BTHost();

  // The wolf is past its BORN state, and has its GenPos.
  explicit Mind(double roll = 0.5) : Fight(roll) {
    Run(0.3);
    PathFinder::NavigationPoint place;
    Map->CalcNearNavPoint({Wolf.Position(), 0}, place);
    Wolf.Set("GenPos3dX", place.Point.X);
    Wolf.Set("GenPos3dY", place.Point.Y);
    Wolf.Set("GenPos3dZ", place.Point.Z);
    Wolf.Set("GenPosPolyId", place.PolyId);
    Wolf.Set("GenAngle", 90);
  }

  static void Register(std::string_view name, std::string_view nodes) {
    BehaviorTree::BTObjectManager::ParseFromString(Format("<BTObject Name='{0}'>{1}</BTObject>", name, nodes), name,
                                                   BehaviorLib::BehaviorLibrary::Library);
  }
  void Think(std::string_view nodes) {
    Register("mind_test", nodes);
    Host.SetBehavior("mind_test");
  }
  RunningTask Task(std::string_view name, std::string_view args = "") { return {Wolf, name, args}; }
  // Repeats the task until it has ended.
  ReturnCode Finish(RunningTask& task, double seconds = 10) {
    ReturnCode result = ReturnCode::Running;
    for (double time = 0; time < seconds && result == ReturnCode::Running; time += 0.3) {
      Run(0.3);
      result = task();
    }
    return result;
  }
};

}  // namespace Tests
