// The tasks that the client's behaviour trees may call, besides those on their blackboards. Each registers itself where
// it is written:
//
//   CLIENT_TASK(FieldObject, IsOwnerDead) {  // owner, args, resuming, ctx
//     return When(!owner.IsAlive());
//   }
//
// The tree belongs to the player, a FieldObject, or to a companion, a Follower. In the other's tree a task fails.
#pragma once

#include "behavior/BehaviorTree/TaskLibrary.h"
#include "client/Fwd.h"

namespace BehaviorLib {

extern constinit BehaviorTree::TaskLibrary ClientBehaviorLib;

using BehaviorTree::BehaviorContext;
using BehaviorTree::ReturnCode;
using BehaviorTree::TaskArguments;
using ClientLib::FieldObject;
using ClientLib::Follower;
using enum BehaviorTree::ReturnCode;

template <class Owner, ReturnCode (*task)(Owner&, TaskArguments, bool, const BehaviorContext&)>
ReturnCode CallFor(const BehaviorContext& ctx, TaskArguments args, bool resuming) {
  const auto owner = ctx.Owner.As<Owner>();
  return owner ? task(*owner, args, resuming, ctx) : Failure;
}

#define CLIENT_TASK(OwnerType, Function)                                                                                             \
  static ReturnCode Function(OwnerType& owner, TaskArguments args, bool resuming, const BehaviorContext& ctx);                       \
  static constexpr ::BehaviorTree::TaskFunction Function##_Task{.Name = #Function, .Call = CallFor<OwnerType, Function>};            \
  static const ::BehaviorTree::TaskRegistration Function##_Registration{ClientBehaviorLib, Function##_Task};                         \
  static ReturnCode Function([[maybe_unused]] OwnerType& owner, [[maybe_unused]] TaskArguments args, [[maybe_unused]] bool resuming, \
                             [[maybe_unused]] const BehaviorContext& ctx)

inline ReturnCode When(bool condition) { return condition ? Success : Failure; }

}  // namespace BehaviorLib
