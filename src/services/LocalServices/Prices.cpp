#include "services/LocalServices/Prices.h"

#include <algorithm>

#include "base/Numbers.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/Availability.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Util::StringParserNew::ToStringInt, Util::StringParserNew::ToStringArraySafe;
namespace GachaUtil = PureFormula::GachaUtil;

namespace {

constexpr int64_t kUnpayable = -1;

int64_t Sum(int64_t a, int64_t b) {
  int64_t sum;
  if (a < 0 || b < 0) return kUnpayable;
  return __builtin_add_overflow(a, b, &sum) ? INT64_MAX : sum;
}
int64_t Product(int64_t each, int64_t count) {
  int64_t product;
  if (each < 0 || count < 1) return kUnpayable;
  return __builtin_mul_overflow(each, count, &product) ? INT64_MAX : product;
}

// 0 if there is none.
int64_t AmountIn(const GameData::Row& row, std::string_view column) {
  int64_t amount = 0;
  const std::string_view text = row.Text(column);
  return text.empty() || TryParse(text, amount) ? amount : kUnpayable;
}

// So many of what the name means in the first of these tables.
void Add(Price& price, const GameData& data, std::string_view name, int64_t count, bool isFamilyItem) {
  const auto *familyItem = isFamilyItem ? data.Find("FamilyItem", name) : nullptr, *item = familyItem ? nullptr : data.Find("Item", name);
  if (!familyItem && !item) {
    price.GameMoney = kUnpayable;
    return;
  }
  int64_t& sum = familyItem ? price.FamilyItems[familyItem->ClassId] : price.Items[item->ClassId];
  sum = Sum(sum, count);
}
void AddPair(Price& price, const GameData& data, std::string_view text) {
  if (text.empty()) return;
  const auto [name, count] = ToStringInt(text);
  Add(price, data, name, count, true);
}

bool Covers(int64_t held, int64_t wanted) { return wanted == 0 || (0 < wanted && wanted <= held); }

// A buff may give one a day for nothing; here is what becomes of that buff.
Ref<FamilyBuffData> TakeFree(Account& account, const GameData& data, const GameData::Row& sold) {
  const auto* row = data.Find("FamilyBuff", sold.Text("CheckFamilyBuffName"));
  auto* buff = row ? Find(account.Family.FamilyBuffList, row->ClassId, &FamilyBuffData::ClassId) : nullptr;
  const DateTime now = DateTime::Now();
  if (!buff || !GachaUtil::IsFreeToday(buff->ExtraValue, now)) return nullptr;
  buff->ExtraValue = GachaUtil::OpenedAt(now);
  return Ref<FamilyBuffData>::New(*buff);
}

}  // namespace

Price& Price::operator+=(const Price& more) {
  for (const auto part : {&Price::GameMoney, &Price::TP, &Price::PaidTP, &Price::GuildSymbols}) this->*part = Sum(this->*part, more.*part);
  for (const auto& [id, count] : more.FamilyItems) FamilyItems[id] = Sum(FamilyItems[id], count);
  for (const auto& [id, count] : more.Items) Items[id] = Sum(Items[id], count);
  for (const auto& [guid, count] : more.Stacks) Stacks[guid] = Sum(Stacks[guid], count);
  return *this;
}

Price& Price::operator*=(int64_t count) {
  for (const auto part : {&Price::GameMoney, &Price::TP, &Price::PaidTP, &Price::GuildSymbols}) this->*part = Product(this->*part, count);
  for (auto& [id, sum] : FamilyItems) sum = Product(sum, count);
  for (auto& [id, sum] : Items) sum = Product(sum, count);
  for (auto& [guid, sum] : Stacks) sum = Product(sum, count);
  return *this;
}

Price PriceOf(const GameData& data, const GameData::Row& row) {
  const std::string_view type = row.Text("CostType");
  const auto isAsked = [&](std::string_view money) { return type.empty() || type == money; };
  Price price;
  if (isAsked("GameMoney")) price.GameMoney = AmountIn(row, "CostGameMoney");
  if (isAsked("TP")) (row.Bool("IsPurchaseCashTP") ? price.PaidTP : price.TP) = AmountIn(row, "CostTP");
  if (isAsked("FamilyItem") || type == "ITEM") AddPair(price, data, row.Text("CostFamilyItem"));
  if (type.empty()) {
    price.GuildSymbols = AmountIn(row, "CostGuildSymbol");
    AddPair(price, data, row.Text("CostItem"));
    for (const Str& name : ToStringArraySafe(row.Text("CostItemSet"))) Add(price, data, name, row.Int("CostItemCount", 1), false);
  } else if (type != "GameMoney" && type != "TP" && type != "FamilyItem" && type != "ITEM") {
    price.GameMoney = kUnpayable;
  }
  return price;
}

