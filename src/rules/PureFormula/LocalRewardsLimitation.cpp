/*
 * Cuts gains down to what the caps of a character's level leave open. Each clamp looks up the row
 * of the level, reads one cap from it and lets Granted weigh that against the earnings so far.
 * Without such a row the functions differ: money and materials pass uncut, experience stays where
 * it was, and no equipment is created.
 */
#include "rules/PureFormula/LocalRewardsLimitation.h"

#include <algorithm>
#include <cmath>

#include "data/IES/IESTable.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/PureFormula/Pure.h"

namespace PureFormula::LocalRewardsLimitation {
namespace {

// Null, and logged, if the table doesn't know the level.
Ptr<const IES::IESClass> RowOf(const IES::IESTable& table, int32_t level, std::string_view report) {
  static const Sym kLevel{"Level"};
  // Mostly the rows are numbered by their levels.
  if (const auto row = table.TryGet(level); row && row->GetIntOrDefault(kLevel) == level) return row;
  // The row with the level as its id may be missing or belong to another level, so the column
  // decides and the first match wins.
  for (const auto row : table.Rows()) {
    if (row->GetIntOrDefault(kLevel) == level) return row;
  }
  // An empty report keeps a failed search out of the log, for callers that can do without the row.
  if (!report.empty()) Logger::Log::Error("", report);
  return nullptr;
}

// The part of a gain that the cap still allows.
double Granted(double gain, double earned, int64_t cap) {
  // The cap applies to the sum, and the earnings are then taken off again: a gain of 50 with 980
  // earned and a cap of 1000 grants 20. The inner max is needed because clamp is undefined when
  // its upper bound is below the lower one.
  const double granted = std::trunc(std::clamp(gain + earned, 0.0, std::max(0.0, static_cast<double>(cap)))) - earned;
  // Earnings may already exceed the cap: 1000 earned against 500 would give -500, so a gain is
  // held at 0 or more. A loss may stay negative, but goes no further than the earnings: -30 with
  // 20 earned gives -20.
  return gain < 0 ? granted : std::max(0.0, granted);
}

double ExpGranted(const IES::IESClass& row, double gain, double earned, int32_t multiplier) {
  // The multiplier widens the cap and leaves the gain alone, so a multiplier of 0 grants nothing.
  return Granted(gain, earned, row.GetLongOrDefault("Exp") * multiplier);
}

int32_t ClampMaterial(const IES::IESTable& table, int32_t addCount, int32_t earned, int32_t level, std::string_view column,
                      std::string_view report) {
  const auto row = RowOf(table, level, report);
  return row ? static_cast<int32_t>(Granted(addCount, earned, row->GetLongOrDefault(column))) : addCount;
}

}  // namespace

ClampExpResult ClampExp(const IES::IESTable& localRewardsTable, const IES::IESTable& expTable, int32_t curr_exp, int32_t next_exp,
                        int32_t localRewards_exp, int32_t localRewards_level, int32_t localReward_tokenBonusMulValue) {
  const auto row = RowOf(localRewardsTable, localRewards_level, "not localreward ExpClass-ClampExp");
  if (!row) return {curr_exp, localRewards_level, false};
  // Converting before subtracting keeps the difference from overflowing int32_t.
  const double gain = static_cast<double>(next_exp) - curr_exp;
  const auto after = [&](const IES::IESClass& caps) {
    return static_cast<int32_t>(curr_exp + ExpGranted(caps, gain, localRewards_exp, localReward_tokenBonusMulValue));
  };
  ClampExpResult result{after(*row)};
  result.level = Pure::CalcLevel(&expTable, result.exp, "CharExp");
  result.levelChanged = result.level > localRewards_level;
  if (result.levelChanged) {
    // On a level-up the caps of the new level replace the old ones. The calculation starts again
    // from curr_exp with the whole gain, so nothing is counted twice: if the old row allowed 300
    // of 500 and the new one allows 400, 400 are added. Without a row for the new level the first
    // result stands.
    if (const auto next = RowOf(localRewardsTable, result.level, "")) result.exp = after(*next);
  }
  return result;
}

double ClampJobExp(const IES::IESTable& localRewardsTable, double curr_jobExp, double next_jobExp, double localRewards_jobExp,
                   int32_t localRewards_level, int32_t localReward_tokenBonusMulValue) {
  const auto row = RowOf(localRewardsTable, localRewards_level, "not localreward class-ClampJobExp");
  if (!row) return curr_jobExp;
  // Returns the new total, not the granted part as the functions for money and materials do.
  return curr_jobExp +
         Granted(next_jobExp - curr_jobExp, localRewards_jobExp, row->GetLongOrDefault("JobExp") * localReward_tokenBonusMulValue);
}

int32_t ClampAddGameMoney(const IES::IESTable& localRewardsTable, int32_t addMoney, int32_t localRewards_gameMoney,
                          int32_t localRewards_level, int32_t localReward_tokenBonusMulValue) {
  const auto row = RowOf(localRewardsTable, localRewards_level, "not localreward class-ClampAddGameMoney");
  if (!row) return addMoney;
  return static_cast<int32_t>(
      Granted(addMoney, localRewards_gameMoney, row->GetLongOrDefault("GameMoney") * localReward_tokenBonusMulValue));
}

int32_t ClampMaterial_Normal(const IES::IESTable& localRewardsTable, int32_t addCount, int32_t localRewards_matNorm,
                             int32_t localRewards_level) {
  return ClampMaterial(localRewardsTable, addCount, localRewards_matNorm, localRewards_level, "Material_Normal",
                       "not localreward class-ClampMaterial_Normal");
}
int32_t ClampMaterial_Rare(const IES::IESTable& localRewardsTable, int32_t addCount, int32_t localRewards_matRare,
                           int32_t localRewards_level) {
  return ClampMaterial(localRewardsTable, addCount, localRewards_matRare, localRewards_level, "Material_Rare",
                       "not localreward class-ClampMaterial_Rare");
}

bool CreateItem_Equip(const IES::IESTable& localRewardsTable, int32_t localRewards_equipItem, int32_t localRewards_level) {
  const auto row = RowOf(localRewardsTable, localRewards_level, "not localreward class-CreateItem_Equip");
  // The cap itself is excluded: with a cap of 3, the third piece may still be created and a fourth
  // may not.
  return row && localRewards_equipItem < row->GetLongOrDefault("Equip_Item");
}

Str GetItemType(const IES::IESClass& itemClass) {
  if (itemClass.GetStringOrDefault("ItemType") == "Equip") return "Equip_Item";
  // The rare category must be tested before the group, since an item whose group counts as
  // material would otherwise fall under "Material_Normal". The names returned are also the cap
  // columns read above.
  if (itemClass.Category() == "Manufactured_Rare") return "Material_Rare";
  return ItemUtil::IsMaterial(itemClass) ? "Material_Normal" : "";
}

}  // namespace PureFormula::LocalRewardsLimitation
