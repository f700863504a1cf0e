// The kinds of items, and which operations are possible with them. The kind follows from the item's
// "Group", given as a text or as the item's row or live object.
#pragma once

#include "base/Dict.h"
#include "base/Ptr.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "rules/PureFormula/ItemTypes.h"

namespace PureFormula::ItemUtil {

class ItemGroup {
 public:
  ItemGroup(const IES::IPropertyView& item);
  template <class Text>
  requires std::is_convertible_v<const Text&, std::string_view> ItemGroup(const Text& group) : text_(group) {}
  operator std::string_view() const { return text_; }

 private:
  Str held_;
  std::string_view text_;
};

// Kinds.
bool IsWeapon(const ItemGroup& group);
bool IsArmor(const ItemGroup& group);
bool IsSubWeapon(const ItemGroup& group);
bool IsEquipment(const ItemGroup& group);  // any of the three
bool IsAccessories(const ItemGroup& group);
bool IsMaterial(const ItemGroup& group);
bool IsManufactured(const ItemGroup& group);
bool IsManufacturedForDailyQuestBySubCategory(std::string_view subCategory);
bool IsConsumable(const ItemGroup& group);
bool IsCostume(const ItemGroup& group);
// "BossCard", alone or with anything behind a "_".
bool IsBossCard(const ItemGroup& group);
// Exactly "BossCard", "BossCard_Weapon" or "BossCard_Armor".
bool IsBosscard(const ItemGroup& group);
// Of the table "ItemSubExtend", by the item's "SubCategory": weapons for one hand and for two.
bool IsOHWeapon(const IES::IPropertyView& ies);
bool IsTHWeapon(const IES::IPropertyView& ies);

// The category by which upgrades are priced, "Material" for all that is no equipment.
std::string_view ConvertToCategory(const ItemGroup& group);
// A finer one, by which recipes are sorted.
std::string_view GetCategory(const ItemGroup& group);
// Of a row's "ItemType".
WebGameService::Contracts::Models::Item::ItemTypes ConvertStringToItemType(std::string_view kind);
// The achievement that getting the item counts for.
std::string_view GetAchievementItemCondition(std::string_view itemGroup);

// Possible operations.
inline bool IsAbleToTranscendence(const ItemGroup& group) { return IsEquipment(group); }
inline bool IsAbleToEnchant(const ItemGroup& group) { return IsEquipment(group); }
inline bool IsAbleToReinforce(const ItemGroup& group) { return IsEquipment(group); }
inline bool IsAbleToFusion(const ItemGroup& group) { return IsEquipment(group); }
inline bool IsAbleToRandPrimaryStatus(const ItemGroup& group) { return IsEquipment(group); }
bool IsAbleToLevel(const ItemGroup& group);
bool IsLevelUpMaterials(const ItemGroup& group, std::string_view category);
bool IsLevelUpMaterials(const IES::IESClass& row);
inline bool IsAbleToCraft() { return true; }
bool IsAbleToStorage(const IES::IPropertyView& prop);
bool IsAbleToStorage(const Dict<Str, int32_t>& props);
// Not what is bound to both the character and the family.
bool IsAbleToMarket(const IES::IPropertyView& prop);
bool IsAbleToRecycle(Ptr<const IES::IPropertyView> prop);
// Whether the job's list for that group, if it has one, names the item's sub-category.
bool IsAbleToEquipItem(Ptr<const IES::IESClass> job, Ptr<const IES::IESClass> item);
// The same, for a job that has such a list: what is put on unasked.
bool IsEquipOfJob(const IES::IESClass& job, const IES::IESClass& item);

// The property that marks an item as bound: "BindOnFamily" or "BindOnChar". Empty if it is never bound, or not in that way.
Str BindOn(std::string_view bindType);
Str BindOn(Ptr<const IES::IPropertyView> prop);
Str BindOnPick(const IES::IPropertyView& prop);
// These set the property to 1. An item that is bound already can't be bound by equipping: ArgumentError.
void BindOnPick(const IES::IPropertyView& prop, Dict<Str, int32_t>& props);
void BindOnEquip(const IES::IPropertyView& prop, Dict<Str, int32_t>& props);

ENUM(UsedResp, int32_t, Ok, ABOVE_USAGE_LEVEL, CAN_NOT_USED_GROUP, TIME_EXPIRED);
UsedResp CanBeUsed(const IES::IPropertyView& propView, int32_t level);

}  // namespace PureFormula::ItemUtil
