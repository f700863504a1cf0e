/*
 * Looks up what it costs to upgrade an item, in money and materials, and which options an
 * enchantment may attach. Callers pass in the tables; a function finds its cost row by name, id or
 * grade, then either calculates a price from it or lets Materials turn the listed item names into
 * rows of the item table. Nothing is kept between calls. A missing row shows as a price of 0, an
 * empty optional or null, depending on the return type.
 */
#include "rules/PureFormula/ItemUpgrade.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "data/IES/IPropertyViewExtensions.h"

namespace PureFormula::ItemUtil {
namespace {

// Grade 4 gives Grade4, which names a column in the money tables but a category or subcategory of
// rows in the others.
std::string GradeColumn(int32_t grade) { return Format("Grade{0}", grade); }

// The first match in the order of the rows wins.
Ptr<IES::IESClass> FindRow(const IES::RowList& rows, std::string_view column, int32_t value) {
  for (const auto row : rows) {
    if (row->GetIntOrDefault(column) == value) return row;
  }
  return nullptr;
}

// All or nothing: one unknown name discards the whole set. With isDistinct, repeated items are
// dropped and the first order is kept, so A, B, A becomes A, B; the count stays as it is. An empty
// list of names still gives a set, just without items.
std::optional<MaterialSet> Materials(const IES::IESTable& itemTable, Ptr<const IES::IESClass> cost, int32_t defaultCount, bool isDistinct,
                                     std::string_view itemColumn = "CostItemSet", std::string_view countColumn = "CostItemCount") {
  if (!cost) return {};
  MaterialSet set{{}, cost->GetIntOrDefault(countColumn, defaultCount)};
  for (const Str& name : GetStringArray(*cost, itemColumn)) {
    const auto item = itemTable.TryGet(name);
    if (!item) return {};
    if (!isDistinct || std::find(set.items.begin(), set.items.end(), item) == set.items.end()) set.items.push_back(item);
  }
  return set;
}

Ptr<IES::IESClass> ReinforceCost(const IES::IESTable& table, const ItemGroup& group, int32_t grade, int32_t reinforce) {
  return table.TryGet(GetItemReinforceCostClassName(ConvertToCategory(group), grade, reinforce));
}

// An absent durability doesn't equal 0, so it keeps the plain price: 500 becomes 1000 only if the
// durability is given as 0.
int32_t Price(int32_t cost, std::optional<int32_t> durability) { return durability == 0 ? 2 * cost : cost; }

}  // namespace

// Weapon, grade 4 and reinforce 7 give W_SR_R07. An unknown category or a grade outside 1 to 5
// leaves its part empty instead of failing, as in __R07 when both are unknown.
Str GetItemReinforceCostClassName(std::string_view category, int32_t grade, int32_t reinforce) {
  static constexpr const char* grades[] = {"", "N", "R", "S", "SR", "SSR"};
  const char* kind = category == "Weapon" ? "W" : category == "Armor" ? "A" : category == "SubWeapon" ? "S" : "";
  return Format("{0}_{1}_R{2:D2}", kind, grade >= 1 && grade <= 5 ? grades[grade] : "", reinforce);
}

// Takes reinforce before grade, while ReinforceCost takes grade first; both are int32_t, so a swap
// would compile unnoticed.
int32_t CalcReinforceCost(const IES::IESTable& table, const ItemGroup& prop, int32_t reinforce, int32_t grade,
                          std::optional<int32_t> durability) {
  const auto cost = ReinforceCost(table, prop, grade, reinforce);
  return cost ? Price(cost->GetIntOrDefault("CostGameMoney"), durability) : 0;
}
// In this kind of table the step is the row's id and the grade picks the column, so the item's
// group plays no part.
int32_t CalcReinforceCost(const IES::IESTable& table, int32_t reinforce, int32_t grade, std::optional<int32_t> durability) {
  const auto cost = table.TryGet(reinforce);
  return cost ? Price(cost->GetIntOrDefault(GradeColumn(grade)), durability) : 0;
}

// A row without CostItemCount means a count of 0 here, but 1 in the overload below, which finds
// its row by category alone.
std::optional<MaterialSet> GetReinforceMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& reinforceCostTable,
                                                   const ItemGroup& prop, int32_t grade, int32_t reinforce) {
  return Materials(itemTable, ReinforceCost(reinforceCostTable, prop, grade, reinforce), 0, true);
}
std::optional<MaterialSet> GetReinforceMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& reinforceTable,
                                                   const ItemGroup& prop) {
  return Materials(itemTable, reinforceTable.TryGet(ConvertToCategory(prop)), 1, true);
}
// The cost row names a single item here, and the count is read from that item's own row.
std::optional<MaterialSet> GetReinforceMaterial(const IES::IESTable& itemTable, const IES::IESTable& reinforceTable,
                                                const ItemGroup& prop) {
  const auto cost = reinforceTable.TryGet(ConvertToCategory(prop));
  const auto item = cost ? itemTable.TryGet(cost->GetStringOrDefault("CostMaterial")) : nullptr;
  if (!item) return {};
  return MaterialSet{{item}, item->GetIntOrDefault("CostCount", 1)};
}

