// Everything that the zone stores about a player goes through here, to the web game
// service. Each operation returns at once; its promise settles when the answer is in.
//
// Expensive to include: for .cpp files only.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Func.h"
#include "base/Promise.h"
#include "base/Seq.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Character.h"
#include "services/WebGameService/Cheat.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Customize.h"
#include "services/WebGameService/Dungeon.h"
#include "services/WebGameService/Equipment.h"
#include "services/WebGameService/Family.h"
#include "services/WebGameService/FamilyStorage.h"
#include "services/WebGameService/Guild.h"
#include "services/WebGameService/GuildAssets.h"
#include "services/WebGameService/GuildInfo.h"
#include "services/WebGameService/Items.h"
#include "services/WebGameService/Logging.h"
#include "services/WebGameService/Mail.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/Shop.h"
#include "zone/Contracts/Enums.h"

namespace Market::Interfaces {
struct CalculateConsumeResponse;
struct CalculateModel;
struct ExpireItemsResponse;
struct MarketItemModel;
struct UpdateItemResponse;
}  // namespace Market::Interfaces

namespace ZoneServerLib::Contracts {

namespace Web = WebGameService::Contracts;

class IPersistencyClient {
 public:
  // Sends what waits. True once the status is Closed and nothing waits any more.
  virtual bool Update(double elapsedTime = 0.0) { return {}; }
  virtual PersistencyStatus Status() { return {}; }
  virtual void Status(PersistencyStatus value) {}

  // The player's state. Functions are asked for the object to update when the answer is in.
  virtual Promise<Web::QueryAFK::Response> GetAFK() { return nullptr; }
  virtual Promise<Web::QueryUpdateCharacterExp::Response> UpdateCharacterExp(int32_t addLevel, int32_t level, int64_t addExp, int64_t exp,
                                                                             const Func<Ptr<IFieldObject>()>& getChar) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdateCharacterLocation::Response> UpdateCharacterLocation(int32_t mapId, float x, float y) { return nullptr; }
  virtual Promise<Web::QueryUpdateCharacterHpMp::Response> UpdateCharacterHpMp(int32_t hp, int32_t mp) { return nullptr; }
  virtual Promise<Web::QueryUpdateFamilyGameMoney::Response> UpdateCharacterGameMoney(int32_t resultMoney, int32_t addMoney,
                                                                                      const Func<Ptr<IFieldObject>()>& getChar) {
    return nullptr;
  }

  // Items.
  virtual Promise<Web::QueryCreateCharacterItem::Response> CreateCharacterItem(uint64_t itemGuid, int32_t itemClassId,
                                                                               const Str& itemIdSpace, const Dict<Str, int32_t>& itemProps,
                                                                               bool needLearnCraft) {
    return nullptr;
  }
  virtual Promise<Web::QueryAddCharacterItemCount::Response> AddCharacterItemCount(uint64_t itemGuid, int32_t itemClassId, int32_t addCount,
                                                                                   bool consumed = false, bool needLearnCraft = false,
                                                                                   int32_t dungeonId = 0) {
    return nullptr;
  }
  virtual Promise<Web::QueryDeleteCharacterItem::Response> DeleteCharacterItem(uint64_t itemGuid, int32_t itemId, int32_t dungeonId = 0) {
    return nullptr;
  }
  virtual Promise<Web::QueryEquipCharacterItem::Response> EquipCharacterItem(int32_t itemClassId, uint64_t itemGuid, int32_t slotPos,
                                                                             int32_t itemLevel, int32_t itemReinforce) {
    return nullptr;
  }
  virtual Promise<Web::QueryUnEquipCharacterItem::Response> UnequipCharacterItem(int32_t itemClassId, uint64_t itemGuid, int32_t itemLevel,
                                                                                 int32_t itemReinforce) {
    return nullptr;
  }
  virtual Promise<Web::QueryMergetCharacterItem::Response> MergeCharacterItem(uint64_t srcItem, uint64_t destItem) { return nullptr; }

