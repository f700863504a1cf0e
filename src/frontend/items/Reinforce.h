// Items are refined, which may fail and wear them out.
#pragma once

#include "frontend/items/Upgrades.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

class ReinforceViewModel final : public UpgradeViewModel {
 public:
  using UpgradeViewModel::UpgradeViewModel;

  // The next step.
  int32_t CurLevel = 0, Probability = 0, Durability = 0;
  NeededMaterial Material;
  std::vector<UpgradedStat> Stats;
  Str ReinforceWarnMsg;

  // Steps follow one another up to this level.
  PROP(int32_t, TargetLevel, Always)
  void SetTargetValue(int32_t level);
  bool IsAutoReinforce = false;

  PROP(bool, IsShowWarring, Always, true)  // the player is asked before a step that may fail
  Str Question() const;                    // absent if a table lacks what it takes
  Str Shortage() const;                    // why it can't be done
  void Reinforce();

  void CleanUp() override;

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return Material.Suffices; }
  bool IsTarget(const ClientLib::ItemInstance& item) const override;
  int32_t RefusalOfTarget(const IconViewModel& clicked) const override;
  int32_t RefusalOfMaterial(const IconViewModel&) const override { return TextId(1652); }
  // From which level on failures wear the item out; 0, and a line in the log, if no table says so.
  static int32_t ReduceLevel();

  int32_t protectPerLevel_ = 0;
};

}  // namespace ViewModel
