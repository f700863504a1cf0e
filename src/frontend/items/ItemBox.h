// A box of which the player chooses what he gets.
#pragma once

#include "frontend/items/Icon.h"
#include "frontend/kit/Screen.h"

namespace ViewModel {

class ItemBoxViewModel final : public ViewModelBase {
 public:
  void Init(const Ref<ClientLib::ItemInstance>& box);
};

}  // namespace ViewModel

class UIElement_ItemBox final : public Follows<UIElement, ViewModel::ItemBoxViewModel> {
 public:
  Func<void()> OnBoxClosed;
  void SetItemBox(const Ref<ClientLib::ItemInstance>& box) { vm->Init(box); }

 private:
  void OnHidden() override {
    if (OnBoxClosed) OnBoxClosed();
  }
};
