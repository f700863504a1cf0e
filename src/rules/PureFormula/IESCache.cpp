/*
 * Keeps the level caps and an optional CraftCache in file-wide variables, which Cache fills and
 * the accessors hand out. Each cap goes through Read, which takes the level from a row of the
 * limit table and asks Pure::CalcExp for the matching experience. Cache assigns without locking,
 * so it has to finish before other threads read.
 */
#include "rules/PureFormula/IESCache.h"

#include <optional>

#include "data/IES/IESTable.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/Pure.h"

namespace PureFormula::IESCache {
namespace {

MaxLevels player, companion, vidaru, fellow;
std::optional<CraftCache> craft;

// A missing table, row or value falls back to defaultLevel, so a cap is available even without the
// limit table.
MaxLevels Read(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable, std::string_view name, int32_t defaultLevel,
               std::string_view expType) {
  const auto row = maxLevelTable ? maxLevelTable->TryGet(name) : nullptr;
  const int32_t level = row ? row->GetIntOrDefault("MaxLimitValue", defaultLevel) : defaultLevel;
  return {level, Pure::CalcExp(expTable, level, expType)};
}

}  // namespace

const MaxLevels& Player() { return player; }
const MaxLevels& Companion() { return companion; }
const MaxLevels& Vidaru() { return vidaru; }
const MaxLevels& Fellow() { return fellow; }
// Points into the optional itself, so a later Cache that builds a new CraftCache ends the life of
// the old one.
Ptr<const CraftCache> Craft() { return craft ? &*craft : nullptr; }

void Cache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable, Ptr<const IES::IESTable> itemTable,
           Ptr<const IES::IESTable> craftCategoryTable, Ptr<const IES::IESTable> craftAcquisitionTable) {
  player = PlayerCache(expTable, maxLevelTable);
  companion = CompanionCache(expTable, maxLevelTable);
  vidaru = VidaruCache(maxLevelTable);
  fellow = GetFellowCache(expTable, maxLevelTable);
  // If one of the three tables is null, an earlier CraftCache stays in place. The constructor
  // takes acquisition before category, the reverse of this function's parameters.
  if (itemTable && craftCategoryTable && craftAcquisitionTable) craft.emplace(*itemTable, *craftAcquisitionTable, *craftCategoryTable);
}

MaxLevels PlayerCache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable) {
  return Read(expTable, maxLevelTable, "Player", 50, "CharExp");
}
MaxLevels CompanionCache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable) {
  return Read(expTable, maxLevelTable, "Companion", 10, "CompanionExp");
}
MaxLevels VidaruCache(Ptr<const IES::IESTable> maxLevelTable) { return Read(nullptr, maxLevelTable, "Vidaru", 10, ""); }
MaxLevels GetFellowCache(Ptr<const IES::IESTable> expTable, Ptr<const IES::IESTable> maxLevelTable) {
  return Read(expTable, maxLevelTable, "Fellow", 50, "FellowExp");
}

}  // namespace PureFormula::IESCache
