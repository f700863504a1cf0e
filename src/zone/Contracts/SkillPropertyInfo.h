// The numbers of a skill that one use may override. An unset one overrides nothing.
#pragma once

#include "base/Dict.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Contracts/Tracked.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

// The type of a number for readers: an unset optional is read as 0.
template <class T>
struct SkillValueOf {
  using Type = T;
};
template <class T>
struct SkillValueOf<std::optional<T>> {
  using Type = T;
};
template <class T>
using SkillValue = typename SkillValueOf<T>::Type;

class SkillPropertyInfo {
 public:
  Tracked<std::optional<int32_t>> Level;
  Tracked<GameCommon::ESkillAttribute> SkillAttribute;
  Tracked<bool> AbilitySkillObject;  // an ability created the skill object
#define SKILL_BONUS(Type, Name) Tracked<Type> Name;
#include "zone/Contracts/SkillNumbers.def"

  template <class Visitor>
  void fields(Visitor& visit) {
    visit("Level, SkillAttribute, AbilitySkillObject", Level, SkillAttribute, AbilitySkillObject);
#define SKILL_BONUS(Type, Name) visit(#Name, Name);
#include "zone/Contracts/SkillNumbers.def"
  }

  SkillPropertyInfo() = default;
  SkillPropertyInfo(const SkillPropertyInfo& info) = default;
  // With `ignoreChange` the copied values don't count as changes.
  SkillPropertyInfo(const SkillPropertyInfo& info, bool ignoreChange);
  // The numbers of a character's skill or of a use, at level 1. Only those of a use count as changes.
  explicit SkillPropertyInfo(SkillInstance& skill);
  explicit SkillPropertyInfo(const SkillData& use);

  // The names of all members that were ever changed, and whether they still count as changes.
  Dict<Str, bool> ChangedList() const;
  // Takes over the changed members that have a value.
  void Override(const SkillPropertyInfo& changes);
};

}  // namespace ZoneServerLib::Contracts
