// Asks how many of a stack, above the panel that wants to know.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/kit/CountPicker.h"
#include "frontend/kit/Text.h"

class ItemCountPopup final : public View {
 public:
  Use<UISlot_ItemView> TargetItemView;
  Use<Label> UILabel_ItemName, UILabel_TotalPrice;
  Use<CountPicker> Count;
  FIELDS(TargetItemView, UILabel_ItemName, UILabel_TotalPrice, Count)

  void Start(const ViewModel::IconViewModel& icon, Func<void(int32_t)> ok, Func<void()> close) {
    ok_ = ok;
    close_ = close;
    // The popup changes a copy, so the panel's own icon keeps its selection, its click command and
    // its tooltip.
    const auto shown = icon.Clone();
    shown->OnlySelected(false);
    shown->ClickCommand = ViewModel::ClickCommand();
    shown->UseInstanceToolTip = true;
    TargetItemView->Bind(shown);
    SetLabelText(UILabel_ItemName, icon.ItemInstance->Name());
    // Held in 64 bits so that the product below has room: 300000 * 10000 is 3000000000, more than
    // an int32_t can hold.
    const int64_t price = icon.ItemInstance->GetIntOrDefault("SellPrice");
    Count->Start(icon.StackCount(), IfAlive([this, price](int32_t count) {
                   if (UILabel_TotalPrice) SetLabelText(UILabel_TotalPrice, Grouped(price * count));  // what isn't sold has none
                 }));
  }

  void OnClick_Ok() {
    // Runs a copy, because the callback may close the popup or start it anew and so replace ok_
    // while it is still running.
    const auto ok = ok_;
    ok(Count->Count());
  }
  void OnClick_CloseSelf() {
    const auto close = close_;
    close();
  }
  ACTIONS(OnClick_Ok, OnClick_CloseSelf)

 private:
  Func<void(int32_t)> ok_;
  Func<void()> close_;
};
