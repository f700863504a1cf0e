// The operations for companions and fellows, and what else the player learns and opens.
#include "zone/Persistency/Operations.h"

namespace ZoneServerLib::Persistency::Local {

Promise<Web::SummonFellow::Response> Self::SummonFellow(const Str& actionId, int32_t fellowId, int32_t fellowLevel, int32_t fellowRank) {
  return Send(Web::SummonFellow{actionId, fellowId, fellowLevel, fellowRank});
}
Promise<Web::UnSummonFellow::Response> Self::UnSummonFellow(const Str& actionId, Web::UnsummonType type, int32_t fellowId,
                                                            int32_t fellowLevel, int32_t fellowRank) {
  return Send(Web::UnSummonFellow{actionId, type, fellowId, fellowLevel, fellowRank});
}
Promise<Web::FellowLevelUp::Response> Self::FellowLevelUp(int32_t fellowId, int32_t familyItemId, int32_t count) {
  return Send(Web::FellowLevelUp{fellowId, familyItemId, count});
}
Promise<Web::RankUpFellow::Response> Self::FellowRankUP(int32_t fellowId) { return Send(Web::RankUpFellow{fellowId}); }
Promise<Web::FellowLootBoxRequest::Response> Self::FellowLootBoxOpen(int32_t lootBoxId) {
  return Send(Web::FellowLootBoxRequest{lootBoxId});
}
Promise<Web::UpdateFellowExp::Response> Self::UpdateFellowExp(const Str& actionId, int32_t fellowId, int32_t prevExp, int32_t exp) {
  return Send(Web::UpdateFellowExp{actionId, fellowId, prevExp, exp});
}
Promise<Web::UpdateFellowStamina::Response> Self::UpdateFellowStamina(const Str& actionId, int32_t fellowId, int32_t stamina,
                                                                      bool activated) {
  return Send(Web::UpdateFellowStamina{actionId, fellowId, stamina, activated});
}
Promise<Web::FellowStaminaRecoveryItem::Response> Self::FellowStaminaRecoveryItem(int32_t fellowId, int32_t familyItemId) {
  return Send(Web::FellowStaminaRecoveryItem{fellowId, familyItemId});
}
Promise<Web::FellowStaminaRecoveryTp::Response> Self::FellowStaminaRecoveryTp(int32_t fellowId) {
  return Send(Web::FellowStaminaRecoveryTp{fellowId});
}
Promise<Web::CompleteFieldAchievement::Response> Self::CompleteFieldAchievement(int32_t fieldAchieveId) {
  return Send(Web::CompleteFieldAchievement{fieldAchieveId});
}
Promise<Web::RewardFieldAchievement::Response> Self::RewardFieldAchievement(bool allReceive, int32_t fieldAchieveId) {
  return Send(Web::RewardFieldAchievement{.FieldAchievementId = fieldAchieveId, .AllReceive = allReceive});
}
Promise<Web::LootBoxRequest::Response> Self::LootBoxOpen(int32_t lootBoxId) { return Send(Web::LootBoxRequest{lootBoxId}); }
Promise<Web::UpdateCompanionStatus::Response> Self::UpdateCompanionStatus(const Web::UpdateCompanionStatus& request) {
  return Send(request);
}
Promise<Web::CompanionFeeding::Response> Self::FeedingCompanion(int32_t companionId, int32_t familyItemId, int32_t useItemCount) {
  return Send(Web::CompanionFeeding{companionId, familyItemId, useItemCount});
}
Promise<Web::LearnAbility::Response> Self::LearningAbility(int32_t abilityId, const Dict<uint64_t, int32_t>& materials) {
  return Send(Web::LearnAbility{abilityId, materials});
}
Promise<Web::LocalRewardsReload::Response> Self::ReloadLocalRewards(int32_t level) { return Send(Web::LocalRewardsReload{}); }
Promise<Web::GetRestPointReward::Response> Self::GetRestPointReward() { return Send(Web::GetRestPointReward{}); }

}  // namespace ZoneServerLib::Persistency::Local
