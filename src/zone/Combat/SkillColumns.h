// What the table Skill says of a skill: the one list for the live skill and for its uses.
//
// Expensive to include: for .cpp files only.
#pragma once

#include <optional>
#include <type_traits>

#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Combat/SkillData.h"

// A live skill can have its own values of these ...
#define SKILL_PROPERTIES(X)               \
  X(Str, SkillSubCategory)                \
  X(Seq<Str>, UsableEquipmentsCondition)  \
  X(bool, IsAttach)                       \
  X(double, BaseCastingDuration)          \
  X(double, BaseCooldownTime)             \
  X(int32_t, RegenSPPerHit)               \
  X(int32_t, RegenSPUseSkill)             \
  X(int32_t, BaseMulAttackPower)          \
  X(int32_t, BaseMulHealPower)            \
  X(int32_t, BaseMulHateValue)            \
  X(Seq<int32_t>, MulAtkPowerOfCharLevel) \
  X(int32_t, HateValue)                   \
  X(Str, DamageType)                      \
  X(bool, IgnoreWeaponAttribute)          \
  X(Str, GroundShape)                     \
  X(double, GroundShapeMin)               \
  X(double, GroundShapeMax)               \
  X(double, GroundShapeWidth)             \
  X(double, GroundShapeAngle)             \
  X(double, GroundShapeOffset)            \
  X(Seq<Str>, SkillObject)                \
  X(Seq<int32_t>, CreateSkillObjectAngle) \
  X(Seq<double>, CreateSkillObjectDist)
// ... but these are always its row's.
#define SKILL_ROW_COLUMNS(X)                     \
  X(GameCommon::ESkillType, SkillType)           \
  X(GameCommon::ESkillAttribute, SkillAttribute) \
  X(bool, LookAt)                                \
  X(bool, AllowMoveOnCast)                       \
  X(bool, EffectOnAttackSpeed)

namespace ZoneServerLib {

// 0, false or empty if it is missing.
template <class T>
T ReadColumn(const IPropertyView& view, IES::Key name) {
  if constexpr (std::is_same_v<T, bool>) {
    return view.GetBoolOrDefault(name);
  } else if constexpr (std::is_same_v<T, int32_t>) {
    return view.GetIntOrDefault(name);
  } else if constexpr (std::is_same_v<T, double>) {
    return view.GetOrDefault(name);
  } else if constexpr (std::is_same_v<T, Str>) {
    return view.GetStringOrDefault(name);
  } else if constexpr (std::is_same_v<T, Seq<Str>>) {
    return GetStringArray(view, name);
  } else if constexpr (std::is_same_v<T, Seq<int32_t>>) {
    return GetIntArray(view, name);
  } else if constexpr (std::is_same_v<T, Seq<double>>) {
    return GetDoubleArray(view, name);
  } else {
    return view.GetEnumOrDefault(name, T{});
  }
}

struct SkillData::Columns {
  int32_t ClassId;
  Str ClassName, Group, SkillClassName, ActiveCondition, SkillTargetRelation;
  GameCommon::CasterState ActiveType;
  std::optional<GameCommon::MovementData> MovementData;
  std::optional<GameCommon::ChargeData> ChargeData;
  std::optional<GameCommon::ChannelingData> ChannelingData;
#define X(Type, Name) Type Name;
  SKILL_PROPERTIES(X)
  SKILL_ROW_COLUMNS(X)
#undef X

  explicit Columns(const IESClass& row);
  explicit Columns(ISkillData& skill);
};

}  // namespace ZoneServerLib
