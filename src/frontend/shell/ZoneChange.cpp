// From one zone to the next, back to the login, and how the program pauses and ends.
#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/DungeonRequests.h"
#include "client/World/FieldObject.h"
#include "engine/Log.h"
#include "engine/Wait.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "foundation/Util/Time.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/effects/ZelkorSkillObjectManager.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/session/Options.h"
#include "frontend/session/SessionState.h"
#include "frontend/shell/CoroutineManager.h"
#include "frontend/shell/Display.h"
#include "frontend/shell/GameLoop.h"
#include "frontend/shell/GameManager.h"
#include "frontend/sound/EnvironmentSounds.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/system/ErrorPopup.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/PanelManager.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/ServiceCommon/ExpireTime.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace GameManager {

using engine::Wait;

namespace {

engine::RoutineHandle zoneChange;

void ClearField() {
  FieldObjectGenerator::DestroyAllFieldObject();
  ZelkorSkillObjectManager::DisableSkillObjects();
}

Routine<Wait> BuildZone(int32_t zoneId, GameCommon::FieldMapType mapType) {
  if (const auto& player = client().Player) {
    if (player->JobClass) ZoneBuilder::myJobID = player->JobClass->ClassId();
    ZoneBuilder::myGender = player->Gender;
  }
  ClearField();
  auto frame = Wait::Frame();
  co_yield frame;
  ReusableActorQueue::Clear();
  ActorResourceManager::Clear();
  ZoneBuilder::ZoneIDChanged(zoneId, mapType);
  auto untilReady = Wait::While([] { return !ZoneBuilder::IsReady(); });
  co_yield untilReady;
  FadeOut(0, 0);
  UIGlobal::CloseWindow("UIWindow_ZoneLoading", {.FindsAll = true});
  FadeIn(0, 0.3f);
  auto pause = Wait::Seconds(0.3f);
  co_yield pause;
}

}  // namespace

bool IsZoneChanging() { return IsZoneLeaving || zoneChange.IsRunning(); }

void ChangeZone(int32_t zoneId, GameCommon::FieldMapType mapType) {
  // The zone was told at once that it's shown, as in tests of packets: nobody builds it.
  if (ClientLib::Globals::OnEnterZoneHandler) return FadeIn(0, 0.3f);
  IsZoneLeaving = false;
  zoneChange.Stop();
  TimeLinePlayer::Stop();  // what it shows stays behind
  SkillAreaIndicator::Hide();
  UIGlobal::OnZoneChange();
  FadeIn(0, 0.3f);  // a picture and a tip, while one waits
  zoneChange = CoroutineManager::instance().StartRoutine(BuildZone(zoneId, mapType));
  EffectSystem::Clear();
}

void ClearZone() {
  FieldObjectGenerator::DestroyAllFieldObject();
  questState().PlayerQuestList.clear();
  PlayerQuestListChanged();
  questState().IsUpdateQuestMsgList = {.reason = "ClearZone", .updateRequested = true};
  questState().selectedQuest = nullptr;
  if (SkillAreaIndicator::TouchArea) SkillAreaIndicator::TouchArea->Object().Active(false);
  client().IsInWarp = false;
  ZoneBuilder::Clear();
  ReusableActorQueue::Clear();
  EffectSystem::Clear();
  EnvironmentSoundManager::instance().Clear();
  ActorResourceManager::Clear();
}

void RestartGame() {
  zoneChange.Stop();
  client().Restart();
  CloseError();  // also of what the end has cut short
  ClearZone();
  ResetSession();
  WrappedSceneManager::RestartGame_LoginScene();
  TimeLinePlayer::Stop();
  UIPanelManager::End();
  UIGlobal::CloseAllUI();
  InitLumoInfo();
  LoadGameOption();
  SOUND::PlayPelbrinMusicGroup(0, "barrack_login", "fade", 0);
  uiState(UIState::Main);
  ApplyCamera();
}

// Questions that the player confirms.

void ReturnBarrack() {
  ReqZoneLeaveWorld(client(), Packet::Message::PKS_CZ_LEAVE_WORLD::REASON::BARRACK_MOVE);
  UIGlobal::OpenWindow("UIWindow_ZoneLoading");
  UIGlobal::CloseAllUI();
}
static void EndDungeon() {
  TimeLinePlayer::Stop();
  ReqLeaveDungeon(client());
}

void AskLogout() { Ask(Question{.Message = Text(1165), .Buttons = {{Text(828)}, {Text(1058), RestartGame}}, .IsBlocking = true}); }
void AskToReturnBarrack() { Ask(Text(1294), Text(1295), ReturnBarrack); }
void AskToDungeonEnd() { Ask(Format("[00fa41]{0}[-]", Text(1240)), Text(1172), EndDungeon); }

// Pause and end.

namespace {

// Saves the player in the zone of this process, unless he is in a dungeon, which isn't saved. Errors are logged.
void SavePlayer(bool isLeaving) {
  const auto server = client().LocalServer();
  auto* zone = server ? dynamic_cast<ZoneServerLib::GameEngine*>(server->GetEngine().get()) : nullptr;
  if (!zone || !client().Player) return;
  const auto player = zone->ClientMng().Find(
      [](ZoneServerLib::Client& each) { return each.Player() && each.Player()->Handle() == client().Player->Handle; });
  const auto map = player ? player->Player()->CurrentMap() : nullptr;  // none on the way to another one
  if (map && !map->IsInstanceZone()) server->SavePlayerInfo(player->Player(), isLeaving);
}

template <class F>
void Guard(F step) {
  try {
    step();
  } catch (const std::exception& error) {
    engine::Log::Error(error.what());
  }
}

double pausedAt = 0;

}  // namespace

void OnPause(bool isPaused) {
  engine::Log::Message(Format("OnApplicationPause({0})", isPaused));
  if (isPaused) {
    OptionAlarmGame() == 1 ? AddAllLocalPush() : RemoveAllLocalPush();
    pausedAt = Util::Time::GetBootTime();
    return;
  }
  // A first download goes on.
  if (!CompletedDataLoad() || Util::Time::GetBootTime() - pausedAt <= ServiceCommon::ExpireTime::ApplicationPausedTimeout.TotalSeconds())
    return;
  Guard([] { SavePlayer(false); });
  RestartGame();
}

void OnQuit() {
  engine::Log::Message("OnApplicationQuit");
  FunnelLog("Abnormal_Termination");
  if (client().IsConnectLocalServer()) {
    Guard([] { SavePlayer(true); });
    Guard([] {
      if (client().LocalServer()) client().LocalServer()->Reset();
    });
  } else {
    Guard([] { ReqZoneLeaveWorld(client(), Packet::Message::PKS_CZ_LEAVE_WORLD::REASON::END_GAME); });
  }
  Guard([] { ClientLib::Globals::Exit(""); });
  ClientLib::Globals::Stowlet().Save();
}

}  // namespace GameManager
