#include "zone/Combat/SkillInstance.h"

#include "base/Errors.h"
#include "data/IES/IESObject.h"
#include "zone/Contracts/Scripting/ISkillScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib {

SkillInstance::SkillInstance(GameEngine& engine, IESClass& row, int32_t cooldown)
    : packetSync_(engine.LookupModule(), LookUpKey::Skill(ActiveType())) {
  IES(Ref<IESObject>::New(&row));
}
SkillInstance::~SkillInstance() = default;
double SkillInstance::RemainCoolTime() const { return {}; }
void SkillInstance::RemainCoolTime(double value) {}
SkillData SkillInstance::GetSkillData() { throw NotImplementedError(); }
void SkillInstance::OnInitialize() {}
void SkillInstance::OnRecalcCp() {}
bool SkillInstance::IsReferenceToFieldSkill() const { return {}; }
void SkillInstance::RemoveReferencedFieldSkill(int32_t handle) {}
GameCommon::AnimEvent SkillInstance::GetAnimEvent(GameCommon::EAnimEventType key) const { return {}; }
Str SkillInstance::SkillClassName() { return {}; }
Str SkillInstance::SkillSubCategory() { return {}; }
GameCommon::ESkillType SkillInstance::SkillType() { return {}; }
GameCommon::CasterState SkillInstance::ActiveType() { return {}; }
Str SkillInstance::ActiveCondition() { return {}; }
Seq<Str> SkillInstance::UsableEquipmentsCondition() { return {}; }
Str SkillInstance::SkillTargetRelation() { return {}; }
bool SkillInstance::LookAt() { return {}; }
bool SkillInstance::AllowMoveOnCast() { return {}; }
bool SkillInstance::IsAttach() { return {}; }
int32_t SkillInstance::MaxAttachCount() { return {}; }
Ptr<GameCommon::MovementData> SkillInstance::MovementData() { return {}; }
Ptr<GameCommon::ChargeData> SkillInstance::ChargeData() { return {}; }
Ptr<GameCommon::ChannelingData> SkillInstance::ChannelingData() { return {}; }
double SkillInstance::BaseCastingDuration() { return {}; }
double SkillInstance::CastingDuration() { return {}; }
double SkillInstance::BaseCooldownTime() { return {}; }
double SkillInstance::LoopInterval() { return {}; }
double SkillInstance::ChannelingDurationTime() { return {}; }
int32_t SkillInstance::ChannelingLoopCount() { return {}; }
bool SkillInstance::EffectOnAttackSpeed() { return {}; }
double SkillInstance::ConsumeMP() { return {}; }
int32_t SkillInstance::RegenSPPerHit() { return {}; }
int32_t SkillInstance::RegenSPUseSkill() { return {}; }
int32_t SkillInstance::BaseMulAttackPower() { return {}; }
int32_t SkillInstance::BaseMulHealPower() { return {}; }
int32_t SkillInstance::BaseMulHateValue() { return {}; }
double SkillInstance::MulAttackPower() { return {}; }
double SkillInstance::MulHealPower() { return {}; }
double SkillInstance::MulHateValue() { return {}; }
Seq<int32_t> SkillInstance::MulAtkPowerOfCharLevel() { return {}; }
double SkillInstance::HealPower() { return {}; }
int32_t SkillInstance::HateValue() { return {}; }
int32_t SkillInstance::GreatHitRate() { return {}; }
double SkillInstance::EnhanceDebuffRatio() { return {}; }
Str SkillInstance::DamageType() { return {}; }
GameCommon::ESkillAttribute SkillInstance::SkillAttribute() { return {}; }
bool SkillInstance::IgnoreWeaponAttribute() { return {}; }
int32_t SkillInstance::SplashCount() { return {}; }
int32_t SkillInstance::RicochetMaxCount() { return {}; }
int32_t SkillInstance::RicochetDamageReduceRatio() { return {}; }
Str SkillInstance::BuffName() { return {}; }
Str SkillInstance::BuffType() { return {}; }
int32_t SkillInstance::BuffLevel() { return {}; }
double SkillInstance::BuffRate() { return {}; }
bool SkillInstance::IgnoreBuffWhenAlready() { return {}; }
Str SkillInstance::AttachBuffName() { return {}; }
Str SkillInstance::TargetAttachedBuffName() { return {}; }
double SkillInstance::MaxTargetRange() { return {}; }
Util::Range<double> SkillInstance::AutoUseTargetRange() { return {}; }
double SkillInstance::AddAreaMax() { return {}; }
double SkillInstance::AddAreaMin() { return {}; }
double SkillInstance::AddAreaOffset() { return {}; }
Str SkillInstance::GroundShape() { return {}; }
double SkillInstance::GroundShapeMin() { return {}; }
double SkillInstance::GroundShapeMax() { return {}; }
double SkillInstance::GroundShapeWidth() { return {}; }
double SkillInstance::GroundShapeAngle() { return {}; }
double SkillInstance::GroundShapeOffset() { return {}; }
Seq<Str> SkillInstance::SkillObject() { return {}; }
Seq<int32_t> SkillInstance::CreateSkillObjectAngle() { return {}; }
Seq<double> SkillInstance::CreateSkillObjectDist() { return {}; }
Ptr<IFieldChar> SkillInstance::User() { return {}; }
GameCommon::ButtonType SkillInstance::ButtonType() { return {}; }
int32_t SkillInstance::Priority() { return {}; }
bool SkillInstance::IsToggle() { return {}; }
bool SkillInstance::IsTownUsable() { return {}; }
Seq<Str> SkillInstance::UsableStance() { return {}; }
Vec2 SkillInstance::Position() { return {}; }
void SkillInstance::Position(Vec2 value) {}
int32_t SkillInstance::TargetHandle() { return {}; }
void SkillInstance::TargetHandle(int32_t value) {}
void SkillInstance::SetCooldownStamp(double curTime) {}
void SkillInstance::SetCooldownStamp(double curTime, double cooldown) {}
double SkillInstance::GetRestCooldown(double curTime) { return {}; }
Str SkillInstance::NextSkillClassName(int32_t transitionKey) { return {}; }
bool SkillInstance::CheckUseSkill() { return {}; }
void SkillInstance::OnStart(double curTime) {}
void SkillInstance::OnCastingComplete() {}
bool SkillInstance::OnUpdate(double dt, GameCommon::CasterState casterState) { return {}; }
void SkillInstance::UseSkillMessage(Ptr<MessageBase> message) {}
void SkillInstance::OnEnd() {}
int32_t SkillInstance::SkillUseCount() { return {}; }
void SkillInstance::ResetSkillUseCount() {}
Ref<CreateSkillObjects> SkillInstance::CreateCustomSkillObjects() { return {}; }
void SkillInstance::AddReferencedFieldSkill(Ptr<IFieldSkill> fieldSkill) {}
Seq<Ptr<IFieldSkill>> SkillInstance::GetReferencedFieldSkillList() { return {}; }
void SkillInstance::RemoveAllReferencedFieldSkill() {}
int32_t SkillInstance::CastAnimCount() { return {}; }
int32_t SkillInstance::ShotAnimCount() { return {}; }
int32_t SkillInstance::LoopAnimCount() { return {}; }
int32_t SkillInstance::ChannelingAnimCount() { return {}; }
int32_t SkillInstance::CasterStateAnimIndex() { return {}; }
double SkillInstance::BoostSkillSpeed() { return {}; }
Str SkillInstance::GetAnimEventName(GameCommon::EAnimEventType key, int32_t index) { return {}; }
void SkillInstance::SetAnimEvent(GameCommon::EAnimEventType key, const GameCommon::AnimEvent& animEvent) {}
GameCommon::AnimEvent SkillInstance::GetAnimEvent(GameCommon::CasterState key) { return {}; }
GameCommon::AnimEvent SkillInstance::ApplyHitDelay(const GameCommon::AnimEvent& animEvent, int32_t hitIndex) { return {}; }
Ref<PKS_ZC_IESOBJECT> SkillInstance::GetAddPacket() { return {}; }
Ref<PKS_ZC_IESOBJECT> SkillInstance::GetUpdatePacket() { return {}; }
double SkillInstance::CooldownTime() const { return {}; }

}  // namespace ZoneServerLib

namespace ZoneServerLib::SkillFactory {

std::shared_ptr<SkillInstance> CreateInstance(GameEngine& engine, int32_t classId, int32_t cooldown) { return {}; }
std::shared_ptr<SkillInstance> CreateInstance(GameEngine& engine, std::string_view className, int32_t cooldown) { return {}; }

}  // namespace ZoneServerLib::SkillFactory
