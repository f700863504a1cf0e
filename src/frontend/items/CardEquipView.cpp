// The popup where cards go into costumes.
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/items/CardEquip.h"
#include "frontend/items/CardSlotView.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIClickFocus.h"

using ViewModel::CardEquipViewModel;
using ViewType = CardEquipViewModel::CardEquipViewType;

namespace {

// A card in its socket.
struct UISlot_CardEquipSlotView final : Follows<Slot, ViewModel::CardSlotViewModel> {
  Use<Label> UILabel_CardName;
  Use<UISlot_ItemView> Slot_ItemView;
  FIELDS(UILabel_CardName, Slot_ItemView)

  CHANGES {
    TEXT(CardName, UILabel_CardName);
    DRAW(CardItem) Slot_ItemView->Bind(vm->CardItem());
  }
  void OnClick_UnEquipCard() { Ask(Text(2133), Text(1218), vm->UnEquip); }
  ACTIONS(OnClick_UnEquipCard)
};

struct CardEquipMessage {
  Ref<ClientLib::ItemInstance> Target;
};

constexpr int32_t kSockets = 4;

}  // namespace

struct UIElement_CardEquipView final : Follows<UIElement, CardEquipViewModel>, Hears<CardEquipMessage> {
  Use<UISlot_ItemView> ItemView_Target;
  Use<Label> UILabel_TargetName, UILabel_CardOptions, UILabel_CardEquipInventoryMsg;
  Use<GameObject> Obj_CardOptionNotExist, Btn_ShowAll, Btn_ShowSimple;
  engine::Uses<UISlot_CardEquipSlotView, kSockets> _cardEquipSlots;
  engine::Uses<GameObject, kSockets> _cardEmptySlots;
  Rows<UISlot_CardSlotView> Grid_Card;
  Rows<UISlot_ItemView> Grid_Item;
  Use<engine::ScrollView> ScrollView_Item, ScrollView_CardOption;
  FIELDS(ItemView_Target, UILabel_TargetName, UILabel_CardOptions, UILabel_CardEquipInventoryMsg, Obj_CardOptionNotExist, Btn_ShowAll,
         Btn_ShowSimple, _cardEquipSlots, _cardEmptySlots, Grid_Card, Grid_Item, ScrollView_Item, ScrollView_CardOption)

  UIElement_CardEquipView() {
    UIContentName = ViewModel::UIContentName::Ignore;
    OpenBannerKey = "23";
  }

  void On(const CardEquipMessage& message) override { vm->SelectTargetItem(message.Target); }
  CHANGES {
    DRAW(TargetItemVm) {
      if (!vm->TargetItemVm()) return;
      ItemView_Target->Has.IsClickable = ItemView_Target->Has.HasTooltip = false;
      ItemView_Target->Bind(vm->TargetItemVm());
      SetLabelText(UILabel_TargetName, vm->TargetItemVm()->ItemName());
    }
    DRAW(EquippedCardList) DrawCards();
    DRAW(CardSlotList) Grid_Card.Fill(vm->CardSlotList());
    DRAW(ItemList) DrawItems();
    DRAW(ViewType) {
      SetActive(Btn_ShowAll, vm->ViewType() == ViewType::CardSimple);
      SetActive(Btn_ShowSimple, vm->ViewType() == ViewType::Costume);
      if (ScrollView_Item->Share() > 0) ScrollView_Item->ToStart();
    }
  }
  void OnShown() override {
    Listen(CardChangedEventHandler, [this](const CardChangedEventArgs& change) {
      if (change.eventAction != CardChangedEventArgs::E_EVT::EQUIP || vm->Refresh()) return;
      Toast(Text(2136));
      Close();
    });
  }

  void OnClick_ShowAll() { vm->Show(ViewType::Costume); }
  void OnClick_ShowSimple() { vm->Show(ViewType::CardSimple); }
  void OnClick_OpenSortView() { Open("InventorySort", InventorySortMessage{vm->SortVm}, {.HidesPrevious = false}); }
  void OnClick_EmptyCardPopupMsg() { Toast(Text(2145)); }
  void OnClick_ClosePopup() { Close(); }
  ACTIONS(OnClick_ShowAll, OnClick_ShowSimple, OnClick_OpenSortView, OnClick_EmptyCardPopupMsg, OnClick_ClosePopup)

 private:
  void DrawCards() {
    const auto& cards = vm->EquippedCardList();
    const size_t count = cards.size();
    std::string options;
    for (size_t i = 0; i < _cardEquipSlots.size(); ++i) {
      _cardEquipSlots[i]->Bind(i < count ? cards[i] : nullptr);
      SetActive(_cardEquipSlots[i], i < count);
      SetActive(_cardEmptySlots[i], i >= count && static_cast<int32_t>(i) < vm->CardEquipableMaxCount);
    }
    for (const auto& card : cards)
      options += Format("{0}{1}\n{2}", options.empty() ? "" : "\n", AppendColor(Format("[{0}]", card->CardName()), LabelColorType::SkyBlue),
                        card->Description());
    if (vm->ViewType() == ViewType::Card) options = ViewModel::CardOf(vm->TargetItemVm())->Description();
    SetLabelText(UILabel_CardOptions, options);
    SetActive(Obj_CardOptionNotExist, options.empty());
    ScrollView_CardOption->ToStart();
  }
  void DrawItems() {
    Grid_Item.Fill(vm->ItemList(), [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
      slot.Has.HasTooltip = false;
      slot.Bind(icon);
    });
    const bool isEmpty = vm->ItemList().empty() && vm->CardSlotList().empty();
    SetLabelText(UILabel_CardEquipInventoryMsg, isEmpty ? Text(vm->ViewType() == ViewType::Card ? 2144 : 2143) : Str(""));
  }
};
SCREEN(UIElement_CardEquipView, "CardEquip");

void CardEquipPopup(const Ref<ClientLib::ItemInstance>& costumeOrCard) {
  Open("CardEquip", CardEquipMessage{costumeOrCard}, {.HidesPrevious = false});
}
