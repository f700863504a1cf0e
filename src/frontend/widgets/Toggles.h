// Switches with two looks, of which a group has one on.
#pragma once

#include "frontend/kit/View.h"

struct UI_ToggleGroup;

struct UI_Toggle final : View, engine::Touchable {
  Use<GameObject> On, Off;
  FIELDS(On, Off)

  bool ToggleActive() const { return isOn_; }
  void ToggleActive(bool value);
  void SetToggleGroup(UI_ToggleGroup& group) { group_ = &group; }
  void ClickToggle();
  void Clicked() override { ClickToggle(); }

 private:
  void Awake() override { ToggleActive(isOn_); }
  engine::Live<UI_ToggleGroup> group_;
  bool isOn_ = false;
};

// All toggles below it are its items.
struct UI_ToggleGroup final : View {
  bool NotUsedStartToggle = false;  // none is on until the player chooses one, also after it was hidden
  FIELDS(NotUsedStartToggle)

  engine::Live<UI_Toggle> Current;
  Func<void()> CheckToggleCondition;  // before another one becomes the current one

  void Init();
  void ChangeCurrentToggle(Ptr<UI_Toggle> toggle);
  void Pick(int32_t index);  // -1: none

 private:
  void OnShown() override { Init(); }
  void OnHidden() override;
  std::vector<UI_Toggle*> Items() const { return Object().GetComponentsBelow<UI_Toggle>(); }
};
