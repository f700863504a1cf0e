#include "frontend/market/Market.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Items.h"
#include "frontend/rules/World.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/ItemUtil.h"

using ClientLib::ItemInstance, ClientLib::Events::MarketLoadEventArgs, IES::IESTableManager::GetByCategory;
using ::Market::Interfaces::MarketItemModel;

namespace ViewModel {

namespace MarketUtil = PureFormula::MarketUtil;

namespace {

constexpr size_t kPage = 20, kMostNames = 10;

}  // namespace

MarketList Convert(const Seq<MarketLoadEventArgs::Item>& items) {
  MarketList list{empty};
  for (const auto& from : items) {
    const auto row = IES::IESTableManager::GetClass("Item", from.ItemClassId);
    if (!row) continue;
    const auto item = Ref<ItemInstance>::New(row, -1, ItemInstance::ItemTypes::NONE);
    for (const auto& [name, value] : from.Props) item->Set(name, value);
    if (PureFormula::ItemUtil::IsAbleToLevel(*row)) item->Set("Level", from.Level);
    item->Set("Reinforce", from.Reinforce);
    item->Set("TranscendenceValue", from.Transcendence);
    item->Set("StackCount", from.Amount);
    for (const auto& card : from.Cards) item->Cards.push_back({0, card.ClassId, card.Level});
    const auto& offer = list.Add(Ref<MarketInstance>::New());
    offer->Item = item;
    offer->Guid = from.Guid;
    offer->Mine = true;
    offer->Expired = from.Expired;
    offer->Cost = from.Price;
    offer->RegisterTime = from.Time;
  }
  return list;
}

MarketList Convert(const Seq<MarketItemModel>& models) {
  MarketList list{empty};
  for (const MarketItemModel& model : models) {
    MarketLoadEventArgs::Item item{.Guid = model.marketId,
                                   .ItemClassId = static_cast<int32_t>(model.itemClassId),
                                   .Amount = static_cast<int32_t>(model.amount),
                                   .Price = static_cast<int32_t>(model.sellPrice),
                                   .Time = model.regTime,
                                   .Level = model.level,
                                   .Reinforce = model.reinforce,
                                   .Transcendence = model.transcendence,
                                   .Props = model.props,
                                   .Cards = Seq<MarketLoadEventArgs::Item::Card>(empty),
                                   .Expired = model.expired};
    for (const auto& card : model.cards) item.Cards.Add({card.ClassId, card.Level});
    for (const auto& offer : Convert(Seq<MarketLoadEventArgs::Item>{item})) {
      offer->Mine = model.mine;
      list.Add(offer);
    }
  }
  return list;
}

MarketSale SaleOf(int64_t count, int64_t cost) {
  const auto level = GetMarketLevelCls();
  MarketSale sale{.Total = count * cost, .Share = MarketUtil::GetShare(level)};
  sale.Commission = MarketUtil::GetCommission(sale.Total);
  sale.Proceeds = MarketUtil::GetProceeds(sale.Total, level);
  sale.CanPay = sale.Commission <= client().FamilyData->GameMoney;
  return sale;
}

int64_t RoundCost(std::string_view typed) {
  std::string digits(typed);
  for (size_t i = 2; i < digits.size(); ++i) digits[i] = '0';
  int32_t cost = 0;
  return TryParse(digits, cost) ? std::max(cost, 0) : 0;
}

std::vector<DropLine> MarketNames::Find(std::string_view part) {
  std::vector<DropLine> found;
  if (std::ranges::count_if(part, [](char byte) { return (byte & 0xc0) != 0x80; }) < 2) return found;  // whose bytes may be more
  const auto table = IES::IESTableManager::GetTable("Item");
  if (names_.empty() && table)
    for (const auto& row : table->Rows()) {
      const Str name = IES::GetName(*row), suffix = GetSuffixName(*row);
      names_.push_back({std::string(suffix.empty() ? name : Str(Format("{0}({1})", name, suffix))), row->ClassId()});
    }
  for (const Name& name : names_) {
    if (name.Text.find(part) == std::string::npos) continue;
    found.insert(found.begin(), {Format("{0}", name.Item), name.Text});
    if (found.size() == kMostNames) break;
  }
  return found;
}

// Searching.

template <class Rows>
static Seq<Ref<Filter>> ToChoose(const Rows& rows, std::string_view name) {
  Seq<Ref<Filter>> filters{empty};
  for (const auto& row : rows) {
    const auto& filter = filters.Add(Ref<Filter>::New());
    filter->Key = row->ClassName();
    filter->Value = Format("{0}", row->ClassId());
    filter->LabelName = IES::GetName(*row, name);
    filter->ClickAction = [](Filter& clicked) { clicked.State(!clicked.State()); };
  }
  return filters;
}

void MarketSearchViewModel::Init() {
  if (!Orders.empty()) return;
  for (const auto& [key, text] : {std::pair("highPrice", 1906), std::pair("lowPrice", 1907)}) {
    const auto& order = Orders.Add(Ref<Filter>::New());
    order->Key = key;
    order->LabelName = Text(text);
    order->ClickAction = IfAlive([this](const Filter& clicked) { ChooseOrder(clicked.Key); });
  }
  ChooseOrder(Order());
  if (const auto grades = IES::IESTableManager::GetTable("Grade")) Grades = ToChoose(grades->Rows(), "Name");
  for (size_t i = 0; i < kinds_.size(); ++i) {
    std::vector<Ptr<IES::IESClass>> rows;
    for (const auto& row : GetByCategory("ItemSubExtend", kMarketCategories[i].Kinds))
      if (row->GetBoolOrDefault("IsMarket")) rows.push_back(row.get());
    kinds_[i] = ToChoose(rows, "Description");
  }
}

void MarketSearchViewModel::Choose(size_t category) {
  Category(category);
  Search();
}
void MarketSearchViewModel::ChooseOrder(const Str& order) {
  ChooseFilter(Orders, order);
  Order(order);
}
void MarketSearchViewModel::Search(int32_t item) {
  if (item < 0) return Confirm(Text(1928));
  item_ = item;
  Load(1);
}
void MarketSearchViewModel::Next() {
  if (isFull_) Load(Page() + 1);
}
void MarketSearchViewModel::Prev() { Load(std::max(1, Page() - 1)); }

// A list of what is chosen, as the service reads it.
static Str Chosen(const Seq<Ref<Filter>>& filters, Str Filter::*what) {
  std::string list;
  for (const auto& filter : filters)
    if (filter->State()) list += Format("{0}{1}", list.empty() ? "" : ",", (*filter).*what);
  return list;
}

// Kinds that the hero's job names.
std::vector<Str> MarketSearchViewModel::Wearable() const {
  using enum MarketCategory::Wearing;
  const MarketCategory& category = kMarketCategories[Category()];
  const auto job = client().Character->Job();
  std::vector<Str> kinds;
  const auto add = [&](std::string_view of) {
    for (const Str& kind : IES::GetStringArray(*job->BaseClass, Str(Format("Equip{0}Category", of)))) kinds.push_back(kind);
  };
  if (!job || category.Worn == Nothing) return kinds;
  if (category.Worn == ByCategory) return add(category.Name), kinds;
  for (const auto& kind : Kinds()) add(kind->Key);
  return kinds;
}

Str MarketSearchViewModel::WantedKinds() const {
  std::vector<Str> kinds;
  if (IsEquipAble) {
    kinds = Wearable();
    if (kinds.empty()) return {};
  }
  if (const Str chosen = Chosen(Kinds(), &Filter::Key); !IsUseAble && !chosen.empty()) kinds.push_back(chosen);
  return Join(",", kinds);
}

void MarketSearchViewModel::Load(int32_t page) {
  const MarketCategory& category = kMarketCategories[Category()];
  const Str kinds = WantedKinds();
  if (kinds.IsNull()) return Offers(empty);
  if (Offers().empty()) Offers(nullptr);
  const auto ask = [group = category.Group, kinds, page, order = Order(), grades = Chosen(Grades, &Filter::Value),
                    item = Str(Format("{0}", item_))] { return client().Market->Search(group, kinds, page, order, grades, item); };
  Newest(
      loads_,
      [&] {
        return kit::Busy([&] {
          // The market looks for one thing at a time.
          const bool isFree = search_.IsNull() || !search_.IsPending();
          search_ = isFree ? ask() : search_.Then([ask](const Seq<MarketItemModel>&) { return ask(); }, [ask] { return ask(); });
          return search_;
        });
      },
      [this, page](const Seq<MarketItemModel>& found) {
        isFull_ = found.size() == kPage;
        Page(page);
        Offers(Convert(found));
      })
      .Catch([] {});  // the screen hears of that from the client
}

void MarketSearchViewModel::Bought(uint64_t guid, int32_t count) {
  MarketList offers = Offers();
  const auto* const offer = std::ranges::find(offers, guid, [](const auto& each) { return each->Guid; });
  if (offer != offers.end()) {
    ItemInstance& item = *(*offer)->Item;
    if (item.StackCount() == count)
      offers.RemoveAt(offer - offers.begin());
    else
      item.Set("StackCount", item.StackCount() - count);
  }
  Offers(offers);
}

// Offering.

static bool Fits(const ItemInstance& item, InventorySortType sort) {
  using enum InventorySortType;
  constexpr int32_t kLastOfGear = 9;
  const bool isCard = item.Itemtype == ItemInstance::ItemTypes::CARD;
  const Str group = item.GetStringOrDefault("Group");
  const auto isOf = [&](std::string_view name) { return group.view().find(name) != std::string_view::npos; };
  const bool isOther = !item.CanEquip() && group != "Consume" && group != "Costume" && group != "Material";
  switch (sort) {
    case All:
      return true;
    case Equip:
      return item.CanEquip() && item.EquipSlotRange.max <= kLastOfGear;
    case Costume:
      return item.CanEquip() && item.EquipSlotRange.max > kLastOfGear && !isCard;
    case Consume:
      return isOf("Consume") && !isOf("BossCard_Consume");
    case ETC:
      return isOther && !isCard;
    case Card:
      return isOther && isCard;
  }
  return false;
}

std::vector<Ref<ItemInstance>> SellableItems(InventorySortType sort) {
  std::vector<Ref<ItemInstance>> items;
  for (const auto& item : *client().ItemInventory) {
    const bool isWorn = std::any_of(client().Character->EquipSlots().begin(), client().Character->EquipSlots().end(),
                                    [&](const auto& slot) { return slot.second == item->Handle; });
    if (!isWorn && !item->GetBoolOrDefault("BindOnChar") && !item->GetBoolOrDefault("BindOnFamily") && Fits(*item, sort))
      items.push_back(item);
  }
  return items;
}

}  // namespace ViewModel
