/*
 * Compares the script names in the data tables with the registered script classes, guided by a
 * fixed list that ties a column and a category to one or two tables. ForEachRow walks the rows for
 * each check. The module waits for the engine's AfterInit and then logs missing scripts as errors
 * and unused ones as warnings, while WarnOfMissingScripts can be called by itself and covers five
 * categories.
 */
#include "zone/Scripting/ScriptReferenceValidator.h"

#include <cxxabi.h>

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"

namespace ZoneServerLib::Modules {
namespace {

constexpr char kLogger[] = "ScriptReferenceValidator";

// Rows of Table, and of OtherTable if it isn't null, name in Column a script that is registered
// under Category.
struct Reference {
  const char *Column, *Category, *Table, *OtherTable = nullptr;
};
constexpr Reference kReferences[] = {
    {"Script", "kupoles", "Vidaru"},
    {"Script", "stance", "Stance"},
    {"Script", "buff", "Buff"},
    {"Script", "companion", "Companion"},
    {"Script", "pc", "PC"},
    {"Script", "ability", "Ability"},
    {"Script", "fieldmap", "Zone", "Dungeon"},
    {"Script", "job", "Job"},
    {"Script", "skill", "Skill"},
    {"Script", "item", "Item"},
    {"Script", "npc", "Npc"},
    {"Script", "staticnpc", "StaticNpc"},
    {"Script", "collectingresource", "CollectingResource"},
    {"Script", "skillobject", "SkillObject"},
    {"SubScript", "card", "Item"},
};

// Visits each row that names a script.
template <class Visit>
void ForEachRow(const Reference& reference, Visit visit, bool needsTable = true) {
  for (const char* name : {reference.Table, reference.OtherTable}) {
    if (!name) continue;
    const auto table = IES::IESTableManager::Contains(name) ? IES::IESTableManager::GetTable(name) : nullptr;
    if (!table) {
      if (needsTable) Logger::Log::Error(kLogger, "테이블을 찾을수 없습니다. {0}. There is no such table.", name);
      continue;
    }
    for (const auto& row : table->Rows()) {
      const Str script = row->GetStringOrDefault(reference.Column);
      if (!script.empty()) visit(*row, script);
    }
  }
}

// Relies on the type information of the Itanium C++ ABI, which has one class for a single public
// base and another for several or virtual ones; a type without bases matches neither. Just direct
// bases are added: for C : B : A, C gives B, and B gives A.
void AddBases(const std::type_info& type, std::set<std::type_index>& bases) {
  if (auto* derived = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
    bases.insert(*derived->__base_type);
  } else if (auto* joined = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (unsigned i = 0; i < joined->__base_count; ++i) bases.insert(*joined->__base_info[i].__base_type);
  }
}

// Rows whose category contains _keep, in capitals or not, are exempt and may name a script that
// doesn't exist.
bool IsMissing(IScriptProvider& scripts, const Reference& reference, const IESClass& row, const Str& script) {
  return ToLower(row.Category()).find("_keep") == std::string::npos && !scripts.GetScriptFunc(reference.Category, script);
}

void ReportMissing(IScriptProvider& scripts, const Reference& reference) {
  ForEachRow(reference, [&](const IESClass& row, const Str& script) {
    if (IsMissing(scripts, reference, row, script))
      Logger::Log::Error(kLogger, "'{0}' 스크립트 함수를 찾을수 없습니다. {1}.{2}. The row names a script that no code has.", script,
                         reference.Table, row.ClassName());
  });
}

void ReportUnused(IScriptProvider& scripts, const Reference& reference) {
  std::set<Str> used;
  ForEachRow(reference, [&](const IESClass&, const Str& script) { used.insert(script); });
  const auto classes = scripts.GetScriptFuncs(reference.Category);
  // A class that others derive from isn't reported, even if no row names it.
  const auto bases = BasesOf(classes);
  for (const auto script : classes) {
    if (!bases.contains(script->Type) && !used.contains(script->Name))
      Logger::Log::Warn(kLogger, "'{0}' 스크립트 함수를 사용하는 데이터가 없습니다. {1}.{2}. No row names this script.", script->Name,
                        reference.Table, reference.Category);
  }
}

}  // namespace

std::set<std::type_index> BasesOf(const Seq<Ptr<const Scripting::ScriptClass>>& scripts) {
  std::set<std::type_index> bases;
  for (const auto script : scripts) AddBases(script->Type, bases);
  return bases;
}

void WarnOfMissingScripts(IScriptProvider& scripts) {
  constexpr bool kNeedsTable = false;
  for (const Reference& reference : kReferences) {
    if (!std::set<std::string_view>{"buff", "ability", "skill", "item", "npc"}.contains(reference.Category)) continue;
    std::set<Str> told;
    ForEachRow(
        reference,
        [&](const IESClass& row, const Str& script) {
          // The order matters: a name enters the set only once it is found missing. The other way
          // round, an exempt _keep row would use up the name and silence a later row.
          if (IsMissing(scripts, reference, row, script) && told.insert(script).second)
            Logger::Log::Warn(kLogger, "{0}.{1} does nothing: there is no script '{2}'.", reference.Table, row.ClassName(), script);
        },
        kNeedsTable);
  }
}

void ScriptReferenceValidator::OnAdded(GameEngine& engine) {
  // Set before subscribing, as the callback reads it.
  _engine = &engine;
  afterInit_ = engine.AfterInit.Subscribe([this] { EngineOnAfterInit(); });
}

void ScriptReferenceValidator::EngineOnAfterInit() const {
  const auto scripts = _engine->ProbeForModule<IScriptProvider>();
  if (!scripts) return;
  for (const Reference& reference : kReferences) ReportMissing(*scripts, reference);
  for (const Reference& reference : kReferences) ReportUnused(*scripts, reference);
}

}  // namespace ZoneServerLib::Modules