// Repeated items stay in the list, unlike in the sets for reinforcement.
std::optional<MaterialSet> GetEnchantMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& enchantCostMaterialTable,
                                                 int32_t grade, int32_t fixedOptionCount) {
  const auto rows = enchantCostMaterialTable.GetByCategory(GradeColumn(grade));
  return Materials(itemTable, FindRow(rows, "FixedOptionCount", fixedOptionCount), 1, false);
}
// Uses the same row as GetEnchantMaterialSet but its Fixed columns. Without a count there, keeping
// the options adds 0 items rather than 1.
std::optional<MaterialSet> GetEnchantFixedOptionMaterialSet(const IES::IESTable& itemTable, const IES::IESTable& enchantCostMaterialTable,
                                                            int32_t grade, int32_t fixedOptionCount) {
  const auto rows = enchantCostMaterialTable.GetByCategory(GradeColumn(grade));
  return Materials(itemTable, FindRow(rows, "FixedOptionCount", fixedOptionCount), 0, false, "FixedCostItemSet", "FixedCostItemCount");
}
std::optional<MaterialSet> GetTranscendenceMaterialSet(const IES::IESTable& itemTable, const IES::IESClass& transcendenceCostClass) {
  return Materials(itemTable, &transcendenceCostClass, 1, false);
}

// The row with enchantCount as its id gives the base price for the grade; rows of the same table
// under "GameMoneyMultipleValue" give the factor for the options kept. A price of 200 with a
// factor of 1.5 is 300. If either row is missing, the result is 0.
int32_t CalcEnchantCost(const IES::IESTable& table, int32_t fixedOptionCount, int32_t enchantCount, int32_t grade) {
  const auto cost = table.TryGet(enchantCount);
  const auto multiple = FindRow(table.GetBySubCategory("GameMoneyMultipleValue", GradeColumn(grade)), "FixedOptionCount", fixedOptionCount);
  if (!cost || !multiple) return 0;
  // In single precision 100 x 1.15 is 115, else 114.
  return ToInt(static_cast<float>(cost->GetIntOrDefault(GradeColumn(grade))) * static_cast<float>(multiple->GetOrDefault("MultipleValue")));
}

std::vector<AttachableOption> GetAttachableOptions(const IES::IESTable& types, const IES::IESTable& ranks, const IES::IESTable& options,
                                                   std::string_view group, int32_t grade) {
  std::vector<AttachableOption> attachable;
  for (const auto type : types.GetBySubCategory(group, GradeColumn(grade))) {
    const auto option = options.TryGet(type->GetStringOrDefault("OptionName"));
    // A type whose option has no row is left out of the result.
    if (!option) continue;
    AttachableOption& added = attachable.emplace_back(option);
    const auto steps = ranks.GetBySubCategory(option->ClassName(), GradeColumn(grade));
    // Without ranks for this grade, the option keeps the struct's range of 1 to 5.
    if (steps.empty()) continue;
    // The ends come from the first and last row, so the ranks must be in ascending order in the
    // table. Ranks 2 to 8 give that range, while 1 to 3 give 1 to 5, because the upper end is at
    // least 5.
    added.Least = std::max(steps.front()->GetOrDefault("Rank"), 0.0);
    added.Most = std::max(steps.back()->GetOrDefault("Rank"), 5.0);
  }
  return attachable;
}

Ptr<IES::IESClass> GetTranscendenceCost(const IES::IESTable& transcendenceCostTable, int32_t grade, int32_t transcendence) {
  return FindRow(transcendenceCostTable.GetByCategory(GradeColumn(grade)), "Transcendence", transcendence);
}
// Falls back to 1 if the row has no value for the grade, whereas the other prices give 0 for a
// missing row.
int32_t GetTranscendenceCostGameMoney(const IES::IESClass& transcendenceCostClass, int32_t grade) {
  return transcendenceCostClass.GetIntOrDefault(GradeColumn(grade), 1);
}

}  // namespace PureFormula::ItemUtil
