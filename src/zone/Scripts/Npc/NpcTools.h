// Helpers of NPC scripts, static ones too.
#pragma once

#include "data/IES/IESTableManager.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Fwd.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting {

// Adds the buff even if the target resists it.
inline void GiveBuff(Ptr<FieldObject> from, Ptr<FieldObject> to, std::string_view name, int32_t level = 1) {
  BuffHelper::AddWithApply(from, to, name, {.buffLevel = level, .applyType = "Force"});
}

// The object with that handle on `fo`'s map; null if it isn't there.
inline Ptr<FieldObject> Neighbour(FieldObject& fo, int32_t handle) {
  const auto map = fo.CurrentMap();
  return map ? map->GetFieldObject(handle) : nullptr;
}
// The first object of that class on the map.
inline Ptr<FieldObject> Neighbour(FieldObject& fo, std::string_view className) {
  const auto map = fo.CurrentMap();
  return map ? map->GetFieldObject([&](FieldObject& other) { return other.ClassName() == className; }) : nullptr;
}

inline Ptr<FieldObject> ObjectOf(Ptr<IMessageTarget> sender) { return dynamic_cast<FieldObject*>(sender.get()); }
// The object if it is a player, else null.
inline Ptr<FieldObject> PlayerOf(Ptr<FieldObject> fo) { return fo && fo->HasTag(EFOTag::PC) ? fo : nullptr; }

// The name of the player's family; empty without a client.
Str FamilyNameOf(FieldObject& pc);

// Creates the skill's object at the NPC's place, at level 1 and without attack power; its own script has the effects.
void AddHarmlessSkill(FieldObject& npc, std::string_view name);

// Counts a cool time down by one update. True while it lasts.
inline bool CountDown(int32_t& updates) { return updates > 0 && updates-- > 0; }

}  // namespace ZoneServerLib::Scripting
