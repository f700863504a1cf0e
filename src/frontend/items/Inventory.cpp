#include "frontend/items/Inventory.h"

#include "frontend/items/Cards.h"
#include "frontend/items/Enchant.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/Fusion.h"
#include "frontend/items/InventorySort.h"
#include "frontend/items/ItemInfo.h"
#include "frontend/items/LevelUp.h"
#include "frontend/items/Reinforce.h"
#include "frontend/items/Sale.h"
#include "frontend/items/Storage.h"
#include "frontend/items/Transcendence.h"

namespace ViewModel {

InventoryViewModel::InventoryViewModel()
    : CharacterEquipVM(CharacterEquipVM.New(*this)),
      EnchantVM(EnchantVM.New(*this)),
      FusionVm(FusionVm.New(*this)),
      LevelUpVm(LevelUpVm.New(*this)),
      ReinforceVm(ReinforceVm.New(*this)),
      TranscendenceVm(TranscendenceVm.New(*this)),
      CardEquipVm(CardEquipVm.New()),
      CardReinforceVm(CardReinforceVm.New(*this)),
      FamilyStorageVm(FamilyStorageVm.New()),
      ItemBundleSellVM(ItemBundleSellVM.New(*this)),
      SortVm(SortVm.New()) {
  ItemInfoViewModel& info = *CharacterEquipVM->ItemInfoVM;
  info.OnTargetItemDisappear = IfAlive([this] { CharacterEquipVM->ClosePopup(); });
  info.SelectAction = IfAlive([this](const Ref<IconViewModel>& item, InventoryElement panel) { SelectItem(*item, panel); });
}
InventoryViewModel::~InventoryViewModel() = default;

void InventoryViewModel::Update() {}
void InventoryViewModel::OnChangedInventoryTab(std::string_view) {}
void InventoryViewModel::OpenPanel(InventoryElement) {}
void InventoryViewModel::SelectItem(IconViewModel&, InventoryElement) {}
void InventoryViewModel::SelectItem(int32_t) {}
void InventoryViewModel::DeSelectItem() {}
void InventoryViewModel::DropTarget(bool) {}
void InventoryViewModel::OpenItemInfo(bool) {}
void InventoryViewModel::SelectMaterialItem(IconViewModel&) {}
void InventoryViewModel::RemoveMaterial(const IconViewModel&) {}
void InventoryViewModel::ClearSelectedItems() {}
bool InventoryViewModel::IsMaterial(const IconViewModel&) const { return false; }
void InventoryViewModel::AddItem(int32_t) {}
void InventoryViewModel::RemoveItem(int32_t) {}
void InventoryViewModel::UpdateHandle(int32_t) {}
void InventoryViewModel::Equiped(int32_t, bool) {}
void InventoryViewModel::RefreshFamilyItem(const Dict<int32_t, int32_t>&) {}

}  // namespace ViewModel
