#include "frontend/items/CardEquip.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Items.h"

namespace ViewModel {

using ClientLib::ItemInstance;

namespace {

bool IsCard(const ItemInstance& item) { return item.BaseClass->Category() == "BossCard"; }
int32_t SocketsOf(const ItemInstance& item) { return IsCostume(item.GetStringOrDefault("Group")) ? item.GetIntOrDefault("CardSlot") : 0; }

}  // namespace

Ref<CardSlotViewModel> CardOf(const Ref<IconViewModel>& icon) {
  const auto card = Ref<CardSlotViewModel>::New();
  card->CardItem(icon);
  card->CardName(IES::GetName(*icon->IconIES));
  card->Description(GetDescriptionCalcProperty(*icon->IconIES, "Description2", icon->Level(), true));
  return card;
}

CardEquipViewModel::CardEquipViewModel() {
  SortVm->CreateInventorySortFilter();
  sorting_ = SortVm->OnChanged.Subscribe([this](std::string_view name) {
    if (name == "CurFilter") RefreshCardEquipInventory();
  });
}

void CardEquipViewModel::SelectTargetItem(const Ref<ItemInstance>& costumeOrCard) {
  ViewType(IsCard(*costumeOrCard) ? CardEquipViewType::Card : CardEquipViewType::Costume);
  TargetItemVm(IconOf(costumeOrCard));
  Refresh();
}
void CardEquipViewModel::Show(CardEquipViewType type) {
  ViewType(type);
  RefreshCardEquipInventory();
}

bool CardEquipViewModel::Refresh() {
  const auto item = TargetItemVm() ? client().ItemInventory->FindByHandle(TargetItemVm()->ItemInstanceHandle()) : nullptr;
  if (!item) return false;
  TargetItemVm(IconOf(item));
  CardEquipableMaxCount = SocketsOf(*item);
  Seq<Ref<CardSlotViewModel>> cards{empty};
  for (const ItemInstance::Card& card : item->Cards) {
    const auto row = FindRow("Item", card.ClassId);
    if (!row) continue;
    const auto icon = IconOf(row);
    icon->Level(card.Level);
    cards.Add(CardOf(icon))->UnEquip =
        IfAlive([this, handle = item->Handle, guid = card.Guid] { ReqZoneCardUnequip(client(), handle, guid); });
  }
  EquippedCardList(cards);
  RefreshCardEquipInventory();
  return true;
}

void CardEquipViewModel::RefreshCardEquipInventory() {
  if (!TargetItemVm()) return;
  const auto target = TargetItemVm()->ItemInstance;
  const bool isForCard = ViewType() == CardEquipViewType::Card;
  std::vector<Ref<IconViewModel>> icons;
  for (const auto& item : *client().ItemInventory) {
    if (isForCard ? SocketsOf(*item) < 1 : !IsCard(*item)) continue;
    const auto& icon = icons.emplace_back(IconOf(item));
    icon->ClickCommand =
        ViewModel::ClickCommand{[=, this](IconViewModel& clicked) {
                                  isForCard ? AskToEquip(clicked.ItemInstance, target) : AskToEquip(target, clicked.ItemInstance);
                                  return false;
                                },
                                {}};
  }
  SortVm->Sort(icons);
  Seq<Ref<CardSlotViewModel>> cards{empty};
  if (ViewType() == CardEquipViewType::Costume) {
    for (const auto& icon : icons) cards.Add(CardOf(icon));
    icons.clear();
  }
  CardSlotList(cards);
  ItemList(Seq<Ref<IconViewModel>>(icons));
}

void CardEquipViewModel::AskToEquip(const Ref<ItemInstance>& costume, const Ref<ItemInstance>& card) {
  if (costume->ExistsCard(card->ClassId())) return Warn(Text(2134));
  if (static_cast<int32_t>(costume->Cards.size()) >= SocketsOf(*costume))
    return Ask(Text(2131, costume->Name()), Text(2132), [=, this] { ChangeCard(costume, card); });
  Ask(Text(2137, costume->Name()), Text(1217), [=, this] { ReqZoneCardEquip(client(), costume->Handle, card->Handle); });
}

// The new card follows once the first one is out. If that doesn't come out, nothing changes.
void CardEquipViewModel::ChangeCard(const Ref<ItemInstance>& costume, const Ref<ItemInstance>& card) {
  if (costume->Cards.empty()) return;
  const uint64_t first = costume->Cards.front().Guid;
  ReqZoneCardUnequip(client(), costume->Handle, first);
  Busy(
      [=] {
        return WaitUntil([=] { return std::ranges::find(costume->Cards, first, &ItemInstance::Card::Guid) == costume->Cards.end(); }, 5);
      },
      [=, this] { ReqZoneCardEquip(client(), costume->Handle, card->Handle); })
      .Catch([] {});
}

}  // namespace ViewModel
