// Records that several services answer or are sent.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ServiceCommon {

// A family's balances after a purchase: paid and free cash. See FamilyCash.h.
struct CashSimpleInfo {
  int32_t TP{}, BonusTP{};
  FIELDS(TP, BonusTP)
};

// The account as the publisher's platform gives it at login; the game's login sends it on.
struct WYQAccountInfo {
  Str wyqToken;
  uint64_t wyqsn{};
  Str name, pictureUrl, subId, memType, countryCode, languageCode, serviceId, wyqaCode;
  FIELDS(wyqToken, wyqsn, name, pictureUrl, subId, memType, countryCode, languageCode, serviceId, wyqaCode)
};

// The operations on a listing on the market.
ENUM(EMarketServiceAction, int32_t, buyAll, buySome, cancel);

ENUM(ServiceResponseCode, int32_t, OK, SERVICE_DOWN, SERVICE_ABORT, SERVICE_TIME_OUT, SERVICE_INTERNAL_ERROR, SERVICE_UNAVAILABLE,
     SERVICE_NOT_DEFINE_ERROR);

// Data is what the service answered, as JSON.
struct AuthServiceBaseResponse {
  bool IsSuccess{};
  Str Data;
  ServiceResponseCode ResponseCode{};
  FIELDS(IsSuccess, Data, ResponseCode)
};

// Answers of the battleground service.
struct PVPTeamJoinResponse {
  ENUM(Result, int32_t, RETRY, OK, ALREADY_JOIN_TEAM, NOT_YET_REGIST, CLOSED_SEASON);
  Result result{};
  ServiceResponseCode ResponseCode{};
  FIELDS(result, ResponseCode)
};

struct PVPTeamOutResponse {
  ENUM(Result, int32_t, RETRY, OK, NOT_FOUND_TEAM, CLOSED_SEASON);
  Result result{};
  ServiceResponseCode ResponseCode{};
  FIELDS(result, ResponseCode)
};

struct PVPTeamMemberChangeResponse {
  ENUM(Result, int32_t, RETRY, NOT_FOUND_FAMILY, OK);
  Result result{};
  ServiceResponseCode ResponseCode{};
  FIELDS(result, ResponseCode)
};

struct PVPRewardSetResponse {
  ENUM(ErrorCode, int32_t, FAIL, OK, NOT_FOUND_FAMILY, UNDER_CONDITION, INVALID_CLASS_ID, ALREADY_RECV);
  ErrorCode errorCode{};
  ServiceResponseCode ResponseCode{};
  FIELDS(errorCode, ResponseCode)
};

struct PVPTeamRecordResponse {
  int32_t win{}, lose{}, point{};
  bool isReward{};
  int32_t winStreak{}, nTier{};
  bool isFilled{};
  ServiceResponseCode ResponseCode{};
  FIELDS(win, lose, point, isReward, winStreak, nTier, isFilled, ResponseCode)
};

struct PVPPropertyGetResponse {
  Seq<Str> pvpProps{empty};
  ServiceResponseCode ResponseCode{};
  FIELDS(pvpProps, ResponseCode)
};

}  // namespace ServiceCommon
