// FocFieldCharBattle: knock-backs and jumps.
#include "base/Errors.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FindOnMap.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using GameCommon::ACTIONFSMSTATE;
using GameCommon::CasterState;

// Turns knock-back messages into a throw. The direction form needs its caster on the map and a
// target that is not immune; it pushes along the given direction, or away from the caster, or
// along the caster's look direction when both stand on one spot. The location form derives the
// speed from two places and the duration. Both end in ReceiveKnockback, which stores the way,
// switches the state and informs the synchronizer. Only the direction form adds the buff, and does
// so even when a mass of 0 or less prevents the push.
void FocFieldCharBattle::DoKnockBack(const KnockbackMessage_Direction& kb) {
  FieldObject& fo = *Parent();
  const auto caster = FindOnMap(fo, kb.CasterHandle);
  if (fo.IsknockBackImmune() || !caster) return;
  Vec2 direction = kb.KbDir;
  if (!kb.IsKbDir) {
    direction = (fo.Position() - caster->Position()).Normalize();
    if (direction == Vec2()) direction = caster->LookDirection();
  }
  if (const double mass = fo.GetOrDefault("Mass"); mass > 0) {
    const Vec2 push = direction * kb.KbForce.Z + direction.Orthogonal(false) * kb.KbForce.X;
    ReceiveKnockback(GameCommon::Battle::CalcKnockBackVelocity({push.X, kb.KbForce.Y, push.Y}, mass, kb.KbDuration), kb);
  }
  KnockBack_BuffProcess(*caster, kb);
}

// EndPos's height is the upward speed.
void FocFieldCharBattle::DoKnockBack(const KnockbackMessage_Location& kb) {
  // Zero would be the divisor below. A negative duration gets past this check, but
  // ReceiveKnockback drops it. Moving 6 units in 2 seconds gives a ground speed of 3.
  if (kb.KbDuration == 0) throw ArgumentError("denominator value (duration) is zero");
  const Vec2 ground = (kb.EndPos.XZ() - kb.StartPos) / kb.KbDuration;
  Vec3 velocity;
  if (Parent()->GetIntOrDefault("Mass") != 0) velocity = {ground.X, kb.EndPos.Y, ground.Y};
  ReceiveKnockback(velocity, kb);
}

void FocFieldCharBattle::ReceiveKnockback(Vec3 velocity, const KnockbackMessage& kb) {
  if (kb.KbDuration <= 0) return;
  if (!velocity.IsValid()) {
    Logger::Log::Error("KnockBack_LocationInversion", "KnockBack Force is invalid. {0}", velocity);
    velocity = Vec3::zero;
  }
  FieldObject& fo = *Parent();
  // Replaces what is left of an earlier throw, so two knock-backs never add up.
  KnockbackVel = {{kb.KbDuration, velocity}};
  const CasterState phase = fo.CasterState();
  // A skill that is still being cast or charged is ended through IDLE before the knock-back state
  // begins; in other phases the state changes directly.
  if (fo.IsInAttack() && (phase == CasterState::Cast || phase == CasterState::Charge || phase == CasterState::Casting))
    fo.SetStateTrigger(ACTIONFSMSTATE::IDLE);
  fo.SetStateTrigger(kb.KnockbackType == KnockbackMessage::EKnockbackType::KNOCKBACK ? ACTIONFSMSTATE::KNOCKBACK
                                                                                     : ACTIONFSMSTATE::QUICKMOVE);
  // The synchronizer gets the whole displacement, not the speed: 3 per second for 2 seconds is
  // sent as 6.
  if (auto sync = fo.Synchronize())
    sync->UpdateFixedMoveInfo(velocity * kb.KbDuration, static_cast<float>(kb.KbDuration), kb.EasingType, kb.EasingFlag);
}

void FocFieldCharBattle::KnockBack_BuffProcess(FieldObject& caster, const KnockbackMessage& kb) {
  if (kb.KbBuffTime <= 0) return;
  const bool isKnockback = kb.KnockbackType == KnockbackMessage::EKnockbackType::KNOCKBACK;
  const auto row = IES::IESTableManager::GetClass("Buff", isKnockback ? "KnockBack" : "QuickMove");
  if (!row) return;
  AddBuffMessage message;
  Scripting::BuffHelper::ReadRow(message, *row);
  message.applyChance = 100;
  message.buffLevel = message.casterLevel = 1;
  message.applyType = "Force";
  message.casterHandle = caster.Handle();
  // The message's buff time takes the place of the life time for this one buff.
  AddBuffMessageExtensions::AddOverrideProperty(message, "LifeTime", kb.KbBuffTime);
  Scripting::BuffHelper::Add(&caster, Parent(), message);
}

void FocFieldCharBattle::OnReceiveJump() {
  if (Parent()->IsAbleToJump()) Parent()->SetStateTrigger(ACTIONFSMSTATE::JUMP);
}

}  // namespace ZoneServerLib::Components::Basic
