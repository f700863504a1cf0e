// Which of the character's items pay for an upgrade: of each stack as much as is still needed, in the order in which the
// cost names the materials and the items came.
#include <algorithm>

#include "base/Errors.h"
#include "client/Account/ItemInventory.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/PureFormula/ItemUpgrade.h"

namespace ClientLib {

namespace {

using IES::IESTableManager::GetTable;
using Materials = Dict<int32_t, int32_t>;

// Whether the need is met. Items in `spent` are used up already. A need of 0 takes 0 of the first item.
bool Take(const ItemInventory::Items& held, int32_t& need, Materials& taken, const Materials& spent = {}) {
  // The need is the caller's own variable and counts down, so a search can go on with the next
  // material. A need of 7 with stacks of 5 and 4 takes 5, then 2, and ends at 0.
  for (const auto& item : held) {
    const int32_t* gone = spent.Find(item->Handle);
    const int32_t left = item->StackCount() - (gone ? *gone : 0);
    // Only stacks named in spent are skipped. A stack of 5 with 5 spent would otherwise be entered
    // with a count of 0.
    if (gone && left <= 0) continue;
    const int32_t count = std::min(need, left);
    taken.Set(item->Handle, count);
    need -= count;
    if (need < 1) return true;
  }
  return false;
}

bool TakeByName(const ItemInventory& items, const Seq<Str>& names, int32_t need, Materials& taken) {
  // Stops at the first name that brings the need to 0. The names share the need, so different
  // materials can add up. On failure the partial counts stay in taken.
  return std::ranges::any_of(names, [&](const Str& name) { return Take(items.FindAllByClassName(name), need, taken); });
}

// Absent if the items don't suffice.
Materials TakeAll(const ItemInventory& items, const PureFormula::ItemUtil::MaterialSet& cost, const Materials& spent = {}) {
  Materials taken{empty};
  int32_t need = cost.count;
  // Runs through all the materials even after the need is met. Those that follow may then add a
  // stack with a count of 0.
  for (const auto& material : cost.items) Take(items.FindAllByClassId(material->ClassId()), need, taken, spent);
  // A null map means failure, which keeps it apart from an empty one.
  return need == 0 ? taken : nullptr;
}

}  // namespace

bool ItemInventory::FindReinforceMaterials(Ptr<const ItemInstance> mainItem, Dict<int32_t, int32_t>& handleCountDic) const {
  if (!mainItem) throw ArgumentNullError("mainItem");
  // Cleared first, so that every early return leaves the map absent and not with the caller's old
  // contents.
  handleCountDic = nullptr;
  const auto items = GetTable("Item"), costs = GetTable("ItemReinforceCost");
  if (!items || !costs) return false;
  const auto cost = PureFormula::ItemUtil::GetReinforceMaterialSet(*items, *costs, *mainItem, mainItem->GetIntOrDefault("Grade"),
                                                                   mainItem->GetIntOrDefault("Reinforce"));
  if (!cost) return false;
  handleCountDic = empty;
  int32_t need = cost->count;
  // A cost of 0 succeeds before Take is called, which keeps the map empty. Otherwise the materials
  // are tried in turn until one completes the need.
  return need == 0 || std::ranges::any_of(cost->items, [&](const auto& material) {
           return Take(FindAllByClassId(material->ClassId()), need, handleCountDic);
         });
}

bool ItemInventory::FindEnchantMaterials(Ptr<const ItemInstance> mainItem, int32_t fixedOptionCount,
                                         Dict<int32_t, int32_t>& enchantMaterials, Dict<int32_t, int32_t>& fixedOptionMaterials) const {
  if (!mainItem) throw ArgumentNullError("mainItem");
  enchantMaterials = fixedOptionMaterials = nullptr;
  const auto items = GetTable("Item"), costs = GetTable("EnchantCost_Material");
  if (!items || !costs) return false;
  const int32_t grade = mainItem->GetIntOrDefault("Grade", 1);
  const auto cost = PureFormula::ItemUtil::GetEnchantMaterialSet(*items, *costs, grade, fixedOptionCount);
  if (!cost) return false;
  enchantMaterials = TakeAll(*this, *cost);
  if (enchantMaterials.IsNull()) return false;
  const auto fixedCost = PureFormula::ItemUtil::GetEnchantFixedOptionMaterialSet(*items, *costs, grade, fixedOptionCount);
  if (!fixedCost) return false;
  // Both costs may name the same material, so what the enchantment takes is passed as spent. If it
  // takes 6 from a stack of 10, 4 are left for the fixed options. Should this part fail,
  // enchantMaterials keeps its counts.
  fixedOptionMaterials = TakeAll(*this, *fixedCost, enchantMaterials);
  return !fixedOptionMaterials.IsNull();
}

bool ItemInventory::FindTranscendenceMaterials(Ptr<const ItemInstance> mainItem, Dict<int32_t, int32_t>& handleCountDic) const {
  if (!mainItem) throw ArgumentNullError("mainItem");
  handleCountDic = nullptr;
  const int32_t step = mainItem->GetIntOrDefault("TranscendenceValue");
  // The cost is that of the step to be reached: at 3 of 5 it is looked up for 4. At 5 of 5 it
  // stays at 5.
  const int32_t next = step < mainItem->GetIntOrDefault("TranscendenceCount") ? step + 1 : step;
  const auto costs = GetTable("TranscendenceCost");
  const auto cost = costs ? PureFormula::ItemUtil::GetTranscendenceCost(*costs, mainItem->GetIntOrDefault("Grade", 1), next) : nullptr;
  if (!cost) return false;
  handleCountDic = empty;
  return TakeByName(*this, IES::GetStringArray(*cost, "CostItemSet"), cost->GetIntOrDefault("CostItemCount"), handleCountDic);
}

bool ItemInventory::FindAbilityLevelUpMaterials(Ptr<const IESClass> abilityClass, int32_t nextLevel,
                                                Dict<int32_t, int32_t>& handleCountDic) const {
  if (!abilityClass) throw ArgumentNullError("abilityClass");
  handleCountDic = nullptr;
  // The first row with the wanted level decides, and later ones aren't looked at. Without such a
  // row the result is false and the map stays absent.
  for (const auto cost : IES::IESTableManager::GetByCategory("AbilityLevelUp", abilityClass->GetStringOrDefault("LevelUpCategory"))) {
    if (cost->GetIntOrDefault("Level") != nextLevel) continue;
    handleCountDic = empty;
    const Seq<Str> names = IES::GetStringArray(*cost, "CostItemSet");
    // A row that names no items is free: true with an empty map.
    return names.empty() || TakeByName(*this, names, cost->GetIntOrDefault("CostItemCount", 1), handleCountDic);
  }
  return false;
}

}  // namespace ClientLib
