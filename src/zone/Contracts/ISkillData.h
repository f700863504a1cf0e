// The numbers of a skill: of one that a character has, or of a table row with
// overrides. Times are in seconds, angles in degrees.
#pragma once

#include "base/Seq.h"
#include "data/IES/IPropertyView.h"
#include "foundation/Util/Range.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ISkillData : public IES::IIESEntity {
 public:
  // Kind and use.
  virtual Str SkillClassName() { return {}; }
  virtual Str SkillSubCategory() { return {}; }
  virtual GameCommon::ESkillType SkillType() { return {}; }
  virtual GameCommon::CasterState ActiveType() { return {}; }
  virtual Str ActiveCondition() { return {}; }
  virtual Seq<Str> UsableEquipmentsCondition() { return {}; }
  virtual Str SkillTargetRelation() { return {}; }
  // The user turns to the target.
  virtual bool LookAt() { return {}; }
  virtual bool AllowMoveOnCast() { return {}; }
  // The user clings to the target.
  virtual bool IsAttach() { return {}; }
  virtual int32_t MaxAttachCount() { return {}; }
  // Null for a skill that doesn't move its user, isn't charged, isn't channelled.
  virtual Ptr<GameCommon::MovementData> MovementData() { return {}; }
  virtual Ptr<GameCommon::ChargeData> ChargeData() { return {}; }
  virtual Ptr<GameCommon::ChannelingData> ChannelingData() { return {}; }

  // Time and cost.
  virtual double BaseCastingDuration() { return {}; }
  virtual double CastingDuration() { return {}; }
  virtual double BaseCooldownTime() { return {}; }
  virtual double LoopInterval() { return {}; }
  virtual double ChannelingDurationTime() { return {}; }
  virtual int32_t ChannelingLoopCount() { return {}; }
  virtual bool EffectOnAttackSpeed() { return {}; }
  virtual double ConsumeMP() { return {}; }
  virtual int32_t RegenSPPerHit() { return {}; }
  virtual int32_t RegenSPUseSkill() { return {}; }

  // Damage and healing. The Base ones are the row's percentages, the others what all bonuses make of them.
  virtual int32_t BaseMulAttackPower() { return {}; }
  virtual int32_t BaseMulHealPower() { return {}; }
  virtual int32_t BaseMulHateValue() { return {}; }
  virtual double MulAttackPower() { return {}; }
  virtual double MulHealPower() { return {}; }
  virtual double MulHateValue() { return {}; }
  virtual Seq<int32_t> MulAtkPowerOfCharLevel() { return {}; }
  virtual double HealPower() { return {}; }
  virtual int32_t HateValue() { return {}; }
  virtual int32_t GreatHitRate() { return {}; }
  virtual double EnhanceDebuffRatio() { return {}; }
  // "Melee", "Shoot" or "Magic".
  virtual Str DamageType() { return {}; }
  virtual GameCommon::ESkillAttribute SkillAttribute() { return {}; }
  virtual bool IgnoreWeaponAttribute() { return {}; }
  virtual int32_t SplashCount() { return {}; }
  virtual int32_t RicochetMaxCount() { return {}; }
  // Percent for each bounce.
  virtual int32_t RicochetDamageReduceRatio() { return {}; }

  // Buffs for the target, and the one that it must already carry.
  virtual Str BuffName() { return {}; }
  virtual Str BuffType() { return {}; }
  virtual int32_t BuffLevel() { return {}; }
  virtual double BuffRate() { return {}; }
  virtual bool IgnoreBuffWhenAlready() { return {}; }
  virtual Str AttachBuffName() { return {}; }
  virtual Str TargetAttachedBuffName() { return {}; }

  // Ranges, and the area on the ground.
  virtual double MaxTargetRange() { return {}; }
  virtual Util::Range<double> AutoUseTargetRange() { return {}; }
  virtual double AddAreaMax() { return {}; }
  virtual double AddAreaMin() { return {}; }
  virtual double AddAreaOffset() { return {}; }
  virtual Str GroundShape() { return {}; }
  virtual double GroundShapeMin() { return {}; }
  virtual double GroundShapeMax() { return {}; }
  virtual double GroundShapeWidth() { return {}; }
  virtual double GroundShapeAngle() { return {}; }
  virtual double GroundShapeOffset() { return {}; }

  // The skill objects that it creates.
  virtual Seq<Str> SkillObject() { return {}; }
  virtual Seq<int32_t> CreateSkillObjectAngle() { return {}; }
  virtual Seq<double> CreateSkillObjectDist() { return {}; }

 protected:
  ~ISkillData() = default;
};

}  // namespace ZoneServerLib::Contracts
