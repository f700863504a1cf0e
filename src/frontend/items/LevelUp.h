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
  void RemoveMaterial(int32_t handle, int32_t count);
  void ClearMaterials();

  // The target's level, experience and stats once AddedMasterials are given away.
  int32_t ItemNextLevel = 0;
  bool IsMaxLevel = false;
  float ExpProgressBarValue = 0;
  std::vector<UpgradedStat> Stats;

  PROP(bool, IsShowWarring, Always, true)  // the player is asked before he gives away what is precious
  void RequestLevelUp();

  void Refresh() override;
  void CleanUp() override;
  void Mark(IconViewModel& listed) const override;

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return !AddedMasterials().empty(); }
  bool IsTarget(const ClientLib::ItemInstance& item) const override;
  bool IsMaterial(const ClientLib::ItemInstance& item) const override;
  bool Keeps(const ClientLib::ItemInstance&) const override { return true; }
  int32_t RefusalOfTarget(const IconViewModel& clicked) const override;
  int32_t RefusalOfMaterial(const IconViewModel& clicked) const override;
  bool AddMaterial(IconViewModel& listed) override;
  bool TakeBack(IconViewModel& listed) override;
  void Add(IconViewModel& listed);  // one more of a stack that is made for it, else the whole item
  Ref<IconViewModel> Find(int32_t handle) const;
  void OnMaterialsChanged();
};

}  // namespace ViewModel
