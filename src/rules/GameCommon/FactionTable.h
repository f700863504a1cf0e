// The relations between factions, from the data table "Faction". A faction's row lists its own enemies and friends;
// other factions' lists don't count for it. Main thread only.
#pragma once

#include "base/Seq.h"
#include "data/IES/Key.h"
#include "rules/GameCommon/Fwd.h"

namespace GameCommon::FactionTable {

// Reads the table anew. The first call of another function reads it, too.
bool Reload();

bool IsHostile(IES::Key faction, IES::Key target_faction);
bool IsFriendly(IES::Key faction, IES::Key target_faction);
// Friend, Enemy or Neutral; a faction that lists another as both counts it as an enemy.
Relation GetRelation(IES::Key faction, IES::Key targetFaction);

// "None" if there is no such faction.
Str GetFactionName(int32_t faction_id);
// -1 if there is none.
int32_t GetFactionID(IES::Key faction_name);
Seq<int32_t> GetFactionIDs();
Seq<Str> GetFactionNames();

}  // namespace GameCommon::FactionTable
