/*
 * Sends requests about blocked families, events, tutorials, shops and battle passes through
 * WebCall, and claims of rewards through SendRequest. Blocking and unblocking are checked against
 * the client's own list first, and that list changes only once the service has agreed. Events,
 * tutorials and battle passes are written to FamilyData, while the shop answers are just handed to
 * the caller. The reward claims return nothing, so their outcome can't be learned from these
 * functions.
 */
#include "client/Web/ContentsRequests.h"

#include "client/Account/BlockList.h"
#include "client/Account/DailyContents.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Request.h"
#include "client/Web/WebCall.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/TryGet.h"
#include "wire/Packet/Message/Achievement.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;
using namespace Packet::Message;

Promise<Block::Response> BlockRequests::WebReqBlock(Client& client, const Str& familyName, int32_t level) {
  using enum Block::Response::ErrorCode;
  // The checks below can end the call before WebCall is reached, so the token is tested here.
  // Otherwise a refused name would hide that it is absent.
  client.UnAuthorizedIfThrow();
  const Family::FamilyInfo& family = *client.FamilyData;
  if (familyName == family.FamilyName) return Promise<Block::Response>::Rejected(Error("self"));
  // Duplicates are looked for before the limit: a name that is already in a full list gives
  // Duplicate, not AlreadyMax. Both resolve like an answer of the service, whereas the family's
  // own name rejects.
  if (family.Block->Contain(familyName)) return Promise<Block::Response>::Resolved({Duplicate});
  if (family.Block->Max()) return Promise<Block::Response>::Resolved({AlreadyMax});
  // Only the name is sent; the level waits in the capture for the local entry. The event is raised
  // only if Add returns true.
  return WebCall(client, Block{familyName}, [familyName, level](Client& receiver, const Block::Response& answer) {
    if (answer.Error == Ok && receiver.FamilyData->Block->Add(familyName, {familyName, level})) receiver.OnChangeFamilyBlockList();
  });
}

Promise<Unblock::Response> BlockRequests::WebReqUnblock(Client& client, const Str& familyName) {
  client.UnAuthorizedIfThrow();
  const Family::FamilyInfo& family = *client.FamilyData;
  if (familyName == family.FamilyName) return Promise<Unblock::Response>::Rejected(Error("self"));
  // A name that isn't blocked rejects the promise, while WebReqBlock resolves with a code for its
  // list checks, so callers need a failure path here.
  if (!family.Block->Contain(familyName)) return Promise<Unblock::Response>::Rejected(Error("not found"));
  return WebCall(client, Unblock{familyName}, [familyName](Client& receiver, const Unblock::Response& answer) {
    if (answer.Error == Unblock::Response::ErrorCode::Ok && receiver.FamilyData->Block->Remove(familyName))
      receiver.OnChangeFamilyBlockList();
  });
}

Promise<Seq<FamilyEventStatus>> EventRequests::WebReqDailyEventsList(Client& client) {
  return WebCall(client, UserEventList{},
                 [](Client& receiver, const Seq<FamilyEventStatus>& answer) { receiver.FamilyData->DailyEventList->Init(answer); });
}

Promise<FamilyPropertyUpdateRequest::Response> EventRequests::WebReqTutorialClear(Client& client, const Str& tutorialName) {
  // The table decides which names may be sent. For others the result is null even without a token,
  // so callers must test it before they chain on it.
  if (tutorialName.empty() || !IES::IESTableManager::TryGetClass("SyncFamilyProperties", tutorialName)) return nullptr;
  return WebCall(client, FamilyPropertyUpdateRequest{tutorialName, 1},
                 [tutorialName](Client& receiver, const FamilyPropertyUpdateRequest::Response& answer) {
                   if (answer.Success) receiver.FamilyData->Set(tutorialName, 1);
                 });
}

Promise<LoadGachaList::Response> ContentsRequest::WebReqLoadGachaList(Client& client) { return WebCall(client, LoadGachaList{}); }
Promise<ShopOpen::Response> ContentsRequest::WebReqShopOpen(Client& client, const Str& category) {
  return WebCall(client, ShopOpen{category});
}
Promise<LoadBattlePass::Response> ContentsRequest::WebReqLoadBattlePass(Client& client) {
  return WebCall(client, LoadBattlePass{}, [](Client& receiver, const LoadBattlePass::Response& answer) {
    // The whole list is replaced, so loading twice doesn't double the entries, and an empty answer
    // clears it.
    receiver.FamilyData->BattlePassList.assign(answer.BattlePassList.begin(), answer.BattlePassList.end());
  });
}

void DailyQuestRequest::ReqDailyQuestReward(Client& client, int32_t questClassId) {
  SendRequest<PKS_CZ_DAILY_QUEST_REWARD_REQUEST>(client, questClassId);
}
void DailyQuestRequest::ReqDailyQuestTotalReward(Client& client, int32_t rewardClassId) {
  SendRequest<PKS_CZ_DAILY_QUEST_TOTAL_CLEAR_REWARD_REQUEST>(client, rewardClassId);
}
void MasterAchievementRequest::RequestMasterAchievementReward(Client& client, int32_t achievementClassId, int32_t rewardClassId) {
  SendRequest<PKS_CZ_MASTER_ACHIEVEMENT_REWARD_REQUEST>(client, achievementClassId, rewardClassId);
}

}  // namespace Extensions
}  // namespace ClientLib
