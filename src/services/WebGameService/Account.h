// Logins, the session, and the addresses that belong to them.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Common part of the four login requests.
struct AccountRequest {
  Str WorldName, Language, OsVersion, OsType;
  FIELDS(WorldName, Language, OsVersion, OsType)
};

// Common part of the two logins with the publisher's account record.
struct AccountRequestLumo : AccountRequest {
  Ref<ServiceCommon::WYQAccountInfo> WyqAccountInfo;
  Str AppVer, MarketId, Adid;
  int64_t CorvaneSN{};  // the publisher's member serial
  FIELDS_OF(AccountRequest, WyqAccountInfo, AppVer, MarketId, Adid, CorvaneSN)
};

// Answer to all four logins.
struct AccountLoginResponse {
  ENUM(ErrorCode, int32_t, None, InvalidWyqToken, InvalidAppVersion, CreateFailed, SessionInvalid, AccountNotFound, AccountBlocked,
       AccountLoginFailed, BadWorldName, InvalidWaitQToken, InvalidAccessToken, AccountCreated, LumoRequestFail);
  Str AccessToken;
  ErrorCode Error{};
  Str BanReasonText;  // with AccountBlocked
  int32_t BanDays{};  // with AccountBlocked
  Str MarketUrl;      // base address of the market service
  Str ChattingUrl;    // chat service address, host and port joined by ":"
  FIELDS(AccessToken, Error, BanReasonText, BanDays, MarketUrl, ChattingUrl)
};

// Log in by account name.
struct AccountLogin : AccountRequest {
  Str AccountName;
  Str WaitQueueToken;  // from the login wait queue
  FIELDS_OF(AccountRequest, AccountName, WaitQueueToken)
  WEB_ROUTE(PUT, "/account", AccountLoginResponse)
};

// Log in with the publisher's account record.
struct AccountLoginLumo : AccountRequestLumo {
  Str WaitQueueToken;  // from the login wait queue
  FIELDS_OF(AccountRequestLumo, WaitQueueToken)
  WEB_ROUTE(PUT, "/account/lumo", AccountLoginResponse)
};

// Log in again by account name with the previous access token.
struct AccountReLogin : AccountRequest {
  Str AccountName, AccessToken;
  FIELDS_OF(AccountRequest, AccountName, AccessToken)
  WEB_ROUTE(PUT, "/account/re", AccountLoginResponse)
};

// Log in again with the publisher's account record and the previous access token.
struct AccountReLoginLumo : AccountRequestLumo {
  Str AccessToken;
  FIELDS_OF(AccountRequestLumo, AccessToken)
  WEB_ROUTE(PUT, "/account/re/lumo", AccountLoginResponse)
};

// End the session of the current access token.
struct AccountLogout {
  NO_FIELDS
  WEB_ROUTE(POST, "/account/logout", void)
};

// Ask for the matching service's address.
struct GetMatchingServer {
  struct Response {
    bool IsOpened{};  // the matching service is available
    Str Ip;
    int32_t Port{};
    FIELDS(IsOpened, Ip, Port)
  };
  NO_FIELDS
  WEB_ROUTE(GET, "/account/matchingserver", Response)
};

namespace Models {

// Kind of session event.
ENUM(UserEvent, int32_t, NONE, GUILD_JOIN_ACCEPTED, GUILD_JOIN_REJECTED, GUILD_JOIN_REQUETED, GUILD_MEMBER_DISMISSED, GUILD_MEMBER_CHANGE,
     GUILD_ADD_BUFF, NOTICE, NOTICE_MAIL, LAST);

// One pending session event.
struct UserEventData {
  UserEvent Event{};
  Str ExtraData;  // what it holds depends on the event
  FIELDS(Event, ExtraData)
};

}  // namespace Models

// Poll the session for pending events.
struct AccountSessionPooling {
  struct Response {
    Seq<Models::UserEventData> UserEvents;
    FIELDS(UserEvents)
  };
  Str NoticeKey;
  bool UtcTime{};  // the client never sets it, so it is sent as "False"
  FIELDS(NoticeKey, UtcTime)
  WEB_ROUTE(GET, "/account/session", Response)
};

// Add an event to another family's session.
struct AccountSessionEventAdd {
  Str FamilyName;
  Ref<Models::UserEventData> EventFlag;
  FIELDS(FamilyName, EventFlag)
  WEB_ROUTE(POST, "/account/session", void)
};

}  // namespace WebGameService::Contracts
