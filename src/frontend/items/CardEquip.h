// Cards go into the sockets of costumes. Each class of cards does so once.
#pragma once

#include "frontend/items/Cards.h"
#include "frontend/items/InventorySort.h"

namespace ViewModel {

class CardEquipViewModel final : public ViewModelBase {
 public:
  CardEquipViewModel();

  // For a costume the cards that could go in, with their texts or as pictures alone; for a card the costumes that could take it.
  ENUM(CardEquipViewType, int32_t, None, Costume, Card, CardSimple);
  PROP(CardEquipViewType, ViewType, Always)
  void Show(CardEquipViewType type);
  PROP(Ref<IconViewModel>, TargetItemVm, Always)
  void SelectTargetItem(const Ref<ClientLib::ItemInstance>& costumeOrCard);

  // The cards in the costume.
  PROP(Seq<Ref<CardSlotViewModel>>, EquippedCardList, Always)
  int32_t CardEquipableMaxCount = 0;

  PROP(Seq<Ref<CardSlotViewModel>>, CardSlotList, Always)
  PROP(Seq<Ref<IconViewModel>>, ItemList, Always)
  const Ref<InventorySortViewModel> SortVm = Ref<InventorySortViewModel>::New();

  // The client's items have changed. False if the card isn't there any more: it is in a costume.
  bool Refresh();

 private:
  void RefreshCardEquipInventory();
  void AskToEquip(const Ref<ClientLib::ItemInstance>& costume, const Ref<ClientLib::ItemInstance>& card);
  void ChangeCard(const Ref<ClientLib::ItemInstance>& costume, const Ref<ClientLib::ItemInstance>& card);

  Subscription sorting_;
};

}  // namespace ViewModel
