// Rewards, quests and warps of an object.
#include <cmath>

#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocResource.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/IJobInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocFellowAbilityInventory.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocFollowNpcManager.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/FocRanking.h"

namespace ZoneServerLib {

// Rewards.

void FieldObject::SendRewardMessage(int32_t targetHandle, Ptr<Messages::SendRewardMessage> msgBody) {
  if (!HasTag(EFOTag::PC) || !client_) return;
  Packet::Message::PKS_ZC_REWARD reward;
  reward.targetHandle = targetHandle;
  reward.LuckyFinish = msgBody->LuckyFinish;
  const auto add = [&](GameCommon::EPropId id, double amount) {
    if (amount > 0) reward.rewardProperties.Add({id, amount});
  };
  add(GameCommon::EPropId::Exp, msgBody->Exp);
  add(GameCommon::EPropId::JobExp, msgBody->JobExp);
  add(GameCommon::EPropId::GameMoney, static_cast<float>(msgBody->GameMoney));
  if (!msgBody->Items.empty()) reward.rewardItems = msgBody->Items;
  client_->SendPacket(reward);
}

void FieldObject::SendDungeonRewardMessage(const DungeonRewardMessage& msgBody) {
  if (!HasTag(EFOTag::PC)) return;
  if (auto* items = ItemInventoryComponent()) items->ReflectionItems(msgBody.createdItemList, msgBody.updatedItemList, true);

  // Sums as the service has them, also where they equal the zone's: that one counts what isn't stored yet.
  const int32_t money = msgBody.CurrentGameMoney.value_or(0);
  if (money > 0) SetGameMoney(money, false, true);
  const int64_t exp = msgBody.CurrentCharExp.value_or(0);
  if (auto* persist = PersistComponent(); persist && exp > 0) persist->SyncExpByWeb(exp);
  const int32_t jobExp = msgBody.CurrentJobExp.value_or(0);
  if (CurrentJob() && jobExp > 0) JobInventoryComponent()->SyncJobExpByWeb(jobExp);

  if (auto* items = GetComp<FocFamilyItems>(); items && !msgBody.familyItems.empty()) items->Update(msgBody.familyItems);
}

void FieldObject::SetGameMoney(int32_t gameMoney, bool sendGetMonenyMessageToFoc, bool sendSpendMonenyMessageToFoc) {
  auto* cash = FamilyCashComponent();
  if (!cash) return;
  // The service doesn't count what it hasn't been told yet.
  cash->SendgameMoneyMessageToFocComponent(gameMoney + cash->GetAddGameMoney(), sendGetMonenyMessageToFoc, sendSpendMonenyMessageToFoc);
  cash->SetGameMoneyByWeb(gameMoney);
}

void FieldObject::SendItemGetMessage(std::string_view itemType, std::string_view subCategory, std::string_view group, int32_t grade,
                                     int32_t addedCount) {
  if (auto* achievements = AchievementComponent()) achievements->UpdateGetItemAchievement(itemType, group, addedCount);
  if (auto* achievements = MasterAchievementComponent()) achievements->ItemGetCheck(group, addedCount);
  if (auto* quests = DailyQuestComponent()) quests->UpdateGetItemDailyQuest(group, subCategory, addedCount);
}

void FieldObject::SendCollectionResourceKillMessage() {
  if (auto* achievements = AchievementComponent()) achievements->UpdateAchievement("CollectingResource", "Count", 1);
  if (auto* achievements = MasterAchievementComponent()) achievements->UpdateRequest("GetCollectingResource", 1);
}

void FieldObject::Collect(int32_t attacker, int32_t damage) {
  if (auto* resource = GetComp<FocResource>()) resource->ReceiveCollect(attacker, damage);
}

// Quests.

void FieldObject::StartQuest(std::string_view questName, std::string_view groupName) {
  if (auto* followers = GetComp<FocFollowNpcManager>()) followers->StartedQuestAction(questName);
  ChangedQuestStateMessage msg;
  msg.questName = questName;
  msg.groupName = groupName;
  OnReceiveQuestMsg(this, QuestMsg::startedQuest, &msg);
  if (auto* sync = SynchronizeComponent()) {
    sync->RefreshVisibleListByCurrQuest();
    sync->OnSectorRefreshByQuest(questName);
  }
}

void FieldObject::CompleteQuest(std::string_view questName, std::string_view groupName) {
  if (auto* followers = GetComp<FocFollowNpcManager>()) followers->CompletedQuestAction(questName);
  ChangedQuestStateMessage msg;
  msg.questName = questName;
  msg.groupName = groupName;
  OnReceiveQuestMsg(this, QuestMsg::completedQuest, &msg);
  if (auto* wiki = PlayWikiComponent()) wiki->OnReceiveWikiMsg(PlayWikiMsg::QuestWiki, questName);
  if (auto* sync = SynchronizeComponent()) {
    sync->RefreshVisibleListByCurrQuest();
    sync->OnSectorRefreshByQuest(questName);
  }
  if (auto* quests = DailyQuestComponent()) quests->UpdateDailyQuestCount("QuestCount", 1);
  if (auto* ranking = GetComp<FocRanking>()) ranking->UpdateRankingPointRepeatQuest(questName);

  const auto dungeon = map_ && map_->IsInstanceZone() ? map_->AsDungeonMap() : nullptr;
  if (const auto script = dungeon ? dungeon->m_dungeonScript() : nullptr) script->CompleteQuest(dungeon, this, questName);
}

bool FieldObject::IsVisible(Ptr<IPC> pc) {
  auto* sync = pc ? static_cast<FieldObject&>(*pc).SynchronizeComponent() : nullptr;
  return sync && sync->GetVisibleStateByQuest(*this).isVisible;
}

// Place and life.

void FieldObject::Warp(Ptr<WarpDestMessage> message, bool offmesh) {
  const Vec2 dest{message->x, message->y}, look{message->lookX, message->lookY};
  FieldObjectExtensions::Warp(*this, offmesh, dest, look, *message);
  if (!HasTag(EFOTag::PC)) return;

  if (auto* followers = GetComp<FocFollowNpcManager>()) followers->Warp(offmesh, dest, look, *message);
  if (auto* vidarus = VidaruInventoryComponent()) vidarus->MapChanged();
  auto* fellows = FellowInventoryComponent();
  const auto fellow = fellows && map_ ? fellows->EquipFellowFO() : nullptr;
  if (!fellow) return;
  PathFinder::NavigationPoint near(dest, 0);
  map_->FindRandomPointAroundCircle({dest, 0}, 3, near);
  FieldObjectExtensions::Warp(*fellow, offmesh, near.Point2D(), look, *message);
}

void FieldObject::Resurrect() {
  if (auto* fellows = FellowInventoryComponent()) fellows->Resurrect();
}

void FieldObject::FreeResurrection() {
  if (GetOrDefault(ServiceCommon::IESNames::PropNames::HP) > 0) return;
  HP(std::floor(MaxHP() * (Level() > 5 ? 0.5 : 1)));
  ResetState();
}

void FieldObject::Suicide() {
  if (map_) map_->RemoveFieldObject(*this, true);
}

void FieldObject::RefreshAbilities() {
  if (auto* abilities = AbilityInventoryComponent()) abilities->Refresh();
  if (auto* abilities = FellowAbilityInventoryComponent()) abilities->Refresh();
}

void FieldObject::RefreshSkill() {
  if (auto* skills = SkillInventoryComponent()) skills->Refresh();
}

}  // namespace ZoneServerLib
