// Items gain levels from others, which they consume.
#pragma once

#include "frontend/items/Upgrades.h"

namespace ViewModel {

class LevelUpViewModel final : public UpgradeViewModel {
 public:
  using UpgradeViewModel::UpgradeViewModel;
  static constexpr size_t kMaxMaterials = 40;

  // Copies of the listed icons, each with the count that is given away. Clicks on them take back.
  PROP(Seq<Ref<IconViewModel>>, AddedMasterials, Always, empty)
  void AddMaterial(IconViewModel& listed);                // one more of a stack that is made for it, else the whole item
  void AskForMaterial(int32_t question, int32_t handle);  // the number of its text
  void RemoveMaterial(int32_t handle, int32_t count);
  void CheckMaterial(int32_t handle);  // there may be fewer now
  void ClearMaterials();
  void Mark(IconViewModel& listed) const;

  // What they make of it.
  int32_t ItemNextLevel = 0;
  bool IsMaxLevel = false;
  float ExpProgressBarValue = 0;
  std::vector<UpgradedStat> Stats;

  PROP(bool, IsShowWarring, Always, true)  // the player is asked before he gives away what is precious
  void RequestLevelUp();

  void CleanUp() override;

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return !AddedMasterials().empty(); }
  Ref<IconViewModel> Find(int32_t handle) const;
  void OnMaterialsChanged();
};

ClickCommand LevelUpCommand(InventoryViewModel& inventory);

}  // namespace ViewModel
