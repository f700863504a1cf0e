// The tasks that the trees of NPCs call by name:
//
//   NPC_TASK(IsInRangeFromGenPos, CONDITION("파악.거리"), .Arguments = {{kReal, "Range"}}) {  // npc, args, resuming, ctx
//     if (args.empty()) return Failure;
//     return When(npc.IsInRange(GenPos(npc).Point2D(), args[0].Get() + npc.Radius()));
//   }
//
// What isn't as it must be, such as a target that is missing, gives Failure. An error that
// leaves a task, such as one of a missing argument, ends the NPC's tree. What has to outlive
// a call goes to the NPC's properties, which are the tree's blackboard, too. Functions that
// are handed to others and called later take copies and handles with them, never the context.
#pragma once

#include "behavior/BehaviorTree/TaskLibrary.h"
#include "foundation/Util/Range.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Contracts/IFieldChar.h"

namespace BehaviorLib::BehaviorLibrary {

using BehaviorTree::BehaviorContext;
using BehaviorTree::ReturnCode;
using BehaviorTree::TaskArguments;
using PathFinder::NavigationPoint;
using Util::Vec2;
using ZoneServerLib::Contracts::IFieldChar;
using ZoneServerLib::Contracts::IFieldObject;
using ZoneServerLib::Contracts::ISkill;
using enum BehaviorTree::ReturnCode;

extern constinit BehaviorTree::TaskLibrary Library;

using NpcTask = ReturnCode (*)(IFieldChar& npc, TaskArguments args, bool resuming, const BehaviorContext& ctx);

// Without an NPC every task fails.
template <NpcTask task>
ReturnCode CallTask(const BehaviorContext& ctx, TaskArguments args, bool resuming) {
  const auto npc = ctx.Owner.As<IFieldChar>();
  return npc ? task(*npc, args, resuming, ctx) : Failure;
}

#define NPC_TASK(Function, ...)                                                                                                            \
  static ReturnCode Function(IFieldChar& npc, TaskArguments args, bool resuming, const BehaviorContext& ctx);                              \
  static constexpr ::BehaviorTree::TaskFunction Function##_Task{.Name = #Function, .Call = CallTask<Function> __VA_OPT__(, ) __VA_ARGS__}; \
  static const ::BehaviorTree::TaskRegistration Function##_Registration{Library, Function##_Task};                                         \
  static ReturnCode Function([[maybe_unused]] IFieldChar& npc, [[maybe_unused]] TaskArguments args, [[maybe_unused]] bool resuming,        \
                             [[maybe_unused]] const BehaviorContext& ctx)

// What editors show.
#define CONDITION(category) .IsConditional = true, .Display = {.Category = category}
#define ACTION(category) .Display = {.Category = category}
inline constexpr auto kInt = BehaviorTree::ArgumentType::Int, kReal = BehaviorTree::ArgumentType::Double,
                      kText = BehaviorTree::ArgumentType::String, kPlace = BehaviorTree::ArgumentType::Vec2;

inline ReturnCode When(bool condition) { return condition ? Success : Failure; }

// What stands on the NPC's map under that handle; null if there is nothing, or it is no character.
Ptr<IFieldObject> FindObject(IFieldChar& npc, int32_t handle);
Ptr<IFieldChar> FindChar(IFieldChar& npc, int32_t handle);

// Where the NPC came into the world. Throws if it doesn't know.
NavigationPoint GenPos(IFieldChar& npc);
// Looks that many degrees clockwise from +X.
void LookAt(IFieldChar& npc, double angle);
void SetLookDirectionToTarget(IFieldChar& npc, IFieldObject& target);

// False at most once in that time, which is kept under the key. With `resuming` a first call always begins a new one.
bool IsInCoolTime(IFieldChar& npc, Sym key, double cooltime_sec);
bool IsInCoolTimeWithResuming(IFieldChar& npc, Sym key, double cooltime_sec, bool resuming);

// A speed that replaces the calculated one until the NPC goes back to that.
void SetMoveSpeedTo(IFieldChar& npc, double moveSpeed);
inline void SetMoveSpeedAs(IFieldChar& npc, double moveSpeed, double multiplier) { SetMoveSpeedTo(npc, moveSpeed * multiplier); }
void SetMoveSpeedByTarget(IFieldChar& npc, int32_t handle);  // unless the NPC is faster
inline void BackToOriginalMoveSpeed(IFieldChar& npc) { SetMoveSpeedTo(npc, 0); }

// The skill that a boss will cast next.
bool IsThereReservedSkillExist(IFieldChar& npc);
void ReserveSkill(IFieldChar& npc, std::string_view skillName);
Ptr<ISkill> TryGetReservedSkill(IFieldChar& npc);
inline void ClearReservedSkill(IFieldChar& npc) { ReserveSkill(npc, ""); }

// Whom the NPC hates most, else the first enemy that it sees. True only if it had to look for one.
bool TryGetTargetAndSetAggro(IFieldChar& npc, Ptr<IFieldChar>& target);
// Whether the NPC was hit since that time passed after the last true answer, which is kept under the key.
bool HitCheck(IFieldChar& npc, double coolTime, Sym lastHitCheck, bool resuming);
// Whether something has broken a skill off since then: a stun, or a hit that threw the NPC back.
bool SilenceSkillHitCheck(IFieldChar& npc, double lastCheckedTime);

// What the NPC has summoned and is alive; how many of them are near enough and have that part of their HP.
Seq<Ptr<IFieldObject>> GetMinions(IFieldChar& npc);
inline int32_t GetMinionCount(IFieldChar& npc) { return static_cast<int32_t>(GetMinions(npc).size()); }
int32_t GetMinionCountByCondition(IFieldChar& npc, double disRange, Util::Range<double> hpRange);
// Of the NPC's party.
int32_t GetFriendlyCharCount(IFieldChar& npc, Util::Range<double> hpRange);

inline int32_t GetPhase(IFieldChar& npc) { return npc.GetInt("Phase"); }
inline void SetPhase(IFieldChar& npc, int32_t phase) { npc.Set("Phase", phase); }

}  // namespace BehaviorLib::BehaviorLibrary
