// What rows promise, and how a family gets it, whatever its kind: a giver reads its row, has the server give the goods, and fills its
// answer from the record of what came.
#pragma once

#include "base/Enum.h"
#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

// Up to family buffs they are the tables whose rows are given, then properties of the family by their names, then amounts.
ENUM(GoodsKind, int32_t, Item, FamilyItem, Furniture, CraftCategory, Unlock, CharacterTitle, Fellow, Vidaru, Companion, FamilyBuff,
     FamilyProperty, GameMoney, TP, BonusTP, FamilyPoint, RestPoint, Exp, JobExp);

// Rows also call recipes and costumes by these names.
bool ReadKind(std::string_view name, GoodsKind& kind);

struct Good {
  GoodsKind Kind{};
  int32_t ClassId{};   // of the kind's table
  int64_t Count = 1;   // months of a family buff, the value of a property
  std::string Name{};  // of a property
};
struct Goods : std::vector<Good> {
  using vector::vector;
  Goods& operator+=(const Goods& more);
  // So many times as much; nothing at all for fewer than one.
  Goods& operator*=(int64_t times);
};

// The readers tell in the log, with the row, of names that no table has, and leave them out.
// All columns that mean the same in each row: "RewardItem", "RewardFamilyItems", "RewardGameMoney", "RewardCraft" and so on.
Goods RewardsOf(const GameData& data, const GameData::Row& row);
// One column: "{Sword:2,Shield}".
Goods GoodsIn(const GameData& data, const GameData::Row& row, std::string_view column, GoodsKind kind);
// "RewardType", "RewardClassName", which may be a list, and "RewardCount".
Goods TypedRewardOf(const GameData& data, const GameData::Row& row);
// The recipes that are won so, as the crafting screen says: by "Type" and "Value" of their rows, such as "Quest" and its name.
Goods RecipesOf(const GameData& data, std::string_view type, std::string_view value);
// One thing of that table, as shops name them; of a package what is in it.
Goods ThingsOf(const GameData& data, std::string_view table, int32_t classId);
// What is in a package: "BundleTypeList" and "BundleList", and its "Buff".
Goods BundleOf(const GameData& data, const GameData::Row& package);
// The form in which mails are stored. What mails can't carry is left out.
Goods GoodsOfMail(const GameData& data, std::string_view attachments);
Str Attachments(const Goods& goods);

// Whether any of it would come: what a family has only once, such as a recipe or a companion, it can't get again.
bool Brings(Account& account, const GameData& data, const Goods& goods);

// What has come, in the forms of the answers. What the family has now of money and points, its account says.
struct Given {
  Seq<WebGameService::Contracts::Models::Persistency::DbItemObject> CreatedItems{empty}, UpdatedItems{empty};
  Seq<WebGameService::Contracts::Models::Persistency::DbFamilyItem> FamilyItems{empty};  // as many as there are now
  Dict<int32_t, int32_t> ItemCounts{empty}, FamilyItemCounts{empty};                     // as many as have come, by class ids
  Seq<WebGameService::Contracts::FellowData> Fellows{empty};
  Seq<WebGameService::Contracts::Models::Persistency::DbFamilyVidaru> Vidarus{empty};
  Seq<WebGameService::Contracts::Models::Persistency::DbCompanionInfo> Companions{empty};
  Seq<WebGameService::Contracts::BarrackFurniture> Furniture{empty};
  Seq<WebGameService::Contracts::Models::Persistency::FamilyBuffData> FamilyBuffs{empty};
  Seq<int32_t> Recipes{empty}, Unlocks{empty}, Titles{empty};  // also recipes that items teach
  int32_t GameMoney{}, TP{}, BonusTP{}, FamilyPoint{}, RestPoint{}, Exp{}, JobExp{};

  // Of the updated items, as many answers want them: by their ids.
  Dict<uint64_t, int32_t> UpdatedCounts() const;
};

// A copy of the family's cash, for an answer.
Ref<ServiceCommon::CashSimpleInfo> CashOf(const Account& account);

}  // namespace LocalServices
