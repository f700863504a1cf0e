// A panel beside the icon of an item that the player hasn't got, with what it will be: for screens that list what can be made.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/rules/Items.h"

// As far as its row tells; the rest is up to chance.
struct HoldingItemInfo {
  explicit HoldingItemInfo(const IES::IESClass& item);

  Str ItemName, Type, Attribute, PrimaryStatName, PrimaryStatValue, StatusList, DurabilityAmount, Description;
  int32_t OverAllPoint = 0;
  ItemGroupForInfo ItemGroup{};
};

struct UIElement_HoldItemInfoView final : Slot {
  Use<UISlot_ItemView> TargetItemViewModel;
  Use<Label> UILabel_TargetItemName, UILabel_ItemType, UILabel_OverAllPoint, UILabel_Discription, UILabel_StatusList, UILabel_Attribute,
      UILabel_DurabilityAmount, UILabel_PrimaryStatName, UILabel_PrimaryStatValue;
  Use<Sprite> Sprite_AttributeIcon;
  Use<engine::ScrollView> ScrollView;
  Use<GameObject> OverAllGob, Obj_LayOutEquipmentGroup;
  FIELDS(TargetItemViewModel, UILabel_TargetItemName, UILabel_ItemType, UILabel_OverAllPoint, UILabel_Discription, UILabel_StatusList,
         UILabel_Attribute, UILabel_DurabilityAmount, UILabel_PrimaryStatName, UILabel_PrimaryStatValue, Sprite_AttributeIcon, ScrollView,
         OverAllGob, Obj_LayOutEquipmentGroup)

  // The icon's number among its neighbours, beside which the panel stands.
  void Show(Ptr<IES::IESClass> item, int32_t icon);

 private:
  void Awake() override { place_ = Object().LocalPosition; }
  engine::Vector3 place_;
};
