// What an item is, what it can do, and what can be done with it.
#pragma once

#include "frontend/items/Icon.h"
#include "frontend/items/Inventory.h"

namespace ViewModel {

class ItemInfoViewModel final : public ViewModelBase {
 public:
  ENUM(ViewType, int32_t, UnEquipable, Equipable, Costume);
  ENUM(TradeState, int32_t, None, TradeAble, TradeUnable_BindLock, TradeUnable_BindAble, TradeAble_BeforeEquip, TradeAble_Once,
       TradeAble_BeforeEquipBindLock);
  ENUM(TeamStorageState, int32_t, StorageUnable, StoraeAble, StorageAbleOnce);

  // The item, of the hero or of the family. Its icon is empty for none.
  PROP(Ref<IconViewModel>, TargetItemVm, Always, Ref<IconViewModel>::New())
  const Ref<ClientLib::ItemInstance>& TargetItemInstance() const { return TargetItemVm()->ItemInstance; }

  PROP(Str, Name, Always)
  PROP(Str, ItemType, Always)
  PROP(Str, Description, Always)
  PROP(int32_t, OverAll, Always)
  PROP(bool, AbleToEquip, Always)
  PROP(bool, AbleToUnEquip, Always)
  PROP(bool, AbleToSell, Always)
  PROP(bool, AbleToDisassemble, Always)
  PROP(bool, AbleToUse, Always)
  PROP(bool, AbleToUseAll, Always)
  PROP(bool, AbleToUseBundle, Always)

  void SetItemInfo(const Ref<ClientLib::ItemInstance>& item);
  void SetFamilyItemInfo(const Ref<ClientLib::ItemInstance>& item);
  void UpdateByClientInventory();

  // What the buttons do, where whoever shows the information can do it.
  struct {
    Func<void()> Equip, UnEquip, Sell, Disassemble, Use, UseAll, UseBundle, Close;
  } Actions;
  Func<void()> OnTargetItemDisappear;                                               // the item is gone
  Func<void(const Ref<IconViewModel>& item, InventoryElement panel)> SelectAction;  // the player wants to work on it in that panel

 private:
  void CheckEquip(const ClientLib::ItemInstance& item);
};

// A row of the upgrade panels: a value before and after.
struct ItemPropertyViewModel final : ViewModelBase {
  PROP(Str, Discription, Always)
  PROP(Str, CurPoint, Always)
  PROP(Str, NextPoint, Always)
  PROP(bool, Active, Always)
};

// Opens the information of what is clicked in the inventory: the hero's own items, or the family's.
ClickCommand ItemInfoCommand(InventoryViewModel& inventory, bool isCharacterItem);

}  // namespace ViewModel
