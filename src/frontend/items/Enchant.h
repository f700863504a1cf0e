// An item's random options are drawn anew; some of them can be locked.
#pragma once

#include "frontend/items/Upgrades.h"
#include "frontend/kit/Text.h"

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
  using UpgradeViewModel::UpgradeViewModel;

  std::vector<EnchantOption> OptionInfos;  // those that are always there first, then legends
  void FixAction(const EnchantOption& option);

  NeededMaterial Material, FixedCost;  // the latter for the locks
  Str Shortage() const;                // why it can't be done

  PROP(bool, IsRequestRunning, IfChanged)  // from the button until the zone's answer
  void ReqEnchant();

  // All that the item can get, with the least and the most of each.
  std::vector<Str> AttachableOptions() const;

  void CleanUp() override;

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return Material.Suffices && FixedCost.Suffices; }
  bool IsTarget(const ClientLib::ItemInstance& item) const override;
  int32_t RefusalOfTarget(const IconViewModel& clicked) const override { return IsTarget(*clicked.ItemInstance) ? 0 : TextId(1644); }
  int32_t RefusalOfMaterial(const IconViewModel&) const override { return TextId(1645); }
  void ReadOptions();

  Seq<int32_t> locked_{empty};
};

}  // namespace ViewModel
