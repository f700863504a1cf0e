/*
 * Creates NPCs for quests on the player's map, takes them off again and finds objects by class
 * name. Creation first looks for a place where the NPC can stand, then hands over the properties
 * that must be there from the beginning, and fills in the dialogue extension last.
 */
#include "zone/Quests/QuestNpcs.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

using Logger::Log::Error;

std::shared_ptr<FieldObject> CreateQuestNpc(FieldObject& player, IESClass& row, const QuestNpcSettings& settings) {
  const auto map = player.CurrentMap();
  if (!map) return nullptr;
  PosInfo place;
  place.angle = settings.angle;
  // Writes the nearest usable point to place.pos. On failure the function ends before any object
  // has been made, so there is nothing to undo.
  if (!map->CalcNearNavPoint(settings.place, place.pos)) {
    Error(settings.logger, "Npc spawn position이 유효하지 않음. Nobody can stand there.");
    Error(settings.logger, "Npc spawn position has wrong value");
    return nullptr;
  }
  IES::PropertyDictionaryView early{{"Level", row.GetIntOrDefault("Level", 10)},
                                    {"Exp", 0},
                                    {"GameMoney", 0},
                                    {"QuestName", settings.quest},
                                    {"PcHandle", player.Handle()},
                                    {"IsInQuest", true}};
  for (const auto& [name, value] : settings.properties) early.Add(name, value);
  FOCreationSettings creation;
  // Only a pointer is handed over, so the dictionary has to outlive the call of AddFieldObject.
  creation.OverridingPropertiesEarly = &early;
  const auto made = FieldMapExtensions::AddFieldObject(*map, "Npc", &row, place, &creation);
  if (!made) {
    Logger::Log::Fatal("CreateNpc", "fieldObject create fail");
    return nullptr;
  }
  // The extension only fills gaps: a property that the NPC already has keeps its value.
  if (const Str dialog = row.GetStringOrDefault("DialogExtend"); !dialog.empty())
    if (const auto extension = IES::IESTableManager::GetClass("DialogExtend", dialog))
      for (const auto& [name, value] : extension->GetEnumerator())
        if (!made->ContainsKey(name)) made->Set(name, value);
  return made->shared_from_this();
}

void TakeOff(FieldObject& player, const std::weak_ptr<FieldObject>& npc) {
  const auto living = npc.lock();
  // An NPC that hasn't entered its map yet has no current map, so the player's map is asked to
  // remove it instead.
  const auto map = living && living->CurrentMap() ? living->CurrentMap() : player.CurrentMap();
  if (living && map) map->RemoveFieldObject(*living, true);
}

Ptr<FieldObject> FindOnMap(FieldObject& player, std::string_view className) {
  const auto map = player.CurrentMap();
  const auto found = map ? map->GetFieldObject([&](FieldObject& fo) { return fo.ClassName() == className; }) : nullptr;
  return found;
}

}  // namespace ZoneServerLib::NonFieldObjects::Quest
