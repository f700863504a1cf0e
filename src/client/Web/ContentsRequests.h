// Blocked families, daily events, tutorials, shops, battle passes; rewards of daily quests and master achievements, which the zone gives.
// The web requests throw UnAuthorizedException without an access token.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Family.h"
#include "services/WebGameService/Shop.h"

namespace ClientLib {
inline namespace Extensions {

namespace Contracts = WebGameService::Contracts;

inline namespace BlockRequests {
// Names that the list can't take are refused without a request; the player's own family is an error. The level is kept with the name.
Promise<Contracts::Block::Response> WebReqBlock(Client& client, const Str& familyName, int32_t level);
Promise<Contracts::Unblock::Response> WebReqUnblock(Client& client, const Str& familyName);
}  // namespace BlockRequests

inline namespace EventRequests {
Promise<Seq<Contracts::FamilyEventStatus>> WebReqDailyEventsList(Client& client);
// No promise for what isn't a property of the family.
Promise<Contracts::FamilyPropertyUpdateRequest::Response> WebReqTutorialClear(Client& client, const Str& tutorialName);
}  // namespace EventRequests

inline namespace ContentsRequest {
Promise<Contracts::LoadGachaList::Response> WebReqLoadGachaList(Client& client);
Promise<Contracts::ShopOpen::Response> WebReqShopOpen(Client& client, const Str& category);
Promise<Contracts::LoadBattlePass::Response> WebReqLoadBattlePass(Client& client);
}  // namespace ContentsRequest

// To the zone.

inline namespace DailyQuestRequest {
void ReqDailyQuestReward(Client& client, int32_t questClassId);
void ReqDailyQuestTotalReward(Client& client, int32_t rewardClassId);
}  // namespace DailyQuestRequest

inline namespace MasterAchievementRequest {
void RequestMasterAchievementReward(Client& client, int32_t achievementClassId, int32_t rewardClassId);
}  // namespace MasterAchievementRequest

}  // namespace Extensions
}  // namespace ClientLib
