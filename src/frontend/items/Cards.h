// Cards: they gain levels from others, and are set into costumes.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

// A card with what it does.
struct CardSlotViewModel final : ViewModelBase {
  PROP(Ref<IconViewModel>, CardItem, IfChanged)
  PROP(Str, CardName, IfChanged)
  PROP(Str, Description, IfChanged)
};

class CardReinforceViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
};

class CardEquipViewModel final : public ViewModelBase {};

}  // namespace ViewModel
