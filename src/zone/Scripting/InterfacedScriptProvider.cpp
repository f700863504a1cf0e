/*
 * Sorts the registered script classes into tables by category and name, and answers lookups from
 * them. OnAdded just subscribes to the engine's Initializing event; Init fills the tables when it
 * fires, and afterwards they are only read. The map keys are string views, so the category and
 * class names they point to must outlive the provider.
 */
#include "zone/Scripting/InterfacedScriptProvider.h"

#include <algorithm>
#include <vector>

#include "base/DateTime.h"
#include "base/Text.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/Scripting/IAbilityScript.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Contracts/Scripting/ICardScript.h"
#include "zone/Contracts/Scripting/ICollectingResourceScript.h"
#include "zone/Contracts/Scripting/ICompanionScript.h"
#include "zone/Contracts/Scripting/IFamilyBuffScript.h"
#include "zone/Contracts/Scripting/IFamilyItemScript.h"
#include "zone/Contracts/Scripting/IFellowScript.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Contracts/Scripting/IItemScript.h"
#include "zone/Contracts/Scripting/IJobScript.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Contracts/Scripting/ISkillScript.h"
#include "zone/Contracts/Scripting/IStanceScript.h"
#include "zone/Contracts/Scripting/IStaticNpcScript.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Scripting/ScriptReferenceValidator.h"

namespace ZoneServerLib::Scripting {

void InterfacedScriptProvider::OnAdded(GameEngine& engine) {
  // The callback captures `this`, so the provider must stay at its address while the subscription
  // is active.
  initializing_ = engine.Initializing.Subscribe([this] { Init(); });
}

void InterfacedScriptProvider::Init() {
  const DateTime start = DateTime::UtcNow();
  // Indexing creates an empty entry for each known category. A lookup in a category without
  // scripts then gives null quietly instead of warning that the category is missing.
  for (const auto category : {Contracts::Script::IFellowScript::Category, IAbilityScript::Category, IBuffScript::Category,
                              ICardScript::Category, ICompanionScript::Category, IFamilyBuffScript::Category, IFamilyItemScript::Category,
                              IFieldMapScript::Category, IPlayerScript::Category, INpcScript::Category, IStaticNpcScript::Category,
                              ICollectingResourceScript::Category, IFieldSkillScript::Category, IItemScript::Category, IJobScript::Category,
                              IVidaruScript::Category, ISkillScript::Category, IStanceScript::Category})
    categorizedTypes[category];
  std::vector<const ScriptClass*> classes;
  for (const ScriptClass* each = ScriptClass::First(); each; each = each->Next) classes.push_back(each);
  // Matters for duplicates: emplace keeps the first class of a name, which after the reversal is
  // the one farthest from First(). The category's `classes` still receives both.
  std::reverse(classes.begin(), classes.end());
  for (const ScriptClass* each : classes) {
    Category& category = categorizedTypes[each->Category];
    category.classes.Add(each);
    category.byName.emplace(each->Name, each);
  }
  // Has to follow the loop, as it is handed this provider and its filled tables.
  Modules::WarnOfMissingScripts(*this);
  Logger::Log::Info("InterfacedScriptProvider", "ScriptProvider Initialize Completed. {0}", (DateTime::UtcNow() - start).TotalSeconds());
}

Ptr<const ScriptClass> InterfacedScriptProvider::GetScriptFunc(std::string_view category, std::string_view className) {
  if (className.empty() || category == "fielditem") return nullptr;  // items on the ground have none
  auto found = categorizedTypes.find(category);
  if (found == categorizedTypes.end()) {
    // Lower case is tried only after the exact name fails. "Vidarus", for example, becomes
    // "vidarus" and is then looked up under IVidaruScript's category.
    const std::string lower = ToLower(category);
    found = categorizedTypes.find(lower == "vidarus" ? IVidaruScript::Category : lower);
    if (found == categorizedTypes.end()) {
      Logger::Log::Warn("GetScriptFunc", "not found script func {0} {1}", lower, className);
      return nullptr;
    }
  }
  // The class name must match exactly, case included. A missing one is an ordinary result and is
  // not logged.
  const auto script = found->second.byName.find(className);
  return script == found->second.byName.end() ? nullptr : script->second;
}

Seq<Ptr<const ScriptClass>> InterfacedScriptProvider::GetScriptFuncs(std::string_view category) {
  // Takes the category literally, without the lower-case retry and the "vidarus" alias of
  // GetScriptFunc. An unknown category gives an empty sequence.
  const auto found = categorizedTypes.find(category);
  if (found != categorizedTypes.end()) return found->second.classes;
  Logger::Log::Warn("GetScriptFunc", "not found script category {0}", category);
  return Seq<Ptr<const ScriptClass>>(empty);
}

}  // namespace ZoneServerLib::Scripting
