// Scripts that differ only in names and numbers: one class serves a table of them, and each
// finds its own line in `row`.
//
//   struct CriticalRate : AbilityBase {
//     struct Row { std::string_view Name; int32_t PerLevel; };
//     const Row* row = nullptr;
//     ON(Attack)(HitMessage& m) { m.AddCriticalRate += row->PerLevel * lvl(); }
//   };
//   SCRIPT_ROWS(CriticalRate, {"CriticalShot_HoleAttack", 5}, {"Mutilate_SkillfulKnife", 15});
#pragma once

#include <iterator>
#include <utility>

#include "zone/Contracts/Scripting/ScriptClass.h"

namespace ZoneServerLib::Scripting {

template <class Class, const auto& kRows, size_t i>
struct RowScript : Class {
  RowScript() { this->row = &kRows[i]; }
};

template <class Class, const auto& kRows, class = std::make_index_sequence<std::size(kRows)>>
struct RowScripts;
template <class Class, const auto& kRows, size_t... i>
struct RowScripts<Class, kRows, std::index_sequence<i...>> {
  const ScriptClass classes[sizeof...(i)] = {ScriptClass(kRows[i].Name, static_cast<RowScript<Class, kRows, i>*>(nullptr))...};
};

}  // namespace ZoneServerLib::Scripting

#define SCRIPT_ROWS(Class, ...)                            \
  static constexpr Class::Row Class##_rows[]{__VA_ARGS__}; \
  static const ::ZoneServerLib::Scripting::RowScripts<Class, Class##_rows> Class##_scripts
