// The family as the client loads it at login.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/GuildInfo.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

namespace Models {

// The family's guild-related assets.
struct FamilyAsset {
  int32_t GuildSymbol{};  // guild symbol currency
  DateTime LastMoneyDonationTime;
  int64_t TodayDonationMoneyAmount{};  // money donated on the server's current day
  int64_t AccumulateDonationMoney{};
  FIELDS(GuildSymbol, LastMoneyDonationTime, TodayDonationMoneyAmount, AccumulateDonationMoney)
};

// One blocked family.
struct BlockData {
  Str FamilyName;
  int32_t FamilyPoint{};  // the blocked family's level, as the client gives it when blocking
  FIELDS(FamilyName, FamilyPoint)
};

// One battle pass with its completed steps.
struct BattlePass {
  ENUM(EScope, int32_t, Family, Character);
  EScope Scope{};
  uint64_t CharacaterGuid{};  // the character for a character-scope pass
  int32_t Id{};
  Seq<int32_t> CompletedList{empty};  // completed step ids
  FIELDS(Scope, CharacaterGuid, Id, CompletedList)
};

}  // namespace Models

// The whole family as loaded at login.
struct FamilyLoadResponse {
  Str AccountName;
  uint64_t Guid{};
  Str FamilyName;
  uint64_t FamilyPoint{};
  Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
  int32_t MaxCharSlot{}, RestPoint{};
  Dict<Str, int32_t> Props{empty};  // family properties by name
  Seq<Models::Persistency::SimplePcLoadInfo> Characters{empty};
  Models::GuildInfo Guild;
  Ref<Models::FamilyRepresentChar> RepresentChar = Ref<Models::FamilyRepresentChar>::New();
  Ref<Models::FamilyAsset> Asset = Ref<Models::FamilyAsset>::New();
  Dict<int32_t, int32_t> Items{empty};  // family items: class id to count
  Seq<FellowData> Fellows{empty};
  Seq<Models::Persistency::DbFamilyVidaru> Vidarus{empty};
  Seq<Models::Persistency::DbFamilyDungeonFee> DungeonFees{empty};
  Seq<int32_t> Unlocks{empty};  // ids of unlocked contents
  Seq<BarrackFurniture> Furniture{empty};
  Dict<int32_t, int32_t> FurnitureShopPurchaseCounts{empty};  // furniture package id to purchases made
  Seq<Contracts::BarrackPartnerBatch> BarrackPartnerBatch{empty};
  Dict<int32_t, int32_t> QuestWiki{empty};  // quest-wiki entries: id to value
  Seq<Models::Persistency::DbItemObject> FamilyStorage{empty};
  Dict<int32_t, uint64_t> FamilyStorageDisplaySlots{empty};  // display slot index to the displayed storage item guid
  Seq<Models::BlockData> FamilyBlockList{empty};
  Seq<int32_t> Titles{empty};  // owned title ids
  Seq<Models::BattlePass> BattlePassList{empty};
  FIELDS(AccountName, Guid, FamilyName, FamilyPoint, CurrentCash, MaxCharSlot, RestPoint, Props, Characters, Guild, RepresentChar, Asset,
         Items, Fellows, Vidarus, DungeonFees, Unlocks, Furniture, FurnitureShopPurchaseCounts, BarrackPartnerBatch, QuestWiki,
         FamilyStorage, FamilyStorageDisplaySlots, FamilyBlockList, Titles, BattlePassList)
};

// Answer to the family login.
struct FamilyLoginResponse {
  bool IsHad{};  // the account already has a family
  bool IsTodayFirstLogin{};
  Ref<FamilyLoadResponse> Info;
  FIELDS(IsHad, IsTodayFirstLogin, Info)
};

// Log in the account's family.
struct FamilyLogin {
  NO_FIELDS
  WEB_ROUTE(PUT, "/family", FamilyLoginResponse)
};

// Answer to the family creation.
struct FamilyCreateResponse {
  ENUM(ErrorCode, int32_t, Fail, Ok, AlreadyFamily, DuplicateName, InvalidName);
  ErrorCode Error{};
  int32_t NameChecker{};  // result code of the server's name check
  Ref<FamilyLoginResponse> LoginResponse;
  FIELDS(Error, NameChecker, LoginResponse)
};

// Create the family of the logged-in account.
struct FamilyCreate {
  Str FamilyName;
  uint64_t Wyqsn{};
  FIELDS(FamilyName, Wyqsn)
  WEB_ROUTE(POST, "/family", FamilyCreateResponse)
};

// Change the family's representative character.
struct FamilyRepresentCharRequest {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotFoundCharacter, NotFoundFamily, Delete);
    ErrorCode Error{};
    FIELDS(Error)
  };
  uint64_t PrevCharGuid{}, CharGuid{};
  bool IsBarrack{};  // the change is made in the barrack, with no zone connection
  FIELDS(PrevCharGuid, CharGuid, IsBarrack)
  WEB_ROUTE(POST, "/family/character/represent", Response)
};

// Reload the family when the player returns to the barrack.
struct FamilyLoadByReturnBarrack {
  struct Response {
    uint64_t Guid{};
    Dict<Str, int32_t> Props{empty};
    Seq<Models::Persistency::SimplePcLoadInfo> Characters{empty};
    Seq<FellowData> Fellows{empty};
    Seq<Models::Persistency::DbFamilyDungeonFee> DungeonFees{empty};
    Seq<int32_t> Unlocks{empty};
    Seq<BarrackFurniture> Furniture{empty};
    Dict<int32_t, int32_t> FurnitureShopPurchaseCounts{empty}, QuestWiki{empty};
    Seq<Models::Persistency::DbItemObject> FamilyStorage{empty};
    Dict<int32_t, uint64_t> FamilyStorageDisplaySlots{empty};
    FIELDS(Guid, Props, Characters, Fellows, DungeonFees, Unlocks, Furniture, FurnitureShopPurchaseCounts, QuestWiki, FamilyStorage,
           FamilyStorageDisplaySlots)
  };
  NO_FIELDS
  WEB_ROUTE(GET, "/family/client", Response)
};

struct GetOtherFamilyResponse {
  ENUM(ErrorCode, int32_t, Fail, Ok, NotFoundFamily);
  ErrorCode Error{};
  Ref<Models::Persistency::OtherFamilyLoadInfo> LoadInfo;
  FIELDS(Error, LoadInfo)
};

// Load another family's public data.
struct GetOtherFamily {
  Str Name;
  FIELDS(Name)
  WEB_ROUTE(GET, "/family/other", GetOtherFamilyResponse)
};

// Load the family into the in-process zone server.
struct FamilyLoadToZone {
  struct Response {
    Ref<Models::Persistency::FamilyLoadInfo> Info;
    FIELDS(Info)
  };
  NO_FIELDS
  ZONE_ROUTE(GET, "/family/zone", Response)
};

// Set one family property.
struct FamilyPropertyUpdateRequest {
  struct Response {
    bool Success{};
    FIELDS(Success)
  };
  Str Key;
  int32_t Value{};
  FIELDS(Key, Value)
  ZONE_ROUTE(POST, "/family/property", Response)
};

// Block a family.
struct Block {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, AlreadyMax, Duplicate);
    ErrorCode Error{};
    FIELDS(Error)
  };
  Str Name;
  FIELDS(Name)
  WEB_ROUTE(POST, "/family/block", Response)
};

// Lift a block.
struct Unblock {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok);
    ErrorCode Error{};
    FIELDS(Error)
  };
  Str Name;
  FIELDS(Name)
  WEB_ROUTE(POST, "/family/unblock", Response)
};

}  // namespace WebGameService::Contracts
