// What the hero wears, in the panel beside the inventory, and what can be done with the item whose information is open: wear it, take it
// off, use, sell or dismantle it.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class FamilyStorageViewModel;
class ItemInfoViewModel;
class ItemSellPopupViewModel;

ENUM(EquipType, int32_t, Character, Costume);

class CharacterEquipViewModel final : public PanelViewModel {
 public:
  explicit CharacterEquipViewModel(InventoryViewModel& inventory);
  ~CharacterEquipViewModel();

  // By place: see EquipPlaces.h.
  Seq<Ref<IconViewModel>> EquipSlots{empty};
  PROP(ViewModel::EquipType, EquipType, Always)

  // The item that is worked on is ItemInfoVM's.
  const Ref<ItemInfoViewModel> ItemInfoVM;
  const Ref<ItemSellPopupViewModel> ItemSellPopupVm;

  // Which popups the panel shows.
  PROP(bool, OpenItemInfo, Always)
  void ClosePopup() {}
};

}  // namespace ViewModel
