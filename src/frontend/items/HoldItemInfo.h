// What an item is that the player hasn't got: a panel beside its icon, for screens that list what can be made.
#pragma once

#include "frontend/items/ItemView.h"

struct UIElement_HoldItemInfoView final : Slot {
  Use<UISlot_ItemView> TargetItemViewModel;
  Use<Label> UILabel_TargetItemName, UILabel_ItemType, UILabel_Discription;
  FIELDS(TargetItemViewModel, UILabel_TargetItemName, UILabel_ItemType, UILabel_Discription)

  // The icon's number among its neighbours, beside which the panel stands.
  void Show(Ptr<IES::IESClass> item, int32_t icon);

 private:
  void Awake() override { place_ = Object().LocalPosition; }
  engine::Vector3 place_;
};
