// Buttons that filter or sort a list. What a click does is the screen's business: it turns off the others, or adds to what is chosen.
//
//   Rows<FilterSlotView> Grid_Filter;
//   Grid_Filter.Fill(vm->Filters());
#pragma once

#include "frontend/kit/Rows.h"
#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

struct Filter final : ViewModelBase {
  Str Key, Value, LabelName;
  Func<void(Filter& clicked)> ClickAction;
  PROP(bool, State, Always)  // it is on
  PROP(Str, Message, Always)
};

// Only the one with that key is on.
void ChooseFilter(const Seq<Ref<Filter>>& filters, const Str& key);

}  // namespace ViewModel

struct FilterSlotView final : Follows<Slot, ViewModel::Filter> {
  Use<Label> Label_Name;
  Use<GameObject> Sprite_On;
  FIELDS(Label_Name, Sprite_On)

  CHANGES {
    SetLabelText(Label_Name, vm->LabelName);
    SHOW(State, Sprite_On);
    WHEN(Message) kit::Confirm(vm->Message());
  }
  void OnClick_Filter() {
    const auto clicked = vm;
    if (const auto action = clicked->ClickAction) action(*clicked);
  }
  ACTIONS(OnClick_Filter)
};
