// An item may reach higher levels, at the cost of another one like it.
#pragma once

#include "frontend/items/Upgrades.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

class TranscendenceViewModel final : public PairViewModel {
 public:
  using PairViewModel::PairViewModel;

  NeededMaterial Material;
  int32_t CurTranscendenceLevel = 0;
  UpgradedStat Info;  // the highest level

  Str Shortage() const;  // why it can't be done
  void RequestTranscendence();

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return HasSubItem() && Material.Suffices; }
  bool IsTarget(const ClientLib::ItemInstance& item) const override;
  bool IsMaterial(const ClientLib::ItemInstance& item) const override;
  int32_t RefusalOfTarget(const IconViewModel& clicked) const override { return IsTarget(*clicked.ItemInstance) ? 0 : TextId(193); }
  int32_t RefusalOfMaterial(const IconViewModel& clicked) const override;
};

}  // namespace ViewModel
