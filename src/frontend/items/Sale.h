// Sells many items at once, in the panel beside the inventory. One alone: SellPopup.h.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class ItemBundleSellViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;

  void ApplyByFiltering();
  void AutoSelectMaterial();  // all materials, or none of them
  void OpenFilter();
  void OnSelectedItemChanged_Update(int32_t handle);
  void OnSelectedItemChanged_Remove(int32_t handle);
};

}  // namespace ViewModel
