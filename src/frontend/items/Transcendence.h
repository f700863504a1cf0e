// An item may reach higher levels, at the cost of another one like it.
#pragma once

#include "frontend/items/Upgrades.h"

namespace ViewModel {

class TranscendenceViewModel final : public PairViewModel {
 public:
  explicit TranscendenceViewModel(InventoryViewModel& inventory) : PairViewModel(inventory), MaterialItemVm(ShownIcon()) {}

  const Ref<IconViewModel> MaterialItemVm;
  int32_t CurMaterialCount = 0, RequiredMaterialCount = 0;
  int32_t CurTranscendenceLevel = 0;
  UpgradedStat Info;  // the highest level

  Str Shortage() const;  // why it can't be done
  void RequestTranscendence();

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return HasSubItem() && RequiredMaterialCount > 0 && CurMaterialCount >= RequiredMaterialCount; }
  bool IsAble(const ClientLib::ItemInstance& item) const override;
};

ClickCommand TranscendenceCommand(InventoryViewModel& inventory);

}  // namespace ViewModel
