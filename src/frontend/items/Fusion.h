// Two items become a new one.
#pragma once

#include "frontend/items/Upgrades.h"

namespace ViewModel {

class FusionViewModel final : public PairViewModel {
 public:
  using PairViewModel::PairViewModel;
  void RequestItemFusion();

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return HasSubItem(); }
  bool IsAble(const ClientLib::ItemInstance& item) const override;
};

ClickCommand FusionCommand(InventoryViewModel& inventory);

}  // namespace ViewModel
