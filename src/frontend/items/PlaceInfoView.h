// Where an item comes from and what it is good for, with the ways there: a part of what tells of items.
#pragma once

#include "frontend/items/ItemPlaces.h"
#include "frontend/kit/Rows.h"

class UISlot_ItemToolTipLinkView final : public Slot {
 public:
  Use<Label> Label_Title, Label_ExtendTitle, Label_SubTitleCategory, Label_SubTitleName, Label_RightInfo;
  Use<GameObject> Btn_Link, Obj_Lock, LayOut_Default, LayOut_Extend;
  FIELDS(Label_Title, Label_ExtendTitle, Label_SubTitleCategory, Label_SubTitleName, Label_RightInfo, Btn_Link, Obj_Lock, LayOut_Default,
         LayOut_Extend)

  void UpdateSlot(const ItemPlace& place);
  void OnClick_ItemTooTipSlot();
  void OnClick_ShowLockMsg() { Toast(place_.LockText); }
  ACTIONS(OnClick_ItemTooTipSlot, OnClick_ShowLockMsg)

 private:
  ItemPlace place_;
};

class UIElement_ToolTipPlaceInfoView final : public View {
 public:
  Rows<UISlot_ItemToolTipLinkView> Grid_ObtainPlace, Grid_UsePlace;
  Use<Sprite> Sprite_BtnOnObtainPlace, Sprite_BtnOnUsePlace;
  Use<engine::ScrollView> ScrollView_PlaceInfo;
  Use<GameObject> Obj_PlaceCase_Both, Obj_CaseOnlyObtain, Obj_CaseOnlyUse;
  FIELDS(Grid_ObtainPlace, Grid_UsePlace, Sprite_BtnOnObtainPlace, Sprite_BtnOnUsePlace, ScrollView_PlaceInfo, Obj_PlaceCase_Both,
         Obj_CaseOnlyObtain, Obj_CaseOnlyUse)

  // False if nothing is known of either.
  bool InitPlaceInfoByIes(const IES::IESClass& item);

  void OnClick_ShowObtainPlaceInfo() { TogglePlaceInfoBtn(true); }
  void OnClick_ShowUsePlaceInfo() { TogglePlaceInfoBtn(false); }
  ACTIONS(OnClick_ShowObtainPlaceInfo, OnClick_ShowUsePlaceInfo)

 private:
  void TogglePlaceInfoBtn(bool isObtain);
};
