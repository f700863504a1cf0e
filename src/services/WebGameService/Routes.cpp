/*
 * Ties each listed request record to its route and to the type descriptions of the request and its
 * answer, in a table built at compile time. Routes hands out a view of that table, and
 * CollectKv7DTO turns a sorted copy of it into text, one line per route. CollectCommand doesn't
 * use the table: it gets its names from the fields of CommandWrapper. Both texts are sorted, so
 * moving a declaration seldom changes them.
 */
#include "services/WebGameService/Routes.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "services/WebGameService/AllRecords.h"

namespace WebGameService::Contracts {
namespace {

// Request must have the Route and Answer members that WEB_ROUTE and ZONE_ROUTE declare; a record
// without them doesn't compile here. The entry holds only pointers to static objects, so it can be
// copied freely and owns nothing.
template <class Request>
constexpr RouteInfo Make() {
  using Answer = typename Request::Answer;
  // The branch not taken is never instantiated, so no type description is asked for void. A null
  // answer pointer marks such a route, and readers must check for it.
  if constexpr (std::is_void_v<Answer>) {
    return {&Request::Route, &TypeOf<Request>, nullptr};
  } else {
    return {&Request::Route, &TypeOf<Request>, &TypeOf<Answer>};
  }
}

// The array's length and order follow the template arguments. It has static storage, which keeps
// the span returned by Routes valid after the call.
template <class... Requests>
constexpr RouteInfo kList[] = {Make<Requests>()...};

}  // namespace

std::span<const RouteInfo> Routes() {
  // A new request record has to be added here by hand, or it is missing from the table and from
  // the collected text.
  return kList<
      AccountLogin, AccountLoginLumo, AccountReLogin, AccountReLoginLumo, AccountLogout, GetMatchingServer, AccountSessionPooling,
      AccountSessionEventAdd, CharacterCreate, CharacterCheckMoveChannel, EnterZoneByLastId, EnterZoneByChannelCode, EnterZoneServer,
      FailoverZoneServer, CharacterNotifyEntering, CharacterNotifyEnteringInstance, CharacterNotifyEnteredMap, CharacterNotifyExit,
      CharacterNotifyLeave, LocalCharacterNotifyEnter, GetChannelListOfZone, FamilyLogin, FamilyCreate, FamilyRepresentCharRequest,
      FamilyLoadByReturnBarrack, GetOtherFamily, FamilyLoadToZone, FamilyPropertyUpdateRequest, Block, Unblock, BarrackCharSlotAdd,
      BarrackCharCancelDelete, BarrackPartnerBatchSet, BarrackCharDelayDelete, BarrackExpand, BarrackCharImmediatelyDelete, BarrackVisit,
      BarrackWallboardDelete, BarrackWallboardLoad, BarrackWallboardWrite, BarrackInteriorUpgrade, FurniturePlacement,
      BarrackInteriorWithdraw, FurniturePackageShopBuy, ProductComplete, ProductsComplete, FurnitureShopListGet, FurnitureShopBuy,
      BarrackInteriorUpgradeComplete, BarrackInteriorUpgradeCancel, BarrackInteriorUpgradeCashComplete, CancelTask, CompleteTask, StartTask,
      FamilyStorageItemDisplay, FamilyStorageExtend, FamilyStorageStore, FamilyStorageTake, CharItemSell, CharItemsSell, CharItemRecycle,
      CharItemUse, CharItemUseAll, CharItemCraft, CharItemBindUnlock, ExtendInventorySlots, CharEquipItemLevelUp, CharItemFusion,
      CharItemEnchant, CharEquipItemReinforce, UserItemTranscendence, CharCardItemEquip, CharCardItemFusion, CharCardItemUnequip, ShopOpen,
      CharItemShopTrade, CharItemShopRestore, LoadGachaList, LootBoxRequest, PickUpTrade, CustomizeShopList, CustomizeChange, CheatCommand,
      CheatAuthCheck, UnSummonFellow, SummonFellow, FellowLootBoxRequest, UpdateFellowExp, FellowLevelUp, RankUpFellow,
      FellowStaminaRecoveryItem, FellowStaminaRecoveryTp, UpdateFellowStamina, CompanionFeeding, UpdateCompanionStatus, LearnAbility,
      AcquireJob, LocalRewardsReload, GetFamilyMapFog, GetRestPointReward, SetCharacterTitle, FamilyItemContents, AchievementReward,
      LoadBattlePass, DailyQuestRewardRequest, DailyQuestTotalRewardRequest, UserEventReward, UserEventList, CompleteFieldAchievement,
      RewardFieldAchievement, MasterAchievementGetListRequest, MasterAchievementRankRewardRequest, MasterAchievementRewardRequest,
      GetGuildList, GetGuildInfo, GuildSimpleInfoLoad, CreateGuild, DeleteGuild, GuildUpdateInfo, GuildJoin, GuildLeave,
      GetGuildJoinRequest, DeleteGuildJoinRequest, GetGuildJoinMembers, GuildAcceptJoin, GuildRejectJoin, GetGuildMemberList,
      GuildDismissMember, ModifyGuildGrade, ModifyGuildGradeStr, ModifyGuildGreetings, GuildMasterChange, GuildMasterImpeachment,
      GuildLevelUp, GuildAttendance, GuildMoneyDonation, GuildBuffLoad, GuildMasterShopLoad, GuildMemberShopLoad, GuildMasterShopBuy,
      GuildMemberShopBuy, GetGameFriends, GameFriendDelete, SetGameFriendRequest, GameFriendCancelRequest, GameFriendDecide,
      GetGameFriendRequestsMe, GetGameFriendRequestsMy, GameFriendSearch, LoadMail, CharacterMailGet, CharacterMailRecv, FamilyMailGet,
      FamilyMailRecv, MarketMailLoad, MarketMailRecv, GetDungeonFee, DungeonFeeReset, DungeonEntranceCheck, SetRankDungeonCharacter,
      DungeonCreateStart, RegularlyDungeonStart, RegularlyDungeonEnd, RegularlyDungeonFail, RankingDungeonStart, RankingDungeonEnd,
      GetRaidBossPoint, GetHighScorePoint, GetDungeonTopRecord, GetDailyRankDataList, GetMyDailyRankData, GetHighScoreRankDataList,
      GetMyHighScoreRankData, GetPeriodRankDataList, GetMyPeriodRankData, ReqRankReward, GetMyRankingRewardInfos, FieldBossStart,
      FieldBossEnd, FieldBossRecord, MarketRegisterLogging, MarketUpdateLogging, MarketCalculateLogging, MarketExpireLogging,
      PlayerDeadLogging, PlayerResurrectionLogging, QuestFailLogging>;
}

std::string Util::AssemblyHelper::CollectKv7DTO() {
  // The table is constant, so the sort needs a copy.
  std::vector<RouteInfo> routes(Routes().begin(), Routes().end());
  // The URLs are wrapped in string_view because bare char pointers would be compared by address.
  // Paths with a leading slash come before those without, as "/" sorts below the letters. The
  // stable sort keeps table order for equal URLs: UnSummonFellow and SummonFellow share
  // "character/fellow", so the DELETE line stays ahead of the POST line.
  std::ranges::stable_sort(routes, {}, [](const RouteInfo& route) { return std::string_view(route.Route->Url); });
  // The third column is the flag inverted: it is true for WEB_ROUTE records and false for
  // ZONE_ROUTE ones.
  std::string text;
  for (auto& [route, request, answer] : routes)
    text += Format("{0}, {1}, {2}, {3}\n", route->Url, route->Method, !route->IsGrpcCompatibleRequest, request->Name);
  return text;
}

std::string Util::AssemblyHelper::CollectCommand() {
  std::vector<std::string_view> names;
  // The name listed is that of the item type inside the field's type, not the field's own. Each
  // field of CommandWrapper therefore needs a type with an Item, since the pointers are followed
  // unchecked.
  for (const Field& field : RecordOf<CommandWrapper>().Fields) names.push_back(field.Of->Item->Name);
  std::ranges::sort(names);
  // The separator goes between names, so the last line gets its line break here.
  return Join("\n", names) + "\n";
}

}  // namespace WebGameService::Contracts
