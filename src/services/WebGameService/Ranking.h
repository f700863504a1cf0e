// Rankings and their rewards.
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

namespace Models {

// One ranking entry.
struct RankInfo {
  int32_t Rank{};
  uint64_t FamilyIdx{};
  Str SubKey, FamilyName;
  int32_t Point{};
  Str CharName;
  int32_t JobId{};
  bool IsRewarded{};  // the reward was taken
  DateTime UpdateTime;
  FIELDS(Rank, FamilyIdx, SubKey, FamilyName, Point, CharName, JobId, IsRewarded, UpdateTime)
};

}  // namespace Models

namespace Models::Response {

// A ranking page.
struct RankInfoListResponse {
  ENUM(ErrorCode, int32_t, Unknown, Ok, NotFound, UnknownSeasonData);
  ErrorCode Error{};
  Seq<RankInfo> RankingData;
  FIELDS(Error, RankingData)
};

// The family's ranking entry.
struct RankInfoResponse {
  ENUM(ErrorCode, int32_t, Unknown, Ok, NotFound, UnknownSeasonData);
  ErrorCode Error{};
  Ref<RankInfo> RankingInfo;
  int32_t SeasonIdx{};
  FIELDS(Error, RankingInfo, SeasonIdx)
};

}  // namespace Models::Response

// Load a page of the daily ranking.
struct GetDailyRankDataList {
  int32_t ContentsId{};  // ranked content id
  Str SubKey = "Default";
  int32_t Rank{};  // rank the page starts from
  FIELDS(ContentsId, SubKey, Rank)
  WEB_ROUTE(GET, "/rank/daily", Models::Response::RankInfoListResponse)
};

// Load the family's daily ranking entry.
struct GetMyDailyRankData {
  int32_t ContentsId{};
  Str SubKey = "Default";
  FIELDS(ContentsId, SubKey)
  WEB_ROUTE(GET, "/rank/daily/my", Models::Response::RankInfoResponse)
};

// Load a page of the high-score ranking.
struct GetHighScoreRankDataList {
  int32_t ContentsId{};
  Str SubKey = "Default";
  int32_t Rank{};  // rank the page starts from
  FIELDS(ContentsId, SubKey, Rank)
  WEB_ROUTE(GET, "/rank/highscore", Models::Response::RankInfoListResponse)
};

// Load the family's high-score ranking entry.
struct GetMyHighScoreRankData {
  int32_t ContentsId{};
  Str SubKey = "Default";
  FIELDS(ContentsId, SubKey)
  WEB_ROUTE(GET, "/rank/highscore/my", Models::Response::RankInfoResponse)
};

// Load a page of the season ranking.
struct GetPeriodRankDataList {
  int32_t ContentsId{};
  Str SubKey = "Default";
  int32_t Rank{};  // rank the page starts from
  FIELDS(ContentsId, SubKey, Rank)
  WEB_ROUTE(GET, "/rank/period", Models::Response::RankInfoListResponse)
};

// Load the family's season ranking entry.
struct GetMyPeriodRankData {
  int32_t ContentsId{};
  Str SubKey = "Default";
  FIELDS(ContentsId, SubKey)
  WEB_ROUTE(GET, "/rank/period/my", Models::Response::RankInfoResponse)
};

namespace Models {

// Kind of ranking.
ENUM(RankingEventType, int32_t, Period, Daily, HighScore);

}  // namespace Models

namespace Models::Response {

// Answer to the ranking reward request.
struct RankingRewardListResponse {
  ENUM(ErrorCode, int32_t, Unknown, Ok, NotFound, Duplicate, FailToSendMail, NotAllowed, UnknownSeasonData, InvalidXmlData);
  ErrorCode Error{};
  Dict<RankingEventType, uint64_t> RewardedList;
  FIELDS(Error, RewardedList)
};

}  // namespace Models::Response

// Take the ranking rewards of a content.
struct ReqRankReward {
  int32_t ContentsId{};
  FIELDS(ContentsId)
  WEB_ROUTE(PUT, "/rank/ranking/reward", Models::Response::RankingRewardListResponse)
};

namespace Models {

// One ranking reward.
struct RankRewardInfo {
  int32_t ContentsId{};
  RankingEventType Type{};
  int32_t SeasonIdx{}, Rank{};
  uint64_t FamilyIdx{};
  Str FamilyName, CharName;
  int32_t JobId{}, Point{};
  bool IsRewarded{};
  FIELDS(ContentsId, Type, SeasonIdx, Rank, FamilyIdx, FamilyName, CharName, JobId, Point, IsRewarded)
};

}  // namespace Models

namespace Models::Response {

// The family's ranking rewards.
struct RankRewardInfoListResponse {
  ENUM(ErrorCode, int32_t, Unknown, Ok, NotFound, Duplicate, FailToSendMail, NotAllowed);
  ErrorCode Error{};
  Seq<RankRewardInfo> RankingRewardList;
  FIELDS(Error, RankingRewardList)
};

}  // namespace Models::Response

// Load the family's ranking rewards.
struct GetMyRankingRewardInfos {
  NO_FIELDS
  WEB_ROUTE(GET, "/rank/reward", Models::Response::RankRewardInfoListResponse)
};

namespace Models {

// A ranking season.
struct RankSeasonData {
  int32_t ContentsId{}, SeasonIdx{}, Day{};
  DateTime ExpireTime, StartUtcTime;
  FIELDS(ContentsId, SeasonIdx, Day, ExpireTime, StartUtcTime)
};

}  // namespace Models

}  // namespace WebGameService::Contracts
