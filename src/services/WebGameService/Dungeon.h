// Entering dungeons and reporting how they went.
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

// One party member's choices.
struct UserChoice {
  Str FamilyName, CharacterName;
  bool IsHost{};
  bool IsAdditionalReward{};  // chose the extra reward
  bool ReEnter{};
  FIELDS(FamilyName, CharacterName, IsHost, IsAdditionalReward, ReEnter)
};

// The fellow taken into a dungeon.
struct EquipFellow {
  int32_t ClassId{}, Level{}, Rank{};
  FIELDS(ClassId, Level, Rank)
};

// The kupole taken into a dungeon.
struct EquipVidaru {
  int32_t ClassId{}, Level{}, Rank{};
  FIELDS(ClassId, Level, Rank)
};

namespace Models::Dungeon {

// Where the dungeon runs.
ENUM(DungeonServerType, int32_t, Local, SameDaemon, OtherDaemon);

// Why a dungeon ended.
ENUM(DungeonEndType, int32_t, Unknown, NotFoundPlayer, NotEnoughMaxPlayer, SupporterFellowDead, DefenseTargetDead, TimeOver, EscapeHost,
     Annihilated, Complete, Exit, Escape);

// Kind of dungeon play.
ENUM(DungeonPlayType, int32_t, Normal, ClearTime, ArriveObject, DefenseObject, NoCondition, Raid, SanctumWar);

}  // namespace Models::Dungeon

// Load the family's dungeon entry fees.
struct GetDungeonFee {
  NO_FIELDS
  WEB_ROUTE(GET, "/dungeon/fee", Seq<Models::Persistency::DbFamilyDungeonFee>)
};

// Reset the entry count of a dungeon type for premium currency.
struct DungeonFeeReset {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Ok, NotEnoughTp, NotFoundDungeonType, OverResetCount);
    ResultCode Result{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    FIELDS(Result, CurrentCash)
  };
  int16_t Type{};
  FIELDS(Type)
  ZONE_ROUTE(PUT, "/dungeon/fee/reset", Response)
};

// Check whether the party may enter a dungeon.
struct DungeonEntranceCheck {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotEnoughFee, NotEnoughTicket, NotEnoughLevel, NotSatisfyCondition, NotMatchCharacter,
         NotYetCharacter, NotAvailDate, NotAvailTime, NotAvailDayOfWeek);
    ErrorCode Error{};
    bool IsDungeonCondLock{}, IsQuestCondLock{};
    FIELDS(Error, IsDungeonCondLock, IsQuestCondLock)
  };
  int32_t DungeonId{};
  bool IsHost{};              // the party leader asks
  bool IsAdditionalReward{};  // the extra reward is chosen
  FIELDS(DungeonId, IsHost, IsAdditionalReward)
  WEB_ROUTE(GET, "/dungeon/lobby/check", Response)
};

struct SetRankDungeonCharacterResponse {
  ENUM(ResultCode, int32_t, Unknown, Ok, Duplicate, NotFoundFamily, NotFoundCharacter, NotFoundSeasonData);
  ResultCode Result{};
  FIELDS(Result)
};

// Confirm the character for the ranking dungeon's season.
struct SetRankDungeonCharacter {
  NO_FIELDS
  WEB_ROUTE(PUT, "/dungeon/lobby/clearconfirmation", SetRankDungeonCharacterResponse)
};

// Open a dungeon lobby and get the server that runs it.
struct DungeonCreateStart {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotEnoughFee, NotEnoughTicket, NotEnoughLevel, NotSatisfyCondition, NotMatchCharacter,
         NotYetCharacter, NotAvailDate, NotAvailTime, NotAvailDayOfWeek);
    ErrorCode Error{};
    Models::Dungeon::DungeonServerType MoveType{};  // where the dungeon runs
    Str Ip;
    int32_t Port{};
    Str ChannelCode;  // channel code of the dungeon
    bool IsDungeonCondLock{}, IsQuestCondLock{};
    FIELDS(Error, MoveType, Ip, Port, ChannelCode, IsDungeonCondLock, IsQuestCondLock)
  };
  int32_t DungeonId{};
  bool IsHost{}, IsAdditionalReward{};
  Seq<UserChoice> UserChoices{empty};
  FIELDS(DungeonId, IsHost, IsAdditionalReward, UserChoices)
  ZONE_ROUTE(POST, "/dungeon/lobby/start", Response)
};

