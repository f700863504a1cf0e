/*
 * Runs the client and all that must go on whatever screen is open. Begin makes one component that
 * outlives scenes; its Awake readies the event handlers and the built-in tables, the first Update
 * starts the download, and every Update moves the client on before the steps that show its state.
 * InitClient, called once the tables are loaded, adds the packet handlers and asks for the zone,
 * which a later Update builds. The component owns the zone and the handlers and takes them down in
 * OnDestroy.
 */
#include "frontend/shell/GameLoop.h"

#include <memory>
#include <optional>

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Web/WebRequests.h"
#include "engine/Application.h"
#include "engine/Log.h"
#include "foundation/Util/Time.h"
#include "frontend/effects/ClientLibEffectManager.h"
#include "frontend/kit/Client.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/session/ServiceErrors.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/shell/ChannelList.h"
#include "frontend/shell/ClientEvents.h"
#include "frontend/shell/DataLoad.h"
#include "frontend/shell/Display.h"
#include "frontend/shell/FrameSteps.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/LocalServer_Zelkor.h"
#include "frontend/shell/NetworkConnectionChecker.h"
#include "frontend/shell/PlayerInput.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/system/DownloadScreen.h"
#include "frontend/tools/DeveloperKeys.h"
#include "frontend/tools/HUDFPS.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

namespace GameManager {

using Util::Time;

namespace {

struct GameLoop final : engine::Component {
  GameLoop() { StepOrder = -100; }  // before all that shows the client's model

  std::optional<ClientEvents> Events;
  std::optional<ZelkorNetworkHandler> Reactions;
  std::optional<ServiceErrors> Failures;
  std::unique_ptr<LocalServer::Kv7::LocalServer_Zelkor> Zone;
  bool NeedsZone = false;
  const Ref<ChannelList> Channels = Ref<ChannelList>::New(client());

 private:
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

  Subscription pausing_ = engine::Application::OnPause.Subscribe(OnPause), quitting_ = engine::Application::OnQuit.Subscribe(OnQuit);
  Subscription channel_, channels_;
  double lastFrame_ = Time::GetBootTime();
  bool hasBegun_ = false;
};
engine::Live<GameLoop> loop;

void GameLoop::Awake() {
  ClientLib::PlaySeqLog::Enable = true;
  ClientLib::Globals::OnEnterZoneHandler = {};  // the zone's loader says when all is there
  Events.emplace(client());
  LoadDataInResources();
  FunnelLog("AppLaunch");
  DrubekEventTracking("01_AppLaunch");
  if (const auto banks = PELBRINStudioBankAssetBundleLoader::instance()) banks->pauseFullLoading = true;
  channel_ = Channels->OnChannelIndex.Subscribe([](int32_t index) { Broadcast(UIEvent_SetChannelIndex{index}); });
  channels_ = Channels->OnChannelList.Subscribe([](const auto& list) { Broadcast(UIEvent_ChannelEvent{list}); });
}

void GameLoop::OnDestroy() {
  client().Restart();
  ClientLib::Client::HttpRequest::FinishLogout(client());
  // The client holds a plain pointer to the server in Zone, so it must be cleared before Zone is
  // reset below.
  client().LocalServer(nullptr);
  Reactions.reset();
  Failures.reset();
  Events.reset();
  Zone.reset();
  pausing_ = {}, quitting_ = {};
  ClientLib::Globals::OnEnterZoneHandler = ClientLib::Globals::OnEnterZoneHandlerDefault;
}

void GameLoop::Update() {
  const double now = Time::GetBootTime();
  // The exchange stores now and gives the time of the frame before: with 10.00 and then 10.02 the
  // client moves on by 0.02. The first frame counts from the component's making.
  ClientLib::Globals::Update(now - std::exchange(lastFrame_, now));
  HUDFPS::CountClient((Time::GetBootTime() - now) * 1000);
  if (!std::exchange(hasBegun_, true)) StartDownloadSequence();

  // The request is taken back whether or not a server is made; a server that the client already
  // has is kept.
  if (std::exchange(NeedsZone, false) && !client().LocalServer()) Zone = LocalServer::Kv7::LocalServerInit(client());
  UpdateField();
  UIGlobal::CloseUnused(engine::Time::deltaTime());
  Channels->UpdateServerState();
  NetworkConnectionChecker::Update(engine::Time::unscaledDeltaTime());
  CheckMemory();
  CheckPromotionBanner();
}

}  // namespace

void UpdateField() {
  // The player's input counts in a connected zone; the effects, hints and videos below go on
  // without one.
  if (client().Mode() == ClientLib::ServerMode::ZONE && client().State() == ClientLib::NetState::CONNECTED) UpdatePlayerCharacterInput();
  ClientLibEffectManager::Update();
  CheckHintTiming();
  PlayerDeadCheck();
  UpdateDiscoveries();
  UpdateVideoTask();
}

void Begin() {
  GameObject& object = GameObject::Create("GameManager");
  // Otherwise the next scene change would run OnDestroy and restart the client.
  object.SurvivesSceneChange = true;
  loop = &object.AddComponent<GameLoop>();
  Kv7Command::Listen();
}
Ptr<engine::Component> Loop() { return loop.get(); }
void ToDoChannelInfoUpdate() {
  if (loop) loop->Channels->ToDoChannelInfoUpdate();
}

// Begin must have run, as this goes straight through loop; a second call replaces the first
// handlers.
void HearServiceErrors() { loop->Failures.emplace(client()); }

void InitClient() {
  ClientLib::Globals::InitClient();
  // After a reload the old handlers go before new ones are made, so two sets don't stand side by
  // side.
  loop->Reactions.reset();
  loop->Reactions.emplace(client());
  loop->NeedsZone = true;
}

}  // namespace GameManager
