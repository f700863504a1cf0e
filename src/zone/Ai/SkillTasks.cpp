// Tasks that choose a skill, check its reach, and use it.
#include <cfloat>

#include "base/EnumInfo.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

using GameCommon::UseSkillResult;

namespace {

// Tasks that carry an NPC from picking a skill to casting it. The choosing tasks store a class id
// on the NPC, where 0 stands for no choice, and later tasks turn that id back into a skill through
// the inventory. The reach tasks and checks work either on this choice or on the NPC's current
// skill instance, and change neither. Casts that wait make their request in the first pass and,
// when `resuming`, only watch whether the NPC is still in action.
Ptr<SkillInstance> ChosenSkill(FieldObject& npc) {
  return npc.ChosenSkillClassId() ? npc.SkillInventory()->FindSkillByClassID(npc.ChosenSkillClassId()) : nullptr;
}
// Goes from transition key to skill name to skill. A key without a name gives null, which the
// callers turn into Failure.
Ptr<SkillInstance> StartSkill(FieldObject& npc, int32_t key) {
  const Str name = npc.SkillInventory()->GetStartSkillName(key);
  return name.empty() ? nullptr : npc.FindSkill(name);
}
// The null test must stay first, since both later calls need a skill. The inventory and the skill
// itself must both agree.
bool IsReady(FieldObject& npc, Ptr<SkillInstance> skill) {
  return skill && npc.SkillInventory()->CanSkillBeCasted(skill) && skill->CheckUseSkill();
}
// Keeps only the class id, not the instance. A null skill leaves the earlier choice in place.
ReturnCode Choose(FieldObject& npc, Ptr<SkillInstance> skill) {
  if (!skill) return Failure;
  npc.ChosenSkillClassId(skill->ClassId());
  return Success;
}

Ptr<FieldObject> ChaseTargetChar(FieldObject& npc) { return npc.ChaseTarget() ? FindChar(npc, npc.ChaseTargetHandle()) : nullptr; }

// Whether the skill hits the chase target where it stands, or where it will be.
ReturnCode IsInArea(FieldObject& npc, int32_t skillClassId, bool withExpectation) {
  const auto target = skillClassId ? ChaseTargetChar(npc) : nullptr;
  if (!target) return Failure;
  // The predicted position is used only if the caller asks for it and the NPC says it is needed;
  // otherwise the target's present position counts.
  const Vec2 aim = withExpectation && npc.NeedToCalcNextTargetPos(target) ? npc.CalcNextTargetPos(target) : target->Position();
  // The same `aim` goes into the skill's position and into the area test, so both speak of the
  // same moment.
  return When(
      GameCommon::Battle::IsInAreaOfSkill(npc.CalcSkillPosWithHitTime(target, aim, skillClassId), aim, target->Radius(), skillClassId));
}
// The 0 for no current skill makes IsInArea fail.
int32_t CurrentSkillId(FieldObject& npc) { return npc.CurrentSkillInstance() ? npc.CurrentSkillInstance()->ClassId() : 0; }
ReturnCode IsInMaxRange(FieldObject& npc, Ptr<SkillInstance> skill) {
  const auto target = skill ? ChaseTargetChar(npc) : nullptr;
  return When(target && npc.IsTargetInMaxTargetRangeOfGivenSkill(skill, target));
}

// `success` is what an accepted request returns: Success for tasks that end at once, Running for
// those that wait for the action.
ReturnCode Cast(const Str& skill, UseSkillResult result, ReturnCode success) {
  if (result == UseSkillResult::Success) return success;
  Logger::Log::DebugN("BehaviorLibrary", 1, "CastSkill : Request to use skill {0} was not complete. Error message was {1}", skill, result);
  return Failure;
}
ReturnCode WhileInAction(FieldObject& npc) { return npc.IsInAction() ? Running : Success; }

}  // namespace

// Reach.

NPC_TASK(IsChaseTargetInAreaOfCurrentSkillInstance, CONDITION("파악.거리")) { return IsInArea(npc, CurrentSkillId(npc), false); }
NPC_TASK(IsChaseTargetInAreaOfSkillOfChosenSkillClassId, CONDITION("파악.거리")) { return IsInArea(npc, npc.ChosenSkillClassId(), false); }
NPC_TASK(IsChaseTargetInAreaOfCurrentSkillInstanceWithExpectation, CONDITION("파악.거리")) {
  return IsInArea(npc, CurrentSkillId(npc), true);
}
NPC_TASK(IsChaseTargetInAreaOfSkillOfChosenSkillClassIdWithExpectation, CONDITION("파악.거리")) {
  return IsInArea(npc, npc.ChosenSkillClassId(), true);
}
NPC_TASK(IsChaseTargetInAreaOfGivenSkillId, CONDITION("파악.거리"), .Arguments = {{kInt, "startTransitionIndex"}}) {
  // The argument is a transition key, not a class id. A key without a skill becomes 0 and so
  // Failure.
  const auto skill = StartSkill(npc, args[0].GetInt());
  return IsInArea(npc, skill ? skill->ClassId() : 0, false);
}
NPC_TASK(IsChaseTargetInRangeOfMaxTargetRangeOfGivenSkillId, CONDITION("파악.거리"), .Arguments = {{kInt, "startTransitionIndex"}}) {
  return IsInMaxRange(npc, StartSkill(npc, args[0].GetInt()));
}
NPC_TASK(IsChaseTargetInRangeOfMaxTargetRangeFromChosenSkillClassId, CONDITION("파악.거리")) { return IsInMaxRange(npc, ChosenSkill(npc)); }
NPC_TASK(IsChaseTargetInRangeOfRadius, CONDITION("파악.거리")) {
  const auto target = ChaseTargetChar(npc);
  // The range is the sum of both radii: with 5 and 8, it is 13.
  return When(target && npc.IsInRange(target->Position(), npc.Radius() + target->Radius()));
}

