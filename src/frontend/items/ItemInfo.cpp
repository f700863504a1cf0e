#include "frontend/items/ItemInfo.h"

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/rules/Grades.h"
#include "frontend/rules/Items.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ViewModel {

void ItemInfoViewModel::SetItemInfo(const Ref<ClientLib::ItemInstance>& item) {
  TargetItemVm(item ? IconOf(item) : Ref<IconViewModel>::New());
  if (!item) return;
  const Str color = GetItemColorString(item->GetIntOrDefault("Grade"));
  Name(color.empty() ? item->Name() : Str(Format("{0}{1}[-]", color, item->Name())));
  OverAll(GetItemOverAllPoint(*item));
  ItemType(TargetItemVm()->ItemType());
  Description(TargetItemVm()->ItemDesc());
  CheckEquip(*item);
}
void ItemInfoViewModel::SetFamilyItemInfo(const Ref<ClientLib::ItemInstance>& item) {
  SetItemInfo(item);
  OverAll(0);
}

// What can be done with it now.
void ItemInfoViewModel::CheckEquip(const ClientLib::ItemInstance& item) {
  const auto& player = client().Player;
  const bool isOfFamily = item.IdSpace() == "FamilyItem", isWorn = !isOfFamily && ItemValidCheck::IsEquipped(item);
  const int32_t gender = item.GetIntOrDefault("AvailableGender");
  const Str type = item.GetStringOrDefault("ItemType"), group = item.GetStringOrDefault("Group");
  AbleToUnEquip(isWorn);
  AbleToEquip(!isWorn && (type == "Equip" || type == "Card") && (gender <= 0 || (player && gender == player->Gender)) &&
              ClientLib::Behaviors::ItemHelper::IsAvailableEquip(&item, client()._currentJobInst.get()));
  AbleToSell(isOfFamily ? PureFormula::FamilyItemUtil::AbleToSell(item) : ItemValidCheck::AbleToSell(item));
  AbleToDisassemble(!isWorn && PureFormula::ItemUtil::IsAbleToRecycle(&item));
  AbleToUse(isOfFamily ? PureFormula::FamilyItemUtil::AbleToUse(item)
                       : item.ClassName() != "Soul_Crystal" && (group == "Consume" || group == "Box" || group == "BindUnlock"));
  const int32_t count = isOfFamily ? client().FamilyData->FamilyItems->GetCount(item.ClassId()) : item.StackCount();
  AbleToUseAll(count > 1 && item.GetBoolOrDefault("EnableUseAll"));
  AbleToUseBundle(count > 1 && item.GetBoolOrDefault("EnableUseBundle") && item.GetIntOrDefault("UseBundleCount") > 1);
}

void ItemInfoViewModel::UpdateByClientInventory() {
  const Ref<ClientLib::ItemInstance> item = TargetItemInstance();
  if (item && item->IdSpace() == "FamilyItem" && client().FamilyData->FamilyItems->GetCount(item->ClassId()) > 0)
    return SetFamilyItemInfo(item);
  const auto held = item && item->IdSpace() != "FamilyItem" ? client().ItemInventory->FindByHandle(item->Handle) : nullptr;
  if (held) return SetItemInfo(held);
  if (OnTargetItemDisappear) OnTargetItemDisappear();
}

ClickCommand ItemInfoCommand(InventoryViewModel& inventory, bool isCharacterItem) {
  return {[&inventory, isCharacterItem](IconViewModel& clicked) {
            if (!clicked.ItemInstance) return false;
            inventory.DeSelectItem();
            inventory.SelectItem(clicked);
            inventory.OpenItemInfo(true);
            ItemInfoViewModel& info = *inventory.CharacterEquipVM->ItemInfoVM;
            isCharacterItem ? info.SetItemInfo(clicked.ItemInstance) : info.SetFamilyItemInfo(clicked.ItemInstance);
            return true;
          },
          [&inventory](IconViewModel&) {
            inventory.DeSelectItem();
            inventory.OpenItemInfo(false);
            return true;
          }};
}

}  // namespace ViewModel
