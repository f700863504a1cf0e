// How a skill is read from its row.
//
// Expensive to include: for .cpp files only.
#pragma once

#include <optional>
#include <type_traits>

#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Combat/SkillData.h"

namespace ZoneServerLib {

// 0, false or empty if it is missing.
template <class T>
T ReadColumn(const IPropertyView& view, IES::Key name) {
  // The choice falls at compile time. A type that isn't named here is read as an enumeration, so a
  // new kind of column that isn't one needs its own branch.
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

// Can be filled from a row or from a live skill, and both constructors have to set the same
// fields.
struct SkillData::Columns {
  int32_t ClassId;
  Str ClassName, Group, SkillClassName, ActiveCondition, SkillTargetRelation;
  GameCommon::CasterState ActiveType;
  // These three are empty unless the skill is of that kind. They are held by value, so the columns
  // don't depend on the skill they were copied from.
  std::optional<GameCommon::MovementData> MovementData;
  std::optional<GameCommon::ChargeData> ChargeData;
  std::optional<GameCommon::ChannelingData> ChannelingData;
// The list makes the fields here and fills them in both constructors, so a new entry reaches all
// three places.
#define SKILL_ROW(Type, Name) Type Name;
#define SKILL_PROPERTY(Type, Name) Type Name;
#include "zone/Contracts/SkillNumbers.def"

  explicit Columns(const IESClass& row);
  explicit Columns(SkillInstance& skill);
};

}  // namespace ZoneServerLib
