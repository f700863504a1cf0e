// What the client's quests and the zone want shown, in each frame.
#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/movies/MovieWindows.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/quests/DialogText.h"
#include "frontend/quests/EpisodePopup.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/quests/QuestState.h"
#include "frontend/shell/FrameSteps.h"
#include "frontend/shell/GameManager.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Character.h"

using namespace ClientLib;
using IES::IESTableManager::GetClass;

namespace GameManager {

void AppendQuestHint(const Str& dialogName, float time) {
  const auto row = GetClass("DIALOG", dialogName);
  if (!row) return;
  const Str moving = row->GetStringOrDefault("DialogQuorra");
  for (const auto& page : ViewModel::ReadDialog(*row))
    HintPopup(page.Text, row->GetStringOrDefault("Caption"), moving.empty() ? row->GetStringOrDefault("DialogIMG") : moving,
              !moving.empty(), time);
}

// Some time after their quest began.
void CheckHintTiming() {
  static constexpr float kPause = 0.3f;
  static float waited = 0;
  waited += engine::Time::deltaTime();
  if (waited < kPause || UIGlobal::FocusWindowIsOpened()) return;
  waited = 0;
  QuestHintData& hints = questState().QuestHint;
  if (hints.hintList.empty()) return;
  const auto quest = First(client().Quests->Attached(), [](const ProgressChecker& each) {
    return each.BaseClass && each.BaseClass->ClassId() == client().Quests->CurrentId() &&
           each.IdSpace() == client().Quests->CurrentIdspace();
  });
  if (!quest || quest->BaseClass->ClassName() != hints.currQuest) return;
  const QuestHintData::DialogTime next = hints.hintList.front();
  if ((DateTime::UtcNow() - client().Quests->CurrentSince()).TotalSeconds() <= next.time) return;
  hints.hintList.erase(hints.hintList.begin());
  AppendQuestHint(next.dialogName, 5);
  if (hints.hintList.empty()) hints.currQuest = "";
}

// Videos that the zone has sent, each once.
void UpdateVideoTask() {
  static int32_t shown = 0;
  static Str name;
  if (!ZoneBuilder::IsReady() || TimeLinePlayer::IsPlay() || IsEpisodePopupOpen() || IsUnlockOpen() || IsTutorialOpen()) return;
  const Ref<ITaskData> task = client().TaskManager->First();
  if (!task || task->type != TaskType::video || task->state != TaskState::None || task->handle == shown) return;
  if (shown) client().TaskManager->ExitVideo(shown, name);
  shown = task->handle;
  name = task->name;
  PlayVideo(
      name,
      [task] {
        task->Process();
        SOUND::PausePelbrinMusicGroup(0, true);
      },
      [] {
        if (shown) client().TaskManager->ExitVideo(shown, name);
        shown = 0;
        name = "";
        SOUND::PausePelbrinMusicGroup(0, false);
      });
}

void PlayerDeadCheck() {
  constexpr char kWindow[] = "UIWindow_Dead";
  if (!client().Player || !client().CurrentFieldMap || !ZoneBuilder::IsReady()) return;
  // Dungeons ask for themselves, but for the battleground, where one rises again as in the field.
  if (client().IsDungeon() && !client().CurrentFieldMap->SanctumWarScoreboard) return;
  if (client().Player->IsAlive()) {
    if (UIGlobal::IsOpen(kWindow)) UIGlobal::CloseFocusWindow();
    return;
  }
  const auto death = client().PendingDeadDialog;
  if (!death || death->respawnWaitTime <= 0 || uiState() == UIState::Gacha || UIGlobal::IsOpen(kWindow) || !UIGlobal::IsWindow(kWindow))
    return;
  UIGlobal::OpenFocusWindow(kWindow, "OnDead");
  death->soulCrystalCount = death->respawnWaitTime = 0;  // once
}

// Statues and places that were found look different from now on.
void UpdateDiscoveries() {
  for (const char* category : {"DistrictObjWiki", "WarpStatueWiki"}) {
    const auto* changes = client().PlayWikiMgr->GetChangeList(category);
    for (const Str& name : changes ? *changes : std::vector<Str>()) {
      const auto row = GetClass("StaticNpc", name);
      if (const auto agent = row ? FieldObjectGenerator::GetSpecialObject(row->ClassId()) : nullptr) agent->OnChangeStaticNpcState(true);
    }
  }
  for (const char* category :
       {"CollectingResourceWiki", "DistrictObjWiki", "MonsterWiki", "NpcWiki", "ItemWiki", "QuestWiki", "WarpStatueWiki", "ZoneWiki"})
    if (auto* changes = client().PlayWikiMgr->GetChangeList(category)) changes->clear();
}

}  // namespace GameManager
