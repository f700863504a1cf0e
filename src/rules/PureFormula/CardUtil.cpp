/*
 * Works out card fusions from table rows. For the chance, the materials' experience is added up,
 * the need of the main card's next level is looked up, and the one is divided by the other. A
 * missing row on this path is passed up as no value, so that a partial sum isn't taken for a
 * result. The price is separate and uses 0 for a missing row.
 */
#include "rules/PureFormula/CardUtil.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "rules/PureFormula/ItemUtil.h"

namespace PureFormula::CardUtil {
namespace {

// The experience tables have columns by grade: a card of grade 4 is read from "Grade4".
std::string GradeColumn(const IES::IESClass& card) { return Format("Grade{0}", card.GetIntOrDefault("Grade")); }

}  // namespace

bool IsEquipCard(const IES::IPropertyView& cardItem) { return cardItem.GetStringOrDefault("Group") == "BossCard"; }
bool CanEquipCard(const IES::IPropertyView& equipmentItem, const IES::IPropertyView& cardItem) {
  return ItemUtil::IsCostume(equipmentItem) && IsEquipCard(cardItem);
}

std::optional<int32_t> GetFusionRewardExp(const IES::IESTable& expTable, int32_t level, const IES::IESClass& itemCls) {
  const auto row = expTable.TryGet(level);
  if (!row) return {};
  // The row is chosen by the material's level and the column by its grade. Without a CardExpValue
  // the factor is 1; with 1.5, 200 become 300.
  return ToInt(row->GetIntOrDefault(GradeColumn(itemCls)) * itemCls.GetOrDefault("CardExpValue", 1));
}

std::optional<int32_t> GetFusionTotalRewardExp(const IES::IESTable& expTable, const IES::IESTable& itemTable,
                                               std::span<const Card> materialItems, int32_t mainCardClassId) {
  int32_t total = 0;
  for (const Card& card : materialItems) {
    const auto item = itemTable.TryGet(card.ClassId);
    const auto reward = item ? GetFusionRewardExp(expTable, card.Level, *item) : std::nullopt;
    if (!reward) return {};
    // Materials of 100 and 50, the first of the main card's class, make 250.
    total += card.ClassId == mainCardClassId ? 2 * *reward : *reward;
  }
  return total;
}

std::optional<int32_t> GetFusionSucceedExp(const IES::IESTable& cardFusionExp, const IES::IESClass& mainItemClass, int32_t mainCardLevel) {
  // The row of the next level holds the experience needed to reach it; at the highest level there
  // is no such row.
  const auto row = cardFusionExp.TryGet(mainCardLevel + 1);
  if (!row) return {};
  return row->GetIntOrDefault(GradeColumn(mainItemClass));
}

std::optional<double> GetFusionSucceedRate(const IES::IESTable& expTable, const IES::IESTable& itemTable,
                                           const IES::IESTable& cardFusionExpTable, int32_t mainCardClassId, int32_t mainCardLevel,
                                           std::span<const Card> materialItems) {
  const auto mainCard = itemTable.TryGet(mainCardClassId);
  if (!mainCard) return {};
  const auto total = GetFusionTotalRewardExp(expTable, itemTable, materialItems, mainCardClassId);
  const auto needed = GetFusionSucceedExp(cardFusionExpTable, *mainCard, mainCardLevel);
  if (!total || !needed) return {};
  return CalcFusionSucceedRate(*total, *needed);
}

int32_t GetFusionCostGameMoney(const IES::IESTable& fusionCostTable, int32_t grade, int32_t level) {
  static constexpr const char* columns[] = {"CostGameMoney_S", "CostGameMoney_SR", "CostGameMoney_SSR", "CostGameMoney_UR"};
  const auto row = fusionCostTable.TryGet(level);
  // The grade is checked before it becomes an index: 3 takes columns[0] and 6 takes columns[3].
  return row && grade >= 3 && grade <= 6 ? row->GetIntOrDefault(columns[grade - 3]) : 0;
}

int32_t GetFusionCostGameMoney(const IES::IESTable& fusionCostTable, const IES::IESClass& cardClass, int32_t level) {
  return GetFusionCostGameMoney(fusionCostTable, cardClass.GetIntOrDefault("Grade"), level);
}

}  // namespace PureFormula::CardUtil
