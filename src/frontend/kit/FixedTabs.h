// Tabs that a layout puts in their places, with their captions:
//
//   Uses<Slot_Tab, 3> Tabs;
//   WhenChosen(Tabs, [this](size_t tab) { ShowOnly(tab, Friends, Requests, Blocked); });
#pragma once

#include "frontend/kit/View.h"

namespace kit {

struct Slot_Tab final : Slot {
  Use<Label> label_name;
  Use<GameObject> ActiveObj, DeActiveObj, sprite_active, sprite_lock, Reddot;
  FIELDS(label_name, ActiveObj, DeActiveObj, sprite_active, sprite_lock, Reddot)

  Func<void()> onClick;
  void SetName(const Str& name) { SetLabelText(label_name, name); }
  void SetActive(bool isChosen);
  void SetLock(bool isLocked);  // then it can't be chosen
  void SetReddotActive(bool isShown) { Show(Reddot, isShown); }

  void OnClick_Tab();
  ACTIONS(OnClick_Tab)

 private:
  void Draw();
  static void Show(const Use<GameObject>& part, bool isShown);
  bool isChosen_ = false, isLocked_ = false;
};

// The first tab is chosen until another one is clicked. `chosen` is only called for clicks.
template <int32_t kCount>
void WhenChosen(const engine::Uses<Slot_Tab, kCount>& tabs, Func<void(size_t tab)> chosen) {
  for (size_t i = 0; i < tabs.size(); ++i) {
    tabs[i]->SetActive(i == 0);
    tabs[i]->onClick = [tabs, chosen, i] {
      for (size_t each = 0; each < tabs.size(); ++each) tabs[each]->SetActive(each == i);
      chosen(i);
    };
  }
}

}  // namespace kit

using namespace kit;
