/*
 * Carries the incoming packets on dungeons, the battleground and map fog into the client's state.
 * What the handlers learn goes to the DungeonRun, the current field map, DungeonData, the family's
 * fees or the fog inventory. DungeonRun's phase is shared between them: the sequence and waiting
 * packets set it, and the field map's properties reset it unless the dungeon has ended. The start
 * packet notes the dungeon's id on the map, and later property packets are checked against it.
 * Both reward packets go through ShowResult and CategoryOf.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/Globals.h"
#include "client/Session/PlaySeqLog.h"
#include "client/ViewModels/SanctumWar.h"
#include "client/ViewModels/ViewModel.h"
#include "client/Web/DungeonRequests.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "client/World/MapFogInventory.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Result.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Logger::Log::Error;
using Logger::Log::Warn;
using Models::DungeonPopUpType;

namespace {

// Shows the result of a dungeon; both kinds of packets have these fields.
template <class Reward>
void ShowResult(Client& client, const Reward& pks, ViewModels::DungeonReward reward) {
  // reward is the function's own copy: what the caller has filled in is kept, and the fields
  // common to both packets are added before the view gets it.
  reward.RewardItems = pks.rewardItem;
  reward.HostItems = pks.rewardItemHost;
  reward.IsFirst = pks.firstClear;
  Globals::ViewModel().dungeonInGameView.UpdateDungeonResultInfo(pks.rewardRankValue, pks.elapsedTime, reward);
  client.DungeonRun->ShowAgain();
}

// Null if the dungeon or its category isn't in the tables.
Ptr<IES::IESClass> CategoryOf(int32_t dungeonClassId) {
  // Two steps: the dungeon's entrance row names its category, and that name is the key into
  // DungeonCategory. The entrance is checked first because Category() is read from it.
  const auto entrance = IES::IESTableManager::GetClass("DungeonEntranceInfo", dungeonClassId);
  return entrance ? IES::IESTableManager::GetClass("DungeonCategory", entrance->Category()) : nullptr;
}

}  // namespace

// The course of a dungeon.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_START_DUNGEON& pks) {
  client_.DungeonRun->Begin();
  // The handler of PKS_ZC_FIELDMAP_IES accepts properties under this id as well as under the map's
  // own, so it must be set before the dungeon's properties come.
  client_.CurrentFieldMap->DungeonClassId = pks.dungeonId;
  client_.CurrentFieldMap->InitDungeon(pks.dungeonId);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_SEQUENCE_DUNGEON& pks) {
  using Sequence = PKS_ZC_SEQUENCE_DUNGEON::Sequence;
  PlaySeqLog::Debug(Format("[DUNGEON] 던전 진행중.. {0}", pks.sequence));
  switch (pks.sequence) {
    case Sequence::START_INFO:
      return client_.DungeonRun->Phase(DungeonPopUpType::StartInfo);
    case Sequence::END_INFO: {
      client_.AutoPlay->Mode(PlayerAutoMode::None);
      // Reads the flag and clears it in one step: it has to be off from here on, but its old value
      // still decides below whether to leave. If it was true, isOnItsWay is true and the request
      // goes out once the clear is recorded.
      const bool isOnItsWay = std::exchange(client_.QuestAutoPlay->IsQuestAutoPlay, false);
      client_.DungeonRun->Phase(DungeonPopUpType::EndInfo);
      client_.DungeonData->AddClearedDungeon(pks.dungeonClassId);
      Globals::ViewModel().UpdateDungeonFee();
      if (isOnItsWay) ReqLeaveDungeon(client_);  // nobody may be there to look at the result
      return;
    }
    case Sequence::FAILED:
      client_.DungeonRun->Phase(DungeonPopUpType::Failed);
      return client_.Movement->Stop();
    case Sequence::END_QUEST:
      return client_.DungeonRun->Phase(DungeonPopUpType::QuestClear);
    case Sequence::ERROR:
      // No phase is set here, so the one before the error stays.
      client_.DungeonRun->ShowAgain();
      return;
  }
  // Each case above returns, so only a value without a case gets here.
  throw OutOfRangeError("sequence");
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DUNGEON_REWARD& pks) {
  ViewModels::DungeonReward reward(pks.dungeonClassId);
  reward.GameMoney = pks.rewardGameMoney;
  reward.Exp = pks.rewardExp;
  reward.JobExp = pks.rewardJobExp;
  ShowResult(client_, pks, reward);
  // Fees are counted by category, not by dungeon. The result is already on display at this point,
  // so a dungeon missing from the tables loses only the update of its fee.
  if (const auto category = CategoryOf(pks.dungeonClassId))
    client_.FamilyData->DungeonFeeInven->UpdateUsedFee(category->ClassId(), pks.usedFee);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_RANK_DUNGEON_REWARD& pks) {
  ShowResult(client_, pks, ViewModels::DungeonReward(pks.dungeonClassId));
  const auto category = CategoryOf(pks.dungeonClassId);
  // Without a category neither the high score nor the fee is touched, though the result has been
  // shown.
  if (!category) return;
  // The high score only goes up: with 500 stored, a run of 300 changes nothing and one of 700
  // replaces it.
  if (client_.DungeonData->HighScorePoint() < pks.HighScorePoint) client_.DungeonData->HighScorePoint(pks.HighScorePoint);
  client_.FamilyData->DungeonFeeInven->UpdateUsedFee(category->ClassId(), pks.usedFee);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DUNGEON_ASK_RESURRECT&) {
  client_.DungeonRun->ShowAgain();
  PlaySeqLog::Debug("[DUNGEON] 던전에서 플레이어 사망.");
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_WAIT_USER_DUNGEON&) {
  client_.DungeonRun->Phase(DungeonPopUpType::Waiting);
  PlaySeqLog::Debug("[DUNGEON] 던전에서 다른 플레이어 대기중..");
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDMAP_IES& pks) {
  const Ref<FieldMap> map = client_.CurrentFieldMap;
  if (!map) return;
  // Either id will do. With a map of class 10 holding dungeon 20, packets for 10 and 20 are
  // loaded; one for 30 is logged and changes neither the properties, the boss points nor the
  // phase.
  if (pks.ClassId != map->ClassId() && pks.ClassId != map->DungeonClassId)
    return Error("ClientPacketDispatcher", "miss match map classId : {0} / {1}", map->ClassId(), pks.ClassId);
  map->LoadProperties(pks.Properties);
  // A packet need not carry BossPoint. If it doesn't, DungeonData isn't told anything and no value
  // is converted.
  const auto point = std::ranges::find(pks.Properties, "BossPoint", &PKS_ZC_FIELDMAP_IES_PROPERTY::name);
  if (point != pks.Properties.end()) client_.DungeonData->SetBossPoint(ToInt(point->value));
  // How the dungeon has ended stays to be seen, whatever else changes on the map.
  using enum DungeonPopUpType;
  const auto type = client_.DungeonRun->Phase();
  // StartInfo and Waiting, for example, give way to None here, while the three endings remain
  // until another handler sets a new phase.
  if (type != EndInfo && type != Failed && type != QuestClear) client_.DungeonRun->Phase(None);
}

// Entering dungeons.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_RESET_DUNGEON_FEE& pks) {
  // The list is changed only once the reset is confirmed; the type's entry is then updated with 0.
  if (pks.error == PKS_ZC_RESET_DUNGEON_FEE::ErrorCode::OK) client_.DungeonData->UpdateFeeList(pks.dungeonType, 0);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_CZ_RESET_DUNGEON_CLEARED&) { Globals::ViewModel().UpdateClearedDungeon(); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAILED_MOVE_TO_DUNGEON& pks) {
  // The code passes from the packet's enum to the event's by its number, so the two enums must
  // keep the same values for the same errors.
  const auto error = Events::FailedMoveToDungeonArgs::ErrorCode(static_cast<int32_t>(pks.Error));
  client_.OnFailedMoveToDungeon({error, pks.IsDungeonCondLock, pks.IsQuestCondLock});
}

// The battleground of three teams.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_SANCTUM_WAR_START_INFO& pks) {
  // The scoreboard is built anew for each start packet and put on the map last, so the map never
  // holds one that is half filled.
  const auto board = Ref<ViewModels::SanctumWarScoreboardViewModel>::New();
  for (const auto& info : pks.PlayerList) {
    const auto player = Ref<ViewModels::SanctumWarPlayerViewModel>::New();
    player->Handle = info.handle;
    player->Name = info.name;
    player->FactionId = info.factionId;
    player->JobId = info.jobId;
    board->PlayerList.push_back(player);
  }
  // Comes after the loop because the players must be in the list by then.
  board->InitializeViewModel();
  client_.CurrentFieldMap->SanctumWarScoreboard = board;
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_SANCTUM_WAR_SHOP_BUY& pks) {
  const auto& board = client_.CurrentFieldMap->SanctumWarScoreboard;
  // There is no scoreboard until the start packet has come, and a failed purchase must not stamp
  // an item.
  if (!board || pks.result != PKS_ZC_SANCTUM_WAR_SHOP_BUY::RESULT::SUCCESS) return;
  for (const auto& item : board->ShopItemList)
    if (item->ClassId == pks.shopClassId) {
      // The time is the one in the packet, not the client's clock. The search ends at the first
      // item of this class.
      item->LastUsedTimestamp = pks.timestamp;
      return;
    }
}

// Fog.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_MAPFOG_UPDATE& pks) {
  using STATE = PKS_ZC_MAPFOG_UPDATE::STATE;
  MapFogInventory& fog = *client_.MapFogInventory;
  // These two states end here without the update flag. NOT_FOUND_MAPFOGDATA completes the zone
  // whatever isComplete says; COMPLETE does so only if isComplete is set, and otherwise changes
  // nothing.
  if (pks.state == STATE::COMPLETE || pks.state == STATE::NOT_FOUND_MAPFOGDATA) {
    if (pks.isComplete || pks.state == STATE::NOT_FOUND_MAPFOGDATA) fog.UpdateCompleteMapFog(pks.mapZoneId);
    return;
  }
  // A duplicate is opened like a new group, so a client that had missed the first opening catches
  // up.
  if (pks.state == STATE::UPDATE_GROUPID || pks.state == STATE::DUPLICATE_GROUPID) fog.OpenMapFogState(pks.updateGroupId);
  if (pks.state == STATE::INVALID_GROUPID)
    Warn("ClientPacketDispatcher", "MapFog UpdateFailed. state:{0}, mapZoneId:{1}, mapFogGroupId:{2}", pks.state, pks.mapZoneId,
         pks.updateGroupId);
  // Reached by INVALID_GROUPID too: the warning doesn't keep the flag from being turned on.
  fog.TurnOnUpdateFlag();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_MAPFOG_LIST& pks) {
  MapFogInventory& fog = *client_.MapFogInventory;
  // Fog of a zone other than the current one, or fog that comes before there is a map, is only
  // loaded. The current fog and the update flag are left alone.
  if (!client_.CurrentFieldMap || client_.CurrentFieldMap->ClassId() != pks.zoneId)
    return fog.LoadMapFog(pks.zoneId, pks.isComplete, pks.groupState);
  fog.InitCurMapFog(pks.zoneId, pks.isComplete, pks.groupState);
  fog.TurnOnUpdateFlag();
}

}  // namespace ClientLib::ClientPacketDispatchers
