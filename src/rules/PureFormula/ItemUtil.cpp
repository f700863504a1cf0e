/*
 * Sorts items into kinds by their group text and answers from that what may be done with them. The
 * group goes through one lookup table to a kind, which most of the yes-or-no tests and the
 * category names are built on, while tests that need a finer distinction compare the text itself.
 * Hand weapons and job equipment are decided by sub-category instead, and binding by the BindType
 * and BindWay columns. Nothing is kept between calls: results are returned or written into the
 * property set that the caller passes.
 */
#include "rules/PureFormula/ItemUtil.h"

#include "base/Format.h"
#include "data/IES/DateTimeConverter.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"

namespace PureFormula::ItemUtil {
namespace {

using namespace ServiceCommon::IESNames;

// kOther is the answer for a group that kGroups doesn't list. Such an item fails each of the kind
// tests, IsMaterial too, though ConvertToCategory still files it under "Material".
enum Kind : uint8_t { kOther, kWeapon, kArmor, kSubWeapon, kAccessory, kMaterial, kConsumable, kCostume };

// Groups must match exactly, case included. A new group has to be entered here before the kind
// tests can recognise it.
constexpr struct {
  std::string_view group;
  Kind kind;
} kGroups[] = {{"Weapon", kWeapon},     {"Shirts", kArmor},          {"Pants", kArmor},        {"Boots", kArmor},
               {"Gloves", kArmor},      {"SubWeapon", kSubWeapon},   {"Necklace", kAccessory}, {"Bracelet", kAccessory},
               {"Material", kMaterial}, {"Manufactured", kMaterial}, {"Consume", kConsumable}, {"Box", kConsumable},
               {"Costume", kCostume},   {"Wing", kCostume},          {"ArmBand", kCostume},    {"HairAcc0", kCostume},
               {"HairAcc1", kCostume},  {"HairAcc2", kCostume},      {"HairAcc3", kCostume},   {"FaceAcc1", kCostume},
               {"FaceEye", kCostume},   {"JumpStamp", kCostume}};

Kind KindOf(std::string_view group) {
  for (const auto& each : kGroups) {
    if (each.group == group) return each.kind;
  }
  return kOther;
}

// A sub-category with no row, or with a row of another category than "Weapon", gives false for
// both hand counts, so IsOHWeapon is not the opposite of IsTHWeapon.
bool IsHandWeapon(const IES::IPropertyView& item, bool forTwoHands) {
  const auto row = IES::IESTableManager::GetClass(TableNames::ItemSubExtend, item.GetStringOrDefault("SubCategory"));
  return row && row->Category() == "Weapon" && row->GetBoolOrDefault("THWeapon") == forTwoHands;
}

// Demanding a BindType as well as the right way makes sure that BindOn gives a property name
// afterwards, so the setters below don't write under an empty key.
bool IsBoundBy(const IES::IPropertyView& prop, std::string_view way) {
  return !prop.GetStringOrDefault("BindType").empty() && prop.GetStringOrDefault("BindWay") == way;
}

}  // namespace

// The view points into held_, which must therefore stay declared before text_: members are
// initialised in the order of declaration. An ItemGroup made from a text leaves held_ empty and
// borrows the caller's text, which has to outlive it.
ItemGroup::ItemGroup(const IES::IPropertyView& item) : held_(item.GetStringOrDefault(PropNames::Group)), text_(held_) {}

bool IsWeapon(const ItemGroup& group) { return KindOf(group) == kWeapon; }
bool IsArmor(const ItemGroup& group) { return KindOf(group) == kArmor; }
bool IsSubWeapon(const ItemGroup& group) { return KindOf(group) == kSubWeapon; }
bool IsEquipment(const ItemGroup& group) {
  const Kind kind = KindOf(group);
  return kind == kWeapon || kind == kArmor || kind == kSubWeapon;
}
bool IsAccessories(const ItemGroup& group) { return KindOf(group) == kAccessory; }
bool IsMaterial(const ItemGroup& group) { return KindOf(group) == kMaterial; }
bool IsManufactured(const ItemGroup& group) { return group == std::string_view("Manufactured"); }
bool IsManufacturedForDailyQuestBySubCategory(std::string_view subCategory) {
  return subCategory == "Manufactured_Rare" || subCategory == "Manufactured";
}
bool IsConsumable(const ItemGroup& group) { return KindOf(group) == kConsumable; }
bool IsCostume(const ItemGroup& group) { return KindOf(group) == kCostume; }
bool IsBossCard(const ItemGroup& group) {
  const std::string_view text = group;
  // Without a "_", find gives npos and substr keeps the whole text. "BossCard_Weapon" is cut to
  // "BossCard", while "BossCards" stays whole and fails.
  return text.substr(0, text.find('_')) == "BossCard";
}
bool IsBosscard(const ItemGroup& group) {
  const std::string_view text = group;
  return text == "BossCard" || text == "BossCard_Weapon" || text == "BossCard_Armor";
}
bool IsOHWeapon(const IES::IPropertyView& ies) { return IsHandWeapon(ies, false); }
bool IsTHWeapon(const IES::IPropertyView& ies) { return IsHandWeapon(ies, true); }

std::string_view ConvertToCategory(const ItemGroup& group) {
  switch (KindOf(group)) {
    case kWeapon:
      return "Weapon";
    case kArmor:
      return "Armor";
    case kSubWeapon:
      return "SubWeapon";
    default:
      return "Material";
  }
}

std::string_view GetCategory(const ItemGroup& group) {
  switch (KindOf(group)) {
    case kAccessory:
      return "Accessory";
    case kConsumable:
      return "Consume";
    case kCostume:
      return "Costume";
    default:
      // Boss cards are not in kGroups, so they arrive here as kOther. They must be tested before
      // ConvertToCategory, which would call them "Material".
      return IsBossCard(group) ? "BossCard" : ConvertToCategory(group);
  }
}

WebGameService::Contracts::Models::Item::ItemTypes ConvertStringToItemType(std::string_view kind) {
  using enum WebGameService::Contracts::Models::Item::ItemTypes;
  return kind == "Equip" ? PLAYER_EQUIPMENT : kind == "Card" ? CARD : kind == "Consume" ? CONSUME : NONE;
}

std::string_view GetAchievementItemCondition(std::string_view itemGroup) {
  if (itemGroup == "Costume" || itemGroup == "Wing" || itemGroup == "ArmBand") return itemGroup;
  if (itemGroup == "FaceAcc1" || itemGroup == "FaceEye") return "FaceEye";
  // The second test limits the prefix to the groups listed as costumes: "HairAcc3" gives
  // "HairAcc", but "HairAcc7" falls through to "Equip".
  if (itemGroup.starts_with("HairAcc") && IsCostume(itemGroup)) return "HairAcc";
  return "Equip";
}

// Only the plain "BossCard" can level, not the variants with a suffix that IsBossCard accepts.
bool IsAbleToLevel(const ItemGroup& group) { return IsEquipment(group) || group == std::string_view("BossCard"); }
bool IsLevelUpMaterials(const ItemGroup& group, std::string_view category) { return IsEquipment(group) || category == "Material_LevelUp"; }
bool IsLevelUpMaterials(const IES::IESClass& row) { return IsLevelUpMaterials(row, row.Category()); }

// Only binding to the character keeps an item out of storage; one bound to the family may still go
// in.
bool IsAbleToStorage(const IES::IPropertyView& prop) { return !prop.GetBoolOrDefault(PropNames::BindOnChar); }
bool IsAbleToStorage(const Dict<Str, int32_t>& props) {
  const int32_t* isBound = props.Find("BindOnChar");
  // A property that is absent counts as not bound, just like one that is 0.
  return !isBound || !*isBound;
}
bool IsAbleToMarket(const IES::IPropertyView& prop) {
  return !prop.GetBoolOrDefault(PropNames::BindOnChar) || !prop.GetBoolOrDefault(PropNames::BindOnFamily);
}
bool IsAbleToRecycle(Ptr<const IES::IPropertyView> prop) {
  return prop &&
         (!prop->GetStringOrDefault(PropNames::RecycleItem).empty() || !prop->GetStringOrDefault(PropNames::RecycleFamilyItem).empty());
}

// The group is part of the column name: for "Weapon" the job's list is in "EquipWeaponCategory".
static Str EquipColumn(const IES::IESClass& item) { return Format("Equip{0}Category", item.GetStringOrDefault(PropNames::Group)); }

bool IsAbleToEquipItem(Ptr<const IES::IESClass> job, Ptr<const IES::IESClass> item) {
  if (!job || !item || item->Idspace() != "Item" || !item->ContainsKey(PropNames::EquipSlot)) return false;
  const Str column = EquipColumn(*item);
  // A job without the column accepts each sub-category of the group. IsEquipOfJob asks for the
  // column first to exclude that case.
  return !job->ContainsKey(column) || GetStringArray(*job, column).Contains(item->GetStringOrDefault("SubCategory"));
}

bool IsEquipOfJob(const IES::IESClass& job, const IES::IESClass& item) {
  return job.ContainsKey(EquipColumn(item)) && IsAbleToEquipItem(&job, &item);
}

// Whatever is not "family" binds to the character, even an empty text, which is why the overload
// below checks for empty columns before it calls this one.
Str BindOn(std::string_view bindType) { return bindType == "family" ? "BindOnFamily" : "BindOnChar"; }
Str BindOn(Ptr<const IES::IPropertyView> prop) {
  return !prop || prop->GetStringOrDefault("BindWay").empty() || prop->GetStringOrDefault("BindType").empty()
             ? ""
             : BindOn(prop->GetStringOrDefault("BindType"));
}
Str BindOnPick(const IES::IPropertyView& prop) { return IsBoundBy(prop, "pick") ? BindOn(&prop) : ""; }
void BindOnPick(const IES::IPropertyView& prop, Dict<Str, int32_t>& props) {
  // Set replaces an existing mark, so picking up an item twice raises no error, unlike the Add
  // used for equipping.
  if (IsBoundBy(prop, "pick")) props.Set(BindOn(&prop), 1);
}
void BindOnEquip(const IES::IPropertyView& prop, Dict<Str, int32_t>& props) {
  if (IsBoundBy(prop, "equip")) props.Add(BindOn(&prop), 1);
}

// The order of the tests decides which reason is reported: an item that is no consumable and is
// also above its level limit gives ABOVE_USAGE_LEVEL.
UsedResp CanBeUsed(const IES::IPropertyView& propView, int32_t level) {
  const int32_t maxLevel = propView.GetIntOrDefault("UsableMaxLevel");
  // A limit of 0 or less means none. With a limit of 30, level 30 still passes and level 31 is
  // refused.
  if (maxLevel > 0 && maxLevel < level) return UsedResp::ABOVE_USAGE_LEVEL;
  if (!IsConsumable(propView)) return UsedResp::CAN_NOT_USED_GROUP;
  // Only the absence of the column means that the item doesn't expire; a value that is present is
  // converted and compared, even if it is 0.
  if (!propView.ContainsKey(PropNames::ExpireTime)) return UsedResp::Ok;
  const DateTime end = IES::DateTimeConverter::SecondsToDateTime(propView.GetIntOrDefault(PropNames::ExpireTime));
  return DateTime::UtcNow() > end ? UsedResp::TIME_EXPIRED : UsedResp::Ok;
}

}  // namespace PureFormula::ItemUtil