// Checks.

NPC_TASK(HasChosenSkillId, CONDITION("파악.스킬")) { return When(npc.ChosenSkillClassId()); }
NPC_TASK(HasCurrentSkillInstance, CONDITION("파악.스킬")) { return When(npc.CurrentSkillInstance() != nullptr); }
NPC_TASK(HasAnySkillToUse, CONDITION("파악.스킬")) {
  // The highest key is included, and so is the basic attack at key 0.
  for (int32_t key = 0; key <= npc.SkillInventory()->GetHighestTransitionKey(); ++key)
    if (IsReady(npc, npc.SkillInventory()->GetNextSkill(key))) return Success;
  return Failure;
}
NPC_TASK(CanCurrentSkillInstanceBeUsedNow, CONDITION("파악.스킬")) { return When(IsReady(npc, npc.CurrentSkillInstance())); }
NPC_TASK(CanChosenSkillBeUsedNow, CONDITION("파악.스킬")) { return When(IsReady(npc, ChosenSkill(npc))); }
NPC_TASK(IsEffectiveRelationOfChosenSkillSameAs, CONDITION("파악.스킬"), .Arguments = {{kText, "SkillTargetRelation"}}) {
  const Str relation = args[0].GetString();
  // An empty relation is turned away here, or it would match a skill whose own relation is empty.
  const auto skill = relation.empty() || !npc.SkillInventory() ? nullptr : ChosenSkill(npc);
  return When(skill && skill->SkillTargetRelation() == relation);
}
NPC_TASK(IsChosenSkillBaseAttack, CONDITION("파악.스킬")) {
  const auto skill = ChosenSkill(npc);
  return When(skill && skill->GetStringOrDefault("SkillType") == "NormalAttack");
}
NPC_TASK(IsSkillAvailable, CONDITION("전투"), .Arguments = {{kText, "lhs"}}) {
  const auto skill = args.empty() ? nullptr : npc.FindSkill(args[0].GetString());
  // Looks at the cooldown alone, so IsReady may still refuse a skill that passes here.
  return When(skill && skill->GetRestCooldown(npc.Time_Total()) == 0);
}

// Choice.

NPC_TASK(ClearChosenSkillClassId, ACTION("스킬")) {
  npc.ChosenSkillClassId(0);
  return Success;
}
NPC_TASK(TryToChooseASkillDefault, ACTION("스킬"), .Arguments = {{kInt, "startTransitionIndex"}}) {
  return Choose(npc, StartSkill(npc, args[0].GetInt()));
}
NPC_TASK(TryToChooseASkillNextSkillOfChosenSkill, ACTION("스킬"), .Arguments = {{kInt, "MaxTransitionKeyCount"}}) {
  const int32_t keys = args[0].GetInt();
  const auto skill = ChosenSkill(npc);
  const Str next = skill ? npc.SkillInventory()->FindNextSkillName(skill, keys) : Str();
  // If there is no next skill, the old choice stays.
  return next.empty() ? Failure : Choose(npc, npc.FindSkill(next));
}
// Tries the keys from that one on, and the basic attack, whose key is 0, last. From 0 on it goes through them in order.
NPC_TASK(TryToChooseASkillForNoCoolTimeLeft, ACTION("스킬"), .Arguments = {{kInt, "startTransitionIndex"}}) {
  const int32_t start = args[0].GetInt(), highest = npc.SkillInventory()->GetHighestTransitionKey();
  int32_t key = start;
  // `i` counts the attempts, one for each key from 0 to the highest, while `key` says which one is
  // tried. With start 2 and highest 3 the order is 2, 3, 1, 0.
  for (int32_t i = 0; i <= highest;) {
    if (const auto skill = npc.SkillInventory()->GetNextSkill(key); IsReady(npc, skill)) return Choose(npc, skill);
    ++key;
    ++i;
    if (start == 0) continue;
    // The last attempt is kept for key 0. This must be tested before the wrap to 1: with start 1
    // and highest 3, both conditions hold after key 3.
    if (i == highest) {
      key = 0;
    } else if (key > highest && highest != 0) {
      key = 1;
    }
  }
  return Failure;
}
NPC_TASK(TryToChooseASkillForLowestCooldown, ACTION("스킬")) {
  const auto skills = npc.SkillInventory();
  Ptr<SkillInstance> best;
  double lowest = DBL_MAX;
  for (int32_t key = 0; key <= skills->GetHighestTransitionKey(); ++key) {
    const auto skill = skills->GetNextSkill(key);
    // Passes over keys without a skill and skills that the inventory would not let cancel the
    // current one.
    if (!skill || !skills->CanBeCancelCurrentSkillWhenAI(skill)) continue;
    const double rest = skill->GetRestCooldown(skills->TimeTotal());
    // The strict comparison lets the lower key win a tie. The winner may still have cooldown left.
    if (rest < lowest) lowest = rest, best = skill;
  }
  return Choose(npc, best);
}

