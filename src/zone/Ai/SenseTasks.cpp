// Tasks that read the state of the NPC and of others, places and distances.
#include <cmath>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/TargetInfo.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

using GameCommon::ACTIONFSMSTATE;

namespace {

bool IsEnemy(FieldObject& npc, FieldObject& other) { return npc.IsEffectiveByRelation(&other, "Enemy"); }
// The range counts from the NPC's edge.
bool IsNear(FieldObject& npc, FieldObject& other, double range) { return npc.IsInRange(other.Position(), range + other.Radius()); }
// The distance along the two axes, not the straight one.
double StreetDistance(Vec2 a, Vec2 b) { return std::abs(a.X - b.X) + std::abs(a.Y - b.Y); }

Ptr<FieldObject> LivingChaseTarget(FieldObject& npc) {
  const auto target = npc.ChaseTargetHandle() ? npc.ChaseTarget() : nullptr;
  return target && target->IsAlive() ? target : nullptr;
}

}  // namespace

// The NPC itself.

NPC_TASK(IsDead, CONDITION("파악")) { return When(!npc.IsAlive() || npc.CurrentAction() == ACTIONFSMSTATE::BORN); }
NPC_TASK(IsBorn, CONDITION("파악")) { return When(npc.CurrentAction() == ACTIONFSMSTATE::BORN); }
NPC_TASK(IsAlive, CONDITION("파악")) { return When(npc.IsAlive()); }
NPC_TASK(IsInAnyAction, CONDITION("파악")) { return When(npc.IsInAction()); }
NPC_TASK(IsInChase, CONDITION("파악")) { return When(npc.ChaseTarget() && npc.CurrentAction() == ACTIONFSMSTATE::MOVE); }
NPC_TASK(IsInAttack, CONDITION("파악")) { return When(npc.CurrentAction() == ACTIONFSMSTATE::ATTACK); }
NPC_TASK(IsInMoveOrIdle, CONDITION("파악")) {
  return When(npc.CurrentAction() == ACTIONFSMSTATE::MOVE || npc.CurrentAction() == ACTIONFSMSTATE::IDLE);
}
NPC_TASK(IsCrowdControl, CONDITION("파악")) { return When(npc.GetString("IsCrowdControl") != "False"); }

NPC_TASK(IsHPLow, CONDITION("상태"), .Arguments = {{kReal, "HPRatio", "0.4"}}) {
  return When(npc.HP() / npc.MaxHP() < (args.empty() ? 0.4 : args[0].Get()));
}
// Success only once for each ratio.
NPC_TASK(IsHPGreaterThan, CONDITION("상태"), .Arguments = {{kReal, "HPRatio"}}) {
  if (args.empty()) return Failure;
  const double ratio = args[0].Get();
  const Str key = Format("IsHPLessThanOrEqual_{0}", ratio);
  if (npc.HP() / npc.MaxHP() <= ratio || npc.GetBoolOrDefault(key)) return Failure;
  npc.Set(Sym(key), true);
  return Success;
}
NPC_TASK(IsMyHpOfLowerOrEqual, CONDITION("Reboot"), .Arguments = {{kReal, "percentage"}}) {
  return When(!args.empty() && npc.CurrentMap() && npc.HP() <= npc.MaxHP() * args[0].Get() / 100);
}

// Its chase target.

NPC_TASK(HasTarget, .IsConditional = true) { return When(npc.ChaseTargetHandle()); }
NPC_TASK(HasChaseTarget, CONDITION("파악")) { return When(npc.ChaseTargetHandle()); }
NPC_TASK(IsValidTarget, CONDITION("전투")) { return When(npc.ChaseTarget() != nullptr); }
NPC_TASK(IsChaseTargetAlive, CONDITION("파악")) {
  const auto target = npc.CurrentMap() ? npc.ChaseTarget() : nullptr;
  return When(target && target->IsAbleToTargeting());
}
NPC_TASK(IsChaseTargetInRangeOf, CONDITION("Reboot"), .Arguments = {{kReal, "Range"}}) {
  const auto target = args.empty() || !npc.CurrentMap() ? nullptr : LivingChaseTarget(npc);
  return When(target && IsNear(npc, *target, args[0].Get()));
}
NPC_TASK(IsChaseTargetInRangeFromGenPos, CONDITION("Reboot"), .Arguments = {{kReal, "Range"}}) {
  const auto target = args.empty() || !npc.CurrentMap() ? nullptr : LivingChaseTarget(npc);
  return When(target && GenPos(npc).Point2D().DistanceTo(target->Position()) <= args[0].Get() + target->Radius());
}