  // Jobs.
  virtual Promise<Web::QueryUpdateCharacterJobChange::Response> UpdateCharacterJobChange(int32_t nextJob, int32_t nextJobLevel) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdateCharacterJobProps::Response> UpdateCharacterJobExp(int32_t classId, int32_t prev, int32_t next,
                                                                                     int32_t addExp, int32_t jobExp,
                                                                                     int32_t jobLastStanceClassId,
                                                                                     const Func<Ptr<IJobInstance>()>& getJob) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdateCharacterJobStance::Response> UpdateCharacterJobStance(int32_t classId, int32_t jobLastStanceClassId) {
    return nullptr;
  }

  // Quests, by class id.
  virtual Promise<Web::QueryRestoreMainQuest::Response> RestoreMainQuest() { return nullptr; }
  virtual Promise<> UpdateQuestTriggerCount(int32_t progressClassId, int32_t addCount) { return nullptr; }
  virtual Promise<Web::QueryCompleteProgress::Response> CompleteQuest(int32_t classId) { return nullptr; }
  virtual Promise<Web::QueryOnEndDungeonClearQuest::Response> OnEndDungeonClearQuest(int32_t dungeonId) { return nullptr; }
  virtual Promise<> CancelQuest(int32_t classId, bool saveDB = true, bool interaction = false) { return nullptr; }
  virtual Promise<> InsertOrUpdateCraftProgress(int32_t progressClassId, const Str& progressIdSpace, const DbIESObject& dbIESObject) {
    return nullptr;
  }
  virtual Promise<> CancelCraftQuest(int32_t classId) { return nullptr; }
  virtual Promise<Web::QuerySubQuestStart::Response> StartSubQuest(int32_t questId) { return nullptr; }
  virtual Promise<Web::QuerySubQuestAdd::Response> AddSubQuest(const Seq<int32_t>& quests) { return nullptr; }

  // What goes on running: buffs, cooldowns in seconds by class id.
  virtual Promise<Web::QuerySaveBuff::Response> SaveBuff(const Seq<Ptr<IBuff>>& buffList) { return nullptr; }
  virtual Promise<> SaveSkillCooldown(const Dict<int32_t, int32_t>& cooldownList) { return nullptr; }
  virtual Promise<> SaveGroupItemGlobalCooldown(const Dict<int32_t, int32_t>& cooldownList) { return nullptr; }

  // The world.
  virtual Promise<Web::QueryFindDistrictObj::Response> FindDistrictObj(int32_t classId, int32_t wikiId, int32_t wikiCol) { return nullptr; }
  virtual Promise<Web::QueryStatueWarp::Response> WarpStatue(int32_t zone) { return nullptr; }

  // Kupoles.
  virtual Promise<Web::QueryVidaruBoxOpen::Response> VidaruBoxOpen(int32_t vidaruBoxId) { return nullptr; }
  virtual Promise<Web::QueryVidaruPresentItem::Response> VidaruPresent(int32_t vidaruId, int32_t vidaruPresentId, int32_t count) {
    return nullptr;
  }
  virtual Promise<Web::QueryVidaruRankUp::Response> VidaruRankUp(int32_t vidaruId) { return nullptr; }
  virtual Promise<Web::QueryVidaruEquip::Response> VidaruEquip(int32_t vidaruId, int32_t prevVidaruId, int32_t vidaruLevel,
                                                               int32_t vidaruRank, int32_t prevVidaruLevel, int32_t prevVidaruRank,
                                                               int32_t unequipType) {
    return nullptr;
  }

