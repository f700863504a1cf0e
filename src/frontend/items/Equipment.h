// What the hero wears, in the panel beside the inventory, and what can be done with the item whose information is open there: wear it, take
// it off, use it, sell it, take it apart.
#pragma once

#include "frontend/items/Inventory.h"
#include "frontend/items/SellPopup.h"

namespace ViewModel {

class ItemInfoViewModel;

// Whether wearing it binds it to the hero or his family.
bool WillBeBound(const ClientLib::ItemInstance& item);

ENUM(EquipType, int32_t, Character, Costume);

class CharacterEquipViewModel final : public PanelViewModel {
 public:
  explicit CharacterEquipViewModel(InventoryViewModel& inventory);
  ~CharacterEquipViewModel();

  // The worn items, by place: see EquipPlaces.h.
  PROP(ViewModel::EquipType, EquipType, Always)
  PROP(Seq<Ref<IconViewModel>>, EquipSlots, Always)
  void ChangeEquipCategory(ViewModel::EquipType type);
  void UpdateEquipSlots();

  PROP(int32_t, OverAll, IfChanged)
  PROP(int32_t, AttackPower, IfChanged)
  PROP(int32_t, Defense, IfChanged)
  PROP(int32_t, MaxHp, IfChanged)
  PROP(int32_t, MaxMp, IfChanged)
  PROP(Str, CharacterName, IfChanged)
  PROP(Str, CharacterLevel, IfChanged)
  PROP(Str, CharacterTitle, IfChanged)
  void UpdateCharacterStatus();

  // Whose information this is, is the item that all of it is done with.
  const Ref<ItemInfoViewModel> ItemInfoVM;
  void EquipItem();
  void UnEquipItem();
  void UseItem(bool isUseAll);
  void SellItem();
  void Disassemble();

  // Panels over this one: the item's information, or the sheet of the hero's status. Each takes the other's place.
  bool OpenItemInfo() const { return isInfoOpen_; }
  void OpenItemInfo(bool isOpen);
  bool OpenCharacterInfo() const { return isSheetOpen_; }
  void OpenCharacterInfo(bool isOpen);
  const Ref<ItemSellPopupViewModel> ItemSellPopupVm;
  PROP(ItemSellPopupViewModel::Purpose, OpenItemSellPopup, Always)
  void OpenSellPopup(ItemSellPopupViewModel::Purpose purpose);
  PROP(Ref<ClientLib::ItemInstance>, TargetChoiceItem, Always)         // a box that lets the player choose
  PROP(Ref<ClientLib::ItemInstance>, TargetFellowRecruitItem, Always)  // one that holds a fellow
  void ClosePopup();
  bool CloseTop();  // the newest of them; false if there is none

 private:
  Ref<ClientLib::ItemInstance> Target() const;
  void Equip();
  bool UseFamilyItem(const ClientLib::ItemInstance& item, bool isUseAll);
  void WaitItemUserItem(float waited);
  void IfNotPrecious(int32_t yes, Func<void()> action);

  bool isInfoOpen_ = false, isSheetOpen_ = false;
};

}  // namespace ViewModel
