#include "frontend/tools/Unmet.h"

#include <algorithm>
#include <set>
#include <typeindex>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "behavior/BehaviorTree/TableTasks.h"
#include "client/Control/ClientBehaviorLib.h"
#include "data/IES/Columns.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/PropertySchema.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Scripting/ProgressCheckerBase.h"
#include "zone/Scripting/ScriptReferenceValidator.h"

namespace Unmet {
namespace {

using ZoneServerLib::Scripting::ScriptClass;
namespace Tables = IES::IESTableManager;

// The columns that name scripts say so: ForeignProperty="code.script.buff".
std::string_view KindOfScripts(const IES::PropertySchema& schema) {
  constexpr std::string_view kScripts = "code.script.";
  for (const auto& validator : schema.Validators())
    for (const auto& [name, value] : validator->Declaration())
      if (value.view().starts_with(kScripts)) return value.view().substr(kScripts.size());
  return {};
}

}  // namespace

Lists Columns() {
  Lists lists;
  for (const auto& table : Tables::Tables()) {
    if (table->Count() == 0) continue;
    for (const auto& [name, schema] : table->PropertySchemata()) {
      const bool isOfCode = name.view().starts_with("code.");
      if (!isOfCode && std::ranges::none_of(table->Rows(), [&, column = name](const auto& row) { return row->ContainsKey(column); }))
        lists[table->Id].Add(name.Text());
    }
  }
  return lists;
}

Lists Scripts() {
  std::set<std::pair<Str, Str>> named;
  for (const auto& table : Tables::Tables()) {
    IES::Columns::ForEach(*table, [&](Sym column, const IES::PropertySchema& schema) {
      const Str kind = KindOfScripts(schema);
      if (kind.empty()) return;
      for (const auto& row : table->Rows()) named.emplace(kind, row->GetStringOrDefault(column));
    });
  }
  Seq<Ptr<const ScriptClass>> all;
  for (const ScriptClass* each = ScriptClass::First(); each; each = each->Next) all.Add(each);
  const auto bases = ZoneServerLib::Modules::BasesOf(all);
  Lists lists;
  for (const auto script : all)
    if (!bases.contains(script->Type) && !named.contains({script->Category, script->Name})) lists[script->Category].Add(script->Name);
  return lists;
}

Lists Tasks(const Str& data) {
  std::string trees;
  for (const auto& file : IES::XmlFilesBelow(std::string(data)))
    if (file.parent_path().filename().string().ends_with("_bt")) trees += ReadFile(file.string());
  Lists lists;
  for (const BehaviorTree::TaskLibrary* library :
       {&BehaviorLib::BehaviorLibrary::Library, &BehaviorLib::ClientBehaviorLib, &BehaviorTree::TableTasks}) {
    for (const char* task : library->Names())
      if (!Contains(trees, Format("func=\"{0}\"", task))) lists[library->Name].Add(task);
  }
  return lists;
}

Seq<Str> KindsOfQuests() {
  Seq<Str> kinds;
  const auto quests = Tables::GetTable("Quest");
  for (const Str& kind : ZoneServerLib::Scripting::KindsOfQuests())
    if (!quests || std::ranges::none_of(quests->Rows(), [&](const auto& quest) { return quest->GetStringOrDefault("QuestType") == kind; }))
      kinds.Add(kind);
  return kinds;
}

}  // namespace Unmet
