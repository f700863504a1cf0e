// All of the hero's status, in the panel of what he wears.
#pragma once

#include "frontend/kit/Rows.h"

struct Slot_MainStat : Slot {
  Use<Label> Label_StatName, Label_Value;
  Use<GameObject> HelpIcon;
  FIELDS(Label_StatName, Label_Value, HelpIcon)

  Func<void()> Explain;
  void OnClick() {
    if (Explain) Explain();
  }
  ACTIONS(OnClick)
};
struct Slot_SubStat final : Slot_MainStat {};

struct UIElement_CharaterDetailInfo final : View {
  Use<Label> label_overAllPoint, label_title, label_desc;
  Rows<Slot_MainStat> Main;
  Rows<Slot_SubStat> Sub;
  Use<GameObject> obj_popup;
  FIELDS(label_overAllPoint, label_title, label_desc, Main, Sub, obj_popup)

  void SetStatusDetailInfo();
  void OnShown() override;
  void OnClick_ClosePopup() { SetActive(obj_popup, false); }
  ACTIONS(OnClick_ClosePopup)

 private:
  template <class Rows>
  void UpdateStatList(Rows& grid, std::string_view category);
  void ShowPopup(const IES::IESClass& stat);
};