  // Records that grow: bits or counts by class id.
  virtual Promise<Web::QueryUpdatePlayWiki::Response> UpdatePlayWiki(const Dict<uint8_t, Dict<int32_t, int32_t>>& wiki) { return nullptr; }
  virtual Promise<Web::QueryUpdateAchievementCount::Response> UpdateAchievementCount(const Dict<int32_t, int32_t>& updateList) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdateDailyQuest::Response> UpdateDailyQuest(const Dict<int32_t, int32_t>& updateList) { return nullptr; }
  virtual Promise<Web::QueryUpdateMapfog::Response> UpdateMapFog(int32_t zoneId, const Seq<int32_t>& updateData, bool toBeCompleted) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdateMasterAchievement::Response> UpdateMasterAchievement(int32_t seasonIdx,
                                                                                       const Dict<int32_t, int32_t>& updateList) {
    return nullptr;
  }

  // Rankings.
  virtual Promise<Web::QueryUpdateDailyRankingPoint::Response> UpdateDailyRankingPoint(int32_t contentsId, const Str& charName,
                                                                                       int32_t jobId, int32_t point) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdateHighScoreRankingPoint::Response> UpdateHighScoreRankingPoint(int32_t contentsId, const Str& charName,
                                                                                               int32_t jobId, int32_t point) {
    return nullptr;
  }
  virtual Promise<Web::QueryUpdatePeriodRankingPoint::Response> UpdatePeriodRankingPoint(int32_t contentsId, const Str& charName,
                                                                                         int32_t jobId, int32_t point) {
    return nullptr;
  }

  // The market.
  virtual void SetMarketHeader(const Str& key, const Str& value) {}
  virtual Promise<Market::Interfaces::CalculateConsumeResponse> MarketCalculate(const Seq<uint64_t>& calcIds) { return nullptr; }
  virtual Promise<Market::Interfaces::UpdateItemResponse> MarketRegister(uint64_t charIdx, uint64_t itemIdx, int32_t itemClassId,
                                                                         int32_t amount, int32_t sellPrice) {
    return nullptr;
  }
  virtual Promise<Market::Interfaces::UpdateItemResponse> MarketAction(const Str& action, uint64_t marketIdx, int32_t amount) {
    return nullptr;
  }
  virtual Promise<Market::Interfaces::ExpireItemsResponse> MarketExpire(const Seq<uint64_t>& marketIds) { return nullptr; }
  virtual Promise<bool> MarketCheat(const Str& cmd, const Seq<Str>& args) { return nullptr; }
  virtual Promise<Seq<Market::Interfaces::CalculateModel>> MarketCalculateLoad() { return nullptr; }
  virtual Promise<Seq<Market::Interfaces::MarketItemModel>> MarketMyLoad() { return nullptr; }

  // The log.
  virtual Promise<> FieldBossStartLogging(const Str& actionId, const Str& channelCode, int32_t zoneId, int32_t bossHandle, int32_t bossId,
                                          int32_t bossLevel, float x, float y) {
    return nullptr;
  }
  virtual Promise<> FieldBossEndLogging(const Web::FieldBossEnd& log) { return nullptr; }
  virtual Promise<> FieldBossRecordLogging(const Str& actionId, const Str& channelCode, int32_t bossHandle, int32_t bossId,
                                           int32_t bossLevel, float x, float y, int32_t rank, int32_t score,
                                           const Dict<int32_t, int32_t>& rewardItems) {
    return nullptr;
  }
  virtual Promise<> PlayerDeadLogging(const Web::PlayerDeadLogging& log) { return nullptr; }
  virtual Promise<> PlayerResurrectionLogging(const Str& chioce, float posX, float posY, int32_t currentSoulCrystalCount) {
    return nullptr;
  }
  virtual Promise<> MarketRegisterLogging(uint64_t marketIdx, const DbItemObject& itemObj, int32_t amount, int32_t price,
                                          int32_t currentMoney, int32_t nextMoney) {
    return nullptr;
  }
  virtual Promise<> MarketUpdate(const Web::MarketUpdateLogging& log) { return nullptr; }
  virtual Promise<> MarketExpireLogging(const Seq<Web::MarketExpireLogging::Market>& list) { return nullptr; }
  virtual Promise<> MarketCalculateLogging(int32_t CurrentGameMoney, const Seq<Web::MarketCalculateLogging::Calculate>& list) {
    return nullptr;
  }
  virtual Promise<> QuestFailLogging(const Str& questName) { return nullptr; }

