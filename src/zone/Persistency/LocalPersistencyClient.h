// The way of the zone inside the client to the web game service. Frequent changes of the
// player's state are gathered and sent together, as a batch of commands; all else is
// queued as single requests. One exchange is under way at a time, so the service sees
// everything in order.
#pragma once

#include <deque>
#include <vector>

#include "services/Market/MarketServiceClient.h"
#include "services/WebGameService/RetryHelper.h"
#include "services/WebRequestHelper/Http.h"
#include "zone/Contracts/IPersistencyClient.h"

namespace ZoneServerLib::Persistency::Local {

class LocalPersistencyClient final : public IPersistencyClient {
 public:
  LocalPersistencyClient();

  Str AccessToken;
  // Called once, with the access token, when an exchange fails for good.
  Func<void(const Str& accessToken)> DisconnectAction;

  // May be called again, for another user or other addresses.
  void SetWebClient(const Str& secretKey, const Str& baseUrl, const Str& marketUrl, const Str& worldName);
  // Without an elapsed time nothing waits before it is tried again.
  bool Update(double elapsedTime = 0) override;
  // Sends what waits and what the answers lead to, and closes. Gives the number of steps that it took beyond the
  // first. Without a network it gives up at the first exchange.
  int32_t Drain();

  PersistencyStatus Status() override { return status_; }
  void Status(PersistencyStatus value) override { status_ = value; }
  // Nothing waits, nothing is under way.
  bool IsIdle() const { return !exchange_ && _commandList.empty() && _requestQueue.empty(); }
  bool CommandResolved() const { return _commandList.empty() && _commandRequest.empty(); }
  int32_t CommandQueueCount() const { return static_cast<int32_t>(_commandList.size()); }
  int32_t RequestQueueCount() const { return static_cast<int32_t>(_requestQueue.size()); }

