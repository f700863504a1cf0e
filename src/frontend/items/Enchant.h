// An item's random options are drawn anew; some of them can be locked.
#pragma once

#include "frontend/items/Upgrades.h"

namespace ViewModel {

// A line of the panel: an option, or the place of one.
struct EnchantOption {
  Str Text;
  bool IsLegend = false;
  int32_t Index = -1;  // among the item's random options; -1: it can't be locked
  bool IsLocked = false;
};

class EnchantViewModel final : public UpgradeViewModel {
 public:
  explicit EnchantViewModel(InventoryViewModel& inventory)
      : UpgradeViewModel(inventory), MaterialItemVm(ShownIcon()), FixedCostItemVm(ShownIcon()) {}

  std::vector<EnchantOption> OptionInfos;  // those that are always there first, then legends
  void FixAction(const EnchantOption& option);

  // What it takes, and what the locks take.
  const Ref<IconViewModel> MaterialItemVm, FixedCostItemVm;
  int32_t PossessionMaterialStackCount = 0, RequiredMaterialCount = 0;
  int32_t PossessionFixedCostStackCount = 0, RequiredFixedCostCount = 0;
  Str Shortage() const;  // why it can't be done

  PROP(bool, IsRequestRunning, IfChanged)  // from the button until the zone's answer
  void ReqEnchant();

  // All that the item can get, with the least and the most of each.
  std::vector<Str> AttachableOptions() const;

  void CleanUp() override;

 private:
  void ReadStep() override;
  bool HasMaterials() const override {
    return RequiredMaterialCount > 0 && PossessionMaterialStackCount >= RequiredMaterialCount &&
           PossessionFixedCostStackCount >= RequiredFixedCostCount;
  }
  bool IsAble(const ClientLib::ItemInstance& item) const override;
  void ReadOptions();

  Seq<int32_t> locked_{empty};
};

ClickCommand EnchantCommand(InventoryViewModel& inventory);

}  // namespace ViewModel
