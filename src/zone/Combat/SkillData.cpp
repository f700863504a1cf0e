#include "zone/Combat/SkillData.h"

namespace ZoneServerLib {

SkillData::SkillData(const IESClass& row, const Ref<SkillPropertyInfo>& info) {}
SkillData::SkillData(ISkillData& source, const Ref<SkillPropertyInfo>& info) {}
SkillData::SkillData(const SkillData&) {}
SkillData::~SkillData() = default;
int32_t SkillData::ClassId() const { return {}; }
Str SkillData::ClassName() const { return {}; }
Str SkillData::Group() const { return {}; }
Str SkillData::SkillClassName() { return {}; }
Str SkillData::SkillSubCategory() { return {}; }
GameCommon::ESkillType SkillData::SkillType() { return {}; }
GameCommon::CasterState SkillData::ActiveType() { return {}; }
Str SkillData::ActiveCondition() { return {}; }
Seq<Str> SkillData::UsableEquipmentsCondition() { return {}; }
Str SkillData::SkillTargetRelation() { return {}; }
bool SkillData::LookAt() { return {}; }
bool SkillData::AllowMoveOnCast() { return {}; }
bool SkillData::IsAttach() { return {}; }
int32_t SkillData::MaxAttachCount() { return {}; }
Ptr<GameCommon::MovementData> SkillData::MovementData() { return {}; }
Ptr<GameCommon::ChargeData> SkillData::ChargeData() { return {}; }
Ptr<GameCommon::ChannelingData> SkillData::ChannelingData() { return {}; }
double SkillData::BaseCastingDuration() { return {}; }
double SkillData::CastingDuration() { return {}; }
double SkillData::BaseCooldownTime() { return {}; }
double SkillData::LoopInterval() { return {}; }
double SkillData::ChannelingDurationTime() { return {}; }
int32_t SkillData::ChannelingLoopCount() { return {}; }
bool SkillData::EffectOnAttackSpeed() { return {}; }
double SkillData::ConsumeMP() { return {}; }
int32_t SkillData::RegenSPPerHit() { return {}; }
int32_t SkillData::RegenSPUseSkill() { return {}; }
int32_t SkillData::BaseMulAttackPower() { return {}; }
int32_t SkillData::BaseMulHealPower() { return {}; }
int32_t SkillData::BaseMulHateValue() { return {}; }
double SkillData::MulAttackPower() { return {}; }
double SkillData::MulHealPower() { return {}; }
double SkillData::MulHateValue() { return {}; }
Seq<int32_t> SkillData::MulAtkPowerOfCharLevel() { return {}; }
double SkillData::HealPower() { return {}; }
int32_t SkillData::HateValue() { return {}; }
int32_t SkillData::GreatHitRate() { return {}; }
double SkillData::EnhanceDebuffRatio() { return {}; }
Str SkillData::DamageType() { return {}; }
GameCommon::ESkillAttribute SkillData::SkillAttribute() { return {}; }
bool SkillData::IgnoreWeaponAttribute() { return {}; }
int32_t SkillData::SplashCount() { return {}; }
int32_t SkillData::RicochetMaxCount() { return {}; }
int32_t SkillData::RicochetDamageReduceRatio() { return {}; }
Str SkillData::BuffName() { return {}; }
Str SkillData::BuffType() { return {}; }
int32_t SkillData::BuffLevel() { return {}; }
double SkillData::BuffRate() { return {}; }
bool SkillData::IgnoreBuffWhenAlready() { return {}; }
Str SkillData::AttachBuffName() { return {}; }
Str SkillData::TargetAttachedBuffName() { return {}; }
double SkillData::MaxTargetRange() { return {}; }
Util::Range<double> SkillData::AutoUseTargetRange() { return {}; }
double SkillData::AddAreaMax() { return {}; }
double SkillData::AddAreaMin() { return {}; }
double SkillData::AddAreaOffset() { return {}; }
Str SkillData::GroundShape() { return {}; }
double SkillData::GroundShapeMin() { return {}; }
double SkillData::GroundShapeMax() { return {}; }
double SkillData::GroundShapeWidth() { return {}; }
double SkillData::GroundShapeAngle() { return {}; }
double SkillData::GroundShapeOffset() { return {}; }
Seq<Str> SkillData::SkillObject() { return {}; }
Seq<int32_t> SkillData::CreateSkillObjectAngle() { return {}; }
Seq<double> SkillData::CreateSkillObjectDist() { return {}; }

}  // namespace ZoneServerLib

namespace ZoneServerLib::LookUpKey {

Str Item(ItemTypes itemType) { return {}; }
Str Skill(GameCommon::CasterState casterState) { return {}; }

}  // namespace ZoneServerLib::LookUpKey
