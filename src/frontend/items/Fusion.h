// Two items become a new one.
#pragma once

#include "frontend/items/Upgrades.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

// Supplies the rules of fusion to PairViewModel, which calls these overrides while the player
// picks a target and a second item. A refusal is the id of the text to show, and 0 lets the item
// in.
class FusionViewModel final : public PairViewModel {
 public:
  using PairViewModel::PairViewModel;
  void RequestItemFusion();

 private:
  void ReadStep() override;
  // A single second item is all the material there is.
  bool HasMaterials() const override { return HasSubItem(); }
  bool IsTarget(const ClientLib::ItemInstance& item) const override;
  bool IsMaterial(const ClientLib::ItemInstance& item) const override;
  bool Keeps(const ClientLib::ItemInstance&) const override { return false; }  // whatever changes in the bag
  int32_t RefusalOfTarget(const IconViewModel& clicked) const override { return IsTarget(*clicked.ItemInstance) ? 0 : TextId(1646); }
  int32_t RefusalOfMaterial(const IconViewModel& clicked) const override;
};

}  // namespace ViewModel
