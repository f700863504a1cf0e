// A skill as it was when it was used. Skill objects and hits keep it, so nothing that
// happens to the character's skill afterwards reaches a shot on its way.
#pragma once

#include "base/Ref.h"
#include "zone/Contracts/ISkillData.h"
#include "zone/Contracts/SkillPropertyInfo.h"

namespace ZoneServerLib {

class SkillData final : public ISkillData {
 public:
  // What no use changes; copies share it.
  struct Columns;

  // Shared, not copied.
  Ref<SkillPropertyInfo> Info;

  SkillData(const IESClass& row, const Ref<SkillPropertyInfo>& info);
  SkillData(const Ref<Columns>& columns, const Ref<SkillPropertyInfo>& info);
  // The same skill with other numbers.
  SkillData(ISkillData& source, const Ref<SkillPropertyInfo>& info);
  SkillData(const SkillData&);
  SkillData& operator=(const SkillData&);
  ~SkillData();

  bool AbilitySkillObject() const { return Info->AbilitySkillObject; }
  int32_t ClassId() const override;
  Str ClassName() const override;
  Str Group() const override;
  Str SkillClassName() override;
  Str SkillSubCategory() override;
  GameCommon::ESkillType SkillType() override;
  GameCommon::CasterState ActiveType() override;
  Str ActiveCondition() override;
  Seq<Str> UsableEquipmentsCondition() override;
  Str SkillTargetRelation() override;
  bool LookAt() override;
  bool AllowMoveOnCast() override;
  bool IsAttach() override;
  int32_t MaxAttachCount() override;
  Ptr<GameCommon::MovementData> MovementData() override;
  Ptr<GameCommon::ChargeData> ChargeData() override;
  Ptr<GameCommon::ChannelingData> ChannelingData() override;
  double BaseCastingDuration() override;
  double CastingDuration() override;
  double BaseCooldownTime() override;
  double LoopInterval() override;
  double ChannelingDurationTime() override;
  int32_t ChannelingLoopCount() override;
  bool EffectOnAttackSpeed() override;
  double ConsumeMP() override;
  int32_t RegenSPPerHit() override;
  int32_t RegenSPUseSkill() override;
  int32_t BaseMulAttackPower() override;
  int32_t BaseMulHealPower() override;
  int32_t BaseMulHateValue() override;
  double MulAttackPower() override;
  double MulHealPower() override;
  double MulHateValue() override;
  Seq<int32_t> MulAtkPowerOfCharLevel() override;
  double HealPower() override;
  int32_t HateValue() override;
  int32_t GreatHitRate() override;
  double EnhanceDebuffRatio() override;
  Str DamageType() override;
  GameCommon::ESkillAttribute SkillAttribute() override;
  bool IgnoreWeaponAttribute() override;
  int32_t SplashCount() override;
  int32_t RicochetMaxCount() override;
  int32_t RicochetDamageReduceRatio() override;
  Str BuffName() override;
  Str BuffType() override;
  int32_t BuffLevel() override;
  double BuffRate() override;
  bool IgnoreBuffWhenAlready() override;
  Str AttachBuffName() override;
  Str TargetAttachedBuffName() override;
  double MaxTargetRange() override;
  Util::Range<double> AutoUseTargetRange() override;
  double AddAreaMax() override;
  double AddAreaMin() override;
  double AddAreaOffset() override;
  Str GroundShape() override;
  double GroundShapeMin() override;
  double GroundShapeMax() override;
  double GroundShapeWidth() override;
  double GroundShapeAngle() override;
  double GroundShapeOffset() override;
  Seq<Str> SkillObject() override;
  Seq<int32_t> CreateSkillObjectAngle() override;
  Seq<double> CreateSkillObjectDist() override;

 private:
  Ref<Columns> columns_;
};

// Under which key the properties of what isn't on the map itself are listed for its player's client.
namespace LookUpKey {
inline constexpr std::string_view FamilyProperty = "FamilyProperty", Ability = "Ability", Buff = "Buff", Companion = "Companion",
                                  Job = "Job", Vidaru = "Vidaru", Craft = "Craft", Quest = "Quest", CraftQuest = "CraftQuest";
Str Item(ItemTypes itemType);
// Channelled skills have a list of their own.
Str Skill(GameCommon::CasterState casterState);
}  // namespace LookUpKey

}  // namespace ZoneServerLib
