#include "frontend/items/ItemInfo.h"

#include "frontend/items/Equipment.h"

namespace ViewModel {

void ItemInfoViewModel::SetItemInfo(const Ref<ClientLib::ItemInstance>& item) { TargetItemVm->ItemInstance = item; }
void ItemInfoViewModel::SetFamilyItemInfo(const Ref<ClientLib::ItemInstance>& item) { TargetItemVm->ItemInstance = item; }
void ItemInfoViewModel::UpdateByClientInventory() {}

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
