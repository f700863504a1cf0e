#include "frontend/items/Inventory.h"

#include <algorithm>
#include <utility>

#include "client/Account/Character.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/CardReinforce.h"
#include "frontend/items/Cards.h"
#include "frontend/items/Enchant.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/Fusion.h"
#include "frontend/items/InventorySort.h"
#include "frontend/items/ItemInfo.h"
#include "frontend/items/LevelUp.h"
#include "frontend/items/Reinforce.h"
#include "frontend/items/Sale.h"
#include "frontend/items/SidePanels.h"
#include "frontend/items/Storage.h"
#include "frontend/items/Transcendence.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Items.h"

namespace ViewModel {

namespace Log = Logger::Log;
using ClientLib::ItemInstance;

InventoryViewModel::InventoryViewModel()
    : CharacterEquipVM(CharacterEquipVM.New(*this)),
      EnchantVM(EnchantVM.New(*this)),
      FusionVm(FusionVm.New(*this)),
      LevelUpVm(LevelUpVm.New(*this)),
      ReinforceVm(ReinforceVm.New(*this)),
      TranscendenceVm(TranscendenceVm.New(*this)),
      CardReinforceVm(CardReinforceVm.New(*this)),
      FamilyStorageVm(FamilyStorageVm.New()),
      ItemBundleSellVM(ItemBundleSellVM.New(*this)),
      SortVm(SortVm.New()) {
  ItemInfoViewModel& info = *CharacterEquipVM->ItemInfoVM;
  info.OnTargetItemDisappear = IfAlive([this] { CharacterEquipVM->ClosePopup(); });
  sorting_ = SortVm->OnChanged.Subscribe([this](std::string_view name) {
    if (name == "CurFilter") RefreshInventory();
  });
  info.SelectAction = IfAlive([this](const Ref<IconViewModel>& item, InventoryElement panel) { SelectItem(*item, panel); });
}
InventoryViewModel::~InventoryViewModel() = default;

// The list.

Ref<IconViewModel> InventoryViewModel::CreateIconView(const Ref<ItemInstance>& item) {
  const auto icon = IconOf(item);
  icon->MaxStackCount(item->MaxStackCount());
  icon->StackCount(icon->StackCount());  // which alone is shown
  if (const auto panel = FindPanel(CurInventoryLeftElement()); panel && panel->Command) icon->ClickCommand = panel->Command(*this);
  return icon;
}
// Null if the panel hides it.
Ref<IconViewModel> InventoryViewModel::AddFamilyItem(int32_t classId, int32_t count) {
  const auto row = FindRow("FamilyItem", classId);
  if (!row) return nullptr;
  const auto item = Ref<ItemInstance>::New(row, classId, ItemInstance::ItemTypes::NONE);
  const auto panel = FindPanel(CurInventoryLeftElement());
  if (panel && panel->Hides && panel->Hides(*this, *item)) return nullptr;
  const auto icon = IconOf(item);
  icon->ClickCommand = icon->Warning() ? ClickCommand() : ItemInfoCommand(*this);
  icon->StackCount(count);
  return icon;
}

bool InventoryViewModel::IsVisibleState(const ItemInstance& item) const {
  const auto panel = FindPanel(CurInventoryLeftElement());
  if (panel && panel->Hides && panel->Hides(*this, item)) return false;
  const bool isCard = item.Itemtype == ItemInstance::ItemTypes::CARD;
  if (tab_ == InvenTabCategory::InvenCard || isCard) return isCard && tab_ == InvenTabCategory::InvenCard;
  if (tab_ == InvenTabCategory::ALL) return !IsCostume(item.GetStringOrDefault("Group"));
  InvenTabCategory place{};
  if (TryParseEnum(item.GetStringOrDefault("InventorySortIndex"), place)) return place == tab_;
  Log::Warn("InventoryViewModel", "Invalid Item SortType _ [Target Item ClassName : {0}]", item.ClassName());
  return false;
}

void InventoryViewModel::Rebuild() {
  isStale_ = isChanged_ = false;
  const bool isForCards = CurInventoryLeftElement() == InventoryElement::CardReinforce;
  std::vector<Ref<IconViewModel>> icons;
  if (isForCards) {
    // Cards of the group "BossCard_Consume" are only material: they are listed once there is a SelectedItem that gains by them.
    for (const auto& item : client().ItemInventory->GetByType(ItemInstance::ItemTypes::CARD))
      if (SelectedItem || item->GetStringOrDefault("Group") != "BossCard_Consume") icons.push_back(CreateIconView(item));
  } else if (tab_ == InvenTabCategory::Family) {
    for (const auto& [classId, item] : client().FamilyData->FamilyItems->All())
      if (const auto icon = item.Count ? AddFamilyItem(classId, item.Count) : nullptr) icons.push_back(icon);
  } else {
    for (const auto& item : *client().ItemInventory)
      if (IsVisibleState(*item)) icons.push_back(CreateIconView(item));
  }
  if (!isForCards) SortVm->Sort(icons);
  Seq<Ref<CardSlotViewModel>> cards{empty};
  if (isForCards)
    for (const auto& icon : icons) cards.Add(CardOf(icon));
  ItemInfos(Seq<Ref<IconViewModel>>(icons));
  if (isForCards || !CardInfos().empty()) CardInfos(cards);
  CheckSelectedSlots();
  if (!isForCards || !SelectedItem) OnPropertyChanged("IsOtherList");
}

void InventoryViewModel::CheckSelectedSlots() {
  const auto panel = FindPanel(CurInventoryLeftElement());
  if (!panel || !panel->Mark) return;
  for (const auto& icon : ItemInfos()) panel->Mark(*this, *icon);
}

void InventoryViewModel::Update() {
  if (client().Player) {
    CurItemCount(client().ItemInventory->InventoryCount());
    MaxCount(client().ItemInventory->ItemInventoryMaxSlots());
  }
  if (isStale_) return Rebuild();
  if (std::exchange(isChanged_, false)) ItemInfos(ItemInfos());
}

void InventoryViewModel::CurInvenTabCategory(InvenTabCategory tab) {
  if (CurInventoryLeftElement() == InventoryElement::CardReinforce) tab = InvenTabCategory::Card;
  if (tab == tab_) return;
  tab_ = tab;
  RefreshInventory();
  OnPropertyChanged("CurInvenTabCategory");
}

// The panel beside it.

void InventoryViewModel::OpenPanel(InventoryElement panel) {
  if (!FindPanel(panel)) return;
  OpenElement(panel);
  RefreshLeftElement(panel);
}
void InventoryViewModel::OnChangedInventoryTab(std::string_view name) {
  InventoryElement panel{};
  if (!TryParseEnum(name, panel)) return Log::Warn("InventoryViewModel", "Not Found LeftInventory -> tabStr : {0}", name);
  OpenPanel(panel);
}
void InventoryViewModel::RefreshLeftElement(InventoryElement panel) {
  CurInventoryLeftElement(panel);
  CurInvenTabCategory(InvenTabCategory::ALL);
  RefreshInventory();
}

// The chosen items.

Ref<IconViewModel> InventoryViewModel::Listed(const IconViewModel& icon) const {
  const auto found = std::ranges::find_if(ItemInfos(), [&](const auto& each) { return each->IsOfSameItem(icon); });
  return found == ItemInfos().end() ? nullptr : *found;
}
Ref<IconViewModel> InventoryViewModel::Material(const IconViewModel& icon) const {
  const auto found = std::ranges::find_if(SelectedItems, [&](const auto& each) { return each->IsOfSameItem(icon); });
  return found == SelectedItems.end() ? nullptr : *found;
}
// The list may have made it anew since it was chosen.
void InventoryViewModel::Unmark(IconViewModel& icon) {
  icon.OnlySelected(false);
  if (const auto listed = Listed(icon)) {
    listed->OnlySelected(false);
    listed->StackCount(listed->Held());
  }
}

void InventoryViewModel::SelectItem(IconViewModel& icon, InventoryElement name) {
  const auto panel = FindPanel(name);
  if (!panel || !panel->SetTarget) return;
  const Ref<IconViewModel> target = &icon;  // what is opened lets go of what was chosen before
  OpenPanel(name);
  SelectedItem = target;
  panel->SetTarget(*this, *target);
  RefreshInventory();
}
void InventoryViewModel::SelectItem(int32_t handle) {
  if (isStale_) Update();
  if (const auto icon = Listed(handle); icon && !icon->Click()) icon->Click(true);
}
void InventoryViewModel::DeSelectItem() {
  if (const auto icon = std::exchange(SelectedItem, nullptr)) Unmark(*icon);
}
void InventoryViewModel::DropTarget(bool refresh) {
  if (!SelectedItem) return;
  ClearSelectedItems();
  DeSelectItem();
  if (refresh) RefreshInventory();
}
void InventoryViewModel::OpenItemInfo(bool isOpen) { CharacterEquipVM->OpenItemInfo(isOpen); }

void InventoryViewModel::SelectMaterialItem(IconViewModel& icon) {
  if (!Material(icon)) SelectedItems.Add(&icon);
}
void InventoryViewModel::RemoveMaterial(const IconViewModel& icon) {
  const auto material = Material(icon);
  if (!material) return;
  SelectedItems.Remove(material);
  Unmark(*material);
}
void InventoryViewModel::ClearSelectedItems() {
  const auto icons = std::exchange(SelectedItems, Seq<Ref<IconViewModel>>{empty});
  for (const auto& icon : icons) Unmark(*icon);
}

// Changes of the client's inventory. A list that will be made anew (isStale_) needs none of them.

Ref<IconViewModel> InventoryViewModel::Listed(int32_t handle) const {
  const auto found = std::ranges::find_if(
      ItemInfos(), [&](const auto& each) { return each->ItemInstanceHandle() == handle && each->ItemInstance->IdSpace() != "FamilyItem"; });
  return found == ItemInfos().end() ? nullptr : *found;
}

void InventoryViewModel::AddItem(int32_t handle) {
  const auto item = client().ItemInventory->FindByHandle(handle);
  if (!item) return Log::Warn("InventoryViewModel", "Item Not Found");
  if (isStale_ || tab_ == InvenTabCategory::Family || !IsVisibleState(*item)) return;
  if (Listed(handle)) return UpdateHandle(handle);
  ItemInfos_.Add(CreateIconView(item));
  isChanged_ = true;
}
void InventoryViewModel::RemoveItem(int32_t handle) {
  const auto isIt = [&](const auto& icon) {
    return icon && icon->ItemInstanceHandle() == handle && icon->ItemInstance->IdSpace() != "FamilyItem";
  };
  const auto material = std::ranges::find_if(SelectedItems, isIt);
  if (material != SelectedItems.end()) SelectedItems.Remove(Ref(*material));
  const auto icon = Listed(handle);
  if (isIt(SelectedItem)) {
    const auto gone = icon ? icon : SelectedItem;
    if (const auto command = gone->ClickCommand; command && command->DeSelect) command->DeSelect(*gone);
  }
  if (icon && ItemInfos_.Remove(icon)) isChanged_ = true;
}
static void CompareWithWorn(const Seq<Ref<IconViewModel>>& icons) {
  for (const auto& icon : icons)
    if (icon->ItemInstance) icon->SetOverAllPoint(*icon->ItemInstance, true);
}
void InventoryViewModel::UpdateHandle(int32_t handle) {
  const auto item = client().ItemInventory->FindByHandle(handle);
  if (!item) return Log::Warn("InventoryViewModel", "Item Not Found");
  if (client().Character->SlotOf(item) != -1) CompareWithWorn(ItemInfos());  // also if it isn't listed itself
  const auto icon = Listed(handle);
  if (!icon) return;
  icon->ItemInstance = item;
  icon->SetByItemInstance();
  if (const auto panel = FindPanel(CurInventoryLeftElement()); panel && panel->Mark) panel->Mark(*this, *icon);
}
void InventoryViewModel::Equiped(int32_t handle, bool isEquipped) {
  if (const auto icon = Listed(handle)) icon->IsEquip(isEquipped);
  CompareWithWorn(ItemInfos());
}

void InventoryViewModel::RefreshFamilyItem(const Dict<int32_t, int32_t>& counts) {
  if (isStale_ || tab_ != InvenTabCategory::Family) return;
  for (const auto& [classId, count] : counts) {
    const auto found = std::ranges::find(ItemInfos(), classId, [](const auto& icon) { return icon->ClassId(); });
    const auto icon = found == ItemInfos().end() ? nullptr : *found;
    isChanged_ = true;
    if (count == 0) {
      if (icon) ItemInfos_.Remove(icon);
    } else if (icon) {
      icon->StackCount(count);
    } else if (const auto added = AddFamilyItem(classId, count)) {
      ItemInfos_.Add(added);
    }
  }
}

}  // namespace ViewModel
