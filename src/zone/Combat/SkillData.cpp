/*
 * Builds the copy of a skill and reads from it. The columns come either straight from a table row
 * or from a live SkillInstance through its accessors, which include changes made during play. A
 * SkillData holds them by reference, so copying it is cheap, and its bonuses come from Info
 * instead. The accessors are generated from the same list as the fields. The keys for property
 * lists stand at the end.
 */
#include "zone/Combat/SkillData.h"

#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "rules/PureFormula/ItemTypes.h"
#include "zone/Combat/SkillColumns.h"
#include "zone/Combat/SkillInstance.h"

namespace ZoneServerLib {

using GameCommon::CasterState;

// SkillClassName is copied from ClassName, which therefore has to stay declared before it.
SkillData::Columns::Columns(const IESClass& row)
    : ClassId(row.ClassId()),
      ClassName(row.ClassName()),
      Group(row.Group()),
      SkillClassName(ClassName),
      ActiveCondition(row.GetString("ActiveCondition")),
      SkillTargetRelation(row.GetStringOrDefault("SkillTargetRelation")),
      ActiveType(row.GetEnum<CasterState>("ActiveType", true)) {
  // The columns for charging and channelling are read just for skills of that type, while movement
  // depends on a column of its own and can go with either.
  if (ActiveType == CasterState::Charge) ChargeData.emplace(row);
  if (ActiveType == CasterState::Channeling) ChannelingData.emplace(row);
  if (row.GetBoolOrDefault("IsMovement")) MovementData.emplace(row);
#define SKILL_ROW(Type, Name) SKILL_PROPERTY(Type, Name)
// The static key is made when the first row is read and serves all later rows.
#define SKILL_PROPERTY(Type, Name) \
  static const Sym k##Name{#Name}; \
  Name = ReadColumn<Type>(row, k##Name);
#include "zone/Contracts/SkillNumbers.def"
}

// A null pointer, from a skill without such data, gives an empty optional.
template <class T>
static std::optional<T> CopyOf(Ptr<T> data) {
  return data ? std::optional<T>(*data) : std::nullopt;
}

SkillData::Columns::Columns(SkillInstance& skill)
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
#define SKILL_ROW(Type, Name) Name = skill.Name();
#define SKILL_PROPERTY(Type, Name) Name = skill.Name();
#include "zone/Contracts/SkillNumbers.def"
}

SkillData::SkillData(const IESClass& row, const Ref<SkillPropertyInfo>& info) : Info(info), columns_(Ref<Columns>::New(row)) {}
SkillData::SkillData(const Ref<Columns>& columns, const Ref<SkillPropertyInfo>& info) : Info(info), columns_(columns) {}
// Defaulted here and not in the header, where Columns is still incomplete.
SkillData::SkillData(const SkillData&) = default;
SkillData& SkillData::operator=(const SkillData&) = default;
SkillData::~SkillData() = default;

int32_t SkillData::ClassId() const { return columns_->ClassId; }
Str SkillData::ClassName() const { return columns_->ClassName; }
Str SkillData::Group() const { return columns_->Group; }

template <class T>
static const T& OrNone(const T& number) {
  return number;
}
// A bonus that isn't set counts as 0.
template <class T>
static T OrNone(const std::optional<T>& number) {
  return number.value_or(0);
}
template <class T>
static T Read(const T& column) {
  return column;
}
// The pointer leads into the shared columns, so it is good for as long as a SkillData or another
// holder keeps them. Null means that the skill has no such data.
template <class T>
static Ptr<T> Read(std::optional<T>& column) {
  return column ? &*column : nullptr;
}
#define SKILL_NUMBER(Type, Name) \
  Type SkillData::Name() const { return Read(columns_->Name); }
#define SKILL_BONUS(Type, Name) \
  SkillValue<Type> SkillData::Name() const { return OrNone(Info->Name.Value()); }
#include "zone/Contracts/SkillNumbers.def"

}  // namespace ZoneServerLib

namespace ZoneServerLib::LookUpKey {

Str Item(ItemTypes itemType) { return Format("Item.{0}", itemType); }
Str Skill(GameCommon::CasterState casterState) { return casterState == GameCommon::CasterState::Channeling ? "Skill.Channeling" : "Skill"; }

}  // namespace ZoneServerLib::LookUpKey
