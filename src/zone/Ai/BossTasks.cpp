// Tasks of bosses: use of the reserved skill, roaming between fights, and stepping out of
// the areas that its opponent's skills are about to hit.
#include <algorithm>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Ai/Walks.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

namespace {

constexpr char kAvoidLogger[] = "BT - AvoidSkillArea", kRoamLogger[] = "BossAI_RoamingAroundGenPos";
const Sym kCancelHitCheck{"BossAI_PSeqSub_CancelSkillWhenHit_HitCheck"}, kSkillCanceled{"SkillCanceled"},
    kRoamDone{"BossAI_RoamingAroundGenPosDone"}, kRoamStart{"BossAI_RoamingAroundGenPos_StartRoamingTime"},
    kRoamHit{"BossAI_RoamingAroundGenPos_RecentHitTimestamp"}, kWaitUntil{"WaitSkillAreaUntil"}, kAvoidPos{"AvoidPosVec2"},
    kAvoidCoolTime{"AutoAvoidCoolTime"}, kCreateDist{"CreateSkillObjectDist"};

Ptr<FieldObject> LivingTarget(FieldObject& npc) {
  Ptr<FieldObject> target;
  // The result is left unused, as it is false for a target that was known before; `target` itself
  // tells whether there is one.
  TryGetTargetAndSetAggro(npc, target);
  return target && target->IsAlive() ? target : nullptr;
}

// False for a skill whose objects are all created behind the boss, which then doesn't turn to its target.
bool IsAimed(SkillInstance& skill) {
  // Without the property the skill counts as aimed. With it, one distance of 0 or more is enough:
  // -30 and 20 is aimed, -30 and -10 isn't, and neither is an empty list.
  if (!skill.ContainsKey(kCreateDist)) return true;
  return std::ranges::any_of(GetDoubleArrayOrDefault(skill, kCreateDist), [](double distance) { return distance >= 0; });
}

}  // namespace

// Only the first call looks at the reserved skill and may start a walk; a resumed one just waits
// until the NPC no longer moves. Success doesn't prove that the target is in range, since it is
// also given when no skill is reserved or no place was found.
NPC_TASK(BossAI_MoveToCastReservedSkill, ACTION("Reboot")) {
  const auto target = LivingTarget(npc);
  if (!target) return Failure;
  const auto skill = resuming ? nullptr : TryGetReservedSkill(npc);
  if (skill) {
    const double min = skill->GetOrDefault("MinTargetRange"), max = skill->GetOrDefault("MaxTargetRange");
    const double distance = npc.Position().DistanceTo(target->Position());
    // The target's radius widens the range at both ends: 50 to 200 with a radius of 10 accepts
    // distances from 40 through 210 without a walk.
    if (min - target->Radius() <= distance && distance <= max + target->Radius()) return Success;
    NavigationPoint dest;
    if (TryGetNavPointAwayFromTarget(*target, npc, min, max, dest)) {
      MoveDestRequest request = GetMoveRequestCommon(npc, dest, min);
      if (!args.empty()) request.Speed *= args[0].Get();
      // At a speed of 0 or less the NPC would never arrive, so the task ends here instead of
      // starting a walk to wait for.
      if (!(request.Speed > 0)) return Success;
      // Captures nothing and takes the NPC from the move, because it can be called after this task
      // has returned.
      request.CompleteCondition = [](FocFieldCharMove& m, const auto&) { return HasStopped(NpcOf(m)); };
      StartWalk(npc, request);
      return Running;
    }
  }
  return npc.IsInMove() ? Running : Success;
}

NPC_TASK(BossAI_UseReservedSkill, ACTION("Reboot")) {
  // Comes before the check of the target, so a target that dies during the cast doesn't fail the
  // task while the skill is still in use.
  if (npc.SkillInventory()->CurrentSkillInstance()) return Running;
  const auto target = LivingTarget(npc);
  if (!target) return Failure;
  npc.ChaseTarget(target);
  const auto skill = TryGetReservedSkill(npc);
  if (!skill) return Success;
  if (!npc.IsInMove()) npc.StopMove();
  if (npc.IsAlive() && IsAimed(*skill)) SetLookDirectionToTarget(npc, *target);
  npc.SkillInventory()->UseSkillByClassName(skill->ClassName());
  // Without this, the call after the cast would use the same skill again. With it, that call finds
  // nothing reserved and returns Success, which is how the task ends.
  ClearReservedSkill(npc);
  return Running;
}

// Runs in parallel with the cast: its Failure ends both.
NPC_TASK(BossAI_PSeqSub_CancelSkillWhenHit, ACTION("Reboot")) {
  if (!npc.GetBoolOrDefault("CastCancel") || !SilenceSkillHitCheck(npc, npc.GetOrDefault(kCancelHitCheck))) return Success;
  // Stored before the skill is looked at, so a knock-back that comes while nothing can be
  // cancelled is used up and doesn't cancel a later cast.
  npc.Set(kCancelHitCheck, npc.Time_Total());
  const auto skill = npc.SkillInventory()->CurrentSkillInstance();
  if (!skill || skill->ActiveType() != GameCommon::CasterState::Casting || !skill->AllowMoveOnCast()) return Success;
  npc.SkillInventory()->RequestCurrentSkillCancellation();
  // Left for BossAI_HasSkillCanceled, which resets it on reading, so one cancellation gives one
  // Success there.
  npc.Set(kSkillCanceled, true);
  return Failure;
}