  // The operations, in the order of IPersistencyClient.
  Promise<Web::QueryAFK::Response> GetAFK() override;
  Promise<Web::QueryUpdateCharacterExp::Response> UpdateCharacterExp(int32_t addLevel, int32_t level, int64_t addExp, int64_t exp,
                                                                     const Func<Ptr<IFieldObject>()>& getChar) override;
  Promise<Web::QueryUpdateCharacterLocation::Response> UpdateCharacterLocation(int32_t mapId, float x, float y) override;
  Promise<Web::QueryUpdateCharacterHpMp::Response> UpdateCharacterHpMp(int32_t hp, int32_t mp) override;
  Promise<Web::QueryUpdateFamilyGameMoney::Response> UpdateCharacterGameMoney(int32_t resultMoney, int32_t addMoney,
                                                                              const Func<Ptr<IFieldObject>()>& getChar) override;
  Promise<Web::QueryCreateCharacterItem::Response> CreateCharacterItem(uint64_t itemGuid, int32_t itemClassId, const Str& itemIdSpace,
                                                                       const Dict<Str, int32_t>& itemProps, bool needLearnCraft) override;
  Promise<Web::QueryAddCharacterItemCount::Response> AddCharacterItemCount(uint64_t itemGuid, int32_t itemClassId, int32_t addCount,
                                                                           bool consumed, bool needLearnCraft, int32_t dungeonId) override;
  Promise<Web::QueryDeleteCharacterItem::Response> DeleteCharacterItem(uint64_t itemGuid, int32_t itemId, int32_t dungeonId) override;
  Promise<Web::QueryEquipCharacterItem::Response> EquipCharacterItem(int32_t itemClassId, uint64_t itemGuid, int32_t slotPos,
                                                                     int32_t itemLevel, int32_t itemReinforce) override;
  Promise<Web::QueryUnEquipCharacterItem::Response> UnequipCharacterItem(int32_t itemClassId, uint64_t itemGuid, int32_t itemLevel,
                                                                         int32_t itemReinforce) override;
  Promise<Web::QueryMergetCharacterItem::Response> MergeCharacterItem(uint64_t srcItem, uint64_t destItem) override;
  Promise<Web::QueryUpdateCharacterJobChange::Response> UpdateCharacterJobChange(int32_t nextJob, int32_t nextJobLevel) override;
  Promise<Web::QueryUpdateCharacterJobProps::Response> UpdateCharacterJobExp(int32_t classId, int32_t prev, int32_t next, int32_t addExp,
                                                                             int32_t jobExp, int32_t jobLastStanceClassId,
                                                                             const Func<Ptr<IJobInstance>()>& getJob) override;
  Promise<Web::QueryUpdateCharacterJobStance::Response> UpdateCharacterJobStance(int32_t classId, int32_t jobLastStanceClassId) override;
  Promise<Web::QueryRestoreMainQuest::Response> RestoreMainQuest() override;
  Promise<> UpdateQuestTriggerCount(int32_t progressClassId, int32_t addCount) override;
  Promise<Web::QueryCompleteProgress::Response> CompleteQuest(int32_t classId) override;
  Promise<Web::QueryOnEndDungeonClearQuest::Response> OnEndDungeonClearQuest(int32_t dungeonId) override;
  Promise<> CancelQuest(int32_t classId, bool saveDB, bool interaction) override;
  Promise<> InsertOrUpdateCraftProgress(int32_t progressClassId, const Str& progressIdSpace, const DbIESObject& dbIESObject) override;
  Promise<> CancelCraftQuest(int32_t classId) override;
  Promise<Web::QuerySubQuestStart::Response> StartSubQuest(int32_t questId) override;
  Promise<Web::QuerySubQuestAdd::Response> AddSubQuest(const Seq<int32_t>& quests) override;
  Promise<Web::QuerySaveBuff::Response> SaveBuff(const Seq<Ptr<IBuff>>& buffList) override;
  Promise<> SaveSkillCooldown(const Dict<int32_t, int32_t>& cooldownList) override;
  Promise<> SaveGroupItemGlobalCooldown(const Dict<int32_t, int32_t>& cooldownList) override;
  Promise<Web::QueryFindDistrictObj::Response> FindDistrictObj(int32_t classId, int32_t wikiId, int32_t wikiCol) override;
  Promise<Web::QueryStatueWarp::Response> WarpStatue(int32_t zone) override;
  Promise<Web::QueryVidaruBoxOpen::Response> VidaruBoxOpen(int32_t vidaruBoxId) override;
  Promise<Web::QueryVidaruPresentItem::Response> VidaruPresent(int32_t vidaruId, int32_t vidaruPresentId, int32_t count) override;
  Promise<Web::QueryVidaruRankUp::Response> VidaruRankUp(int32_t vidaruId) override;
  Promise<Web::QueryVidaruEquip::Response> VidaruEquip(int32_t vidaruId, int32_t prevVidaruId, int32_t vidaruLevel, int32_t vidaruRank,
                                                       int32_t prevVidaruLevel, int32_t prevVidaruRank, int32_t unequipType) override;
  Promise<Web::QueryUpdatePlayWiki::Response> UpdatePlayWiki(const Dict<uint8_t, Dict<int32_t, int32_t>>& wiki) override;
  Promise<Web::QueryUpdateAchievementCount::Response> UpdateAchievementCount(const Dict<int32_t, int32_t>& updateList) override;
  Promise<Web::QueryUpdateDailyQuest::Response> UpdateDailyQuest(const Dict<int32_t, int32_t>& updateList) override;
  Promise<Web::QueryUpdateMapfog::Response> UpdateMapFog(int32_t zoneId, const Seq<int32_t>& updateData, bool toBeCompleted) override;
  Promise<Web::QueryUpdateMasterAchievement::Response> UpdateMasterAchievement(int32_t seasonIdx,
                                                                               const Dict<int32_t, int32_t>& updateList) override;
  Promise<Web::QueryUpdateDailyRankingPoint::Response> UpdateDailyRankingPoint(int32_t contentsId, const Str& charName, int32_t jobId,
                                                                               int32_t point) override;
  Promise<Web::QueryUpdateHighScoreRankingPoint::Response> UpdateHighScoreRankingPoint(int32_t contentsId, const Str& charName,
                                                                                       int32_t jobId, int32_t point) override;
  Promise<Web::QueryUpdatePeriodRankingPoint::Response> UpdatePeriodRankingPoint(int32_t contentsId, const Str& charName, int32_t jobId,
                                                                                 int32_t point) override;
  void SetMarketHeader(const Str& key, const Str& value) override;
  Promise<Market::Interfaces::CalculateConsumeResponse> MarketCalculate(const Seq<uint64_t>& calcIds) override;
  Promise<Market::Interfaces::UpdateItemResponse> MarketRegister(uint64_t charIdx, uint64_t itemIdx, int32_t itemClassId, int32_t amount,
                                                                 int32_t sellPrice) override;
  Promise<Market::Interfaces::UpdateItemResponse> MarketAction(const Str& action, uint64_t marketIdx, int32_t amount) override;
  Promise<Market::Interfaces::ExpireItemsResponse> MarketExpire(const Seq<uint64_t>& marketIds) override;
  Promise<bool> MarketCheat(const Str& cmd, const Seq<Str>& args) override;
  Promise<Seq<Market::Interfaces::CalculateModel>> MarketCalculateLoad() override;
  Promise<Seq<Market::Interfaces::MarketItemModel>> MarketMyLoad() override;
  Promise<> FieldBossStartLogging(const Str& actionId, const Str& channelCode, int32_t zoneId, int32_t bossHandle, int32_t bossId,
                                  int32_t bossLevel, float x, float y) override;
  Promise<> FieldBossEndLogging(const Web::FieldBossEnd& log) override;
  Promise<> FieldBossRecordLogging(const Str& actionId, const Str& channelCode, int32_t bossHandle, int32_t bossId, int32_t bossLevel,
                                   float x, float y, int32_t rank, int32_t score, const Dict<int32_t, int32_t>& rewardItems) override;
  Promise<> PlayerDeadLogging(const Web::PlayerDeadLogging& log) override;
  Promise<> PlayerResurrectionLogging(const Str& chioce, float posX, float posY, int32_t currentSoulCrystalCount) override;
  Promise<> MarketRegisterLogging(uint64_t marketIdx, const DbItemObject& itemObj, int32_t amount, int32_t price, int32_t currentMoney,
                                  int32_t nextMoney) override;
  Promise<> MarketUpdate(const Web::MarketUpdateLogging& log) override;
  Promise<> MarketExpireLogging(const Seq<Web::MarketExpireLogging::Market>& list) override;
  Promise<> MarketCalculateLogging(int32_t CurrentGameMoney, const Seq<Web::MarketCalculateLogging::Calculate>& list) override;
  Promise<> QuestFailLogging(const Str& questName) override;
  Promise<Web::CheatAuthCheck::Response> CheatAuthCheck(const Str& command, const Seq<Str>& args) override;
  Promise<Web::CheatCommand::Response> Cheat(const Str& command, const Seq<Str>& args) override;
  Promise<Web::CharacterNotifyEntering::Response> NotifyEnteringChannel() override;
  Promise<> NotifyLeaveWorld(int32_t daemonId) override;
  Promise<> NotifyReturnBarrack() override;
  Promise<Web::CharacterNotifyEnteringInstance::Response> NotifyEnteringInstance(int32_t dungeonId) override;
  Promise<> NotifyEnteredMap(const Str& actionId, const Str& channelCode, int32_t zoneId, float posX, float posY,
                             Web::CharacterNotifyEnteredMap::EnterMapType type, bool sameDaemon, int32_t dungeonId) override;
  Promise<Web::CharacterCheckMoveChannel::Response> CheckLeaveChannel() override;
  Promise<Web::CharEquipItemLevelUp::Response> LevelUpItem(uint64_t itemGuid, const Dict<uint64_t, int32_t>& matGuids) override;
  Promise<Web::CharItemFusion::Response> FusionItem(uint64_t itemGuid, uint64_t targetGuid) override;
  Promise<Web::CharEquipItemReinforce::Response> ReinforceItem(uint64_t mainItem, const Dict<uint64_t, int32_t>& materials) override;
  Promise<Web::CharItemEnchant::Response> EnchantItem(uint64_t mainItemGuid, const Seq<int32_t>& fixedOptionSlots,
                                                      const Dict<uint64_t, int32_t>& materials) override;
  Promise<Web::UserItemTranscendence::Response> TranscendenceItem(uint64_t mainItemGuid, uint64_t targetItemGuid,
                                                                  const Dict<uint64_t, int32_t>& materialItems) override;
  Promise<Web::ExtendInventorySlots::Response> ExtendInventorySlots(int32_t maxInvSlotId, int32_t increase) override;
  Promise<Web::FellowLootBoxRequest::Response> FellowLootBoxOpen(int32_t lootBoxId) override;
  Promise<Web::SummonFellow::Response> SummonFellow(const Str& actionId, int32_t fellowId, int32_t fellowLevel,
                                                    int32_t fellowRank) override;
  Promise<Web::UnSummonFellow::Response> UnSummonFellow(const Str& actionId, Web::UnsummonType type, int32_t fellowId, int32_t fellowLevel,
                                                        int32_t fellowRank) override;
  Promise<Web::FellowLevelUp::Response> FellowLevelUp(int32_t fellowId, int32_t familyItemId, int32_t count) override;
  Promise<Web::RankUpFellow::Response> FellowRankUP(int32_t fellowId) override;
  Promise<Web::UpdateFellowExp::Response> UpdateFellowExp(const Str& actionId, int32_t fellowId, int32_t prevExp, int32_t exp) override;
  Promise<Web::UpdateFellowStamina::Response> UpdateFellowStamina(const Str& actionId, int32_t fellowId, int32_t stamina,
                                                                  bool activated) override;
  Promise<Web::FellowStaminaRecoveryItem::Response> FellowStaminaRecoveryItem(int32_t fellowId, int32_t familyItemId) override;
  Promise<Web::FellowStaminaRecoveryTp::Response> FellowStaminaRecoveryTp(int32_t fellowId) override;
  Promise<Web::CompleteFieldAchievement::Response> CompleteFieldAchievement(int32_t fieldAchieveId) override;
  Promise<Web::RewardFieldAchievement::Response> RewardFieldAchievement(bool allReceive, int32_t fieldAchieveId) override;
  Promise<Web::SetCharacterTitle::Response> SetCharacterTitle(int32_t prevTitleId, int32_t charTitleId) override;
  Promise<Web::AcquireJob::Response> AcquireCharacterJob(int32_t classId) override;
  Promise<Web::GetRestPointReward::Response> GetRestPointReward() override;
  Promise<Web::LocalRewardsReload::Response> ReloadLocalRewards(int32_t level) override;
  Promise<Web::FamilyStorageStore::Response> FamilyStorageStore(uint64_t itemGuid, int32_t stackCount) override;
  Promise<Web::FamilyStorageTake::Response> FamilyStorageTake(uint64_t itemGuid, int32_t stackCount) override;
  Promise<Web::FamilyStorageExtend::Response> FamilyStorageExtend(int32_t increase) override;
  Promise<Web::FamilyStorageItemDisplay::Response> FamilyStorageDisplaySet(
      int32_t slotIndex, uint64_t itemGuid, const Seq<Web::FamilyStorageItemDisplay::Logging>& prevStorageItem,
      const Ref<Web::FamilyStorageItemDisplay::Logging>& nextStorageItem) override;
  Promise<Web::FamilyPropertyUpdateRequest::Response> UpdateFamilyProperty(const Str& key, int32_t value) override;
  Promise<Web::FamilyItemContents::Response> FamilyItemContents(Web::EFamilyItemContents type, int32_t familyItemId,
                                                                int32_t count) override;
  Promise<Web::GetFamilyMapFog::Response> GetFamilyMapFog(int32_t zoneId) override;
  Promise<Web::DailyQuestRewardRequest::Response> DailyQuestRewardRequest(int32_t dailyQuestClassId) override;
  Promise<Web::DailyQuestTotalRewardRequest::Response> DailyQuestTotalRewardRequest(int32_t targetClassId) override;
  Promise<Web::AchievementReward::Response> AchievementReward(const Seq<int32_t>& achievements, bool all) override;
  Promise<Web::MasterAchievementGetListRequest::Response> GetMasterAchievementModelList(int32_t seasonIdx) override;
  Promise<Web::MasterAchievementRewardRequest::Response> RewardMasterAchievement(int32_t seasonIdx, int32_t classId) override;
  Promise<Web::LootBoxRequest::Response> LootBoxOpen(int32_t lootBoxId) override;
  Promise<Web::UpdateCompanionStatus::Response> UpdateCompanionStatus(const Web::UpdateCompanionStatus& request) override;
  Promise<Web::CompanionFeeding::Response> FeedingCompanion(int32_t companionId, int32_t familyItemId, int32_t useItemCount) override;
  Promise<Web::LearnAbility::Response> LearningAbility(int32_t abilityId, const Dict<uint64_t, int32_t>& materials) override;
  Promise<Web::FamilyLoadToZone::Response> LoadFamilyInfo() override;
  Promise<Web::CharItemUse::Response> UseItem(uint64_t itemGuid, const Seq<int32_t>& choices) override;
  Promise<Web::CharItemUseAll::Response> UseItemAll(uint64_t itemGuid) override;
  Promise<Web::CharItemBindUnlock::Response> BindUnlockItem(uint64_t unlockItemGuid, uint64_t targetItemGuid) override;
  Promise<Web::CharItemRecycle::Response> RecycleItem(const Seq<Web::CharItemModel>& items) override;
  Promise<Web::CharItemSell::Response> SellItem(uint64_t itemGuid, int32_t count) override;
  Promise<Web::CharItemsSell::Response> SellItems(const Seq<Web::CharItemModel>& items) override;
  Promise<Web::CharItemCraft::Response> CraftItem(const Str& craftName, int32_t questClassId, int32_t craftCount) override;
  Promise<Web::CharCardItemFusion::Response> FusionCardItem(uint64_t charGuid, uint64_t itemGuid,
                                                            const Seq<uint64_t>& targetGuids) override;
  Promise<Web::CharCardItemEquip::Response> EquipCardItem(uint64_t itemGuid, uint64_t cardGuid) override;
  Promise<Web::CharCardItemUnequip::Response> UnequipCardItem(uint64_t itemGuid, uint64_t cardGuid) override;
  Promise<Web::CharItemShopTrade::Response> ShopBuying(const Str& category, int32_t itemId, int32_t count, const Str& stampToken) override;
  Promise<Web::PickUpTrade::Response> PickUpBuying(int32_t gachaId, int32_t pickupId) override;
  Promise<Web::CharItemShopRestore::Response> RestorePurchase(const Str& productId, const Str& stampToken, int32_t shopId) override;
  Promise<Web::DungeonFeeReset::Response> ResetDungeonFee(int16_t dungeonType) override;
  Promise<Web::DungeonCreateStart::Response> DungeonCreate(int32_t dungeonId, bool isHost, bool isAdditionalReward,
                                                           const Seq<Web::UserChoice>& userChoices) override;
  Promise<Web::EnterZoneByChannelCode::Response> CharEnterZoneByHandle(const Str& charName, const Str& channelCode, double lookX,
                                                                       double lookY) override;
  Promise<Web::EnterZoneByLastId::Response> CharEnterZoneByLastId() override;
  Promise<Web::RegularlyDungeonStart::Response> DungeonStart(int32_t dungeonClassId, int32_t dungeonType, bool isHost,
                                                             bool isAdditionalReward, bool reenter, const Seq<Web::UserChoice>& userChoices,
                                                             const Ref<Web::EquipFellow>& equipFellow,
                                                             const Ref<Web::EquipVidaru>& equipVidaru) override;
  Promise<Web::RegularlyDungeonEnd::Response> DungeonEnd(int32_t dungeonClassId, int32_t dungeonType, double playTime, int8_t achieve,
                                                         int8_t result, int32_t rewardRank, bool needLearnCraft, int32_t overAllPoint,
                                                         DateTime startTime, const Seq<Web::UserChoice>& userChoices,
                                                         const Ref<Web::EquipFellow>& equipFellow,
                                                         const Ref<Web::EquipVidaru>& equipVidaru) override;
  Promise<Web::RegularlyDungeonFail::Response> DungeonFail(int32_t dungeonEntranceId, int32_t dungeonType, int32_t overAllPoint,
                                                           DateTime startTime, double playTime, const Seq<Web::UserChoice>& userChoices,
                                                           DungeonEndType endType, const Ref<Web::EquipFellow>& equipFellow,
                                                           const Ref<Web::EquipVidaru>& equipVidaru) override;
  Promise<Web::RankingDungeonStart::Response> RankingDungeonStart(int32_t dungeonClassId, int32_t dungeonType, bool reenter,
                                                                  const Ref<Web::EquipFellow>& equipFellow,
                                                                  const Ref<Web::EquipVidaru>& equipVidaru) override;
  Promise<Web::RankingDungeonEnd::Response> RankingDungeonEnd(int32_t dungeonClassId, int32_t dungeonType, double playTime, int8_t achieve,
                                                              int8_t result, int32_t rewardRank, int32_t bossPoint, int32_t overAllPoint,
                                                              DateTime startTime, const Ref<Web::EquipFellow>& equipFellow,
                                                              const Ref<Web::EquipVidaru>& equipVidaru, int32_t seasonIndex) override;
  Promise<Web::CharacterMailRecv::Response> RecvCharacterMails(const Seq<uint64_t>& mailGuidList) override;
  Promise<Web::FamilyMailRecv::Response> RecvFamilyMails(uint64_t recvOtherCharGuid, const Seq<uint64_t>& mailGuidList) override;
  Promise<Web::MarketMailRecv::Response> RecvMarketMails(uint64_t recvCharGuid, const Seq<uint64_t>& mailGuids) override;
  Promise<Web::UserEventReward::Response> AttendanceEvent(int32_t eventId) override;
  Promise<Web::CreateGuild::Response> CreateGuild(const Str& name, const Str& notice, int32_t emblemId, bool isPublic, bool isAccept,
                                                  int32_t tagId1, int32_t tagId2) override;
  Promise<Web::GuildMoneyDonation::Response> DonationPlayerMoneyGuild(int32_t donationAmount) override;
  Promise<Web::GuildMemberShopBuy::Response> GuildMemberShopBuy(int32_t classId) override;
  Promise<Web::GuildSimpleInfoLoad::Response> GuildInfoReload() override;
  Promise<Web::GuildBuffLoad::Response> GuildBuffReload() override;
  Promise<Web::CustomizeChange::Response> ChangeCustomize(const Seq<int32_t>& items, const Seq<Web::CustomizeChange::Customize>& customizes,
                                                          uint64_t coupon) override;

