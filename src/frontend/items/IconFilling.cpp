// How an icon is filled from what it stands for.
//
// The key of its picture is a kind, "@" and what the kind needs; that of an item names the hero, as pictures may differ by job and
// gender: "ItemIcon@Swordsman^2^{job}_hat^ui/icon/item/".
#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Log.h"
#include "frontend/items/Icon.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Grades.h"
#include "frontend/rules/Items.h"

using namespace ClientLib;

namespace ViewModel {

namespace {

// The path of a picture that stands in the row.
Str PathOf(const IES::IPropertyView& row) {
  return Format("{0}{1}", row.GetStringOrDefault("TexturePath"), row.GetStringOrDefault("Icon"));
}

bool CanWear(Ptr<const IESClass> item) {
  const auto job = client().Character->Job();
  return job && Behaviors::ItemHelper::IsAvailableEquip(item, Ptr<const IESClass>(job->BaseClass.get()));
}

struct Goods {
  RewardType type;
  const char *property, *key;
};
constexpr Goods kGoods[] = {{RewardType::GameMoney, "GameMoney", "GameMoney@"},
                            {RewardType::TP, "TP", "BonusTP@"},
                            {RewardType::BonusTP, "TP", "BonusTP@"},
                            {RewardType::Exp, "Exp", "Exp@"},
                            {RewardType::JobExp, "JobExp", "JobExp@"},
                            {RewardType::FamilyPoint, "FamilyExp", "FamilyPoint@"},
                            {RewardType::GuildSymbol, "GuildSymbol", "GuildSymbol@"},
                            {RewardType::MasterAchievementRankPoint, "RankingPoint_MasterAchievement", "MasterAchievementPoint@"}};

}  // namespace

Str IconViewModel::ItemKey(const IES::IPropertyView& item, int32_t gender) const {
  if (IconIES && IconIES->Category() == "BossCard") return Format("BossCard@{0}", item.GetStringOrDefault("BossCardImage"));
  const auto player = client().Player;
  if (gender == 0 && player) gender = player->Gender;
  return Format("ItemIcon@{0}^{1}^{2}^{3}", player ? player->JobName() : Str("Swordsman"), gender, item.GetStringOrDefault("Icon"),
                item.GetStringOrDefault("TexturePath"));
}

// `item` is the row or what stands over it: names may tell of its values.
void IconViewModel::SetTexts(const IES::IPropertyView& item) {
  ItemName(IES::GetName(item));
  ItemDesc(IES::GetName(*IconIES, "Description1"));
  ItemType(TextIn("Dictionary", IconIES->GetStringOrDefault("SubCategory"), "Description"));
  ItemAttribute(IconIES->GetStringOrDefault("WeaponAttribute"));
  ItemAttributeDesc = GetAttributeName(ItemAttribute());
}

int32_t IconViewModel::Held() const {
  const bool isOfFamily = ItemInstance->IdSpace() == "FamilyItem";
  return isOfFamily ? client().FamilyData->FamilyItems->GetCount(ItemInstance->ClassId()) : ItemInstance->StackCount();
}

void IconViewModel::SetByItemInstance(bool setEquipState) {
  if (!ItemInstance) return;
  IconIES = ItemInstance->BaseClass;
  SetTexts(*ItemInstance);
  IconName(ItemKey(*ItemInstance));
  StackCount(Held());
  Grade(ItemInstance->GetIntOrDefault("Grade"));
  Reinforce(ItemInstance->GetIntOrDefault("Reinforce"));
  Level(IsCostume(IconIES->GetStringOrDefault("Group")) ? 0 : ItemInstance->Level());
  if (setEquipState) {
    bool isWorn = false;
    for (const auto& [slot, handle] : client().Character->EquipSlots()) isWorn |= handle == ItemInstance->Handle;
    IsEquip(isWorn && ItemInstance->Itemtype == ClientLib::ItemInstance::ItemTypes::PLAYER_EQUIPMENT);
  }
  IsEnableEquip = CanWear(IconIES);
  CoolDownKey(ItemInstance->CooldownGroup());
  EquipRange = ItemInstance->EquipSlotRange.min;
  BindLock(ItemInstance->GetBoolOrDefault("BindOnChar") || ItemInstance->GetBoolOrDefault("BindOnFamily"));
  SetOverAllPoint(*ItemInstance, true);
  SetCardSlot();
}

void IconViewModel::SetIconByIES(FromRow from) {
  SetTexts(*IconIES);
  IconName(ItemKey(*IconIES, from.Gender));
  if (from.Grade) Grade(IconIES->GetIntOrDefault("Grade"));
  if (from.Count >= 0) StackCount(from.Count);
  Level(from.Level < 0 ? IconIES->GetIntOrDefault("Level") : from.Level);
  EquipRange = IES::GetIntRange(*IconIES, "EquipSlot").min;
  IsEnableEquip = CanWear(IconIES);
  Reinforce(0);
  BindLock(false);
  IsEquip(false);
}
void IconViewModel::SetItemIconByIES() {
  SetIconByIES({.Count = 0});
  SetCardSlot();
}
void IconViewModel::SetFamilyItemIconByIES(int32_t count) {
  ItemName(IES::GetName(*IconIES));
  ItemAttribute("");
  ItemAttributeDesc = "";
  Grade(IconIES->GetIntOrDefault("Grade"));
  SetDefaultIcon(count);
}
void IconViewModel::SetDefaultIcon(int32_t count) {
  IconName(Format("DefaultIconName@{0}", PathOf(*IconIES)));
  StackCount(count);
}
void IconViewModel::SetInstanceDefaultIcon() {
  if (!ItemInstance) return;
  IconIES = ItemInstance->BaseClass;
  SetTexts(*ItemInstance);
  IconName(ItemKey(*ItemInstance));
  StackCount(0);
  Grade(ItemInstance->GetIntOrDefault("Grade"));
  OverAllPoint(0);
  Reinforce(0);
  Level(0);
  CardSlotCount(0);
}
void IconViewModel::SetMonsterIconByIES() {
  SetTexts(*IconIES);
  IconName(Format("MonsterIcon@{0}", PathOf(*IconIES)));
}
void IconViewModel::SetCraftRecipeIcon() {
  SetTexts(*IconIES);
  IconName("CraftIcon@icon_item_scroll_familyunlock");
  ItemTip = ItemName();
  SelectAble = false;
}
void IconViewModel::SetCharacterTitle(const Str& value, const Str& desc) {
  ItemName(Format("{0} : {1}", Text(1280), value));
  ItemTip = desc;
  IconName("CharacterTitle@");
  Grade(1);
  SelectAble = false;
}
void IconViewModel::SetGoods(RewardType type, int32_t amount) {
  for (const Goods& goods : kGoods) {
    if (goods.type != type) continue;
    ItemName(Format("{0} : {1}", GetPropertyTypeItemName(goods.property), amount));
    ItemTip = GetPropertyTypeItemDesc(goods.property);
    IconName(goods.key);
    Value(amount);
    Grade(1);
    SelectAble = false;
  }
}

void IconViewModel::SetOverAllPoint(const IES::IPropertyView& item, bool hideMinus) {
  if (EquipRange == -1 || !CanWear(IconIES)) return OverAllPoint(0);
  int32_t point = GetItemOverAllPoint(item);
  if (const int32_t* worn = client().Character->EquipSlots().Find(EquipRange))
    if (const auto other = client().ItemInventory->FindByHandle(*worn)) {
      point -= other->GetIntOrDefault("OverAllPoint");
      if (hideMinus) point = std::max(point, 0);
    }
  OverAllPoint(point);
}
void IconViewModel::SetCardSlot() {
  CardCount = ItemInstance ? static_cast<int32_t>(ItemInstance->Cards.size()) : 0;
  const IES::IPropertyView* item = ItemInstance ? static_cast<const IES::IPropertyView*>(ItemInstance.get()) : IconIES.get();
  CardSlotCount(item ? item->GetIntOrDefault("CardSlot") : 0);
}
void IconViewModel::UpdateHasItem() { HasItem(static_cast<bool>(client().ItemInventory->FindByClassId(ClassId()))); }
void IconViewModel::SetForCraft(bool ableCraftItem, bool noCraftRecipe) {
  EnableCraft(ableCraftItem);
  NoCraftRecipe(noCraftRecipe);
  if (!IconIES || IconIES->Idspace() != "Item" || EquipRange == -1) return;
  Warning(!CanWear(IconIES));
  if (!noCraftRecipe && !Warning()) SetOverAllPoint(*IconIES, false);
}

}  // namespace ViewModel
