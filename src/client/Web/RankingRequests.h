// Rankings: daily, of high scores and of a period; each as a list and as the player's own entry. The answers come as the
// service gives them, refusals too.
#pragma once

#include "client/Web/WebCall.h"
#include "services/WebGameService/Dungeon.h"
#include "services/WebGameService/Ranking.h"

namespace ClientLib {

namespace Events {

// Error is value-initialised, so arguments without a set reason hold the enum's zero value.
struct FailedGetRankArgs {
  ENUM(EErrorCode, int32_t, UNKNOWN, NOT_FOUND, INVALID_SEASON);
  EErrorCode Error{};
};
struct FailedReqRankRewardArgs {
  ENUM(EErrorCode, int32_t, UNKNOWN, DUPLICATE, FAIL_TO_SEND_MAIL, NOT_ALLOWED);
  EErrorCode Error{};
};

}  // namespace Events

inline namespace Extensions {
// Both namespaces are inline, so code in ClientLib calls these functions without naming either of
// them.
inline namespace RankingRequests {

namespace Contracts = WebGameService::Contracts;
using Contracts::Models::Response::RankInfoListResponse;
using Contracts::Models::Response::RankInfoResponse;

// The rank is the second argument here but the last field of the request. Both it and contentsId
// are int32_t, so swapping them in the braces would still compile and ask for the wrong list. The
// other two lists follow the same order.
inline Promise<RankInfoListResponse> WebReqGetDailyRankInfoList(Client& client, int32_t rank, int32_t contentsId, const Str& subKey) {
  return WebCall(client, Contracts::GetDailyRankDataList{contentsId, subKey, rank});
}
inline Promise<RankInfoListResponse> WebReqGetHighScoreRankInfoList(Client& client, int32_t rank, int32_t contentsId, const Str& subKey) {
  return WebCall(client, Contracts::GetHighScoreRankDataList{contentsId, subKey, rank});
}
inline Promise<RankInfoListResponse> WebReqGetPeriodRankInfoList(Client& client, int32_t rank, int32_t contentsId, const Str& subKey) {
  return WebCall(client, Contracts::GetPeriodRankDataList{contentsId, subKey, rank});
}
// The player's own entry needs no rank: the request carries only the content and the sub key, and
// the access token that WebCall insists on stands for the player.
inline Promise<RankInfoResponse> WebReqGetDailyRankInfo(Client& client, int32_t contentsId, const Str& subKey) {
  return WebCall(client, Contracts::GetMyDailyRankData{contentsId, subKey});
}
inline Promise<RankInfoResponse> WebReqGetHighScoreRankInfo(Client& client, int32_t contentsId, const Str& subKey) {
  return WebCall(client, Contracts::GetMyHighScoreRankData{contentsId, subKey});
}
inline Promise<RankInfoResponse> WebReqGetPeriodRankInfo(Client& client, int32_t contentsId, const Str& subKey) {
  return WebCall(client, Contracts::GetMyPeriodRankData{contentsId, subKey});
}
inline Promise<Contracts::Models::Response::RankRewardInfoListResponse> WebReqGetRankingRewardInfos(Client& client) {
  return WebCall(client, Contracts::GetMyRankingRewardInfos{});
}
// Asks for one content's rewards, while WebReqGetRankingRewardInfos takes no content at all.
inline Promise<Contracts::Models::Response::RankingRewardListResponse> WebReqGetRankRewards(Client& client, int32_t contentsId) {
  return WebCall(client, Contracts::ReqRankReward{contentsId});
}
// The promise gives a bare number, not a response record, so there is no result field to check; a
// failed request shows only as a rejection.
inline Promise<int32_t> WebReqGetHighScorePoint(Client& client) { return WebCall(client, Contracts::GetHighScorePoint{}); }

}  // namespace RankingRequests
}  // namespace Extensions
}  // namespace ClientLib
