// A field object's actions, as the zone reports them: action states, and the times of an attack's animations.
#include <algorithm>
#include <cmath>

#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/ActionStates.h"
#include "data/IES/IESTable.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "rules/GameCommon/AnimEvents.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Movement.h"

namespace ClientLib {

using GameCommon::AnimEvent;
using GameCommon::CasterState;
using GameCommon::EAnimEventType;
using GameCommon::ESkillType;
using Util::Vec2;
namespace MATH = Util::MATH;

// States.

void FieldObject::InitFSM() {
  if (IdSpace() != "SkillObject" && IdSpace() != "Item") ActionFSM = ActionStates::New(*this);
  actTriggers_.Reset();
}

FieldObject::ACTIONFSMSTATE FieldObject::CurrentAction() const { return ActionFSM ? ActionFSM->StateKey() : ACTIONFSMSTATE::IDLE; }
double FieldObject::StateElapsedTime() const { return ActionFSM ? ActionFSM->StateElapsedTime() : 0; }

void FieldObject::UpdateActionRequest() {
  if (ActionRequest.empty() || ActionRequest.front()->timestamp > client_.Clock->Shown()) return;
  const auto request = ActionRequest.front();
  ActionRequest.erase(ActionRequest.begin());

  const ACTIONFSMSTATE action{request->action};
  switch (action) {
    case ACTIONFSMSTATE::BORN:
    case ACTIONFSMSTATE::ACTIVE:
    case ACTIONFSMSTATE::ACTIVELOOP:
      return;
    case ACTIONFSMSTATE::ATTACK: {
      if (!request->attack_info) throw ArgumentError("invalid packet values. not found 'attack_info'");
      const auto& attack = *request->attack_info;
      LookDir({attack.LookDirX, attack.LookDirY});
      return OnAttack(attack);  // asks for the state itself
    }
    case ACTIONFSMSTATE::ATTACHED: {
      if (!request->attached_info) throw ArgumentError("invalid packet values. not found 'attached_info'");
      const auto& info = *request->attached_info;
      AttachInfo = {info.AttachCasterHandle, info.AttachedBuffClassId, info.AttachedDummyOrder};
      break;
    }
    case ACTIONFSMSTATE::DEAD:
      KillerHandle = request->killerHandle;
      break;
    case ACTIONFSMSTATE::IDLE:
      if (IsInKnockback() || IsInQuickMove()) return;  // these end by themselves
      break;
    default:
      break;
  }
  SetStateTrigger(action);
}

void FieldObject::UpdateStateTransition() {
  if (!actTriggers_.IsAny() || !ActionFSM) return;
  const ACTIONFSMSTATE next = GameCommon::ActionFSMRule::NextStateRequest(CurrentAction(), actTriggers_);
  if (next != ACTIONFSMSTATE::NONE) ActionFSM->ChangeState(next);
  ResetTriggers();
}

// Checks of what the object may do.

bool FieldObject::IsInSkillCast() const { return IsInAttack() && !client_.AutoPlay->IsOn(); }
bool FieldObject::IsAbleToAct() const { return IsAlive() && !IsFreeze() && !IsInJump() && !IsAttached() && !IsStun(); }
bool FieldObject::IsAbleToToAttack() const { return IsAbleToAct() && !UnableToAttack() && !IsCurrentAttackHolding(); }
bool FieldObject::IsAbleToCastSkill() const { return IsAbleToAct() && !UnableToActiveSkill() && !IsCurrentAttackHolding(); }
bool FieldObject::IsAbleToUseItem() const { return IsAlive() && !UnusableConsumeItem(); }
bool FieldObject::IsAbleToAreaIndicatorShow() const { return IsAlive() && !IsStun(); }
bool FieldObject::IsAbleToMove_ToUseSkill() const { return IsAlive() && !IsStun() && !IsFreeze() && !UnableToMove() && !IsInAttack(); }

// An animation without a length in the table has no times either: NaN, which holds nothing.
bool FieldObject::IsCurrentAttackHolding() const {
  return CurrentAttackInstance && casterState_ != CasterState::Cast &&
         client_.Clock->Now() <= LastAnimUsageTime + DelayedAnimEvent.AttackHoldDuration;
}

bool FieldObject::IsCurrentMoveHolding() const {
  if (!CurrentAttackInstance) return false;
  if (client_.Clock->Now() < LastAnimUsageTime + DelayedAnimEvent.MoveHoldDuration) return true;
  switch (casterState_) {
    case CasterState::None:
    case CasterState::Shot:
      return false;
    case CasterState::Channelingshot:
      return true;
    default:
      return !CurrentAttackInstance->AllowMoveOnCast;
  }
}

// Attacks.

void FieldObject::OnAttack(const Packet::Message::PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK& attack) {
  const GameCommon::CasterState state{attack.casterState};
  const bool isNew = casterState_ == CasterState::None;

  if (IsMyPlayer()) {
    NextAttackInstance = client_.SkillManager->FindSkillByClassID(attack.skillId);
    if (!NextAttackInstance) {  // it may have gone with the last job, in the midst of a blow
      if (state == CasterState::None) CasterState(state);
      return;
    }
    if (isNew) BeginAttack(*NextAttackInstance);
    CasterState(state);
    if (attack.isCurrSkillNull) return;
    PrepareAttack(*NextAttackInstance, attack);
    client_.SkillRequests->EndWait(NextAttackInstance->Handle);
    DelayedAnimEvent = NextAttackInstance->GetAnimEvent(state);
    return;
  }

  if (state != CasterState::None) {
    if (FellowSkillInventory) {
      FellowSkillInventory->SetTargetHandle(attack.targetHandle);
      CurrentAttackInstance = FellowSkillInventory->FindSkillByClassID(attack.skillId);
      if (!CurrentAttackInstance) Logger::Log::Error("OnAttack", "not found skill : SkillClassId({0})", attack.skillId);
    } else {
      CurrentAttackInstance = SkillFactory::CreateInstance(attack.skillId, Handle);
    }
    if (CurrentAttackInstance) {
      PrepareAttack(*CurrentAttackInstance, attack);
      CurrentAttackInstance->SetCooldownStamp(client_.Clock->Now());
      if (isNew) {
        BeginAttack(*CurrentAttackInstance);
        DelayedAnimEvent = CurrentAttackInstance->GetAnimEvent(state);
      }
    }
  }
  CasterState(state);
}

void FieldObject::BeginAttack(const SkillInstance& skill) {
  SetStateTrigger(ACTIONFSMSTATE::ATTACK);
  dummyPosForEffect = CalcSkillEndPos(skill.GetStringOrDefault("AreaShape"), skill.GetOrDefault("AreaMax"), Position(), lookDir_);
}

void FieldObject::PrepareAttack(SkillInstance& skill, const Packet::Message::PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK& attack) {
  skill.TargetHandle = attack.targetHandle;
  skill.Position = {attack.skillPosX, attack.skillPosY};
  skill.Interval = attack.skillLength;
  OverwriteAttackInstance(skill, GameCommon::CasterState{attack.casterState}, attack.skillAnimId);
  skill.ResetHitDelayTime();
}

void FieldObject::OverwriteAttackInstance(SkillInstance& attackInst, GameCommon::CasterState key, int32_t animIndex) {
  if (key == CasterState::None || !AnimList) return;
  const bool isMonster = GetStringOrDefault("Type") == "Monster";
  const Str animName = attackInst.GetAnimName(key, animIndex);
  AnimEvent event = attackInst.GetAnimEvent(key);
  event.AnimIdspace = AnimList->Idspace();

  // How much slower than recorded the animation plays. A character's blow takes a second unless the zone says otherwise.
  const double length = AnimList->GetOrDefault(Format("length_{0}", animName));
  double slowness = attackInst.SkillType == ESkillType::NormalAttack && !isMonster ? 1 / length : 1;
  event.AnimLength = slowness * length;
  event.SkillLength = attackInst.Interval != 0 ? attackInst.Interval : event.AnimLength;
  slowness *= event.SkillLength / event.AnimLength;
  // A phase without an animation of its own, or of no known length, goes on with the figure's at its usual speed.
  attackInst.SpeedRate = event.AnimLength > 0 ? 1 / slowness : 1;

  event.HitTimeArray = event.HitDelayArray = Seq<double>(empty);
  if (AnimEventTable && !animName.empty()) ReadMoments(*AnimEventTable, animName, slowness, event);
  if (isMonster || attackInst.SkillType == ESkillType::Collecting || event.AnimEventType == EAnimEventType::Cast) {
    event.AttackHoldDuration = event.MoveHoldDuration = event.SkillLength;
  } else {
    for (double* hold : {&event.AttackHoldDuration, &event.MoveHoldDuration})
      if (*hold > event.SkillLength) *hold = event.SkillLength;
  }
  attackInst.SetAnimEvent(key, event);
}

void FieldObject::CasterState(GameCommon::CasterState value) {
  if (value == casterState_) return;
  PrevCasterState = std::exchange(casterState_, value);
  if (value == CasterState::None) return;
  LastAnimUsageTime = client_.Clock->Shown();
  if (CurrentAttackInstance) CurrentAttackInstance->AnimTime = LastAnimUsageTime;
  ChangeActionState();
}

void FieldObject::JumpState(ClientLib::JumpState value) {
  if (value == jumpState_ || (value == JumpState::End && jumpState_ == JumpState::None)) return;
  jumpState_ = value;
  if (value != JumpState::None) ChangeActionState();
}

// Walking while shooting.

void FieldObject::WalkshotDirection(ClientLib::WalkshotDirection value) {
  if (std::exchange(walkshotDirection_, value) != value && value != WalkshotDirection::None) ChangeActionState_AnimationTimeMaintain();
}

Vec2 FieldObject::CalibratedDirection(Vec2 dir) {
  const auto calibrate = [](double c) {
    return c >= MATH::Angle67_5     ? 1
           : c >= MATH::Angle45     ? MATH::Angle67_5
           : c >= MATH::Angle33_75  ? MATH::Angle45
           : c >= MATH::Angle11_25  ? MATH::Angle22_5
           : c >= -MATH::Angle11_25 ? 0
           : c >= -MATH::Angle33_75 ? -MATH::Angle22_5
           : c >= -MATH::Angle45    ? -MATH::Angle45
           : c >= -MATH::Angle67_5  ? -MATH::Angle67_5
                                    : -1;
  };
  return {calibrate(dir.X), calibrate(dir.Y)};
}

void FieldObject::InitWalkshot() {
  Ptr<FieldObject> target;
  if (IsInMove() && CurrentAttackInstance) target = client_.GetFieldObject(CurrentAttackInstance->TargetHandle);
  if (!target) return WalkshotDirection(IsInMove() ? WalkshotDirection::Dir2 : WalkshotDirection::Dir5);

  const Vec2 look = CalibratedDirection(target->Position() - Position()), move = CalibratedDirection(moveDir_);
  LookDir(look);
  // The way of the move as one of sixteen, anticlockwise from +X. Those along the axes are wider than the others.
  constexpr double kBounds[] = {MATH::Angle15,  MATH::Angle30,  MATH::Angle60,  MATH::Angle75,
                                MATH::Angle105, MATH::Angle120, MATH::Angle150, MATH::Angle165};
  const double moveAngle = std::atan2(move.Y, move.X), lookAngle = std::atan2(look.Y, look.X);
  const auto sector = std::ranges::lower_bound(kBounds, std::fabs(moveAngle)) - kBounds;
  // Relative to where it looks, in quarters.
  const int turn = lookAngle >= 0 && lookAngle <= MATH::Angle90                  ? 0
                   : lookAngle > MATH::Angle90 && lookAngle <= MATH::Angle180    ? 12
                   : lookAngle >= -MATH::Angle180 && lookAngle <= -MATH::Angle90 ? 8
                                                                                 : 4;
  WalkshotDirection(ClientLib::WalkshotDirection{static_cast<int32_t>((moveAngle >= 0 ? sector : 16 - sector) + turn) % 16});
}

}  // namespace ClientLib
