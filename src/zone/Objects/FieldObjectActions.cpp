// FieldObject: rewards, quests and warps.
#include <cmath>

#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocResource.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/FieldObjectExtensions.h"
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
#include "zone/Maps/FieldMap_Dungeon.h"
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
  // Besides sparing other objects the work, this check is what allows client_ to be used without
  // another test at the end.
  if (!HasTag(EFOTag::PC) || !client_) return;
  Packet::Message::PKS_ZC_REWARD reward;
  reward.targetHandle = targetHandle;
  reward.LuckyFinish = msgBody->LuckyFinish;
  const auto add = [&](GameCommon::EPropId id, double amount) {
    // Amounts of 0 or below are left out, so the packet lists only what was gained: Exp 120,
    // JobExp 0 and GameMoney 50 give two entries.
    if (amount > 0) reward.rewardProperties.Add({id, amount});
  };
  add(GameCommon::EPropId::Exp, msgBody->Exp);
  add(GameCommon::EPropId::JobExp, msgBody->JobExp);
  add(GameCommon::EPropId::GameMoney, static_cast<float>(msgBody->GameMoney));
  if (!msgBody->Items.empty()) reward.rewardItems = msgBody->Items;
  client_->SendPacket(reward);
}

// Brings a player's state in line with the result of a dungeon. A sum that the message lacks is
// read as 0, and sums of 0 or below are skipped, so a partial message changes only what it
// carries.
void FieldObject::SendDungeonRewardMessage(const DungeonRewardMessage& msgBody) {
  if (!HasTag(EFOTag::PC)) return;
  if (auto items = Items()) items->ReflectionItems(msgBody.createdItemList, msgBody.updatedItemList, true);

  // The service's sums are taken over even if they equal the zone's, which include earnings that aren't stored yet.
  const int32_t money = msgBody.CurrentGameMoney.value_or(0);
  // With these flags a lower sum is announced to the components as an expense, but a higher one
  // isn't announced as a gain.
  if (money > 0) SetGameMoney(money, false, true);
  const int64_t exp = msgBody.CurrentCharExp.value_or(0);
  if (auto persist = Persist(); persist && exp > 0) persist->SyncExpByWeb(exp);
  const int32_t jobExp = msgBody.CurrentJobExp.value_or(0);
  // JobInventory() is used without a check of its own: the test of CurrentJob() stands in for it,
  // so keep that test first.
  if (CurrentJob() && jobExp > 0) JobInventory()->SyncJobExpByWeb(jobExp);

  if (auto items = FamilyItems(); items && !msgBody.familyItems.empty()) items->Update(msgBody.familyItems);
}

// Two different sums are in play. With 1000 from the service and 50 earned but not stored, the
// components hear of 1050, while SetGameMoneyByWeb gets the plain 1000. Without family cash the
// call does nothing.
void FieldObject::SetGameMoney(int32_t gameMoney, bool sendGetMonenyMessageToFoc, bool sendSpendMonenyMessageToFoc) {
  auto cash = FamilyCash();
  if (!cash) return;
  // The service's sum lacks the money that isn't stored yet.
  cash->SendgameMoneyMessageToFocComponent(gameMoney + cash->GetAddGameMoney(), sendGetMonenyMessageToFoc, sendSpendMonenyMessageToFoc);
  cash->SetGameMoneyByWeb(gameMoney);
}

void FieldObject::SendItemGetMessage(std::string_view itemType, std::string_view subCategory, std::string_view group, int32_t grade,
                                     int32_t addedCount) {
  if (auto achievements = Achievement()) achievements->UpdateGetItemAchievement(itemType, group, addedCount);
  if (auto achievements = MasterAchievement()) achievements->ItemGetCheck(group, addedCount);
  if (auto quests = DailyQuest()) quests->UpdateGetItemDailyQuest(group, subCategory, addedCount);
}

// Counts one resource per call, under a separate key in each of the two components, so call it
// once for each resource.
void FieldObject::SendCollectionResourceKillMessage() {
  if (auto achievements = Achievement()) achievements->UpdateAchievement("CollectingResource", "Count", 1);
  if (auto achievements = MasterAchievement()) achievements->UpdateRequest("GetCollectingResource", 1);
}

void FieldObject::Collect(int32_t attacker, int32_t damage) {
  if (auto resource = Resource()) resource->ReceiveCollect(attacker, damage);
}

// Quests.

