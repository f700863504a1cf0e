// Selling and dismantling: one item at a time, or many at once in the panel beside the inventory.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

// How many of an item to sell or to dismantle.
class ItemSellPopupViewModel final : public ViewModelBase {
 public:
  ENUM(Purpose, int32_t, None, Sell, Recycle);
  PROP(Purpose, PopupType, Always)

  const Ref<IconViewModel> IconVm = Ref<IconViewModel>::New();
  const Ref<ClientLib::ItemInstance>& TargetItemInstance() const { return IconVm->ItemInstance; }
  void SetTarget(const Ref<ClientLib::ItemInstance>& item, Purpose purpose);

  void Update();  // the bag has changed
  void Sell();
  void Recycle();
};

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
