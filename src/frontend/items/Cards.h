// Cards, which are set into costumes.
#pragma once

#include "frontend/items/Icon.h"

namespace ViewModel {

// A card with what it does.
struct CardSlotViewModel final : ViewModelBase {
  PROP(Ref<IconViewModel>, CardItem, IfChanged)
  PROP(Str, CardName, IfChanged)
  PROP(Str, Description, IfChanged)
  Func<void()> UnEquip;  // takes it out of its costume
};
Ref<CardSlotViewModel> CardOf(const Ref<IconViewModel>& icon);

}  // namespace ViewModel

// The popup where cards go into a costume and out of it. For a card: where it goes into one of the costumes.
void CardEquipPopup(const Ref<ClientLib::ItemInstance>& costumeOrCard);