// Use.

NPC_TASK(CastSkill, ACTION("스킬"), .Arguments = {{kInt, "SkillID"}}) {
  // Succeeds once the request is accepted, without waiting for the action to end.
  return Cast(args[0].Content(), npc.SkillInventory()->UseSkillByClassID(args[0].GetInt()), Success);
}
NPC_TASK(CastSkillByName, ACTION("스킬"), .Arguments = {{kText, "SkillName"}}) {
  return Cast(args[0].Content(), npc.SkillInventory()->UseSkillByClassName(args[0].GetString()), Success);
}
NPC_TASK(CastSkillFromChosenSkillClassId, ACTION("스킬")) {
  if (!npc.ChosenSkillClassId()) return Failure;
  // Without this return, each later pass would request the cast again.
  if (resuming) return WhileInAction(npc);
  return npc.SkillInventory()->UseSkillByClassID(npc.ChosenSkillClassId()) == UseSkillResult::Success ? Running : Failure;
}
NPC_TASK(CastCurrentSkill, ACTION("스킬")) {
  const auto skill = npc.CurrentSkillInstance();
  if (!skill) return Failure;
  if (resuming) return WhileInAction(npc);
  return Cast(skill->ClassName(), npc.SkillInventory()->UseSkillByHandle(skill->Handle()), Running);
}
// Casts nothing: kept for old trees.
NPC_TASK(CastAppropriateSkill, ACTION("Reboot"), .Arguments = {{kInt, "HandleOfTarget"}, {kText, "SkillCircumstance"}}) {
  if (args.empty() || !npc.CurrentMap() || !resuming) return Failure;
  return npc.CurrentAction() == GameCommon::ACTIONFSMSTATE::ATTACK ? Running : Success;
}
// For all skills except the basic attack.
NPC_TASK(SetAllSkillCoolDown, ACTION("전투")) {
  // Key 0 gives the basic attack's name, by which the loop leaves it out.
  const Str basic = npc.SkillInventory()->GetStartSkillName(0);
  for (const auto skill : npc.SkillInventory()->GetEnumerator())
    if (skill->ClassName() != basic) skill->SetCooldownStamp(npc.Time_Total());
  return Success;
}

// Uses the skill that the summoner has used.
NPC_TASK(UseSkillUsedByOwner, ACTION("스킬")) {
  const auto queue = npc.AICombat() ? npc.AICombat()->RequestSkillUseInfoQueue() : nullptr;
  if (!queue || queue->empty()) return Failure;
  const auto request = (*queue)[0];
  const auto skill = npc.SkillInventory()->FindSkillByClassID(request.SkillClassId);
  if (!skill) return Failure;
  bool isFar = false;
  if (const auto target = FindObject(npc, request.TargetHandle)) {
    // Both targets are set before the reach is tested, so they stay set even if the task then
    // fails for distance.
    skill->TargetHandle(target->Handle());
    npc.ChaseTarget(target);
    // With a range of 100 and a radius of 10 the reach is 110, so a target at 150 is too far by
    // 40.
    const double reach = skill->GetOrDefault("MaxTargetRange") + target->Radius(), distance = npc.Position().DistanceTo(target->Position());
    isFar = distance > reach;
    if (isFar) {
      npc.Set("MoveForAttack", target->Position() + npc.LookDirection() * (distance - reach));
    } else {
      SetLookDirectionToTarget(npc, *target);
    }
  } else if (const auto owner = FindObject(npc, npc.GetInt("OwnerHandle"))) {
    npc.LookDirection(owner->LookDirection());
  }
  // Written in both cases, so a true from an earlier pass does not linger once the target is
  // within reach.
  npc.Set("IsMoveForAttack", isFar);
  // The request stays in the queue, so a later pass can take it up again.
  if (isFar) return Failure;
  // Must come before the cast request, which would otherwise meet the skill's earlier cooldown
  // stamp.
  skill->SetCooldownStamp(-999);
  const UseSkillResult result = npc.SkillInventory()->UseSkillByClassID(request.SkillClassId);
  // Only a successful cast takes the request off the queue. After a refusal other than the three
  // below, the task returns Success while the request still waits at the front.
  if (result == UseSkillResult::Success) queue->RemoveAt(0);
  return When(result != UseSkillResult::Invalid && result != UseSkillResult::NoInstance && result != UseSkillResult::NotTargeted);
}

}  // namespace BehaviorLib::BehaviorLibrary
