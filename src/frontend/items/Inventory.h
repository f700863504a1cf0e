// The bag: a list of what the hero and his family carry, one tab of it at a time, and beside it a panel that does something with what is
// chosen there. What each panel makes of the list stands in SidePanels.h.
#pragma once

#include "frontend/items/Icon.h"

namespace ViewModel {

class CardReinforceViewModel;
class CardSlotViewModel;
class CharacterEquipViewModel;
class EnchantViewModel;
class FamilyStorageViewModel;
class FusionViewModel;
class InventorySortViewModel;
class ItemBundleSellViewModel;
class LevelUpViewModel;
class ReinforceViewModel;
class TranscendenceViewModel;

ENUM(InvenTabCategory, int32_t, ALL, Equip, Consume, ETC, Costume, Family, Card, InvenCard);
ENUM(InventoryElement, int32_t, None, LevelUp, Reinforce, Enchant, Transcendence, Fusion, CharacterEquipInfo, ItemInfo, CardReinforce,
     FamilyStorage, ItemBundleSell);

class InventoryViewModel final : public ViewModelBase {
 public:
  InventoryViewModel();
  ~InventoryViewModel();

  // The panels' models. They work on items that are chosen in the list, so they refer to this model.
  const Ref<CharacterEquipViewModel> CharacterEquipVM;
  const Ref<EnchantViewModel> EnchantVM;
  const Ref<FusionViewModel> FusionVm;
  const Ref<LevelUpViewModel> LevelUpVm;
  const Ref<ReinforceViewModel> ReinforceVm;
  const Ref<TranscendenceViewModel> TranscendenceVm;
  const Ref<CardReinforceViewModel> CardReinforceVm;
  const Ref<FamilyStorageViewModel> FamilyStorageVm;
  const Ref<ItemBundleSellViewModel> ItemBundleSellVM;
  const Ref<InventorySortViewModel> SortVm;

  // The icons of the list. Changes are told once a frame, by Update.
  PROP(Seq<Ref<IconViewModel>>, ItemInfos, Always)
  PROP(Seq<Ref<CardSlotViewModel>>, CardInfos, Always)  // the same with their texts, while cards gain levels
  PROP(int32_t, CurItemCount, IfChanged)
  PROP(int32_t, MaxCount, IfChanged)
  InvenTabCategory CurInvenTabCategory() const { return tab_; }
  void CurInvenTabCategory(InvenTabCategory tab);
  void RefreshInventory() { isStale_ = true; }  // with the next frame, which tells of "IsOtherList"
  void Update();

  // The panel beside it. Nothing happens for one that there isn't.
  PROP(InventoryElement, CurInventoryLeftElement, Always)
  PROP(InventoryElement, OpenElement, Always)  // the screen shows it
  void OpenPanel(InventoryElement panel);
  void OnChangedInventoryTab(std::string_view panel);
  void RefreshLeftElement(InventoryElement panel);  // it is in sight now

  // The one item that a panel works on, or whose information is shown.
  Ref<IconViewModel> SelectedItem;
  void SelectItem(IconViewModel& icon) { SelectedItem = &icon; }
  void SelectItem(IconViewModel& icon, InventoryElement panel);  // opens that panel, to work on it
  void SelectItem(int32_t handle);                               // as a click on it
  void DeSelectItem();
  void DropTarget(bool refresh);  // the panel lets go of it, and of all materials; whether the list has to be made anew
  void OpenItemInfo(bool isOpen);

  // Several chosen items: materials, or what is to be sold. They are icons of the list while it shows them.
  Seq<Ref<IconViewModel>> SelectedItems{empty};
  void SelectMaterialItem(IconViewModel& icon);
  void RemoveMaterial(const IconViewModel& icon);
  void ClearSelectedItems();
  Ref<IconViewModel> Material(const IconViewModel& icon) const;  // the chosen one of the same item

  // Called when the client's inventory changes.
  void AddItem(int32_t handle);
  void RemoveItem(int32_t handle);
  void UpdateHandle(int32_t handle);
  void Equiped(int32_t handle, bool isEquipped);
  void RefreshFamilyItem(const Dict<int32_t, int32_t>& counts);

 private:
  Ref<IconViewModel> Listed(const IconViewModel& icon) const;
  Ref<IconViewModel> Listed(int32_t handle) const;
  void Unmark(IconViewModel& icon);
  bool IsVisibleState(const ClientLib::ItemInstance& item) const;
  Ref<IconViewModel> CreateIconView(const Ref<ClientLib::ItemInstance>& item);
  Ref<IconViewModel> AddFamilyItem(int32_t classId, int32_t count);
  void Rebuild();
  void CheckSelectedSlots();

  Subscription sorting_;
  InvenTabCategory tab_{};
  bool isStale_ = true, isChanged_ = false;
};

// What a panel shows and does. The inventory's model owns it.
struct PanelViewModel : ViewModelBase {
  explicit PanelViewModel(InventoryViewModel& inventory) : Inventory(inventory) {}
  InventoryViewModel& Inventory;
};

}  // namespace ViewModel
