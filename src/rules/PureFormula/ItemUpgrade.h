// The prices of reinforcing, enchanting and transcending an item, in money and materials.
#pragma once

#include <optional>
#include <vector>

#include "base/Ptr.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "rules/PureFormula/ItemUtil.h"

namespace PureFormula::ItemUtil {

// Items that serve as material, and how many it takes.
struct MaterialSet {
  std::vector<Ptr<IES::IESClass>> items;
  int32_t count = 0;
};

// Reinforce. The name of a row of costs: W_SR_R07.
Str GetItemReinforceCostClassName(std::string_view category, int32_t grade, int32_t reinforce);
// Twice the price for an item whose durability is given as 0. 0 if there is no such row.
int32_t CalcReinforceCost(const IES::IESTable& table, const ItemGroup& prop, int32_t reinforce, int32_t grade,
                          std::optional<int32_t> durability = {});
int32_t CalcReinforceCost(const IES::IESTable& table, int32_t reinforce, int32_t grade, std::optional<int32_t> durability = {});

// These have no value where a row or one of the items is missing.
std::optional<MaterialSet> GetReinforceMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& reinforceCostTable,
                                                   const ItemGroup& prop, int32_t grade, int32_t reinforce);
std::optional<MaterialSet> GetReinforceMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& reinforceTable,
                                                   const ItemGroup& prop);
std::optional<MaterialSet> GetReinforceMaterial(const IES::IESTable& itemTable, const IES::IESTable& reinforceTable, const ItemGroup& prop);
// The materials for an enchantment that keeps that many options, and the additional price for keeping them.
std::optional<MaterialSet> GetEnchantMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& enchantCostMaterialTable,
                                                 int32_t grade, int32_t fixedOptionCount);
std::optional<MaterialSet> GetEnchantFixedOptionMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& enchantCostMaterialTable,
                                                            int32_t grade, int32_t fixedOptionCount);
std::optional<MaterialSet> GetTranscendenceMaterialSet(const IES::IESTable& itemTable, const IES::IESClass& transcendenceCostClass);

int32_t CalcEnchantCost(const IES::IESTable& table, int32_t fixedOptionCount, int32_t enchantCount, int32_t grade);

// What an enchantment may give, and how much of it.
struct AttachableOption {
  Ptr<IES::IESClass> Row;  // of "ItemOption"
  double Least = 1, Most = 5;
};
// The tables are "EquipmentOptionType_Craft" and "EquipmentOptionRank_Craft" for what somebody has made, else those of "_Drop".
std::vector<AttachableOption> GetAttachableOptions(const IES::IESTable& types, const IES::IESTable& ranks, const IES::IESTable& options,
                                                   std::string_view group, int32_t grade);

// Transcendence: the row for that step, or null, and its price.
Ptr<IES::IESClass> GetTranscendenceCost(const IES::IESTable& transcendenceCostTable, int32_t grade, int32_t transcendence);
int32_t GetTranscendenceCostGameMoney(const IES::IESClass& transcendenceCostClass, int32_t grade);

}  // namespace PureFormula::ItemUtil
