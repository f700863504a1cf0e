// The stands in the family's house: one shows a weapon of the family's storage, one a piece of armour, and all heroes gain by both.
#pragma once

#include "frontend/items/Icon.h"

namespace ViewModel {

class StorageDisplayItemViewModel final : public ViewModelBase {
 public:
  ENUM(TabCategory, int32_t, Weapon, Armor);  // and the number of the stand
  PROP(TabCategory, CurTabCategory, IfChanged)
  PROP(bool, IsFurnitureLocationed, Always)  // the house has that stand
  void CheckDisplayFurnitureLocationInBarrack();

  // The items on the stands, as far as a tab has shown them.
  PROP(Ref<ClientLib::ItemInstance>, WeaponItemInst, Always)
  PROP(Ref<ClientLib::ItemInstance>, ArmorItemInst, Always)
  void UpdateViewModel();

  // The items that could be put there, and the one that the player looks at.
  PROP(Seq<Ref<IconViewModel>>, ItemInfos, Always)
  PROP(Ref<IconViewModel>, TargetItemVm, Always)
  void RefreshInventory();
  void SelectSlot(size_t index) { TargetItemVm(ItemInfos()[index]); }
  void ClearViewModel();

  // Puts the chosen item on its stand, or takes it off if it is there.
  void Equip();
  void UnEquip();

  PROP(Str, Desc, Always)          // what would change
  PROP(Str, AllStatusTip, Always)  // what both stands bring
  PROP(Str, WarningInfoMsg, Always)
  void UpdateDesc();
  void CheckAllStatusTip();

 private:
  bool Fits(const ClientLib::ItemInstance& item) const;
};

}  // namespace ViewModel