void FieldObject::StartQuest(std::string_view questName, std::string_view groupName) {
  if (auto followers = FollowNpcManager()) followers->StartedQuestAction(questName);
  ChangedQuestStateMessage msg;
  msg.questName = questName;
  msg.groupName = groupName;
  // The message is a local variable passed by address, so the pointer is good only until this
  // method returns.
  OnReceiveQuestMsg(this, QuestMsg::startedQuest, &msg);
  // What a player sees depends on its quests, as IsVisible shows, so the refresh comes after the
  // quest message has been handled.
  if (auto sync = Synchronize()) {
    sync->RefreshVisibleListByCurrQuest();
    sync->OnSectorRefreshByQuest(questName);
  }
}

// Runs the same steps as StartQuest in the same order, then the counters that only a finished
// quest moves, and the dungeon's script last.
void FieldObject::CompleteQuest(std::string_view questName, std::string_view groupName) {
  if (auto followers = FollowNpcManager()) followers->CompletedQuestAction(questName);
  ChangedQuestStateMessage msg;
  msg.questName = questName;
  msg.groupName = groupName;
  OnReceiveQuestMsg(this, QuestMsg::completedQuest, &msg);
  if (auto wiki = PlayWiki()) wiki->OnReceiveWikiMsg(PlayWikiMsg::QuestWiki, questName);
  if (auto sync = Synchronize()) {
    sync->RefreshVisibleListByCurrQuest();
    sync->OnSectorRefreshByQuest(questName);
  }
  if (auto quests = DailyQuest()) quests->UpdateDailyQuestCount("QuestCount", 1);
  if (auto ranking = Ranking()) ranking->UpdateRankingPointRepeatQuest(questName);

  // Both pointers may be null: outside an instance zone there is no dungeon, and a dungeon may
  // have no script. The quest then completes without this last step.
  const auto dungeon = map_ && map_->IsInstanceZone() ? map_->AsDungeonMap() : nullptr;
  if (const auto script = dungeon ? dungeon->m_dungeonScript() : nullptr) script->CompleteQuest(dungeon, this, questName);
}

// The argument is the viewer and this object is the one looked at. A null viewer, or one without
// the synchronizing component, sees nothing.
bool FieldObject::IsVisible(Ptr<FieldObject> pc) {
  auto sync = pc ? pc->Synchronize() : nullptr;
  return sync && sync->GetVisibleStateByQuest(*this).isVisible;
}

// Warps, resurrections and deaths.

void FieldObject::Warp(Ptr<WarpDestMessage> message, bool offmesh) {
  const Vec2 dest{message->x, message->y}, look{message->lookX, message->lookY};
  // This part is for any object; what follows moves a player's companions along with it.
  FieldObjectExtensions::Warp(*this, offmesh, dest, look, *message);
  if (!HasTag(EFOTag::PC)) return;

  if (auto followers = FollowNpcManager()) followers->Warp(offmesh, dest, look, *message);
  if (auto vidarus = VidaruInventory()) vidarus->MapChanged();
  auto fellows = FellowInventory();
  // The map is tested here because the search for a landing point below needs it; without a map
  // the fellow stays behind.
  const auto fellow = fellows && map_ ? fellows->EquipFellowFO() : nullptr;
  if (!fellow) return;
  // The point starts out as the player's own destination, which is where the fellow goes if the
  // search leaves it unchanged.
  PathFinder::NavigationPoint near(dest, 0);
  map_->FindRandomPointAroundCircle({dest, 0}, 3, near);
  FieldObjectExtensions::Warp(*fellow, offmesh, near.Point2D(), look, *message);
}

void FieldObject::Resurrect() {
  if (auto fellows = FellowInventory()) fellows->Resurrect();
}

void FieldObject::FreeResurrection() {
  // Reads the stored property instead of calling HP(), which may change the value while reading
  // it. An object with HP left is not touched.
  if (GetOrDefault(ServiceCommon::IESNames::PropNames::HP) > 0) return;
  // With MaxHP 101, level 6 gives 50, as the half is rounded down, and level 5 gives the full 101.
  HP(std::floor(MaxHP() * (Level() > 5 ? 0.5 : 1)));
  ResetState();
}

void FieldObject::Suicide() {
  if (map_) map_->RemoveFieldObject(*this, true);
}

void FieldObject::RefreshAbilities() {
  if (auto abilities = AbilityInventory()) abilities->Refresh();
  if (auto abilities = FellowAbilityInventory()) abilities->Refresh();
}

void FieldObject::RefreshSkill() {
  if (auto skills = SkillInventory()) skills->Refresh();
}

}  // namespace ZoneServerLib