  // Operator commands.
  virtual Promise<Web::CheatAuthCheck::Response> CheatAuthCheck(const Str& command, const Seq<Str>& args) { return nullptr; }
  virtual Promise<Web::CheatCommand::Response> Cheat(const Str& command, const Seq<Str>& args) { return nullptr; }

  // Where the player is.
  virtual Promise<Web::CharacterNotifyEntering::Response> NotifyEnteringChannel() { return nullptr; }
  virtual Promise<> NotifyLeaveWorld(int32_t daemonId) { return nullptr; }
  virtual Promise<> NotifyReturnBarrack() { return nullptr; }
  virtual Promise<Web::CharacterNotifyEnteringInstance::Response> NotifyEnteringInstance(int32_t dungeonId) { return nullptr; }
  virtual Promise<> NotifyEnteredMap(const Str& actionId, const Str& channelCode, int32_t zoneId, float posX, float posY,
                                     Web::CharacterNotifyEnteredMap::EnterMapType type, bool sameDaemon = false, int32_t dungeonId = 0) {
    return nullptr;
  }
  virtual Promise<Web::CharacterCheckMoveChannel::Response> CheckLeaveChannel() { return nullptr; }

  // Better equipment. Materials are counts by item.
  virtual Promise<Web::CharEquipItemLevelUp::Response> LevelUpItem(uint64_t itemGuid, const Dict<uint64_t, int32_t>& matGuids) {
    return nullptr;
  }
  virtual Promise<Web::CharItemFusion::Response> FusionItem(uint64_t itemGuid, uint64_t targetGuid) { return nullptr; }
  virtual Promise<Web::CharEquipItemReinforce::Response> ReinforceItem(uint64_t mainItem, const Dict<uint64_t, int32_t>& materials) {
    return nullptr;
  }
  virtual Promise<Web::CharItemEnchant::Response> EnchantItem(uint64_t mainItemGuid, const Seq<int32_t>& fixedOptionSlots,
                                                              const Dict<uint64_t, int32_t>& materials) {
    return nullptr;
  }
  virtual Promise<Web::UserItemTranscendence::Response> TranscendenceItem(uint64_t mainItemGuid, uint64_t targetItemGuid,
                                                                          const Dict<uint64_t, int32_t>& materialItems) {
    return nullptr;
  }
  virtual Promise<Web::ExtendInventorySlots::Response> ExtendInventorySlots(int32_t maxInvSlotId, int32_t increase) { return nullptr; }

  // Fellows.
  virtual Promise<Web::FellowLootBoxRequest::Response> FellowLootBoxOpen(int32_t lootBoxId) { return nullptr; }
  virtual Promise<Web::SummonFellow::Response> SummonFellow(const Str& actionId, int32_t fellowId, int32_t fellowLevel,
                                                            int32_t fellowRank) {
    return nullptr;
  }
  virtual Promise<Web::UnSummonFellow::Response> UnSummonFellow(const Str& actionId, Web::UnsummonType type, int32_t fellowId,
                                                                int32_t fellowLevel, int32_t fellowRank) {
    return nullptr;
  }
  virtual Promise<Web::FellowLevelUp::Response> FellowLevelUp(int32_t fellowId, int32_t familyItemId, int32_t count) { return nullptr; }
  virtual Promise<Web::RankUpFellow::Response> FellowRankUP(int32_t fellowId) { return nullptr; }
  virtual Promise<Web::UpdateFellowExp::Response> UpdateFellowExp(const Str& actionId, int32_t fellowId, int32_t prevExp, int32_t exp) {
    return nullptr;
  }
  virtual Promise<Web::UpdateFellowStamina::Response> UpdateFellowStamina(const Str& actionId, int32_t fellowId, int32_t stamina,
                                                                          bool activated) {
    return nullptr;
  }
  virtual Promise<Web::FellowStaminaRecoveryItem::Response> FellowStaminaRecoveryItem(int32_t fellowId, int32_t familyItemId) {
    return nullptr;
  }
  virtual Promise<Web::FellowStaminaRecoveryTp::Response> FellowStaminaRecoveryTp(int32_t fellowId) { return nullptr; }

