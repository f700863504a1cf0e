// FocFieldCharBattle: the character's target, whether it is in combat, and the objects attached to it.
#include <algorithm>

#include "navigation/PathFinder/PathAgent.h"
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/FindOnMap.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using GameCommon::ACTIONFSMSTATE;
using PathFinder::NavigationPoint;
using namespace ServiceCommon::IESNames;

// Keeps the chased target as a handle and looks it up on the map at each use, so a target that has
// left turns into "no target" and the stored handle is cleared. SetTarget builds on this: it hands
// a move request to the movement component, whose callbacks follow the target until
// HasArrivedDuringChase ends the move. UpdateCombatStatusClock derives the combat state from the
// aggro table and gives up target and aggro after idle time. The attached handles are a separate
// list, undone by ResetAttach.
Ptr<FieldObject> FocFieldCharBattle::ChaseTarget() {
  const auto target = FindOnMap(*Parent(), ChaseTargetHandle);
  if (!target) ChaseTargetHandle = 0;
  return target;
}
void FocFieldCharBattle::ChaseTarget(Ptr<FieldObject> value) {
  // While target changes are ignored, even a null value does not clear the handle.
  if (!Parent()->IgnoreTargetChange()) ChaseTargetHandle = value && Parent()->CurrentMap() ? value->Handle() : 0;
}

void FocFieldCharBattle::SetTarget(Ptr<FieldObject> target) {
  auto skills = Parent()->SkillInventory();
  // Without the chosen skill in the inventory there is no range, and the call does nothing.
  if (const auto skill = skills ? skills->FindSkillByClassID(ChosenSkillId) : nullptr) SetTarget(target, skill->MaxTargetRange());
}

void FocFieldCharBattle::SetTarget(Ptr<FieldObject> target, double range) {
  FieldObject& fo = *Parent();
  if (!fo.IsAbleToMove()) return;
  // A repeated call for the target that is already being followed leaves the running request alone
  // instead of starting the path anew.
  if (target && target->Handle() == ChaseTargetHandle && fo.IsInMove()) return;
  ChaseTarget(target);
  ChaseTargetRange = range;
  fo.SetStateTrigger(ACTIONFSMSTATE::MOVE);

  // The request stays with this object's movement, so that its functions never outlive this component.
  const auto find = [this, handle = target ? target->Handle() : 0] { return FindOnMap(*Parent(), handle); };
  const auto aim = [this, find](FocFieldCharMove&) {
    const auto to = find();
    // Without a target the destination is the character's own position, which makes it stay.
    return NavigationPoint(to ? to->Position() : Parent()->Position(), 0);
  };
  auto mobility = fo.Mobility();
  if (!mobility) return;
  MoveDestRequest request;
  request.Speed = fo.Get(PropNames::MoveSpeed);
  request.Dest = aim(*mobility);
  request.DestinationReselectionCondition = [find](FocFieldCharMove& m) {
    const auto to = find();
    // The limit is a squared distance, about 1.41 units. A target that moves from (10, 0) to (11,
    // 0) gives 1 and keeps the path; at (12, 0) it gives 4, and a new destination is chosen.
    return to && m.Destination().Point2D().SqrDistanceTo(to->Position()) > 2;
  };
  request.DestinationReselector = aim;
  request.NoNeedToMoveCondition = [this](FocFieldCharMove&, const MoveDestRequest&) { return HasArrivedDuringChase(); };
  request.OnMove = [](FocFieldCharMove& m) { m.LookWhereYouAreGoing(&m); };
  request.CompleteCondition = [this](FocFieldCharMove&, const MoveDestRequest&) {
    auto navigator = Parent()->Navigator();
    const auto agent = navigator ? navigator->PathAgent() : nullptr;
    // A missing agent counts as finished, as nothing would ever report a stop.
    return !agent || agent->IsStop() || HasArrivedDuringChase();
  };
  request.OnComplete = [this](FocFieldCharMove&) {
    // Another state, such as an attack begun meanwhile, must not be overwritten with IDLE.
    if (Parent()->IsInMove()) Parent()->SetStateTrigger(ACTIONFSMSTATE::IDLE);
  };
  mobility->MoveViaDest(request);
}

bool FocFieldCharBattle::HasArrivedDuringChase() {
  const auto target = ChaseTarget();
  // A target that is gone or dead ends the chase just like one in range.
  if (!target || !target->IsAlive()) return true;
  // The target's radius counts towards the range: with range 10 and radius 2 the chase ends at a
  // distance of 12.
  const double range = ChaseTargetRange + target->Radius();
  return Parent()->Position().SqrDistanceTo(target->Position()) <= range * range;
}

bool FocFieldCharBattle::CheckAggroTable() {
  auto aggro = Parent()->AggroTable();
  return aggro && aggro->AnyAggroBiggerThan(0);
}

void FocFieldCharBattle::UpdateCombatStatusClock(double dt) {
  FieldObject& fo = *Parent();
  if (const bool inCombat = CheckAggroTable(); inCombat != isInCombat_) {
    isInCombat_ = inCombat;
    if (fo.IsPlayer() && fo.Client()) {
      Packet::Message::PKS_ZC_FIELDOBJECT_BATTLE_ACTIVE packet;
      packet.IsBattle = inCombat;
      fo.Client()->SendPacket(packet);
    }
  }
  // Attacking, having a debuff or walking to a living target only pauses the clock; these returns
  // do not restart it.
  if (!isInCombat_ || fo.IsInAttack() || fo.HasDebuff()) return;
  const auto target = ChaseTarget();
  if (target && target->IsAlive() && fo.IsInMove()) return;
  if (!combatTimeOut_.Update(dt)) return;
  ChaseTarget(nullptr);
  // The table exists here, because isInCombat_ was just set from CheckAggroTable, which is false
  // without one. The flag itself changes at the next call, when the table is read again.
  fo.AggroTable()->ResetAggro();
  ResetCombatTime();
}

std::pair<bool, int32_t> FocFieldCharBattle::AddAttached(int32_t attachedHandle) {
  // The 0 in this result is no place; check the first value before using it.
  if (std::find(attachedHandles_.begin(), attachedHandles_.end(), attachedHandle) != attachedHandles_.end()) return {false, 0};
  attachedHandles_.push_back(attachedHandle);
  // The first handle gets place 0, the second place 1. Places are not stable: after 7, 8 and 9,
  // removing 7 moves 8 to place 0.
  return {true, CurrentAttachedCount() - 1};
}
void FocFieldCharBattle::RemoveAttached(int32_t detachedHandle) { std::erase(attachedHandles_, detachedHandle); }

void FocFieldCharBattle::ResetAttach() {
  if (attachedHandles_.empty()) return;
  // A copy, because removing the buffs changes the list.
  for (int32_t handle : std::vector(attachedHandles_)) {
    // Objects that have left the map are skipped here, and their handles go with the clear below.
    const auto fo = FindOnMap(*Parent(), handle);
    if (auto buffs = fo ? fo->Buffs() : nullptr) buffs->RemoveBuff("", ACTIONFSMSTATE::ATTACHED);
  }
  attachedHandles_.clear();
  AttachedInfo = {};
}

}  // namespace ZoneServerLib::Components::Basic
