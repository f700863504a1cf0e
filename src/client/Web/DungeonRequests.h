// Fees and records of dungeons, and the check before one is entered.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Dungeon.h"
#include "services/WebGameService/StoredFamily.h"

namespace ClientLib {

namespace Events {

struct FailedMoveToDungeonArgs {
  ENUM(EErrorCode, int32_t, FAIL, NOT_ENOUGH_FEE, NOT_ENOUGH_TICKET, NOT_ENOUGH_LEVEL, NOT_SATISFY_CONDITION, NOT_MATCH_CHARACTER,
       NOT_YET_CHARACTER, NOT_AVAIL_DATE, NOT_AVAIL_TIME, NOT_AVAIL_DAYOFWEEK);
  EErrorCode Error{};
  bool IsDungeonCondLock = false, IsQuestCondLock = false;

  // FAIL for a number that isn't among them.
  static EErrorCode ErrorCode(int32_t number) {
    return static_cast<EErrorCode>(number > 0 && number <= static_cast<int32_t>(EErrorCode::NOT_AVAIL_DAYOFWEEK) ? number : 0);
  }
};

}  // namespace Events

inline namespace Extensions {
inline namespace DungeonRequest {

// To the zone.
void ReqLeaveDungeon(Client& client);
void ReqResetDungeonFee(Client& client, int16_t dungeonType);

// To the web game service.
Promise<Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>> WebReqCurrentDungeonFee(Client& client);
Promise<Seq<WebGameService::Contracts::DungeonHistoryInfo>> WebReqGetDungeonTopRecord(Client& client);
// A refusal resolves too, and raises the client's OnFailedMoveToDungeon.
Promise<WebGameService::Contracts::DungeonEntranceCheck::Response> WebReqDungeonCheck(Client& client, int32_t dungeonId, bool isHost);
Promise<WebGameService::Contracts::GetRaidBossHpResponse> WebReqGetRaidBossHP(Client& client, int32_t dungeonId);
Promise<WebGameService::Contracts::SetRankDungeonCharacterResponse> WebReqSetRankDungeonCharacter(Client& client);

}  // namespace DungeonRequest
}  // namespace Extensions
}  // namespace ClientLib