  // Achievements, titles, jobs, rewards.
  virtual Promise<Web::CompleteFieldAchievement::Response> CompleteFieldAchievement(int32_t fieldAchieveId) { return nullptr; }
  virtual Promise<Web::RewardFieldAchievement::Response> RewardFieldAchievement(bool allReceive, int32_t fieldAchieveId = 0) {
    return nullptr;
  }
  virtual Promise<Web::SetCharacterTitle::Response> SetCharacterTitle(int32_t prevTitleId, int32_t charTitleId) { return nullptr; }
  virtual Promise<Web::AcquireJob::Response> AcquireCharacterJob(int32_t classId) { return nullptr; }
  virtual Promise<Web::GetRestPointReward::Response> GetRestPointReward() { return nullptr; }
  virtual Promise<Web::LocalRewardsReload::Response> ReloadLocalRewards(int32_t level) { return nullptr; }

  // The family's storage, properties and items.
  virtual Promise<Web::FamilyStorageStore::Response> FamilyStorageStore(uint64_t itemGuid, int32_t stackCount) { return nullptr; }
  virtual Promise<Web::FamilyStorageTake::Response> FamilyStorageTake(uint64_t itemGuid, int32_t stackCount) { return nullptr; }
  virtual Promise<Web::FamilyStorageExtend::Response> FamilyStorageExtend(int32_t increase = 1) { return nullptr; }
  virtual Promise<Web::FamilyStorageItemDisplay::Response> FamilyStorageDisplaySet(
      int32_t slotIndex, uint64_t itemGuid, const Seq<Web::FamilyStorageItemDisplay::Logging>& prevStorageItem = {},
      const Ref<Web::FamilyStorageItemDisplay::Logging>& nextStorageItem = {}) {
    return nullptr;
  }
  virtual Promise<Web::FamilyPropertyUpdateRequest::Response> UpdateFamilyProperty(const Str& key, int32_t value) { return nullptr; }
  virtual Promise<Web::FamilyItemContents::Response> FamilyItemContents(Web::EFamilyItemContents type, int32_t familyItemId,
                                                                        int32_t count) {
    return nullptr;
  }
  virtual Promise<Web::GetFamilyMapFog::Response> GetFamilyMapFog(int32_t zoneId) { return nullptr; }

  // Rewards of quests and achievements.
  virtual Promise<Web::DailyQuestRewardRequest::Response> DailyQuestRewardRequest(int32_t dailyQuestClassId) { return nullptr; }
  virtual Promise<Web::DailyQuestTotalRewardRequest::Response> DailyQuestTotalRewardRequest(int32_t targetClassId) { return nullptr; }
  virtual Promise<Web::AchievementReward::Response> AchievementReward(const Seq<int32_t>& achievements, bool all) { return nullptr; }
  virtual Promise<Web::MasterAchievementGetListRequest::Response> GetMasterAchievementModelList(int32_t seasonIdx) { return nullptr; }
  virtual Promise<Web::MasterAchievementRewardRequest::Response> RewardMasterAchievement(int32_t seasonIdx, int32_t classId) {
    return nullptr;
  }
  virtual Promise<Web::LootBoxRequest::Response> LootBoxOpen(int32_t lootBoxId) { return nullptr; }

