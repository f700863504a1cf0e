#include "frontend/items/PlaceInfoView.h"

#include "client/Session/Client.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Text.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"

void UISlot_ItemToolTipLinkView::UpdateSlot(const ItemPlace& place) {
  place_ = place;
  const auto write = [](const Use<Label>& label, const Str& text) {
    SetLabelText(label, text.empty() ? text : AppendColor(text, LabelColorType::Khaki));
  };
  const bool isInWorld = place.Type != ItemPlace::LinkType::UI;
  ShowOnly(isInWorld, LayOut_Default, LayOut_Extend);
  write(isInWorld ? Label_ExtendTitle : Label_Title, place.Name);
  write(Label_SubTitleCategory, place.Region);
  write(Label_SubTitleName, place.Inhabitant);
  write(Label_RightInfo, place.Level);
  // From the house there is no way out of a window.
  const bool isAtHome = UIGlobal::IsOpen("UIWindow_BarrackMain");
  SetActive(Btn_Link, !isAtHome && !place.OpenUIArg.empty());
  SetActive(Obj_Lock, !isAtHome && !place.Unlock);
}

void UISlot_ItemToolTipLinkView::OnClick_ItemTooTipSlot() {
  const ItemPlace place = place_;  // this slot may be gone once other screens are closed
  if (place.OpenUIArg.empty()) return;
  if (client().IsDungeon()) return Warn(Text(1380));
  const bool isDungeon = place.Type == ItemPlace::LinkType::DUNGEON;
  if (isDungeon && !OpenUI::IsCheckUnlockDungeon(place.OpenUIArg)) return Toast(Text(1743));
  UIGlobal::CloseAllElementExceptMainUI();
  isDungeon ? OpenUI::DungeonUI(place.OpenUIArg) : OpenUI::OpenUIStr(place.OpenUIArg);
}

bool UIElement_ToolTipPlaceInfoView::InitPlaceInfoByIes(const IES::IESClass& item) {
  const ItemPlaces places = PlacesOf(item);
  Grid_ObtainPlace.Fill(places.Obtain, &UISlot_ItemToolTipLinkView::UpdateSlot);
  Grid_UsePlace.Fill(places.Use, &UISlot_ItemToolTipLinkView::UpdateSlot);
  const bool isObtained = !places.Obtain.empty(), isUsed = !places.Use.empty();
  SetActive(Obj_PlaceCase_Both, isObtained && isUsed);
  SetActive(Obj_CaseOnlyObtain, isObtained && !isUsed);
  SetActive(Obj_CaseOnlyUse, isUsed && !isObtained);
  TogglePlaceInfoBtn(!isUsed);
  return isObtained || isUsed;
}

void UIElement_ToolTipPlaceInfoView::TogglePlaceInfoBtn(bool isObtain) {
  SetActive(Grid_ObtainPlace, isObtain);
  SetActive(Sprite_BtnOnObtainPlace, isObtain);
  SetActive(Grid_UsePlace, !isObtain);
  SetActive(Sprite_BtnOnUsePlace, !isObtain);
  ScrollView_PlaceInfo->ToStart();
}
