// The operations for rewards, dungeons, mails, guilds and the family's storage.
#include "foundation/Logger/Log.h"
#include "zone/Persistency/Operations.h"

namespace ZoneServerLib::Persistency::Local {

// Absent choices go out as an empty list.
static Seq<Web::UserChoice> OrEmpty(const Seq<Web::UserChoice>& choices) {
  return choices.IsNull() ? Seq<Web::UserChoice>(empty) : choices;
}

Promise<Web::AchievementReward::Response> Self::AchievementReward(const Seq<int32_t>& achievements, bool all) {
  return Send(Web::AchievementReward{achievements, all});
}
Promise<Web::DungeonCreateStart::Response> Self::DungeonCreate(int32_t dungeonId, bool isHost, bool isAdditionalReward,
                                                               const Seq<Web::UserChoice>& userChoices) {
  return Send(Web::DungeonCreateStart{dungeonId, isHost, isAdditionalReward, OrEmpty(userChoices)});
}
Promise<Web::DungeonFeeReset::Response> Self::ResetDungeonFee(int16_t dungeonType) {
  Logger::Log::Info("Dungeon", "WebReqGetRegularlyDungeon {0}", dungeonType);
  return Send(Web::DungeonFeeReset{dungeonType});
}
Promise<Web::CharacterMailRecv::Response> Self::RecvCharacterMails(const Seq<uint64_t>& mailGuidList) {
  return Send(Web::CharacterMailRecv{mailGuidList});
}
Promise<Web::FamilyMailRecv::Response> Self::RecvFamilyMails(uint64_t recvOtherCharGuid, const Seq<uint64_t>& mailGuidList) {
  return Send(Web::FamilyMailRecv{recvOtherCharGuid, mailGuidList});
}
Promise<Web::MarketMailRecv::Response> Self::RecvMarketMails(uint64_t recvCharGuid, const Seq<uint64_t>& mailGuids) {
  return Send(Web::MarketMailRecv{recvCharGuid, mailGuids});
}
Promise<Web::UserEventReward::Response> Self::AttendanceEvent(int32_t eventId) { return Send(Web::UserEventReward{eventId}); }
Promise<Web::CreateGuild::Response> Self::CreateGuild(const Str& name, const Str& notice, int32_t emblemId, bool isPublic, bool isAccept,
                                                      int32_t tagId1, int32_t tagId2) {
  return Send(Web::CreateGuild{.GuildName = name,
                               .Notice = notice,
                               .IsPublic = isPublic,
                               .IsAccept = isAccept,
                               .EmblemId = emblemId,
                               .TagId1 = tagId1,
                               .TagId2 = tagId2},
              InvalidCastError());
}
Promise<Web::GuildMoneyDonation::Response> Self::DonationPlayerMoneyGuild(int32_t donationAmount) {
  return Send(Web::GuildMoneyDonation{donationAmount}, InvalidCastError());
}
Promise<Web::GuildMemberShopBuy::Response> Self::GuildMemberShopBuy(int32_t classId) { return Send(Web::GuildMemberShopBuy{classId}); }
Promise<Web::GuildSimpleInfoLoad::Response> Self::GuildInfoReload() { return Send(Web::GuildSimpleInfoLoad{}); }
Promise<Web::GuildBuffLoad::Response> Self::GuildBuffReload() { return Send(Web::GuildBuffLoad{}); }
Promise<Web::CustomizeChange::Response> Self::ChangeCustomize(const Seq<int32_t>& items,
                                                              const Seq<Web::CustomizeChange::Customize>& customizes, uint64_t coupon) {
  return Send(Web::CustomizeChange{items, customizes, coupon});
}
Promise<Web::ExtendInventorySlots::Response> Self::ExtendInventorySlots(int32_t maxInvSlotId, int32_t increase) {
  return Send(Web::ExtendInventorySlots{maxInvSlotId, increase});
}
Promise<Web::RegularlyDungeonStart::Response> Self::DungeonStart(int32_t dungeonClassId, int32_t dungeonType, bool isHost,
                                                                 bool isAdditionalReward, bool reenter,
                                                                 const Seq<Web::UserChoice>& userChoices,
                                                                 const Ref<Web::EquipFellow>& equipFellow,
                                                                 const Ref<Web::EquipVidaru>& equipVidaru) {
  return Send(Web::RegularlyDungeonStart{.DungeonType = dungeonType,
                                         .DungeonClassId = dungeonClassId,
                                         .IsHost = isHost,
                                         .IsAdditionalReward = isAdditionalReward,
                                         .ReEnter = reenter,
                                         .UserChoices = OrEmpty(userChoices),
                                         .EquipFellow = equipFellow,
                                         .EquipVidaru = equipVidaru});
}
Promise<Web::RegularlyDungeonFail::Response> Self::DungeonFail(int32_t dungeonEntranceId, int32_t dungeonType, int32_t overAllPoint,
                                                               DateTime startTime, double playTime, const Seq<Web::UserChoice>& userChoices,
                                                               DungeonEndType endType, const Ref<Web::EquipFellow>& equipFellow,
                                                               const Ref<Web::EquipVidaru>& equipVidaru) {
  return Send(Web::RegularlyDungeonFail{dungeonEntranceId, dungeonType, overAllPoint, startTime, playTime, OrEmpty(userChoices), endType,
                                        equipFellow, equipVidaru});
}
Promise<Web::RegularlyDungeonEnd::Response> Self::DungeonEnd(int32_t dungeonClassId, int32_t dungeonType, double playTime, int8_t achieve,
                                                             int8_t result, int32_t rewardRank, bool needLearnCraft, int32_t overAllPoint,
                                                             DateTime startTime, const Seq<Web::UserChoice>& userChoices,
                                                             const Ref<Web::EquipFellow>& equipFellow,
                                                             const Ref<Web::EquipVidaru>& equipVidaru) {
  return Send(Web::RegularlyDungeonEnd{.DungeonType = dungeonType,
                                       .DungeonClassId = dungeonClassId,
                                       .PlayTime = playTime,
                                       .Achieve = achieve,
                                       .Result = result,
                                       .RewardRank = rewardRank,
                                       .NeedLearnCraft = needLearnCraft,
                                       .OverAllPoint = overAllPoint,
                                       .StartTime = startTime,
                                       .UserChoices = OrEmpty(userChoices),
                                       .EquipFellow = equipFellow,
                                       .EquipVidaru = equipVidaru});
}
Promise<Web::RankingDungeonStart::Response> Self::RankingDungeonStart(int32_t dungeonClassId, int32_t dungeonType, bool reenter,
                                                                      const Ref<Web::EquipFellow>& equipFellow,
                                                                      const Ref<Web::EquipVidaru>& equipVidaru) {
  return Send(Web::RankingDungeonStart{.DungeonType = dungeonType,
                                       .DungeonClassId = dungeonClassId,
                                       .ReEnter = reenter,
                                       .EquipFellow = equipFellow,
                                       .EquipVidaru = equipVidaru});
}
Promise<Web::RankingDungeonEnd::Response> Self::RankingDungeonEnd(int32_t dungeonClassId, int32_t dungeonType, double playTime,
                                                                  int8_t achieve, int8_t result, int32_t rewardRank, int32_t bossPoint,
                                                                  int32_t overAllPoint, DateTime startTime,
                                                                  const Ref<Web::EquipFellow>& equipFellow,
                                                                  const Ref<Web::EquipVidaru>& equipVidaru, int32_t seasonIndex) {
  return Send(Web::RankingDungeonEnd{.DungeonType = dungeonType,
                                     .DungeonClassId = dungeonClassId,
                                     .PlayTime = playTime,
                                     .Achieve = achieve,
                                     .Result = result,
                                     .RewardRank = rewardRank,
                                     .BossPoint = bossPoint,
                                     .OverAllPoint = overAllPoint,
                                     .StartTime = startTime,
                                     .EquipFellow = equipFellow,
                                     .EquipVidaru = equipVidaru,
                                     .SeasonIndex = seasonIndex});
}
Promise<Web::AcquireJob::Response> Self::AcquireCharacterJob(int32_t classId) { return Send(Web::AcquireJob{classId}); }
Promise<Web::DailyQuestRewardRequest::Response> Self::DailyQuestRewardRequest(int32_t dailyQuestClassId) {
  return Send(Web::DailyQuestRewardRequest{dailyQuestClassId});
}
Promise<Web::DailyQuestTotalRewardRequest::Response> Self::DailyQuestTotalRewardRequest(int32_t targetClassId) {
  return Send(Web::DailyQuestTotalRewardRequest{targetClassId});
}
Promise<Web::MasterAchievementGetListRequest::Response> Self::GetMasterAchievementModelList(int32_t seasonIdx) {
  return Send(Web::MasterAchievementGetListRequest{seasonIdx});
}
Promise<Web::MasterAchievementRewardRequest::Response> Self::RewardMasterAchievement(int32_t seasonIdx, int32_t classId) {
  return Send(Web::MasterAchievementRewardRequest{seasonIdx, classId});
}
Promise<Web::SetCharacterTitle::Response> Self::SetCharacterTitle(int32_t prevTitleId, int32_t charTitleId) {
  return Send(Web::SetCharacterTitle{prevTitleId, charTitleId});
}
Promise<Web::GetFamilyMapFog::Response> Self::GetFamilyMapFog(int32_t zoneId) { return Send(Web::GetFamilyMapFog{zoneId}); }
Promise<Web::FamilyStorageStore::Response> Self::FamilyStorageStore(uint64_t itemGuid, int32_t stackCount) {
  return Send(Web::FamilyStorageStore{itemGuid, stackCount});
}
Promise<Web::FamilyStorageTake::Response> Self::FamilyStorageTake(uint64_t itemGuid, int32_t stackCount) {
  return Send(Web::FamilyStorageTake{itemGuid, stackCount});
}
Promise<Web::FamilyStorageExtend::Response> Self::FamilyStorageExtend(int32_t increase) { return Send(Web::FamilyStorageExtend{increase}); }
Promise<Web::FamilyStorageItemDisplay::Response> Self::FamilyStorageDisplaySet(
    int32_t slotIndex, uint64_t itemGuid, const Seq<Web::FamilyStorageItemDisplay::Logging>& prevStorageItem,
    const Ref<Web::FamilyStorageItemDisplay::Logging>& nextStorageItem) {
  return Send(Web::FamilyStorageItemDisplay{
      .SlotIdx = slotIndex, .StorageItemGuid = itemGuid, .PrevStorageItems = prevStorageItem, .NextStorageItem = nextStorageItem});
}

}  // namespace ZoneServerLib::Persistency::Local
