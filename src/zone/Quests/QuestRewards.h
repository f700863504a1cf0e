// Puts rewards that the service gave a player into the inventories.
#pragma once

#include <utility>
#include <vector>

#include "base/Dict.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components::Quest {

// Class ids with the increase of their counts, in the order of the answer.
using Gains = std::vector<std::pair<int32_t, int32_t>>;

// `updated` has new counts by the items' guids.
Gains TakeItems(FieldObject& player, const Seq<DbItemObject>& created, const Dict<uint64_t, int32_t>& updated);
Gains TakeFamilyItems(FieldObject& player, const Seq<DbFamilyItem>& items);
Dict<int32_t, int32_t> SumOf(const Gains& gains);

}  // namespace ZoneServerLib::Components::Quest
