/*
 * Offers further steps of room for Tp and sends the purchase. The three kinds of room differ only
 * in their row of kRooms, whose functions tell how many steps exist, how many are reached, what a
 * number of them costs, and how to buy them. The popup picks a row in Init, and from then on each
 * change of the count passes through SetCount, which asks the row for a new offer and shows it.
 * Confirming uses the count and price of the last offer.
 */
#include "frontend/items/SlotExtend.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/BarrackRequests.h"
#include "client/World/FieldObject.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/WebGameService/Barrack.h"

namespace {

using IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

// So many steps more: what there is before and after, and the price of all of them.
struct Offer {
  Str Before, After;
  int32_t Price = 0;
};

// Room is sold by steps. Each is a row, whose id is the step's number.
struct Room {
  // Steps is the number of all steps, Reached that of the steps already owned; the popup sells at
  // most the difference.
  int32_t Title;  // a text
  int32_t (*Steps)();
  int32_t (*Reached)();
  // False if there aren't as many.
  bool (*Find)(int32_t reached, int32_t count, Offer& offer);
  void (*Buy)(int32_t reached, int32_t count);
};

constexpr int32_t kSlotsInStep = 5;  // of the bag

// Gives the fallback both when the row is missing and when it has no Value.
int32_t ValueOf(const char* row, int32_t otherwise) {
  const auto found = GetClass("FamilyStorage", row);
  return found ? found->GetIntOrDefault("Value", otherwise) : otherwise;
}
int32_t StorageSteps() { return ValueOf("LimitAddCount", 0); }

// Needs the rows of both the present step and the one aimed at; reached 3 and count 2 read rows 3
// and 5.
bool FindBag(int32_t reached, int32_t count, Offer& offer) {
  const auto now = GetClass("MaxInventorySlot", reached), next = GetClass("MaxInventorySlot", reached + count);
  if (!now || !next) return false;
  const int32_t slots = client().ItemInventory->ItemInventoryMaxSlots();
  const auto show = [](int32_t slots, const IES::IESClass& step) {
    return Str(Format("[c][39d524]{0}[-] ({1})", slots, step.GetStringOrDefault("MaxSlotCount")));
  };
  offer.Before = show(slots, *now);
  // With 40 slots now and 2 steps chosen, this shows 40 + 5 * 2 = 50. The number in brackets comes
  // from the step's row instead.
  offer.After = show(slots + kSlotsInStep * count, *next);
  int32_t last = 0;
  return ServiceCommon::Util::InventoryUtil::GetCostTp(GetTable("MaxInventorySlot"), reached, count, offer.Price, last);
}
bool FindStorage(int32_t reached, int32_t count, Offer& offer) {
  const auto table = GetTable("FamilyStorage");
  const auto now = GetClass("FamilyStorage", reached), next = GetClass("FamilyStorage", reached + count);
  // A missing present row is no failure here: before the first step nothing has been added, and
  // Before shows the default alone.
  if (!table || !next) return false;
  const int32_t first = ValueOf("DefaultMaxCount", 40);
  offer.Before = Format("{0}", first + (now ? now->GetIntOrDefault("TotalAdd") : 0));
  // TotalAdd is the sum up to its row, so it is added to the default and not to Before. A default
  // of 40 and a TotalAdd of 10 give 50.
  offer.After = Format("{0}", first + next->GetIntOrDefault("TotalAdd"));
  int32_t last = 0;
  using namespace PureFormula::StorageUtil;
  return GetCostTp(*table, reached, count, offer.Price, last) == ECost::Ok;
}
bool FindHero(int32_t reached, int32_t count, Offer& offer) {
  const auto next = GetClass("MaxCharSlot", reached + count);
  if (!next || !GetClass("MaxCharSlot", reached)) return false;
  // The price is the CostTP of the row aimed at, not a sum over several rows.
  offer = {Format("{0}", reached), Format("{0}", reached + count), next->GetIntOrDefault("CostTP")};
  return true;
}

void BuyHero() {
  using Answer = WebGameService::Contracts::BarrackCharSlotAdd::Response;
  // The answer may arrive after the popup has closed, so the handler captures nothing of it.
  Busy([] { return ClientLib::BarrackRequests::WebReqAddCharacterSlot(client()); }).Then([](const Answer& answer) {
    using enum Answer::ErrorCode;
    Toast(TextOf(answer.result, {{OK, 678}, {SLOT_OVER, 680}, {CASH_SHORTAGE, 679}, {RETRY, 0}}));
    // Only a successful purchase is announced to the other screens.
    if (answer.result == OK) Broadcast(UIEvent_ExtendCharacterSlot{});
  });
}

// By ExtendType.
constexpr Room kRooms[] = {
    {TextId(1389), [] { return static_cast<int32_t>(IES::IESTableManager::GetByCategory("MaxInventorySlot", "InventorySlot").size()); },
     [] { return client().Player ? client().Player->GetIntOrDefault("MaxInventorySlot") : 0; }, FindBag,
     [](int32_t reached, int32_t count) { ReqZoneExtendInventorySlots(client(), reached, count); }},
    {TextId(1390), StorageSteps, [] { return client().FamilyData->GetOrDefault("StorageExtend", 0); }, FindStorage,
     [](int32_t, int32_t count) { ReqZoneStorageExtend(client(), count); }},
    {TextId(1292), [] { return GetTable("MaxCharSlot") ? static_cast<int32_t>(GetTable("MaxCharSlot")->Rows().size()) : 0; },
     [] { return client().FamilyData->MaxCharSlot; }, FindHero, [](int32_t, int32_t) { BuyHero(); }},
};

struct UIElement_SlotExtendPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "SlotExtendPopup"};
  Use<Label> label_desc, label_currentCount, label_nextCount, label_price;
  Use<engine::Slider> slider;
  Use<GameObject> obj_slider;
  FIELDS(label_desc, label_currentCount, label_nextCount, label_price, slider, obj_slider)

  void Init(ExtendType type) {
    room_ = &kRooms[static_cast<size_t>(type)];
    reached_ = room_->Reached();
    left_ = room_->Steps() - reached_;
    // Shown before SetCount, which closes the popup again when there is nothing left to buy.
    Show();
    SetActive(obj_slider, type != ExtendType::Character);
    SetLabelText(label_desc, Text(room_->Title));
    SetCount(1);
  }

  void OnClick_Plus() { SetCount(count_ + 1); }
  void OnClick_Minus() { SetCount(count_ - 1); }
  void OnClickYesBtn() {
    const Price price{PriceType::Tp, price_};
    // An empty text means that the player can pay. Otherwise the shortage is shown and nothing is
    // bought; the popup closes either way.
    if (const Str shortage = price.Shortage(); !shortage.empty()) {
      Confirm(shortage);
    } else {
      room_->Buy(reached_, count_);
    }
    Close();
  }
  void Close() { UIElement::Close(); }
  ACTIONS(OnClick_Plus, OnClick_Minus, OnClickYesBtn, Close)

 private:
  void Awake() override {
    // The slider gives a share of the steps left: 0.5 of 8 is 4. At the far left the result is 0,
    // which SetCount raises to 1.
    slider->OnChange.SubscribeForever([this] { SetCount(static_cast<int32_t>(slider->Value * static_cast<float>(left_))); });
  }

  void SetCount(int32_t count) {
    // With no steps left the upper bound is still 1, to keep the clamp valid; the check below then
    // ends the popup.
    count_ = std::clamp(count, 1, std::max(left_, 1));
    // Puts the slider on the whole step that was chosen, also when the buttons changed the count.
    slider->Value = Share(count_, left_);
    Offer offer;
    // Nothing left is tested first, so that Find isn't asked for steps beyond the last. When
    // either test fails, the labels and price_ keep their former values.
    if (left_ < 1 || !room_->Find(reached_, count_, offer)) {
      Toast(Text(680));
      return Close();
    }
    price_ = offer.Price;
    SetLabelText(label_currentCount, offer.Before);
    SetLabelText(label_nextCount, offer.After);
    const bool isShort = Price{PriceType::Tp}.Held() < price_;
    SetLabelText(label_price, RedIf(isShort, Grouped(price_)));
  }

  const Room* room_ = nullptr;
  int32_t reached_ = 0, left_ = 0, count_ = 1, price_ = 0;
};

}  // namespace

void ExtendPopup(ExtendType type) { Popup<UIElement_SlotExtendPopup>().Init(type); }