// Others.

NPC_TASK(IsFieldCharDead, CONDITION("파악"), .Arguments = {{kInt, "HandleOfFieldChar"}}) {
  const auto fc = args.size() == 1 ? FindChar(npc, args[0].GetInt()) : nullptr;
  return When(fc && !fc->IsAlive());
}
NPC_TASK(IsOwnerLive, CONDITION("상태")) {
  const auto owner = FindObject(npc, npc.GetIntOrDefault("OwnerHandle"));
  return When(owner && owner->IsAlive());
}
NPC_TASK(IsHandleValidAndAlive, CONDITION("파악"), .Arguments = {{kInt, "TargetHandle"}}) {
  const int32_t handle = args[0].GetInt();
  const auto target = FindChar(npc, handle);
  if (!target || !target->IsAlive()) return Failure;
  for (const auto entry : npc.AggroTable()->GetTargetInfos())
    if (entry->Handle() == handle) return When(entry->IsAbleTargeting());
  return Failure;
}
NPC_TASK(AnyAggroBiggerThan, CONDITION("전투"), .Arguments = {{kInt, "aggro"}}) {
  return When(!args.empty() && npc.AggroTable()->AnyAggroBiggerThan(args[0].GetInt()));
}
NPC_TASK(IsSurroundedBy, CONDITION("파악"), .Arguments = {{kInt, "enemyCount"}}) {
  constexpr double kNear = 13;
  return When(npc.EnumerateFieldCharByRelationCount(npc.Radius() + kNear, "Enemy") >= args[0].GetInt());
}
// Always the same: kept for old trees.
NPC_TASK(AnyThreatAround, CONDITION("전투"), .Arguments = {{kReal, "searchrange"}}) { return Success; }
NPC_TASK(IsInCombat, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}}) {
  const auto fc = !npc.CurrentMap() ? nullptr : args.empty() ? Ptr<FieldObject>(&npc) : FindChar(npc, args[0].GetInt());
  return When(fc && fc->IsInCombat());
}
NPC_TASK(IsHpOfLowerOrEqual, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFieldChar"}, {kReal, "percentage"}}) {
  const auto fc = args.size() < 2 ? nullptr : FindChar(npc, args[0].GetInt());
  return When(fc && fc->HP() <= fc->MaxHP() * args[1].Get() / 100);
}
NPC_TASK(IsFoInRangeOf, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}, {kReal, "Range"}}) {
  const auto fc = args.size() < 2 ? nullptr : FindChar(npc, args[0].GetInt());
  return When(fc && IsNear(npc, *fc, args[1].Get()));
}
NPC_TASK(IsFoOutOfRange, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}, {kReal, "Range"}}) {
  const auto fc = args.size() < 2 ? nullptr : FindChar(npc, args[0].GetInt());
  return When(fc && !IsNear(npc, *fc, args[1].Get()));
}
NPC_TASK(IsFieldCharInRange_IfChaseTarget, CONDITION("Reboot"),
         .Arguments = {{kInt, "HandleOfFo"}, {kReal, "Range when doesn't have chase target "}, {kReal, "Range when has chase target"}}) {
  const auto fc = args.size() < 3 ? nullptr : FindChar(npc, args[0].GetInt());
  return When(fc && IsNear(npc, *fc, args[LivingChaseTarget(npc) ? 2 : 1].Get()));
}
NPC_TASK(DoesFoHaveChaseTarget, CONDITION("전투"), .Arguments = {{kInt, "HandleOfFo"}}) {
  const auto fc = args.empty() ? nullptr : FindChar(npc, args[0].GetInt());
  const auto target = fc ? LivingChaseTarget(*fc) : nullptr;
  return When(target && target->Handle() != npc.Handle());
}
NPC_TASK(IsChaseTargetOfFoAliveAndHostile, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}}) {
  const auto fc = args.empty() ? nullptr : FindChar(npc, args[0].GetInt());
  const auto target = fc && fc->ChaseTarget() ? FindChar(npc, fc->ChaseTargetHandle()) : nullptr;
  return When(target && target->IsAlive() && IsEnemy(npc, *target));
}
NPC_TASK(IsFieldObjectInCurrentMap, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}}) {
  if (args.empty()) {
    Logger::Log::Error("BehaviorLibrary", "{0} args 개수 모자람. It lacks an argument.", "IsFieldObjectInCurrentMap");
    return Failure;
  }
  const int32_t handle = args[0].GetInt();
  return When(handle && FindObject(npc, handle));
}

