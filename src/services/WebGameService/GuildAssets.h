// A guild's level, funds, attendance, buffs and shops.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Outcome of the guild-asset update inside a guild operation.
struct GuildAssetSetResponse {
  ENUM(ErrorCode, int32_t, FAILED, OK, NOT_FOUND_PLAYER, NOT_FOUND_FAMILY, NOT_FOUND_GUILD, SEVER_N_DB_NOT_DISCORD_CLAC,
       NOT_ENOUGH_HONOR_POINT, NOT_ENOUGH_GUILD_SYMBOL);
  ErrorCode Error{};
  FIELDS(Error)
};

struct GuildLevelUpResponse {
  ENUM(ErrorCode, int32_t, FAILED, OK, ALREADY_MAX_LEVEL, NOT_MASTER, NOT_FOUND_IES_DATA, NOT_ENOUGH_GAME_MONEY, NOT_ENOUGH_HONOR_POINT,
       FAILED_LEVEL_UP, FAILED_UPDATE_HONOR_POINT);
  ErrorCode Error{};
  Ref<GuildAssetSetResponse> DBError = Ref<GuildAssetSetResponse>::New();
  int32_t CurrentLevel{};
  int32_t CurrentGuildGameMoney{};  // guild funds after the cost
  FIELDS(Error, DBError, CurrentLevel, CurrentGuildGameMoney)
};

// Raise the guild level.
struct GuildLevelUp {
  NO_FIELDS
  WEB_ROUTE(PUT, "/guild/master/level", GuildLevelUpResponse)
};

struct GuildAttendanceResponse {
  ENUM(ErrorCode, int32_t, FAILED, OK, NOT_FOUND_GUILD, NOT_FOUND_IES_DATA, FAILED_ATTENDANCE, FAILED_UPDATE_GUILD_SYMBOL,
       JOINED_FIRST_DAY_DOES_NOT_ATTENDANCE, TODAY_ALREADY_ATTENDANCE);
  ErrorCode Error{};
  Ref<GuildAssetSetResponse> DBError = Ref<GuildAssetSetResponse>::New();
  int32_t CurrentFamilyGuildSymbol{};
  FIELDS(Error, DBError, CurrentFamilyGuildSymbol)
};

// Record the daily guild attendance.
struct GuildAttendance {
  NO_FIELDS
  WEB_ROUTE(PUT, "/guild/member/attendance", GuildAttendanceResponse)
};

// Donate money to the guild.
struct GuildMoneyDonation {
  struct Response {
    ENUM(ErrorCode, int32_t, FAILED, OK, NOT_FOUND_GUILD, NOT_FOUND_IES_DATA, MAX_DONATION_OVER, NOT_ENOUGH_GAME_MONEY,
         FAILED_UPDATE_GUILD_ASSET, FAILED_UPDATE_FAMILY_HONOR_POINT, FAILED_UPDATE_PLAYER_GAMEMONEY, FAILED_UPDATE_GUILD_SYMBOL);
    ErrorCode Error{};
    Ref<GuildAssetSetResponse> DBError = Ref<GuildAssetSetResponse>::New();
    int32_t CurrentGuildMoney{}, CurrentFamilyGuildSymbol{}, CurrentCharacterGameMoney{}, CurrentTodayDonationMoney{},
        CurrentAccumulateDonationMoney{};
    FIELDS(Error, DBError, CurrentGuildMoney, CurrentFamilyGuildSymbol, CurrentCharacterGameMoney, CurrentTodayDonationMoney,
           CurrentAccumulateDonationMoney)
  };
  int32_t GuildMoneyDonationAmount{};  // money donated
  FIELDS(GuildMoneyDonationAmount)
  ZONE_ROUTE(PUT, "/guild/member/donation/money", Response)
};

// Load the guild's buffs.
struct GuildBuffLoad {
  struct Response {
    Seq<Models::Persistency::BuffData> BuffList;
    FIELDS(BuffList)
  };
  NO_FIELDS
  ZONE_ROUTE(GET, "/guild/buff/load", Response)
};

