// A quest in the menu's list: a tap shows it over the field.
#pragma once

#include "frontend/kit/Screen.h"
#include "frontend/quests/QuestState.h"

struct Slot_Quest_MenuUI final : Slot {
  Use<GameObject> obj_questShow, redDot;
  Use<Sprite> sprite_showOnHudCheck, sprite_icon;
  Use<Label> label_name;
  FIELDS(obj_questShow, redDot, sprite_showOnHudCheck, sprite_icon, label_name)

  void Init(const Str& category, const Str& className, bool isNew);
  void OnClick_ShowOnHud();
  ACTIONS(OnClick_ShowOnHud)

 private:
  Ref<UI::QuestInfo> Find(const Str& category) const;  // empty: whichever has it
  void OffRedDot();

  Str category_ = "", className_ = "";
};