// Report the start of a regular dungeon.
struct RegularlyDungeonStart {
  struct Response {
    bool Success{};
    FIELDS(Success)
  };
  int32_t DungeonType{}, DungeonClassId{};
  bool IsHost{}, IsAdditionalReward{}, ReEnter{};
  Seq<UserChoice> UserChoices{empty};
  Ref<Contracts::EquipFellow> EquipFellow;
  Ref<Contracts::EquipVidaru> EquipVidaru;
  FIELDS(DungeonType, DungeonClassId, IsHost, IsAdditionalReward, ReEnter, UserChoices, EquipFellow, EquipVidaru)
  ZONE_ROUTE(POST, "/dungeon/regularlydungeon", Response)
};

// Report the clear of a regular dungeon and take its rewards.
struct RegularlyDungeonEnd {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundDungeon, NotEnoughDungeonFee, NotEnoughEntranceTicket);
    ResultCode Result{};
    bool FirstClear{};                       // first clear of the dungeon
    Dict<Str, int32_t> RewardItemNameCount;  // item class name to count rewarded
    Dict<Str, int32_t> HostItemNameCount;    // item class name to count, for the host
    Seq<Models::Persistency::DbItemObject> CreatedItemList, UpdatedItemList;
    Seq<Models::Persistency::DbFamilyItem> UpdatedFamilyItems;
    int32_t CurrentGameMoney{}, RewardGameMoney{};
    int64_t CurrentCharExp{};
    int32_t RewardCharExp{}, CurrentJobExp{}, RewardJobExp{}, UsedFee{};
    FIELDS(Result, FirstClear, RewardItemNameCount, HostItemNameCount, CreatedItemList, UpdatedItemList, UpdatedFamilyItems,
           CurrentGameMoney, RewardGameMoney, CurrentCharExp, RewardCharExp, CurrentJobExp, RewardJobExp, UsedFee)
  };
  int32_t DungeonType{}, DungeonClassId{};
  double PlayTime{};  // seconds played
  int8_t Achieve{}, Result{};
  int32_t RewardRank{};
  bool NeedLearnCraft{};  // rewards may teach recipes
  int32_t OverAllPoint{};
  DateTime StartTime;
  Seq<UserChoice> UserChoices{empty};
  Ref<Contracts::EquipFellow> EquipFellow;
  Ref<Contracts::EquipVidaru> EquipVidaru;
  FIELDS(DungeonType, DungeonClassId, PlayTime, Achieve, Result, RewardRank, NeedLearnCraft, OverAllPoint, StartTime, UserChoices,
         EquipFellow, EquipVidaru)
  ZONE_ROUTE(PUT, "/dungeon/regularlydungeon", Response)
};

// Report the failure of a regular dungeon.
struct RegularlyDungeonFail {
  struct Response {
    bool Success{};
    FIELDS(Success)
  };
  int32_t DungeonEntranceId{}, DungeonType{}, OverAllPoint{};
  DateTime StartTime;
  double PlayTime{};  // seconds played
  Seq<UserChoice> UserChoices{empty};
  Models::Dungeon::DungeonEndType EndType{};
  Ref<Contracts::EquipFellow> EquipFellow;
  Ref<Contracts::EquipVidaru> EquipVidaru;
  FIELDS(DungeonEntranceId, DungeonType, OverAllPoint, StartTime, PlayTime, UserChoices, EndType, EquipFellow, EquipVidaru)
  ZONE_ROUTE(PUT, "/dungeon/regularlydungeon/fail", Response)
};