  // Companions.
  virtual Promise<Web::UpdateCompanionStatus::Response> UpdateCompanionStatus(const Web::UpdateCompanionStatus& request) { return nullptr; }
  virtual Promise<Web::CompanionFeeding::Response> FeedingCompanion(int32_t companionId, int32_t familyItemId, int32_t useItemCount) {
    return nullptr;
  }
  virtual Promise<Web::LearnAbility::Response> LearningAbility(int32_t abilityId, const Dict<uint64_t, int32_t>& materials) {
    return nullptr;
  }
  virtual Promise<Web::FamilyLoadToZone::Response> LoadFamilyInfo() { return nullptr; }

  // Using, selling and crafting.
  virtual Promise<Web::CharItemUse::Response> UseItem(uint64_t itemGuid, const Seq<int32_t>& choices = {}) { return nullptr; }
  virtual Promise<Web::CharItemUseAll::Response> UseItemAll(uint64_t itemGuid) { return nullptr; }
  virtual Promise<Web::CharItemBindUnlock::Response> BindUnlockItem(uint64_t unlockItemGuid, uint64_t targetItemGuid) { return nullptr; }
  virtual Promise<Web::CharItemRecycle::Response> RecycleItem(const Seq<Web::CharItemModel>& items) { return nullptr; }
  virtual Promise<Web::CharItemSell::Response> SellItem(uint64_t itemGuid, int32_t count) { return nullptr; }
  virtual Promise<Web::CharItemsSell::Response> SellItems(const Seq<Web::CharItemModel>& items) { return nullptr; }
  virtual Promise<Web::CharItemCraft::Response> CraftItem(const Str& craftName, int32_t questClassId, int32_t craftCount) {
    return nullptr;
  }

  // Cards.
  virtual Promise<Web::CharCardItemFusion::Response> FusionCardItem(uint64_t charGuid, uint64_t itemGuid,
                                                                    const Seq<uint64_t>& targetGuids) {
    return nullptr;
  }
  virtual Promise<Web::CharCardItemEquip::Response> EquipCardItem(uint64_t itemGuid, uint64_t cardGuid) { return nullptr; }
  virtual Promise<Web::CharCardItemUnequip::Response> UnequipCardItem(uint64_t itemGuid, uint64_t cardGuid) { return nullptr; }

  // Shops. The stamp token proves a purchase.
  virtual Promise<Web::CharItemShopTrade::Response> ShopBuying(const Str& category, int32_t itemId, int32_t count, const Str& stampToken) {
    return nullptr;
  }
  virtual Promise<Web::PickUpTrade::Response> PickUpBuying(int32_t gachaId, int32_t pickupId) { return nullptr; }
  virtual Promise<Web::CharItemShopRestore::Response> RestorePurchase(const Str& productId, const Str& stampToken, int32_t shopId) {
    return nullptr;
  }