namespace Models {

// One guild shop offer.
struct GuildShopGoods {
  Str Category;
  int32_t ClassId{};
  int32_t RepeatRemainTimeSec{};  // seconds until the goods can be bought again
  FIELDS(Category, ClassId, RepeatRemainTimeSec)
};

}  // namespace Models

// Answer to both guild shop loads.
struct GuildShopLoadResponse {
  bool IsEmpty{};  // the shop has no goods
  Seq<Models::GuildShopGoods> LockGoodsList{empty}, UnlockGoodsList{empty};
  FIELDS(IsEmpty, LockGoodsList, UnlockGoodsList)
};

// Load the guild master's shop.
struct GuildMasterShopLoad {
  NO_FIELDS
  WEB_ROUTE(GET, "/guild/master/shop", GuildShopLoadResponse)
};

// Load the guild members' shop.
struct GuildMemberShopLoad {
  NO_FIELDS
  WEB_ROUTE(GET, "/guild/member/shop", GuildShopLoadResponse)
};

namespace Models {

// Kind of guild shop goods.
ENUM(GuildGoodsType, int32_t, Buff, Item);

// A guild buff.
struct GuildBuff {
  Str BuffName, BuffType;
  int32_t BuffLevel{}, LifeTime{};
  FIELDS(BuffName, BuffType, BuffLevel, LifeTime)
};

}  // namespace Models

// Buy from the guild master's shop.
struct GuildMasterShopBuy {
  struct Response {
    ENUM(ErrorCode, int32_t, FAIL, OK, NOT_FOUND_GUILD, NO_PERMISSION, NOT_FOUND_IES_CLASS, SHORTAGE_GUILD_LEVEL, SHORTAGE_GUILD_SYMBOL,
         SHORTAGE_GUILD_MONEY, SHORTAGE_INVENTORY_SLOT, NOT_YET_REPEAT_TIME, FAILED_UPDATE_GUILD_SYMBOL, FAILED_UPDATE_GUILD_ASSET);
    Ref<GuildAssetSetResponse> DBError;
    ErrorCode resultCode{};
    Models::GuildGoodsType GoodsType{};
    Ref<Models::GuildBuff> BuffGoods;
    Ref<Models::Persistency::DbItemObject> ItemGoods;
    int32_t CurrentGuildSymbol{}, CurrentGuildMoney{};
    FIELDS(DBError, resultCode, GoodsType, BuffGoods, ItemGoods, CurrentGuildSymbol, CurrentGuildMoney)
  };
  int32_t GoodsClassId{};
  FIELDS(GoodsClassId)
  WEB_ROUTE(POST, "/guild/master/shop", Response)
};

// Buy from the guild members' shop.
struct GuildMemberShopBuy {
  struct Response {
    ENUM(ErrorCode, int32_t, FAIL, OK, NOT_FOUND_GUILD, NO_PERMISSION, NOT_FOUND_IES_CLASS, SHORTAGE_GUILD_LEVEL, SHORTAGE_GUILD_SYMBOL,
         SHORTAGE_GUILD_MONEY, SHORTAGE_INVENTORY_SLOT, NOT_YET_REPEAT_TIME, FAILED_UPDATE_GUILD_SYMBOL, FAILED_UPDATE_GUILD_ASSET);
    Ref<GuildAssetSetResponse> DBError;
    ErrorCode ResultCode{};
    Models::GuildGoodsType GoodsType{};
    Ref<Models::GuildBuff> BuffGoods;
    Ref<Models::Persistency::DbItemObject> ItemGoods;
    int32_t CurrentGuildSymbol{}, CurrentGuildMoney{};
    FIELDS(DBError, ResultCode, GoodsType, BuffGoods, ItemGoods, CurrentGuildSymbol, CurrentGuildMoney)
  };
  int32_t GoodsClassId{};
  FIELDS(GoodsClassId)
  ZONE_ROUTE(POST, "/guild/member/shop", Response)
};

}  // namespace WebGameService::Contracts