// Report the start of a ranking dungeon.
struct RankingDungeonStart {
  struct Response {
    bool Success{};
    int32_t SeasonIndex{};
    FIELDS(Success, SeasonIndex)
  };
  int32_t DungeonType{}, DungeonClassId{};
  bool ReEnter{};
  Ref<Contracts::EquipFellow> EquipFellow;
  Ref<Contracts::EquipVidaru> EquipVidaru;
  FIELDS(DungeonType, DungeonClassId, ReEnter, EquipFellow, EquipVidaru)
  ZONE_ROUTE(POST, "/dungeon/rankingdungeon", Response)
};

// Report the end of a ranking dungeon and take its rewards.
struct RankingDungeonEnd {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundDungeon, NotEnoughEntranceTicket, NotFoundRankCharacter);
    ResultCode Result{};
    bool FirstClear{};                       // first clear of the dungeon
    Dict<Str, int32_t> RewardItemNameCount;  // item class name to count rewarded
    Dict<Str, int32_t> HostItemNameCount;    // item class name to count, for the host
    Seq<Models::Persistency::DbItemObject> CreatedItemList, UpdatedItemList;
    Seq<Models::Persistency::DbFamilyItem> UpdatedFamilyItems;
    int32_t CurrentGameMoney{};
    int64_t CurrentCharExp{};
    int32_t CurrentJobExp{}, UsedFee{}, RankingPoint{}, TotalPoint{}, HighScorePoint{};
    FIELDS(Result, FirstClear, RewardItemNameCount, HostItemNameCount, CreatedItemList, UpdatedItemList, UpdatedFamilyItems,
           CurrentGameMoney, CurrentCharExp, CurrentJobExp, UsedFee, RankingPoint, TotalPoint, HighScorePoint)
  };
  int32_t DungeonType{}, DungeonClassId{};
  double PlayTime{};  // seconds played
  int8_t Achieve{}, Result{};
  int32_t RewardRank{}, BossPoint{}, OverAllPoint{};
  DateTime StartTime;
  Ref<Contracts::EquipFellow> EquipFellow;
  Ref<Contracts::EquipVidaru> EquipVidaru;
  int32_t SeasonIndex{};
  FIELDS(DungeonType, DungeonClassId, PlayTime, Achieve, Result, RewardRank, BossPoint, OverAllPoint, StartTime, EquipFellow, EquipVidaru,
         SeasonIndex)
  ZONE_ROUTE(PUT, "/dungeon/rankingdungeon", Response)
};

// Load the raid boss's remaining hit points.
struct GetRaidBossPoint {
  int32_t DungeonClassId{};
  FIELDS(DungeonClassId)
  WEB_ROUTE(GET, "/dungeon/rankingdungeon/boss", uint64_t)
};

// Made by the client from the raid boss's answer; not on the wire.
struct GetRaidBossHpResponse {
  int32_t DungeonId{};
  uint64_t BossHp{};
  FIELDS(DungeonId, BossHp)
};

// Load the family's high score.
struct GetHighScorePoint {
  // Declared answer record; the client reads a bare number instead.
  struct Response {
    int32_t Point{};
    FIELDS(Point)
  };
  int32_t DungeonClassId{};
  FIELDS(DungeonClassId)
  WEB_ROUTE(GET, "/dungeon/rankingdungeon/highscore", int32_t)
};

// One dungeon record.
struct DungeonHistoryInfo {
  int32_t DungeonClass{};
  int8_t Achieve{};
  int64_t DStartTime{}, DEndTime{};
  int32_t PlayTime{};
  FIELDS(DungeonClass, Achieve, DStartTime, DEndTime, PlayTime)
};

// Load the family's best dungeon records.
struct GetDungeonTopRecord {
  NO_FIELDS
  WEB_ROUTE(GET, "/dungeon/toprecord", Seq<DungeonHistoryInfo>)
};

}  // namespace WebGameService::Contracts
