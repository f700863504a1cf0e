#include <algorithm>

#include "base/Promise.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Logger::Log::Error;

namespace {

constexpr double kSkipDelay = 2;  // seconds before automatic play goes on

bool IsSkippingMovies(const Client& client) {
  return client.QuestAutoPlay->IsQuestAutoPlay && client.QuestAutoPlay->IsQuestAutoPlaySkipMovie;
}

}  // namespace

// Death and resurrection.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_PLAYER_DEAD& pks) {
  client_.PendingDeadDialog = Ref<PKS_ZC_PLAYER_DEAD>::New(pks);
  client_.VirtualPlayerInput->ResetPressed();
  PlaySeqLog::Debug(Format("[PC] 플레이어 사망. 대기 시간 : {0}", pks.respawnWaitTime));
  client_.TaskManager->AddResurrect(pks.dialogHandle);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_PLAYER_RESURRECTION_RESULT& pks) {
  using RESULT = PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT;
  if (pks.result != RESULT::SUCCESS) {
    if (pks.result == RESULT::FAILED_SOUL_CRYSTAL || pks.result == RESULT::FAILED_RESPAWN_TIME) {
      client_.PendingDeadDialog = Ref<PKS_ZC_PLAYER_DEAD>::New();
      client_.PendingDeadDialog->respawnWaitTime = pks.respawnWaitTime;
      client_.PendingDeadDialog->soulCrystalCount = pks.soulCrystalCount;
    }
    PlaySeqLog::Debug(Format("[PLAYER] 부활 실패. - {0}", pks.result));
    return;
  }
  client_.PendingDeadDialog = nullptr;
  // The display is still dead for a moment.
  client_.WaitFor(client_.Clock->Delay()).Then([&client = client_] {
    client.Targets->Choose(0);
    client.SkillRequests->EndWaits();
  });
  if (client_.IsDungeon()) client_.DungeonRun->Phase({});
  // The battleground is a dungeon in which one dies as in the field.
  const auto& map = client_.CurrentFieldMap;
  if (!client_.IsDungeon() || (map && map->SanctumWarScoreboard)) client_.TaskManager->ExitResurrect();
  PlaySeqLog::Debug("[PLAYER] 부활 ");
}

// Dialogues, movies and videos.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DIALOGByName& pks) {
  OrderedMap<Str, Str> args;
  for (const auto& [name, value] : pks.args) args[name] = value;
  client_.TaskManager->AddDialog(pks.dialogHandle, pks.dialogName, pks.questName, pks.npc_handle, args);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_EXITDIALOG_CHECK& pks) { client_.TaskManager->ExitDialogForced(pks.dialogHandle); }

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_MOVIE& pks) {
  if (IsSkippingMovies(client_)) {
    ReqMovieEnd(client_, pks.MovieHandle);
    client_.QuestAutoPlay->AddWaitTime(kSkipDelay);
  } else {
    client_.TaskManager->AddMovie(pks.MovieHandle, pks.MovieName, pks.DoNotSyncPos);
  }
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_VIDEO& pks) {
  if (IsSkippingMovies(client_)) {
    ReqVideoEnd(client_, pks.VideoHandle);
    client_.QuestAutoPlay->AddWaitTime(kSkipDelay);
  } else {
    Logger::Log::Debug("Packet.Message.PKS_ZC_VIDEO", "VideoHandle : {0} _ VideoName : {1}", pks.VideoHandle, pks.VideoName);
    client_.TaskManager->AddVideo(pks.VideoHandle, pks.VideoName);
  }
}

// Quests.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_PLAYER_QUEST_END& pks) {
  using RESULT = PKS_ZC_PLAYER_QUEST_END::RESULT;
  if (pks.Idspace == GameCommon::EIdspace::CraftQuest) return;
  const Str idspace = EnumName(pks.Idspace);
  const auto row = IES::IESTableManager::GetClass(idspace, pks.ClassId);
  if (!row) {
    Error("OnPacketReceive(PKS_ZC_PLAYER_QUEST_END pks)", "not found quest : {0}", pks.ClassId);
    return;
  }
  const auto trace = [&](const char* format, const char* category) {
    PlaySeqLog::Debug(Format(format, row->GetStringOrDefault("caption"), idspace, pks.ClassId), category);
  };
  if (pks.Result == RESULT::COMPLETE) {
    trace("[QUEST] '{0}' 퀘스트 성공. ({1}.{2})", "퀘스트 완료");
    PlaySeqLog::SetGlobalContent("Player_LastClearQuest", row->ClassName());
    if (const Ref<FieldMap> map = client_.CurrentFieldMap) map->CompleteQuest(row->Idspace(), row->ClassId());
  } else if (pks.Result == RESULT::SKIPPED) {
    trace("[QUEST] '{0}' 퀘스트 스킵. ({1}.{2})", "퀘스트 스킵");
    PlaySeqLog::SetGlobalContent("Player_SkippedQuest", row->ClassName());
  } else {
    trace("[QUEST] '{0}' 퀘스트 실패. ({1}.{2})", "");
  }
}

// A dialogue gives the reward of each; of a group, its last quest stands for all.
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_PLAYER_QUEST_SKIPPED& pks) {
  const auto quests = IES::IESTableManager::GetTable("Quest");
  std::vector<Ptr<IESClass>> rewarded;
  OrderedSet<Str> groups;
  for (const int32_t classId : pks.SkipQuests) {
    const auto row = quests->TryGet(classId);
    if (!row) {
      Error("OnPacketReceive(PKS_ZC_PLAYER_QUEST_SKIPPED)", "not found quest in SkipQuests : {0}", classId);
    } else if (row->Group().empty()) {
      rewarded.push_back(row);
    } else {
      groups.Add(row->Group());
    }
  }
  for (const Str& group : groups)
    if (const auto rows = quests->GetByGroup(group); !rows.empty()) rewarded.push_back(rows.back());
  for (const auto row : rewarded) client_.TaskManager->AddDialog(-row->ClassId(), "skip_reward", row->ClassName(), 0, {});
}

}  // namespace ClientLib::ClientPacketDispatchers
