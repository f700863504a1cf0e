/*
 * Keeps at most one toggle of a group on. A click goes from the toggle to its group, which
 * switches the old one off and the new one on; a toggle that no Init has given a group ignores
 * clicks.
 */
#include "frontend/widgets/Toggles.h"

#include <algorithm>

void UI_Toggle::ToggleActive(bool value) {
  isOn_ = value;
  SetActive(On, value);
  SetActive(Off, !value);
}
void UI_Toggle::ClickToggle() {
  if (group_) group_->ChangeCurrentToggle(this);
}

// Exactly one toggle that is on stays chosen, without a call of CheckToggleCondition. With none or
// several, all go off and the first is chosen, unless NotUsedStartToggle is set.
void UI_ToggleGroup::Init() {
  const auto items = Items();
  std::vector<UI_Toggle*> on;
  for (UI_Toggle* item : items) {
    item->SetToggleGroup(*this);
    if (item->ToggleActive()) on.push_back(item);
  }
  if (on.size() == 1) {
    Current = on[0];
    return;
  }
  for (UI_Toggle* item : on) item->ToggleActive(false);
  // Otherwise ChangeCurrentToggle could take the first for the current one and return, leaving it
  // off.
  Current = nullptr;
  if (!NotUsedStartToggle && !items.empty()) ChangeCurrentToggle(items[0]);
}
void UI_ToggleGroup::ChangeCurrentToggle(Ptr<UI_Toggle> toggle) {
  if (toggle.get() == Current.get()) return;
  if (toggle && CheckToggleCondition) CheckToggleCondition();
  if (Current) Current->ToggleActive(false);
  Current = toggle;
  if (toggle) toggle->ToggleActive(true);
}
void UI_ToggleGroup::Pick(int32_t index) {
  const auto items = Items();
  if (index == -1) ChangeCurrentToggle(nullptr);
  if (index >= 0 && static_cast<size_t>(index) < items.size()) ChangeCurrentToggle(items[static_cast<size_t>(index)]);
}
void UI_ToggleGroup::OnHidden() {
  if (NotUsedStartToggle) ChangeCurrentToggle(nullptr);
}

// Layouts name them.
LAYOUT_CLASS(UI_Toggle);
LAYOUT_CLASS(UI_ToggleGroup);