Lack LackOf(Account& account, const Price& price) {
  const auto& family = account.Family;
  const int64_t tp = family.CurrentCash ? family.CurrentCash->TP : 0, gift = family.CurrentCash ? family.CurrentCash->BonusTP : 0;
  if (!Covers(family.CurrentGameMoney, price.GameMoney)) return Lack::GameMoney;
  if (!Covers(tp, price.PaidTP) || !Covers(tp - price.PaidTP + gift, price.TP)) return Lack::TP;
  if (!Covers(account.Membership.Asset.GuildSymbol, price.GuildSymbols)) return Lack::GuildSymbol;
  for (const auto& [id, count] : price.FamilyItems) {
    const auto* held = Find(account.Family.FamilyItems, id, &DbFamilyItem::ClassId);
    if (!Covers(held ? held->StackCount : 0, count)) return Lack::FamilyItem;
  }
  std::map<int32_t, int64_t> chosen;
  for (const auto& [guid, count] : price.Stacks) {
    const DbItemObject* item = FindItem(account, guid);
    if (!item || !Covers(item->StackCount(), count)) return Lack::Item;
    chosen[item->ClassId] += count;
  }
  for (const auto& [id, count] : price.Items) {
    int64_t held = -chosen[id];
    for (const DbItemObject& item : account.Player().Items)
      if (item.ClassId == id) held += item.StackCount();
    if (!Covers(held, count)) return Lack::Item;
  }
  return Lack::None;
}

Paid Pay(Account& account, const Price& price) {
  Paid paid{.Missing = LackOf(account, price)};
  if (!paid) return paid;
  account.Family.CurrentGameMoney -= static_cast<int32_t>(price.GameMoney);
  account.Progress.Spent += price.GameMoney;
  account.Membership.Asset.GuildSymbol -= static_cast<int32_t>(price.GuildSymbols);
  if (const auto& cash = account.Family.CurrentCash) {
    const auto gift = std::min<int64_t>(cash->BonusTP, price.TP);
    cash->BonusTP -= static_cast<int32_t>(gift);
    cash->TP -= static_cast<int32_t>(price.PaidTP + price.TP - gift);
  }
  for (const auto& [id, count] : price.FamilyItems)
    if (auto* held = Find(account.Family.FamilyItems, id, &DbFamilyItem::ClassId)) {
      held->StackCount -= static_cast<int32_t>(count);
      paid.FamilyItems.Add(*held);
    }
  const auto take = [&](uint64_t guid, int64_t count) {
    TakeItem(account, guid, static_cast<int32_t>(count));
    if (const DbItemObject* left = FindItem(account, guid))
      paid.UpdatedItems.Set(guid, left->StackCount());
    else
      paid.UpdatedItems.Remove(guid), paid.RemovedItems.Add(guid);
  };
  for (const auto& [guid, count] : price.Stacks) take(guid, count);
  for (const auto& [id, count] : price.Items) {
    int64_t missing = count;
    // What is worn goes last.
    for (const bool isWorn : {false, true})
      for (const DbItemObject& item : Seq<DbItemObject>(account.Player().Items)) {
        if (item.ClassId != id || item.IsEquipped != isWorn || missing == 0) continue;
        const int64_t taken = std::min<int64_t>(missing, item.StackCount());
        take(item.Guid, taken);
        missing -= taken;
      }
  }
  return paid;
}

Paid PayFor(Account& account, const GameData& data, const GameData::Row& row, int64_t count) {
  Paid free{.FreeBy = count == 1 ? TakeFree(account, data, row) : nullptr};
  if (free.FreeBy) return free;
  Price price = PriceOf(data, row);
  return Pay(account, price *= count);
}

bool Pay(Account& account, int64_t gameMoney) { return static_cast<bool>(Pay(account, Price{.GameMoney = gameMoney})); }

bool PayCash(Account& account, int64_t price, bool isOnlyPaid) {
  return static_cast<bool>(Pay(account, isOnlyPaid ? Price{.PaidTP = price} : Price{.TP = price}));
}

static bool Suffice(Account& account, const GameData& data, const GameData::Row& row, const Dict<uint64_t, int32_t>& materials) {
  const Seq<Str> names = ToStringArraySafe(row.Text("CostItemSet")), others = ToStringArraySafe(row.Text("FixedCostItemSet"));
  const int64_t needed = names.empty() ? 0 : row.Int("CostItemCount"), neededOthers = others.empty() ? 0 : row.Int("FixedCostItemCount");
  int64_t all = 0, fitting = 0, fittingOthers = 0;
  for (const auto& [guid, count] : materials) {
    const DbItemObject* item = FindItem(account, guid);
    const auto* kind = item ? data.Find("Item", item->ClassId) : nullptr;
    const bool fits = kind && names.Contains(kind->ClassName), fitsOthers = kind && others.Contains(kind->ClassName);
    if (!fits && !fitsOthers) return false;
    all += count;
    if (fits) fitting += count;
    if (fitsOthers) fittingOthers += count;
  }
  return fitting >= needed && fittingOthers >= neededOthers && all == needed + neededOthers;
}

Paid PayUpgrade(Account& account, const GameData& data, const GameData::Row& row, const Dict<uint64_t, int32_t>& materials,
                int64_t gameMoney) {
  Price price{.GameMoney = gameMoney};
  for (const auto& [guid, count] : materials) price.Stacks[guid] = count;
  Paid paid{.Missing = LackOf(account, price)};
  if (paid && !Suffice(account, data, row, materials)) paid.Missing = Lack::Item;
  return paid ? Pay(account, price) : paid;
}

}  // namespace LocalServices