// Places.

NPC_TASK(IsInGeneratedLocation, CONDITION("파악"), .Arguments = {{kInt, "Range"}}) {
  return When(npc.IsInRange({npc.Get("genPosX"), npc.Get("genPosY")}, args[0].Get() + npc.Radius()));
}
NPC_TASK(IsInGeneratedLocationNaive, CONDITION("파악"), .Arguments = {{kInt, "Range"}}) {
  return When(StreetDistance({npc.Get("GenPos3dX"), npc.Get("GenPos3dZ")}, npc.Position()) <= args[0].Get() + npc.Radius());
}
NPC_TASK(IsInRangeFromGivenPos, CONDITION("파악"), .Arguments = {{kReal, "Range"}, {kReal, "PosX"}, {kReal, "PosZ"}}) {
  if (args.size() < 3) return Failure;
  return When(npc.IsInRange({args[1].GetInt() * 1.0, args[2].GetInt() * 1.0}, args[0].Get() + npc.Radius()));
}
NPC_TASK(IsInRangeFromGivenPosNaive, CONDITION("파악"), .Arguments = {{kReal, "Range"}, {kReal, "PosX"}, {kReal, "PosZ"}}) {
  if (args.size() < 3) return Failure;
  return When(StreetDistance({args[1].GetInt() * 1.0, args[2].GetInt() * 1.0}, npc.Position()) <= args[0].Get() + npc.Radius());
}
NPC_TASK(IsInRangeFromGenPos, CONDITION("파악"), .Arguments = {{kReal, "Range"}}) {
  return When(!args.empty() && npc.IsInRange({npc.Get("GenPos3dX"), npc.Get("GenPos3dZ")}, args[0].Get() + npc.Radius()));
}
// If the NPC isn't there, the owner's place goes onto the blackboard.
NPC_TASK(IsInOwnerLocation, CONDITION("파악"), .Arguments = {{kInt, "Range"}}) {
  if (!npc.CurrentMap()) return Failure;
  const auto owner = FindObject(npc, npc.GetInt("OwnerHandle"));
  if (!owner) return Failure;
  if (IsNear(npc, *owner, args[0].Get() + npc.Radius())) return Success;
  npc.Set("OwnerPosX", owner->Position().X);
  npc.Set("OwnerPosY", owner->Position().Y);
  return Failure;
}

// Flags on the blackboard.

NPC_TASK(HasTrue, CONDITION("Reboot"), .Arguments = {{kText, "Key"}}) {
  return When(!args.empty() && (args[0].GetInt() == 1 || EqualsIgnoreCase(Trim(args[0].GetString()), "true")));
}
NPC_TASK(SetTrue, ACTION("Reboot"), .Arguments = {{kText, "Key"}}) {
  if (args.empty()) return Failure;
  ctx.Table()->Set(Sym(args[0].GetString()), true);
  return Success;
}
NPC_TASK(SetFalse, ACTION("Reboot"), .Arguments = {{kText, "Key"}}) {
  if (args.empty()) return Failure;
  ctx.Table()->Set(Sym(args[0].GetString()), false);
  return Success;
}

// Stances.

NPC_TASK(GetCurrentStanceName, ACTION("스탠스")) {
  args[0].Set(npc.CurrentStanceName());
  return Success;
}
NPC_TASK(ChangeStanceByIndex, ACTION("스탠스")) { return When(npc.ChangeStanceByIndex(args[0].GetInt())); }
NPC_TASK(ChangeStanceByName, ACTION("스탠스")) { return When(npc.ChangeStanceByName(args[0].GetString())); }

}  // namespace BehaviorLib::BehaviorLibrary