 private:
  using Settle = Func<void(std::string_view answer)>;
  using Fail = Func<void(const std::exception_ptr& error)>;
  struct HttpCommand {
    Web::CommandWrapper Command;
    Func<void()> UpdateRefValue;  // takes the newest values into the command, just before it is written
    Settle OnSuccess;             // what it throws goes to OnFailure
    Fail OnFailure;
  };
  struct HttpRequest {
    WebRequestHelper::HttpRequest Request;
    Settle OnSuccess;
    Fail OnFailure;
  };

  // The two ways of an operation: see Operations.h.
  template <class Command>
  Promise<typename Command::Response> Query(const Ref<Command>& command, const Func<void()>& refresh = {}, bool checked = true);
  template <class Request, class None = NullError>
  Promise<typename Request::Answer> Send(const Request& request, const None& none = None());

  void AppendCommand(HttpCommand&& cmd);
  void AppendRequest(HttpRequest&& request);
  // Sends, or handles an answer. False if the service couldn't be reached.
  bool Step();
  void SendCommands();
  void SendRequest();
  void HandleCommands(const WebRequestHelper::HttpResponse& response);
  void HandleRequest(const WebRequestHelper::HttpResponse& response);
  void Disconnect();

  PersistencyStatus status_{};
  std::vector<HttpCommand> _commandList, _commandRequest;  // those that wait, those under way
  std::deque<HttpRequest> _requestQueue;
  // Of the batch if there is one, else of the first request.
  std::optional<WebRequestHelper::HttpExchange> exchange_;
  Web::RetryHelper retryHelper;
  WebRequestHelper::HttpClient _restClient;
  ClientLib::Market::MarketServiceClient _marketClient;
};

}  // namespace ZoneServerLib::Persistency::Local