  // Dungeons.
  virtual Promise<Web::DungeonFeeReset::Response> ResetDungeonFee(int16_t dungeonType) { return nullptr; }
  virtual Promise<Web::DungeonCreateStart::Response> DungeonCreate(int32_t dungeonId, bool isHost, bool isAdditionalReward,
                                                                   const Seq<Web::UserChoice>& userChoices) {
    return nullptr;
  }
  virtual Promise<Web::EnterZoneByChannelCode::Response> CharEnterZoneByHandle(const Str& charName, const Str& channelCode, double lookX,
                                                                               double lookY) {
    return nullptr;
  }
  virtual Promise<Web::EnterZoneByLastId::Response> CharEnterZoneByLastId() { return nullptr; }
  virtual Promise<Web::RegularlyDungeonStart::Response> DungeonStart(int32_t dungeonClassId, int32_t dungeonType, bool isHost,
                                                                     bool isAdditionalReward, bool reenter,
                                                                     const Seq<Web::UserChoice>& userChoices,
                                                                     const Ref<Web::EquipFellow>& equipFellow = {},
                                                                     const Ref<Web::EquipVidaru>& equipVidaru = {}) {
    return nullptr;
  }
  virtual Promise<Web::RegularlyDungeonEnd::Response> DungeonEnd(int32_t dungeonClassId, int32_t dungeonType, double playTime,
                                                                 int8_t achieve, int8_t result, int32_t rewardRank, bool needLearnCraft,
                                                                 int32_t overAllPoint, DateTime startTime,
                                                                 const Seq<Web::UserChoice>& userChoices,
                                                                 const Ref<Web::EquipFellow>& equipFellow = {},
                                                                 const Ref<Web::EquipVidaru>& equipVidaru = {}) {
    return nullptr;
  }
  virtual Promise<Web::RegularlyDungeonFail::Response> DungeonFail(int32_t dungeonEntranceId, int32_t dungeonType, int32_t overAllPoint,
                                                                   DateTime startTime, double playTime,
                                                                   const Seq<Web::UserChoice>& userChoices, DungeonEndType endType,
                                                                   const Ref<Web::EquipFellow>& equipFellow = {},
                                                                   const Ref<Web::EquipVidaru>& equipVidaru = {}) {
    return nullptr;
  }
  virtual Promise<Web::RankingDungeonStart::Response> RankingDungeonStart(int32_t dungeonClassId, int32_t dungeonType, bool reenter,
                                                                          const Ref<Web::EquipFellow>& equipFellow = {},
                                                                          const Ref<Web::EquipVidaru>& equipVidaru = {}) {
    return nullptr;
  }
  virtual Promise<Web::RankingDungeonEnd::Response> RankingDungeonEnd(int32_t dungeonClassId, int32_t dungeonType, double playTime,
                                                                      int8_t achieve, int8_t result, int32_t rewardRank, int32_t bossPoint,
                                                                      int32_t overAllPoint, DateTime startTime,
                                                                      const Ref<Web::EquipFellow>& equipFellow = {},
                                                                      const Ref<Web::EquipVidaru>& equipVidaru = {},
                                                                      int32_t seasonIndex = 0) {
    return nullptr;
  }

  // Mails and events.
  virtual Promise<Web::CharacterMailRecv::Response> RecvCharacterMails(const Seq<uint64_t>& mailGuidList) { return nullptr; }
  virtual Promise<Web::FamilyMailRecv::Response> RecvFamilyMails(uint64_t recvOtherCharGuid, const Seq<uint64_t>& mailGuidList) {
    return nullptr;
  }
  virtual Promise<Web::MarketMailRecv::Response> RecvMarketMails(uint64_t recvCharGuid, const Seq<uint64_t>& mailGuids) { return nullptr; }
  virtual Promise<Web::UserEventReward::Response> AttendanceEvent(int32_t eventId) { return nullptr; }

  // Guilds.
  virtual Promise<Web::CreateGuild::Response> CreateGuild(const Str& name, const Str& notice, int32_t emblemId, bool isPublic,
                                                          bool isAccept, int32_t tagId1, int32_t tagId2) {
    return nullptr;
  }
  virtual Promise<Web::GuildMoneyDonation::Response> DonationPlayerMoneyGuild(int32_t donationAmount) { return nullptr; }
  virtual Promise<Web::GuildMemberShopBuy::Response> GuildMemberShopBuy(int32_t classId) { return nullptr; }
  virtual Promise<Web::GuildSimpleInfoLoad::Response> GuildInfoReload() { return nullptr; }
  virtual Promise<Web::GuildBuffLoad::Response> GuildBuffReload() { return nullptr; }
  virtual Promise<Web::CustomizeChange::Response> ChangeCustomize(const Seq<int32_t>& items,
                                                                  const Seq<Web::CustomizeChange::Customize>& customizes, uint64_t coupon) {
    return nullptr;
  }

 protected:
  ~IPersistencyClient() = default;
};

}  // namespace ZoneServerLib::Contracts
