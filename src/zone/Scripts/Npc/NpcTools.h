// What scripts of NPCs, static ones too, do again and again.
#pragma once

#include "data/IES/IESTableManager.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IPC.h"

namespace ZoneServerLib::Scripting {

// Whatever the target resists.
inline void GiveBuff(Ptr<IFieldObject> from, Ptr<IFieldObject> to, std::string_view name, int32_t level = 1) {
  BuffHelper::AddWithApply(from, to, name, {.buffLevel = level, .applyType = "Force"});
}

// On the object's own map; null if it isn't there.
inline Ptr<IFieldObject> Neighbour(IFieldObject& fo, int32_t handle) {
  const auto map = fo.CurrentMap();
  return map ? map->GetFieldObject(handle) : nullptr;
}
// The first one of that class.
inline Ptr<IFieldObject> Neighbour(IFieldObject& fo, std::string_view className) {
  const auto map = fo.CurrentMap();
  return map ? map->GetFieldObject([&](IFieldObject& other) { return other.ClassName() == className; }) : nullptr;
}

inline Ptr<IFieldObject> ObjectOf(Ptr<IMessageTarget> sender) { return dynamic_cast<IFieldObject*>(sender.get()); }
// Null for all but players.
inline Ptr<IPC> PlayerOf(Ptr<IFieldObject> fo) { return fo && fo->HasTag(EFOTag::PC) ? fo->AsPC() : nullptr; }

// Of the player's account; empty without a client.
Str FamilyNameOf(IPC& pc);

// The skill's object at the NPC's feet, at level 1 and without any power: what it does, its own script says.
void AddHarmlessSkill(IFieldChar& npc, std::string_view name);

// Counts a cool time of updates down. Whether it still lasts.
inline bool CountDown(int32_t& updates) { return updates > 0 && updates-- > 0; }

}  // namespace ZoneServerLib::Scripting
