// What opens above the craft screen's list: its filter, and where a material is to be had.
#pragma once

#include "frontend/crafting/Craft.h"
#include "frontend/items/ItemView.h"

struct CraftFilterOpenMessage {
  Ref<ViewModel::CraftViewModel> Craft;
};

struct UISlot_CraftMaterialObtainInfo final : Follows<Slot, ViewModel::CraftObtainInfoViewModel> {
  Use<Label> Label_Level, Label_TargetName, Label_ZoneName, Label_ContentName;
  Use<Sprite> Sprite_Warning, Sprite_Toggle;
  Use<UISlot_ItemView> slot;
  FIELDS(Label_Level, Label_TargetName, Label_ZoneName, Label_ContentName, Sprite_Warning, Sprite_Toggle, slot)

  CHANGES;
  void OnClick() { vm->Click(); }
  ACTIONS(OnClick)
};

struct UIElement_CraftRoutInfoPopup final : Follows<Slot, ViewModel::CraftRouteInfoPopupViewModel> {
  Use<UISlot_ItemView> targetItem;
  Use<Label> UILabel_TargetItemName, UILabel_Count;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_CraftMaterialObtainInfo> Table;
  FIELDS(targetItem, UILabel_TargetItemName, UILabel_Count, ScrollView, Table)

  CHANGES;
};
