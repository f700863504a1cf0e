// A card gains a level from others, which are used up.
#pragma once

#include "frontend/items/Upgrades.h"
#include "frontend/kit/Text.h"

namespace ViewModel {

class CardReinforceViewModel final : public UpgradeViewModel {
 public:
  using UpgradeViewModel::UpgradeViewModel;
  static constexpr size_t kMaterialMaxCount = 5;

  // The next step.
  struct Step {
    Str Name, Picture;
    int32_t Level = 0, NextLevel = 0;
    Str Description, NextDescription;
  };
  Step Card;
  double TotalSuccessProbability = 0;               // in percent
  Seq<Ref<IconViewModel>> CardMaterialList{empty};  // a click takes one out
  bool IsPrecious() const;                          // one of them is

  void ClearCardMaterials();

  Str Shortage() const;  // why it can't be done
  void RequestReinforce();
  Step Asked;  // what the zone was asked for last

 private:
  void ReadStep() override;
  bool HasMaterials() const override { return !CardMaterialList.empty(); }
  bool IsTarget(const ClientLib::ItemInstance&) const override { return true; }
  bool IsMaterial(const ClientLib::ItemInstance&) const override { return true; }
  int32_t RefusalOfTarget(const IconViewModel& clicked) const override { return clicked.IsMaxLevel() ? TextId(399) : 0; }
  int32_t RefusalOfMaterial(const IconViewModel& clicked) const override;
  bool AddMaterial(IconViewModel& listed) override;
  bool TakeBack(IconViewModel& icon) override;
};

}  // namespace ViewModel
