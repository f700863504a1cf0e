// Cards: the result, needs and price of a fusion. Material cards give experience; the chance is
// their experience in relation to what the main card needs for its next level.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "data/IES/Fwd.h"

namespace PureFormula::CardUtil {

struct Card {
  int32_t Level = 0, ClassId = 0;
};

bool IsEquipCard(const IES::IPropertyView& cardItem);
// Only costumes take cards.
bool CanEquipCard(const IES::IPropertyView& equipmentItem, const IES::IPropertyView& cardItem);

// These have no value where a row is missing.
std::optional<int32_t> GetFusionRewardExp(const IES::IESTable& expTable, int32_t level, const IES::IESClass& itemCls);
// Cards of the main card's class count twice.
std::optional<int32_t> GetFusionTotalRewardExp(const IES::IESTable& expTable, const IES::IESTable& itemTable,
                                               std::span<const Card> materialItems, int32_t mainCardClassId = 0);
std::optional<int32_t> GetFusionSucceedExp(const IES::IESTable& cardFusionExp, const IES::IESClass& mainItemClass, int32_t mainCardLevel);
// In percent; it can be above 100.
std::optional<double> GetFusionSucceedRate(const IES::IESTable& expTable, const IES::IESTable& itemTable,
                                           const IES::IESTable& cardFusionExpTable, int32_t mainCardClassId, int32_t mainCardLevel,
                                           std::span<const Card> materialItems);
inline double CalcFusionSucceedRate(double totalExp, double succeedExp) { return totalExp / succeedExp * 100; }

// 0 if there is no such level or the grade isn't from 3 to 6.
int32_t GetFusionCostGameMoney(const IES::IESTable& fusionCostTable, int32_t grade, int32_t level);
int32_t GetFusionCostGameMoney(const IES::IESTable& fusionCostTable, const IES::IESClass& cardClass, int32_t level);

}  // namespace PureFormula::CardUtil
