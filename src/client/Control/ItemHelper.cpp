/*
 * Judges items for a job from their class data and a fixed table of weapons. Whether a job may
 * wear an item is left to the shared equipment rules, while whether a weapon is favoured depends
 * on the job's category and the item's sub-category.
 */
#include "client/Control/ItemHelper.h"

#include <algorithm>

#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInstance.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ClientLib::Behaviors {

namespace {

struct WeaponSet {
  std::string_view JobCategory;
  std::initializer_list<std::string_view> SubCategories;
};
// "Dagger" stands under two categories, so the table is searched by job and can't tell the job
// from the weapon.
const WeaponSet kWeaponSets[] = {{"Warrior", {"Sword", "THsword", "Spear"}},
                                 {"Mage", {"Staff", "THstaff"}},
                                 {"Archer", {"Bow", "Crossbow", "Dagger"}},
                                 {"Cleric", {"Hammer", "THhammer"}},
                                 {"Scout", {"Dagger"}}};

}  // namespace

bool ItemHelper::IsAvailableEquip(Ptr<const ItemInstance> itemInstance, Ptr<const JobInstance> jobInstance) {
  return itemInstance && jobInstance && IsAvailableEquip(itemInstance->BaseClass.get(), jobInstance->BaseClass.get());
}
bool ItemHelper::IsAvailableEquip(Ptr<const IES::IESClass> itemClass, Ptr<const IES::IESClass> jobClass) {
  return PureFormula::ItemUtil::IsAbleToEquipItem(jobClass, itemClass);
}

bool ItemHelper::IsValuableEquipments(Ptr<const ItemInstance> itemInstance, Ptr<const JobInstance> jobInstance) {
  if (!itemInstance || !jobInstance || !itemInstance->CanEquip()) return false;
  const Str subCategory = itemInstance->GetStringOrDefault("SubCategory");
  // A category without an entry finds the end of the table and favours nothing. An "Archer" with a
  // "Bow" gives true, a "Scout" with the same bow false.
  const auto* set = std::ranges::find(kWeaponSets, jobInstance->Category().view(), &WeaponSet::JobCategory);
  return set != std::end(kWeaponSets) && std::ranges::count(set->SubCategories, subCategory.view());
}

int32_t ItemHelper::GetItemOverAllPoint(const IES::IESClass& itemClass) {
  return itemClass.GetIntOrDefault("BaseAttackPower") + itemClass.GetIntOrDefault("BaseDefense");
}

}  // namespace ClientLib::Behaviors
