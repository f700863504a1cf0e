// Three buttons with dots, as the real menu and its screens will have them: part of the samples.
#pragma once

#include "frontend/dots/MenuTrees.h"
#include "frontend/widgets/DotComponent.h"

struct SampleMenu final : View {
  Use<Button> Btn_Menu, Btn_Mail, Btn_Craft;
  Use<DotComponent> Dot_Menu, Dot_Mail, Dot_Craft;
  FIELDS(Btn_Menu, Btn_Mail, Btn_Craft, Dot_Menu, Dot_Mail, Dot_Craft)

  // The dot of the button whose name the node bears.
  void ShowDot(const Str& name, bool isOn, bool isRed);

  void OnClick_Menu();   // tells what has a red dot
  void OnClick_Mail();   // takes what the mails bring
  void OnClick_Craft();  // looks at all recipes
  ACTIONS(OnClick_Menu, OnClick_Mail, OnClick_Craft)

 private:
  void OnShown() override;

  // The real menu has trees that all screens use. These belong to the samples alone.
  engine::Live<Dots::MenuTree> red_, new_;
};
