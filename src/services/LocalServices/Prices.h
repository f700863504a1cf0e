// What things cost, in every money and kind of thing, and taking it: all or nothing.
#pragma once

#include <map>

#include "base/Enum.h"
#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

// Nobody can pay a price of which a part is negative; sums that are too great end at the greatest one.
struct Price {
  int64_t GameMoney{};
  int64_t TP{}, PaidTP{};  // the first also with those that were a gift
  int64_t GuildSymbols{};
  std::map<int32_t, int64_t> FamilyItems{}, Items{};  // by class ids
  std::map<uint64_t, int64_t> Stacks{};               // of the player's items, if he chooses which ones go

  Price& operator+=(const Price& more);
  // Fewer than one can't be bought.
  Price& operator*=(int64_t count);
};

// What the row asks for: the money of its "CostType", or else all that its columns name. One that can't be read can't be paid.
Price PriceOf(const GameData& data, const GameData::Row& row);

ENUM(Lack, int32_t, None, GameMoney, TP, FamilyItem, Item, GuildSymbol);
struct Paid {
  Lack Missing{};                                                                        // then nothing was taken
  Seq<WebGameService::Contracts::Models::Persistency::DbFamilyItem> FamilyItems{empty};  // what is left of them
  Dict<uint64_t, int32_t> UpdatedItems{empty};                                           // and of the player's stacks
  Seq<uint64_t> RemovedItems{empty};
  Ref<WebGameService::Contracts::Models::Persistency::FamilyBuffData> FreeBy{};  // the buff that paid for it, as it is now

  explicit operator bool() const { return Missing == Lack::None; }
};

// The first part of the price that the family can't pay.
Lack LackOf(Account& account, const Price& price);
Paid Pay(Account& account, const Price& price);
// So many of what the row sells. A buff that the row names pays for one a day.
Paid PayFor(Account& account, const GameData& data, const GameData::Row& row, int64_t count = 1);

// They return false if there isn't enough.
bool Pay(Account& account, int64_t gameMoney);
bool PayCash(Account& account, int64_t price, bool isOnlyPaid = false);  // first with those TP that were a gift
// Money, and the materials that the player has chosen: as many as the row asks for of what it names in "CostItemSet" and
// "FixedCostItemSet", and nothing else.
Paid PayUpgrade(Account& account, const GameData& data, const GameData::Row& row, const Dict<uint64_t, int32_t>& materials,
                int64_t gameMoney);

}  // namespace LocalServices
