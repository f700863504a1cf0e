// A check box of a filter.
#pragma once

#include "frontend/kit/View.h"
#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

struct FilterElementViewModel final : ViewModelBase {
  Str Key, Value;
  PROP(bool, Enable, Always)
  Func<void(const Str& key, const Str& value, bool isTicked)> ClickAction;
};

}  // namespace ViewModel

struct UIToggle_CraftFilter final : Slot {
  Use<Label> Label_Name;
  Use<Sprite> Sprite_Check;
  FIELDS(Label_Name, Sprite_Check)

  void Init(bool isTicked, const Ref<ViewModel::FilterElementViewModel>& element) {
    SetActive(Sprite_Check, isTicked);
    element_ = element;
  }
  void Init(bool isTicked, const Str& name, const Ref<ViewModel::FilterElementViewModel>& element) {
    SetLabelText(Label_Name, name);
    Init(isTicked, element);
  }
  void OnClick_Check() {
    const bool isTicked = Sprite_Check && !Sprite_Check->Object().Active();
    SetActive(Sprite_Check, isTicked);
    if (element_ && element_->ClickAction) element_->ClickAction(element_->Key, element_->Value, isTicked);
  }
  ACTIONS(OnClick_Check)

 private:
  Ref<ViewModel::FilterElementViewModel> element_;
};
