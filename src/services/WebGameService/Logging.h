// Reports of the zone for the service's logs. The answers are never read.
#pragma once

#include "base/Dict.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Log the appearance of a field boss.
struct FieldBossStart {
  struct Response {
    NO_FIELDS
  };
  Str ActionId;  // for the logs
  Str FieldBossChannelCode;
  int32_t FieldBossZoneId{};
  int32_t FieldBossHandle{};  // handle of the boss object
  int32_t FieldBossId{}, FieldBossLevel{};
  float PosX{}, PosY{};
  FIELDS(ActionId, FieldBossChannelCode, FieldBossZoneId, FieldBossHandle, FieldBossId, FieldBossLevel, PosX, PosY)
  ZONE_ROUTE(PUT, "/log/fielboss/start", void)
};

// Log the end of a field boss.
struct FieldBossEnd {
  struct Response {
    NO_FIELDS
  };
  Str ActionId;  // for the logs
  Str FieldBossChannelCode;
  int32_t FieldBossZoneId{}, FieldBossHandle{}, FieldBossId{}, FieldBossLevel{};
  float PosX{}, PosY{};
  int64_t ElapsedTime{};  // time the fight lasted
  int32_t RemainHp{};     // hit points left
  bool Dead{};            // the boss was killed
  FIELDS(ActionId, FieldBossChannelCode, FieldBossZoneId, FieldBossHandle, FieldBossId, FieldBossLevel, PosX, PosY, ElapsedTime, RemainHp,
         Dead)
  ZONE_ROUTE(PUT, "/log/fielboss/end", void)
};

// Log one player's field boss result.
struct FieldBossRecord {
  struct Response {
    NO_FIELDS
  };
  Str ActionId;  // for the logs
  Str FieldBossChannelCode;
  int32_t FieldBossHandle{}, FieldBossId{}, FieldBossLevel{};
  float PosX{}, PosY{};
  int32_t Rank{}, Score{};
  Dict<int32_t, int32_t> RewardItems;  // item class id to count
  FIELDS(ActionId, FieldBossChannelCode, FieldBossHandle, FieldBossId, FieldBossLevel, PosX, PosY, Rank, Score, RewardItems)
  ZONE_ROUTE(PUT, "/log/fielboss/record", void)
};

// Log a new market listing.
struct MarketRegisterLogging {
  struct Response {
    NO_FIELDS
  };
  uint64_t MarketIdx{};
  int32_t Amount{};  // quantity listed
  int32_t Price{}, CurrentGameMoney{}, NextGameMoney{};
  Ref<Models::Persistency::DbItemObject> ItemInfo;
  FIELDS(MarketIdx, Amount, Price, CurrentGameMoney, NextGameMoney, ItemInfo)
  ZONE_ROUTE(PUT, "/log/market/register", void)
};

// Log a market purchase or cancellation.
struct MarketUpdateLogging {
  struct Response {
    NO_FIELDS
  };
  Str Action;  // what happened to the listing
  uint64_t MarketIdx{}, SellerIdx{};
  int32_t Amount{}, CurrentGameMoney{}, NextGameMoney{};
  uint64_t ItemGuid{}, MailIdx{};
  FIELDS(Action, MarketIdx, SellerIdx, Amount, CurrentGameMoney, NextGameMoney, ItemGuid, MailIdx)
  ZONE_ROUTE(PUT, "log/market/update", void)
};

// Log the settlement of market sales.
struct MarketCalculateLogging {
  // One settled sale.
  struct Calculate {
    int32_t NextGameMoney{};  // money after this sale
    uint64_t CalculateGuid{}, MarketGuid{}, ItemGuid{};
    int32_t ItemId{}, SellCount{};
    uint64_t BuyerGuid{};
    FIELDS(NextGameMoney, CalculateGuid, MarketGuid, ItemGuid, ItemId, SellCount, BuyerGuid)
  };
  struct Response {
    NO_FIELDS
  };
  int32_t CurrentGameMoney{};  // money before the settlement
  Seq<Calculate> Calculates;
  FIELDS(CurrentGameMoney, Calculates)
  ZONE_ROUTE(PUT, "/log/market/calculate", void)
};

// Log expired market listings.
struct MarketExpireLogging {
  // One expired listing.
  struct Market {
    uint64_t MarketIdx{}, ItemIdx{}, MailIdx{};
    FIELDS(MarketIdx, ItemIdx, MailIdx)
  };
  struct Response {
    NO_FIELDS
  };
  Seq<Market> Markets;
  FIELDS(Markets)
  ZONE_ROUTE(PUT, "/log/market/expire", void)
};

// Log the character's death.
struct PlayerDeadLogging {
  struct Response {
    NO_FIELDS
  };
  int32_t DungeonId{};
  Str Killer;  // name of the killer
  float X{}, Y{};
  FIELDS(DungeonId, Killer, X, Y)
  ZONE_ROUTE(PUT, "/log/player/dead", void)
};

// Log the character's resurrection.
struct PlayerResurrectionLogging {
  struct Response {
    NO_FIELDS
  };
  Str ReviveType;  // kind of resurrection
  float PosX{}, PosY{};
  int32_t CurrentSoulCrystalCount{};  // resurrection items left
  FIELDS(ReviveType, PosX, PosY, CurrentSoulCrystalCount)
  ZONE_ROUTE(PUT, "/log/player/resurrection", void)
};

// Log a failed quest.
struct QuestFailLogging {
  struct Response {
    NO_FIELDS
  };
  Str QuestName;
  FIELDS(QuestName)
  ZONE_ROUTE(PUT, "/log/quest/fail", void)
};

}  // namespace WebGameService::Contracts
