#include "frontend/items/Equipment.h"

#include "frontend/items/ItemInfo.h"
#include "frontend/items/Sale.h"

namespace ViewModel {

CharacterEquipViewModel::CharacterEquipViewModel(InventoryViewModel& inventory)
    : PanelViewModel(inventory), ItemInfoVM(ItemInfoVM.New()), ItemSellPopupVm(ItemSellPopupVm.New()) {}
CharacterEquipViewModel::~CharacterEquipViewModel() = default;

}  // namespace ViewModel
