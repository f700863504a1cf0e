// The tasks that the trees of NPCs call by name:
//
//   NPC_TASK(IsInRangeFromGenPos, CONDITION("파악.거리"), .Arguments = {{kReal, "Range"}}) {  // npc, args, resuming, ctx
//     if (args.empty()) return Failure;
//     return When(npc.IsInRange(GenPos(npc).Point2D(), args[0].Get() + npc.Radius()));
//   }
//
// A task gives Failure where something that it needs is missing, such as a target. An error that
// leaves a task, such as one of a missing argument, ends the NPC's tree. What has to outlive
// a call goes to the NPC's properties, which are the tree's blackboard, too. Functions that
// are handed to others and called later take copies and handles with them, never the context.
#pragma once

#include "behavior/BehaviorTree/TaskLibrary.h"
#include "foundation/Util/Range.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"

namespace BehaviorLib::BehaviorLibrary {

using BehaviorTree::BehaviorContext;
using BehaviorTree::ReturnCode;
using BehaviorTree::TaskArguments;
using PathFinder::NavigationPoint;
using Util::Vec2;
using ZoneServerLib::FieldObject;
using ZoneServerLib::SkillInstance;
using enum BehaviorTree::ReturnCode;

extern constinit BehaviorTree::TaskLibrary Library;

using NpcTask = ReturnCode (*)(FieldObject& npc, TaskArguments args, bool resuming, const BehaviorContext& ctx);

// Without an NPC every task fails.
template <NpcTask task>
ReturnCode CallTask(const BehaviorContext& ctx, TaskArguments args, bool resuming) {
  const auto npc = ctx.Owner.As<FieldObject>();
  return npc ? task(*npc, args, resuming, ctx) : Failure;
}

#define NPC_TASK(Function, ...)                                                                                                            \
  static ReturnCode Function(FieldObject& npc, TaskArguments args, bool resuming, const BehaviorContext& ctx);                             \
  static constexpr ::BehaviorTree::TaskFunction Function##_Task{.Name = #Function, .Call = CallTask<Function> __VA_OPT__(, ) __VA_ARGS__}; \
  static const ::BehaviorTree::TaskRegistration Function##_Registration{Library, Function##_Task};                                         \
  static ReturnCode Function([[maybe_unused]] FieldObject& npc, [[maybe_unused]] TaskArguments args, [[maybe_unused]] bool resuming,       \
                             [[maybe_unused]] const BehaviorContext& ctx)

// How editors show a task.
#define CONDITION(category) .IsConditional = true, .Display = {.Category = category}
#define ACTION(category) .Display = {.Category = category}
inline constexpr auto kInt = BehaviorTree::ArgumentType::Int, kReal = BehaviorTree::ArgumentType::Double,
                      kText = BehaviorTree::ArgumentType::String, kPlace = BehaviorTree::ArgumentType::Vec2;

inline ReturnCode When(bool condition) { return condition ? Success : Failure; }

// The object with that handle on the NPC's map; null if there is none. FindChar: null also if it is no character.
Ptr<FieldObject> FindObject(FieldObject& npc, int32_t handle);
Ptr<FieldObject> FindChar(FieldObject& npc, int32_t handle);

// The place where the NPC was spawned. Throws if that isn't set.
NavigationPoint GenPos(FieldObject& npc);
// Turns the NPC to this angle, in degrees clockwise from +X.
void LookAt(FieldObject& npc, double angle);
void SetLookDirectionToTarget(FieldObject& npc, FieldObject& target);

// False at most once per cool time; the time of the last false is kept under the key. With `resuming` a first call always begins a new one.
bool IsInCoolTime(FieldObject& npc, Sym key, double cooltime_sec);
bool IsInCoolTimeWithResuming(FieldObject& npc, Sym key, double cooltime_sec, bool resuming);

// Sets a speed that replaces the calculated one until BackToOriginalMoveSpeed.
void SetMoveSpeedTo(FieldObject& npc, double moveSpeed);
inline void SetMoveSpeedAs(FieldObject& npc, double moveSpeed, double multiplier) { SetMoveSpeedTo(npc, moveSpeed * multiplier); }
void SetMoveSpeedByTarget(FieldObject& npc, int32_t handle);  // unless the NPC is faster
inline void BackToOriginalMoveSpeed(FieldObject& npc) { SetMoveSpeedTo(npc, 0); }

// The reserved skill, which a boss will cast next.
bool IsThereReservedSkillExist(FieldObject& npc);
void ReserveSkill(FieldObject& npc, std::string_view skillName);
Ptr<SkillInstance> TryGetReservedSkill(FieldObject& npc);
inline void ClearReservedSkill(FieldObject& npc) { ReserveSkill(npc, ""); }

// The enemy that the NPC hates most, else the first that it sees. True only if it had to look for one.
bool TryGetTargetAndSetAggro(FieldObject& npc, Ptr<FieldObject>& target);
// Whether the NPC was hit after the cool time since the last true answer, which is kept under the key.
bool HitCheck(FieldObject& npc, double coolTime, Sym lastHitCheck, bool resuming);
// Whether a stun or a knock-back has interrupted the NPC since that time.
bool SilenceSkillHitCheck(FieldObject& npc, double lastCheckedTime);

// The NPC's living summons, and how many of them are within the distance and have their HP within the range.
Seq<Ptr<FieldObject>> GetMinions(FieldObject& npc);
inline int32_t GetMinionCount(FieldObject& npc) { return static_cast<int32_t>(GetMinions(npc).size()); }
int32_t GetMinionCountByCondition(FieldObject& npc, double disRange, Util::Range<double> hpRange);
// The number of the NPC's party members whose HP are within the range.
int32_t GetFriendlyCharCount(FieldObject& npc, Util::Range<double> hpRange);

inline int32_t GetPhase(FieldObject& npc) { return npc.GetInt("Phase"); }
inline void SetPhase(FieldObject& npc, int32_t phase) { npc.Set("Phase", phase); }

}  // namespace BehaviorLib::BehaviorLibrary
