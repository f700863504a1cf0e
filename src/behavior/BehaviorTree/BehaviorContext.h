// The data about the present pass that a tree's nodes and tasks get.
#pragma once

#include "base/Enum.h"
#include "behavior/BehaviorTree/Fwd.h"
#include "behavior/BehaviorTree/IBehavior.h"

namespace BehaviorTree {

ENUM(ReturnCode, int32_t,
     Invalid = 0,  // not run yet, or reset
     Failure = 1, Success = 2,
     Running = 3);  // wants to be run again

// A node that changes something for those below it passes on a copy of its own.
struct BehaviorContext {
  Ptr<BTObject> BT = nullptr;
  Ptr<Task> Caller = nullptr;  // the leaf whose task function runs
  BehaviorOwner Owner = {};
  double DeltaTime = 0;    // seconds since the tree's pass before
  bool Abort = false;      // end what is running instead of going on with it
  uint8_t Expansions = 0;  // links above this node that replaced themselves in this pass

  // The blackboard of BT.
  Ptr<IES::IESObject> Table() const;
};

}  // namespace BehaviorTree
