// The family's, the characters' and the market's mail boxes.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Load all three mail boxes.
struct LoadMail {
  struct Response {
    Seq<ServiceCommon::Util::MailInfo> FamilyMailList{empty}, CharacterMailList{empty}, MarketMailList{empty};
    FIELDS(FamilyMailList, CharacterMailList, MarketMailList)
  };
  NO_FIELDS
  WEB_ROUTE(GET, "/mailbox", Response)
};

namespace Models::Response {

// One mail box.
struct LoadMailResponse {
  Seq<ServiceCommon::Util::MailInfo> MailList{empty};
  FIELDS(MailList)
};

}  // namespace Models::Response

// Load a character's mail box.
struct CharacterMailGet {
  uint64_t CharGuid{};
  FIELDS(CharGuid)
  WEB_ROUTE(GET, "/mailbox/character", Models::Response::LoadMailResponse)
};

// Receive character mails (their attachments).
struct CharacterMailRecv {
  struct Response {
    ENUM(ResultCode, int32_t, Retry, Ok, FailRecvMail);
    Dict<uint64_t, ResultCode> MailGuid{empty};  // outcome per mail guid
    Seq<Models::Persistency::DbItemObject> RecvItems{empty};
    FIELDS(MailGuid, RecvItems)
  };
  Seq<uint64_t> MailGuidList;  // mails to receive
  FIELDS(MailGuidList)
  ZONE_ROUTE(POST, "/mailbox/character", Response)
};

// Load the family's mail box.
struct FamilyMailGet {
  NO_FIELDS
  WEB_ROUTE(GET, "/mailbox/family", Models::Response::LoadMailResponse)
};

// Receive family mails.
struct FamilyMailRecv {
  struct Response {
    ENUM(ResultCode, int32_t, Retry, Ok, FailRecvMail, OverCount);
    Dict<uint64_t, ResultCode> MailGuidList{empty};  // outcome per mail guid
    Seq<Models::Persistency::DbItemObject> RecvItems{empty};
    Dict<int32_t, int32_t> UpdateFamilyItems{empty};  // family item class id to count after receiving
    Dict<int32_t, int32_t> RecvFamilyItems{empty};    // family item class id to count received
    int32_t AddedFamilyPoint{}, CurrentFamilyPoint{};
    Seq<int32_t> AddUnlocks;
    int32_t AddedGameMoney{}, CurrentGameMoney{}, AddedBonusTp{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<int32_t> ReceivedRecipeId{empty};  // recipe ids received
    int32_t FurnitureReward{};
    FIELDS(MailGuidList, RecvItems, UpdateFamilyItems, RecvFamilyItems, AddedFamilyPoint, CurrentFamilyPoint, AddUnlocks, AddedGameMoney,
           CurrentGameMoney, AddedBonusTp, CurrentCash, ReceivedRecipeId, FurnitureReward)
  };
  uint64_t RecvOtherCharGuid{};  // character that receives the attachments
  Seq<uint64_t> MailGuidList;    // mails to receive
  FIELDS(RecvOtherCharGuid, MailGuidList)
  ZONE_ROUTE(POST, "/mailbox/family", Response)
};

// Load the market mail box.
struct MarketMailLoad {
  NO_FIELDS
  WEB_ROUTE(GET, "/mailbox/market", Models::Response::LoadMailResponse)
};

// Receive market mails.
struct MarketMailRecv {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok);
    Dict<uint64_t, ErrorCode> Error;  // outcome per mail guid
    Seq<Models::Persistency::DbItemObject> CreatedItems;
    FIELDS(Error, CreatedItems)
  };
  uint64_t CharacterGuid{};  // character that receives the attachments
  Seq<uint64_t> MailGuids;
  FIELDS(CharacterGuid, MailGuids)
  ZONE_ROUTE(POST, "/mailbox/market", Response)
};

namespace Models {

// A condition of a mass reward or ban (service administration).
struct DbMassGiveCondition {
  int32_t ConditionId{};
  Str AttachString;
  int32_t ActionType{};
  Str ActionData;
  FIELDS(ConditionId, AttachString, ActionType, ActionData)
};

// Mail of a mass reward (service administration).
struct DbMassGiveMailActionData {
  Str MailText;
  int32_t MailHours{};
  FIELDS(MailText, MailHours)
};

// A mass ban (service administration).
struct DbMassBanActionData {
  Str BanText;
  DateTime BanEndDate;
  FIELDS(BanText, BanEndDate)
};

// A target of a mass action (service administration).
struct DbMassGiveTarget {
  int32_t ConditionIdx{};
  uint64_t AccountIdx{}, CharIdx{};
  FIELDS(ConditionIdx, AccountIdx, CharIdx)
};

}  // namespace Models

}  // namespace WebGameService::Contracts
