// The family's storage, beside the inventory: what lies there is at hand for all heroes.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class FamilyStorageViewModel final : public ViewModelBase {
 public:
  PROP(Seq<Ref<IconViewModel>>, FamilyItemList, Always)
  PROP(int32_t, Count, IfChanged)
  int32_t MaxCount() const { return maxCount_; }
  void Init();
  void UpdateCount();  // the player hears of more room

  // The item to be moved, and where it lies now. Null if none is chosen.
  ENUM(ELocation, int32_t, Inven, Storage);
  PROP(Ref<IconViewModel>, TargetIconView, Always)
  ELocation Location{};
  void SetItem(IconViewModel& icon, ELocation location);
  void RequestAction(int32_t count);

 private:
  int32_t maxCount_ = 0;
};

ClickCommand FamilyStorageCommandByInventory(InventoryViewModel& inventory);

}  // namespace ViewModel
