/*
 * Turns experience into levels and back, and works out rewards, costs and companion values from
 * tables and boosts. The level functions share one upward search, FindLevel, and differ in the
 * column, the end, the fallback and the test they give it; BeginOf goes the other way, from a
 * level to the total at which it starts. Kill experience goes through Boosted and item level-ups
 * through LevelUpValue. Apart from the money drawn for a kill, results depend only on the
 * arguments and the tables.
 */
#include "rules/PureFormula/Pure.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/ServiceCommon/TableNames.h"

namespace PureFormula::Pure {
namespace {

using namespace ServiceCommon::IESNames;

// Limits character and companion levels. Job and family levels are bounded by their tables alone.
constexpr int32_t kMaxLevel = 100;

// The first level, below `end`, whose row is missing or has a value that fits; else `otherwise`.
template <class Fits>
int32_t FindLevel(Ptr<const IES::IESTable> table, IES::Key column, int32_t end, int32_t otherwise, const Fits& fits) {
  // The table may be null only because callers derive `end` from Count: it is then 1 at most, and
  // the loop doesn't run.
  for (int32_t level = 1; level < end; ++level) {
    const auto row = table->TryGet(level);
    // A gap in the table stops the search like a fitting value does. A caller that must tell the
    // two apart needs a flag of its own, as CalcVidaruLevel has.
    if (!row || !row->ContainsKey(column) || fits(level, row->GetOrDefault(column))) return level;
  }
  return otherwise;
}

int32_t Count(Ptr<const IES::IESTable> table) { return table ? table->Count() : 0; }

std::string JobColumn(int32_t tier) { return Format("JobExp{0}", tier); }

int32_t BeginOf(Ptr<const IES::IESTable> table, int32_t level, IES::Key column) {
  // A level begins where the one before it ends, so level 5 reads row 4. A level that has no row
  // itself gives 0, as does one with no row before it.
  const auto before = table && table->Has(level) ? table->TryGet(level - 1) : nullptr;
  return before ? ToInt(before->GetOrDefault(column)) : 0;
}

double Boosted(double tableValue, double mapBoost, double boost, double phaseBonus) {
  // Truncated once, after all factors: 101 with a map boost of 1.5, a boost of 1 and a bonus of 50
  // percent is 227.25 and gives 227.
  return std::trunc(tableValue * mapBoost * boost * (1 + phaseBonus * 0.01));
}

double LevelUpValue(int32_t level, int32_t grade, std::string_view category, const IES::IESTable& table, std::string_view column) {
  // Grade and level 0 are read as 1. The grade completes the column name, so grade 3 of
  // "Exp_Grade" reads "Exp_Grade3".
  grade = grade ? grade : 1;
  level = level ? level : 1;
  for (const auto row : table.GetByCategory(category)) {
    if (row->GetIntOrDefault("Condition") == level) return row->GetIntOrDefault(Format("{0}{1}", column, grade));
  }
  return 0;
}

}  // namespace

int32_t CalcLevel(Ptr<const IES::IESTable> expTable, int64_t exp, std::string_view expType) {
  const int32_t last = Count(expTable) - 1;
  // The test is strict, so reaching a row's value exactly enters the next level. With four rows,
  // the first two holding 100 and 300, a total of 100 gives level 2 and a total of 300 or more
  // gives level 3, the last one possible.
  return std::min(kMaxLevel, FindLevel(expTable, expType, last, std::max(last, 1), [&](int32_t, double end) { return end > exp; }));
}

int32_t CalcCompanionLevel(Ptr<const IES::IESTable> expTable, int32_t exp) { return CalcLevel(expTable, exp, "CompanionExp"); }

int32_t CalcJobLevel(Ptr<const IES::IESTable> expTable, double jobexp, int32_t jobTier) {
  return FindLevel(expTable, JobColumn(jobTier), Count(expTable), 1, [&](int32_t, double end) { return end > jobexp; });
}

int32_t CalcFamilyLevel(Ptr<const IES::IESTable> expTable, double familyPoint) {
  const int32_t last = Count(expTable) - 1;
  bool isEnd = false;  // a row with the largest integer ends the levels
  const int32_t level = FindLevel(expTable, "FamilyExp", last + 1, 1, [&](int32_t level, double end) {
    isEnd = end == INT32_MAX;
    // The last row fits whatever its value, so points beyond the table give its level. A row with
    // the largest integer is no level itself: if the search stops at such a row 3, the result is
    // 2.
    return isEnd || level == last || end > familyPoint;
  });
  return isEnd ? level - 1 : level;
}

int32_t CalcVidaruLevel(Ptr<const IES::IESTable> expTable, int32_t stackCount, int32_t grade) {
  bool isFound = false;
  const int32_t level = FindLevel(expTable, Format("Grade{0}", grade), Count(expTable) + 1, -1,
                                  [&](int32_t, double end) { return isFound = end > stackCount; });
  return isFound ? std::min(level, 10) : -1;
}

int32_t GetStatusByStatPoint(Ptr<const IES::IESTable> expTable, int32_t baseStatPoint, int32_t usedStatPoint) {
  // Here a sum equal to the row's value still belongs to that row, unlike in the level searches.
  // The cast keeps the addition from overflowing.
  return FindLevel(expTable, "StatusPoint", Count(expTable), 0,
                   [&](int32_t, double end) { return end >= static_cast<double>(baseStatPoint) + usedStatPoint; });
}

int32_t CalcExp(Ptr<const IES::IESTable> expTable, int32_t level, std::string_view expType) {
  return BeginOf(expTable, std::min(level, kMaxLevel), expType);
}
int32_t CalcJobExp(Ptr<const IES::IESTable> expTable, int32_t jobLevel, int32_t jobTier) {
  return BeginOf(expTable, jobLevel, JobColumn(jobTier));
}

int32_t CalcMonsterExp(int32_t monRewardExp, double expTableValue, double mapExpBoost, double expBoost, double spkPhaseExpBonus) {
  return monRewardExp >= 0 ? monRewardExp : ToInt(Boosted(expTableValue, mapExpBoost, expBoost, spkPhaseExpBonus));
}
double CalcMonsterJobExp(double monRewardJobExp, double expTableValue, double mapJobExpBoost, double jobExpBoost, double spkPhaseExpBonus) {
  return monRewardJobExp >= 0 ? monRewardJobExp : Boosted(expTableValue, mapJobExpBoost, jobExpBoost, spkPhaseExpBonus);
}

int32_t CalcMonsterCompanionExp(double monLevel, int32_t companionLevel, double expBoost, double monMaxHpFix) {
  if (companionLevel >= kMaxLevel) return 0;
  const auto row = IES::IESTableManager::GetClass(TableNames::ExpMon, ToInt(monLevel));
  if (!row) {
    Logger::Log::Error("PureFormula", "not found exp in ExpMon : {0}", monLevel);
    return 0;
  }
  // A row without "CharExp" counts as 1, so the boosts alone then decide the result.
  return ToInt(row->GetOrDefault("CharExp", 1) * expBoost * monMaxHpFix);
}

int32_t GetRewardGameMoney(int32_t rewardGameMoney, int32_t, int32_t monLevel, double boostGameMoney) {
  // The draw comes before the fixed reward, so a monster with an amount of its own can also give
  // nothing.
  if (Util::RAND::Range(0, 100) > 45) return 0;
  if (rewardGameMoney >= 0) return rewardGameMoney;
  struct Band {
    int32_t maxLevel, low, high;
  };
  static constexpr Band bands[] = {{10, 6, 10}, {17, 8, 13}, {23, 10, 16}, {30, 11, 17}, {37, 11, 18}, {45, 12, 19}, {INT32_MAX, 12, 20}};
  // A level of 0 or less starts at the last band. Otherwise the first band that reaches the level
  // is taken: level 20 passes 10 and 17 and lands in the one up to 23. The INT32_MAX bound ends
  // the loop.
  const Band* band = monLevel > 0 ? bands : std::end(bands) - 1;
  while (monLevel > band->maxLevel) ++band;
  return ToInt(Util::RAND::RangeInt(band->low, band->high) * boostGameMoney);
}

double CalcRewardExp(int32_t level, int32_t grade) {
  // Grade must be at least 1, because a negative base with a fractional exponent gives NaN. Level
  // 0 costs 700 at grade 1 and 1700 at grade 2.
  return std::ceil(std::pow(level + 1.0, 1.1) * (std::pow(grade - 1.0, 1.35) * 1000 + 700));
}

int32_t GetCompanionConsumeCost(const IES::IESClass& costCls, int32_t grade, int32_t count) {
  return count * costCls.GetIntOrDefault(Format("Grade{0}", grade));
}

int32_t GetMaxLevelStackCount(const IES::IPropertyView& familyItem, int32_t count, int32_t currExp, int32_t maxExp, bool greatSuccess,
                              float rate) {
  const int64_t each = familyItem.GetIntOrDefault("AddCompanionExp");
  for (; count > 0; --count) {
    const int64_t gain = each * count;
    // Counts down to the largest number that falls short, and one more is the answer. With 30
    // each, 10 of 100 reached and a stack of 5, three pieces give exactly 100 and two give 70, so
    // the result is 3.
    if (currExp + (greatSuccess ? ToInt64(static_cast<float>(gain) * rate) : gain) < maxExp) return count + 1;
  }
  return 1;
}

int64_t CalcDonationPerGuildSymbol(int64_t donation) {
  // Small donations are rounded up to 1, which the rounding below would not do for 1 to 5.
  if (donation < 10) return donation != 0;
  const int64_t tens = donation / 10, rest = donation % 10;
  // Rounds tenths to the nearest, halves to the even number: 25 gives 2, 35 gives 4 and 26 gives
  // 3.
  return tens + (rest > 5 || (rest == 5 && tens % 2));
}

double GetFellowStatus(std::string_view statClassName, int32_t rank, double level, std::string_view propName) {
  int32_t base = 0;
  for (const auto row : IES::IESTableManager::GetByCategory(TableNames::FellowStatus, "Fellow_BaseStatus")) {
    // The level is compared as a double, so a fractional one matches no row and leaves the base at
    // 0.
    if (row->GetIntOrDefault("CharLevel") != level) continue;
    base = row->GetIntOrDefault(propName);
    break;
  }
  const auto fix =
      IES::IESTableManager::GetClass(IES::IESTableManager::GetByCategory(TableNames::FellowStatus, "Fellow_StatusFix"), statClassName);
  if (!fix) return 0;
  const double status = base * fix->Get(std::string(propName) + "Fix");
  if (propName != "AttackPower" && propName != "Defense" && propName != "HealPower" && propName != "MaxHP") return status;
  // Only these four values grow with rank, by 5 percent of the first rank's value each time: rank
  // 3 multiplies by 1.1.
  return std::ceil((1 + (rank - 1) * 0.05) * status);
}

int32_t CalcStatueWarpCostGameMoney(const Seq<Str>& path, const IES::IESTable& staticNpcTable, const IES::IESTable& warpTable,
                                    Ptr<const IES::IPropertyView> token) {
  if (path.size() < 2) return 0;
  int32_t cost = 0;
  size_t statues = 0;
  for (const auto npc : staticNpcTable.Rows()) {
    if (statues == path.size() - 1) break;
    const Str zone = npc->Category() == "Warp_statue" ? npc->GetStringOrDefault("Zone") : Str();
    // The starting zone is free: a way through A, B and C charges for B and C, in the order of the
    // table.
    if (zone == path[0] || !path.Contains(zone)) continue;
    ++statues;
    // A statue without a price row costs nothing but still counts towards the end of the search.
    if (const auto warp = warpTable.TryGet(npc->ClassName())) cost += warp->GetIntOrDefault("CostGameMoney");
  }
  return token ? ToInt(cost * token->GetOrDefault("MulSpendGameMoneyOnWarp")) : cost;
}

double CalcItemLevelUpCostGameMoney(int32_t level, int32_t grade, std::string_view category, const IES::IESTable& table) {
  return LevelUpValue(level, grade, category, table, "GameMoney_Grade");
}
// Without a row for the level and category the item yields 0 experience.
double CalcItemLevelUpRewardExp(int32_t level, int32_t grade, std::string_view category, const IES::IESTable& table) {
  return LevelUpValue(level, grade, category, table, "Exp_Grade");
}

}  // namespace PureFormula::Pure
