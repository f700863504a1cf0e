#include "zone/Combat/SkillData.h"

#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "rules/PureFormula/ItemTypes.h"
#include "zone/Combat/SkillColumns.h"

namespace ZoneServerLib {

using GameCommon::CasterState;

SkillData::Columns::Columns(const IESClass& row)
    : ClassId(row.ClassId()),
      ClassName(row.ClassName()),
      Group(row.Group()),
      SkillClassName(ClassName),
      ActiveCondition(row.GetString("ActiveCondition")),
      SkillTargetRelation(row.GetStringOrDefault("SkillTargetRelation")),
      ActiveType(row.GetEnum<CasterState>("ActiveType", true)) {
  if (ActiveType == CasterState::Charge) ChargeData.emplace(row);
  if (ActiveType == CasterState::Channeling) ChannelingData.emplace(row);
  if (row.GetBoolOrDefault("IsMovement")) MovementData.emplace(row);
#define X(Type, Name)              \
  static const Sym k##Name{#Name}; \
  Name = ReadColumn<Type>(row, k##Name);
  SKILL_PROPERTIES(X)
  SKILL_ROW_COLUMNS(X)
#undef X
}

template <class T>
static std::optional<T> CopyOf(Ptr<T> data) {
  return data ? std::optional<T>(*data) : std::nullopt;
}

SkillData::Columns::Columns(ISkillData& skill)
    : ClassId(skill.ClassId()),
      ClassName(skill.ClassName()),
      Group(skill.Group()),
      SkillClassName(skill.SkillClassName()),
      ActiveCondition(skill.ActiveCondition()),
      SkillTargetRelation(skill.SkillTargetRelation()),
      ActiveType(skill.ActiveType()),
      MovementData(CopyOf(skill.MovementData())),
      ChargeData(CopyOf(skill.ChargeData())),
      ChannelingData(CopyOf(skill.ChannelingData())) {
#define X(Type, Name) Name = skill.Name();
  SKILL_PROPERTIES(X)
  SKILL_ROW_COLUMNS(X)
#undef X
}

SkillData::SkillData(const IESClass& row, const Ref<SkillPropertyInfo>& info) : Info(info), columns_(Ref<Columns>::New(row)) {}
SkillData::SkillData(const Ref<Columns>& columns, const Ref<SkillPropertyInfo>& info) : Info(info), columns_(columns) {}
SkillData::SkillData(ISkillData& source, const Ref<SkillPropertyInfo>& info) : Info(info) {
  const auto* data = dynamic_cast<SkillData*>(&source);
  columns_ = data ? data->columns_ : Ref<Columns>::New(source);
}
SkillData::SkillData(const SkillData&) = default;
SkillData& SkillData::operator=(const SkillData&) = default;
SkillData::~SkillData() = default;

int32_t SkillData::ClassId() const { return columns_->ClassId; }
Str SkillData::ClassName() const { return columns_->ClassName; }
Str SkillData::Group() const { return columns_->Group; }

template <class T>
static Ptr<T> PointerTo(std::optional<T>& data) {
  return data ? &*data : nullptr;
}
Ptr<GameCommon::MovementData> SkillData::MovementData() { return PointerTo(columns_->MovementData); }
Ptr<GameCommon::ChargeData> SkillData::ChargeData() { return PointerTo(columns_->ChargeData); }
Ptr<GameCommon::ChannelingData> SkillData::ChannelingData() { return PointerTo(columns_->ChannelingData); }

#define X(Type, Name) \
  Type SkillData::Name() { return columns_->Name; }
X(Str, SkillClassName)
X(Str, ActiveCondition)
X(Str, SkillTargetRelation)
X(CasterState, ActiveType)
SKILL_PROPERTIES(X)
SKILL_ROW_COLUMNS(X)
#undef X

// What the use has its own numbers for; one that it doesn't say is 0.
#define X(Type, Name) \
  Type SkillData::Name() { return Info->Name.Value(); }
X(Str, BuffName)
X(Str, BuffType)
X(Str, AttachBuffName)
X(Str, TargetAttachedBuffName)
X(bool, IgnoreBuffWhenAlready)
X(Util::Range<double>, AutoUseTargetRange)
X(double, CastingDuration)
#undef X
#define X(Type, Name) \
  Type SkillData::Name() { return Info->Name.Value().value_or(0); }
X(double, MulAttackPower)
X(double, MulHealPower)
X(double, MulHateValue)
X(double, EnhanceDebuffRatio)
X(double, ConsumeMP)
X(double, HealPower)
X(double, BuffRate)
X(double, AddAreaMax)
X(double, AddAreaMin)
X(double, AddAreaOffset)
X(double, MaxTargetRange)
X(double, LoopInterval)
X(double, ChannelingDurationTime)
X(int32_t, GreatHitRate)
X(int32_t, BuffLevel)
X(int32_t, SplashCount)
X(int32_t, ChannelingLoopCount)
X(int32_t, MaxAttachCount)
X(int32_t, RicochetMaxCount)
X(int32_t, RicochetDamageReduceRatio)
#undef X

}  // namespace ZoneServerLib

namespace ZoneServerLib::LookUpKey {

Str Item(ItemTypes itemType) { return Format("Item.{0}", itemType); }
Str Skill(GameCommon::CasterState casterState) { return casterState == GameCommon::CasterState::Channeling ? "Skill.Channeling" : "Skill"; }

}  // namespace ZoneServerLib::LookUpKey
