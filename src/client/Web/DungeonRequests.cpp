/*
 * Sends the leaving of a dungeon and the reset of fees to the zone by SendRequest, and asks the
 * web service for the rest by WebCall. Nothing fetched is stored here: callers take it from the
 * promise. Only the entrance check acts on its answer, by raising an event.
 */
#include "client/Web/DungeonRequests.h"

#include "client/Session/Request.h"
#include "client/Web/WebCall.h"
#include "client/World/DungeonRun.h"
#include "wire/Packet/Message/Dungeon.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;

void DungeonRequest::ReqLeaveDungeon(Client& client) {
  client.DungeonRun->Leave();
  SendRequest<Packet::Message::PKS_CZ_LEAVE_DUNGEON>(client);
}
void DungeonRequest::ReqResetDungeonFee(Client& client, int16_t dungeonType) {
  // This message doesn't pass through WebCall, so the token is tested by hand; without one nothing
  // is sent.
  client.UnAuthorizedIfThrow();
  SendRequest<Packet::Message::PKS_CZ_RESET_DUNGEON_FEE>(client, dungeonType);
}

Promise<Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>> DungeonRequest::WebReqCurrentDungeonFee(Client& client) {
  return WebCall(client, GetDungeonFee{});
}
Promise<Seq<DungeonHistoryInfo>> DungeonRequest::WebReqGetDungeonTopRecord(Client& client) {
  return WebCall(client, GetDungeonTopRecord{});
}
Promise<DungeonEntranceCheck::Response> DungeonRequest::WebReqDungeonCheck(Client& client, int32_t dungeonId, bool isHost) {
  using Answer = DungeonEntranceCheck::Response;
  return WebCall(client, DungeonEntranceCheck{dungeonId, isHost}, [](Client& receiver, const Answer& answer) {
    // Ok raises no event. Of the refusals, 2 becomes 1, NOT_ENOUGH_FEE, while 0 becomes -1, which
    // ErrorCode turns into FAIL.
    if (answer.Error == Answer::ErrorCode::Ok) return;
    // The service has Ok between its first two refusals.
    const auto error = Events::FailedMoveToDungeonArgs::ErrorCode(static_cast<int32_t>(answer.Error) - 1);
    receiver.OnFailedMoveToDungeon({error, answer.IsDungeonCondLock, answer.IsQuestCondLock});
  });
}
Promise<GetRaidBossHpResponse> DungeonRequest::WebReqGetRaidBossHP(Client& client, int32_t dungeonId) {
  // The service answers with a bare number, so the id is added for callers that have several
  // dungeons to tell apart.
  return WebCall(client, GetRaidBossPoint{dungeonId}).Then([dungeonId](uint64_t hp) { return GetRaidBossHpResponse{dungeonId, hp}; });
}
Promise<SetRankDungeonCharacterResponse> DungeonRequest::WebReqSetRankDungeonCharacter(Client& client) {
  return WebCall(client, SetRankDungeonCharacter{});
}

}  // namespace Extensions
}  // namespace ClientLib