NPC_TASK(BossAI_HasSkillCanceled, CONDITION("Reboot")) {
  if (!npc.GetBoolOrDefault(kSkillCanceled)) return Failure;
  npc.Set(kSkillCanceled, false);
  return Success;
}

// Ends when the time is up, the NPC is hit, or it has seen an enemy.
NPC_TASK(BossAI_RoamingAroundGenPos, ACTION("Reboot")) {
  if (args.size() < 2 || !npc.CurrentMap()) return Failure;
  if (!npc.IsAlive()) return Success;
  const double range = args[0].Get(), lastHit = npc.Battle()->RecentHitTimestamp();
  if (resuming) {
    // The stored time is a plain copy, so the exact comparison holds until a new hit changes it. A
    // chase target that was set meanwhile ends the roaming as well.
    if (lastHit != npc.GetOrDefault(kRoamHit) || npc.ChaseTarget()) {
      npc.ResetState();
      npc.StopMove();
      return Failure;
    }
    Ptr<FieldObject> enemy;
    // True only for an enemy that this call has found, so one that was already hated doesn't end
    // the roaming here.
    if (npc.GetIntOrDefault("IsHostile") == 1 && TryGetTargetAndSetAggro(npc, enemy)) {
      npc.StopMove();
      return Failure;
    }
    // Either sign ends the walk: the flag from its handler or the NPC standing still. The time is
    // checked only after that, so with 10 seconds a walk of 12 is finished first, while after a
    // walk of 4 the NPC stands until the 10 are over.
    if (!IsDone(npc, kRoamDone) && !HasStopped(npc)) return Running;
    return npc.Time_Total() - npc.GetOrDefault(kRoamStart) < args[1].Get() ? Running : Success;
  }

  // Reset before the walk starts, since a 1 left by the last roaming would look like an arrival at
  // once.
  npc.Set(kRoamDone, 0);
  npc.Set(kRoamStart, npc.Time_Total());
  npc.Set(kRoamHit, lastHit);
  const NavigationPoint center = GenPos(npc);
  if (center.HasInvalidPolyId()) {
    Logger::Log::Error(kRoamLogger, "Invalid GenPosPolyId");
    return Failure;
  }
  NavigationPoint dest;
  if (!npc.CurrentMap()->FindRandomPointAroundCircle(center, range, dest) || dest.HasInvalidPolyId()) {
    Logger::Log::Error(kRoamLogger, "Invalid PolyId");
    return Failure;
  }
  MoveDestRequest request = GetMoveRequestCommon(npc, dest, range);
  request.OnComplete = [](FocFieldCharMove& m) { NpcOf(m).Set(kRoamDone, 1); };
  StartWalk(npc, request);
  return Running;
}

// Tests places against the areas of the opponent's skills, beginning with the NPC's own, and after
// each hit draws another around the area that was found. A free place is only stored here; the
// walk to it starts on a later call, while kWaitUntil still lies ahead.
NPC_TASK(AvoidSkillArea, ACTION("Reboot")) {
  constexpr int kAttempts = 10;
  const auto opponent = ctx.Abort || !npc.IsAlive() ? nullptr : npc.ChaseTarget();
  const auto map = npc.CurrentMap();
  if (!opponent || !opponent->IsAlive() || !map) return Failure;

  // The NPC is at its chosen place already, and stays there until the hits are over.
  if (npc.GetOrDefault(kWaitUntil) > map->Time_Total()) {
    const Vec2 place = GetVec2(npc, kAvoidPos);
    // The distance is squared, so 0.25 stands for half a unit; closer than that no new walk is
    // started.
    if (npc.Position().SqrDistanceTo(place) > 0.25) StartWalk(npc, GetMoveRequestCommon(npc, {place, 0}, 1));
    return Success;
  }
  if (npc.GetOrDefault(kAvoidCoolTime) > npc.Time_Total()) return Failure;

  const Vec2 look = opponent->LookDirection();
  Vec2 place = npc.Position();
  double lastHitTime = 0;
  for (int i = 0; i < kAttempts; ++i) {
    Str area;
    double hitTime = 0;
    if (!map->IsTargetOnTheSkillArea(opponent->Handle(), look, place, npc.Radius(), area, hitTime)) {
      // The NPC's own place is free, so there is nothing to avoid.
      if (place == npc.Position()) return Failure;
      // A hit time is known by now: the first place tested is the NPC's own, and had that been
      // free, the task would have returned above.
      npc.Set(kWaitUntil, lastHitTime);
      npc.Set(kAvoidPos, place.ToXmlString());
      npc.Set(kAvoidCoolTime, npc.Time_Total());
      return Success;
    }
    lastHitTime = hitTime;
    Vec2 center;
    double offset = 0, radius = 0;
    if (!map->TryGetSkillArea(area, center, offset, radius)) continue;
    NavigationPoint found;
    // The circle lies around the area's centre, moved along the opponent's look by the offset. Its
    // radius grows as attempts fail: the clamp adds 2 for i from 0 to 2, then 3, then 4, and 5
    // from i = 5 on.
    if (map->FindRandomPointAroundCircle({center + look * offset, 0}, radius + std::clamp(i, 2, 5), found) ||
        map->CalcNearNavPoint({npc.Position(), 0}, found)) {
      place = found.Point2D();
    } else {
      place = npc.Position();
      Logger::Log::Warn(kAvoidLogger, "Set 'safety position = player position'");
    }
  }
  Logger::Log::Warn(kAvoidLogger, "Can't find safety position");
  npc.Set(kAvoidCoolTime, npc.Time_Total());
  return Failure;
}

}  // namespace BehaviorLib::BehaviorLibrary
