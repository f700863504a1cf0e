// The highest levels, and which recipe an item teaches: read from the tables once, when the zone starts.
#pragma once

#include <cstdint>

#include "base/Ptr.h"
#include "data/IES/Fwd.h"

namespace PureFormula {

class CraftCache;

namespace IESCache {

struct MaxLevels {
  int32_t MaxLevel = 0;
  int32_t MaxExp = 0;  // where that level begins
};

// 0 before Cache.
const MaxLevels& Player();
const MaxLevels& Companion();
const MaxLevels& Vidaru();  // without experience
const MaxLevels& Fellow();
// Null before Cache, and if it was given no tables for it.
Ptr<const CraftCache> Craft();

// The share of a quest's rewards that is left when it is skipped.
inline constexpr double QuestSkipPenalty = 0.3;

// From the tables "Exp", "MaxLevelLimit", "Item", "CraftCategory" and "CraftAcquisition".
void Cache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable, Ptr<const IES::IESTable> itemTable = nullptr,
           Ptr<const IES::IESTable> craftCategoryTable = nullptr, Ptr<const IES::IESTable> craftAcquisitionTable = nullptr);

// The same without keeping it.
MaxLevels PlayerCache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable);
MaxLevels CompanionCache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable);
MaxLevels VidaruCache(Ptr<const IES::IESTable> maxLevelTable);
MaxLevels GetFellowCache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable);

}  // namespace IESCache
}  // namespace PureFormula
