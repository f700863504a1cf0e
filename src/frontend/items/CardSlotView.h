// A card with its name and what it does.
#pragma once

#include "frontend/items/Cards.h"
#include "frontend/items/ItemView.h"

struct UISlot_CardSlotView final : Follows<Slot, ViewModel::CardSlotViewModel> {
  Use<Label> UILabel_CardName, UILabel_Description;
  Use<UISlot_ItemView> Slot_ItemView;
  FIELDS(UILabel_CardName, UILabel_Description, Slot_ItemView)

  CHANGES {
    TEXT(CardName, UILabel_CardName);
    TEXT(Description, UILabel_Description);
    DRAW(CardItem) Slot_ItemView->Bind(vm->CardItem());
  }
  // A click beside the icon is one on it.
  void OnClick_Card() { Slot_ItemView->OnClick_Select(); }
  ACTIONS(OnClick_Card)

 private:
  void Awake() override { Slot_ItemView->Has.HasTooltip = false; }
};
