// Who fights whom, from the data table "Faction". A faction lists its enemies and friends;
// that it is listed itself says nothing about its own view. Main thread only.
#pragma once

#include "base/Seq.h"
#include "data/IES/Key.h"
#include "rules/GameCommon/Fwd.h"

namespace GameCommon::FactionTable {

// Reads the table anew. It is read by itself when it is first needed.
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
