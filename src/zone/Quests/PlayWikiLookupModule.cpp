/*
 * Builds tables that tell where a name belongs in the record of discoveries and whether a row of
 * it is complete. OnAdded only subscribes; Initialize fills the tables when the engine raises
 * AfterInit, so earlier queries find nothing. Each name gets a row and a bit, and the bits of a
 * row form the mask that IsCompleted compares with the player's value.
 */
#include "zone/Quests/PlayWikiLookupModule.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "zone/Engine/GameEngine.h"

namespace ZoneServerLib::Modules {

using Logger::Log::Warn;

static constexpr std::string_view kLogger = "PlayWikiLookupModule";
constexpr int32_t kColumns = 32;

void PlayWikiLookupModule::OnAdded(GameEngine& engine) {
  afterInit_ = engine.AfterInit.Subscribe([this] { Initialize(); });
}

void PlayWikiLookupModule::Initialize() {
  for (const std::string_view category :
       {"ItemWiki", "MonsterWiki", "NpcWiki", "QuestWiki", "ZoneWiki", "CollectingResourceWiki", "WarpStatueWiki", "DistrictObjWiki"}) {
    if (!IES::IESTableManager::Contains(category)) continue;
    LookupTable table;
    for (const auto row : IES::IESTableManager::GetTable(category)->Rows()) {
      // ClassId 0 has to stay free, because GetLocation returns it for a name that isn't found.
      if (row->ClassId() == 0) {
        Warn(kLogger, "클래스 Id 값은 0 일수 없습니다. A page of the wiki needs a ClassId.");
        continue;
      }
      uint32_t complete = 0;
      for (int32_t column = 0; column < kColumns; ++column) {
        const Str name = row->GetStringOrDefault(Format("SelectName{0}", column + 1));
        if (name.empty()) continue;
        // The first place of a repeated name stays. The later column is left out of the mask, so
        // the row can be completed without it.
        if (table._nameLocationMap.contains(name)) {
          Warn(kLogger, "{0}: '{1}' is listed twice - ClassId : {2}, column : {3}", category, name, row->ClassId(), column + 1);
          continue;
        }
        // Columns count from 0 but the properties from 1: SelectName1 and SelectName3 become bits
        // 0 and 2, which gives the mask 1 + 4 = 5.
        table._nameLocationMap[name] = {row->ClassId(), static_cast<uint8_t>(column)};
        complete |= 1u << column;
      }
      table._completeValue[row->ClassId()] = complete;
    }
    _categories[category] = std::move(table);
  }
}

Seq<Str> PlayWikiLookupModule::CategoryNames() {
  Seq<Str> names{empty};
  for (const auto& [name, table] : _categories) names.Add(name);
  return names;
}

Location PlayWikiLookupModule::GetLocation(std::string_view category, std::string_view name) {
  if (category.empty()) throw ArgumentNullError("category");
  const auto* table = _categories.Find(category);
  const auto* location = table ? table->_nameLocationMap.Find(name) : nullptr;
  return location ? *location : Location::Empty;
}

bool PlayWikiLookupModule::IsCompleted(std::string_view category, int32_t classId, int32_t value) {
  const auto* table = _categories.Find(category);
  const auto* complete = table ? table->_completeValue.Find(classId) : nullptr;
  // All bits of the mask must be set, and extra ones don't matter: with mask 5, the value 7 is
  // complete and 4 isn't.
  return complete && (static_cast<uint32_t>(value) & *complete) == *complete;
}

bool PlayWikiLookupModule::IsEnabled(std::string_view category, std::string_view name) {
  const auto* table = _categories.Find(category);
  return table && table->_nameLocationMap.contains(name);
}

void PlayWikiLookupModule::Reset() {
  // The names stay, so GetLocation and IsEnabled answer as before.
  for (auto& [name, table] : _categories) table._completeValue.clear();
}

}  // namespace ZoneServerLib::Modules
