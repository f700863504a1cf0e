#include "client/Session/Client.h"

#include "base/PromiseTimer.h"
#include "client/Account/AchievementData.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/DungeonModel.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FriendSession.h"
#include "client/Account/ItemInventory.h"
#include "client/Account/MailInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Destination.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/VirtualInput.h"
#include "client/Market/MarketOperations.h"
#include "client/Matching/MatchingOperations.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestRecord.h"
#include "client/Session/Globals.h"
#include "client/ViewModels/ViewModel.h"
#include "client/Web/WaitQueue.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObject_Client.h"
#include "client/World/MapFogInventory.h"
#include "client/World/ObjectUpdate.h"
#include "client/World/SkillObjectManager.h"
#include "client/World/TaskManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Ping.h"
#include "foundation/Util/PostUpdateActionHelper.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/NavInfo.h"
#include "services/Market/MarketServiceClient.h"
#include "services/Matching/MatchingClient.h"
#include "zone/Contracts/ILocalServer.h"

namespace ClientLib {

using Logger::Log::Error;
using Logger::Log::Info;

namespace {

// A new one that knows the client.
template <class T>
Ref<T> Make(Client& client) {
  return Ref<T>::New(client);
}

}  // namespace

int32_t Client::DestRequest::NextHandle() {
  static int32_t next = 9999;
  if (next == 0) next = 1;
  return next++;
}

Client::Client()
    : Ping(Ref<Util::Ping>::New()),
      DestPathParam(Ref<PathFinder::FindStraightPathParam>::New()),
      DungeonPopUpSequence(Ref<Models::DungeonPopUpSequence>::New()),
      QuestPlayTime(DateTime::MinValue),
      _clientToMarketServ(Ref<Market::MarketServiceClient>::New()),
      TaskManager(Ref<ClientLib::TaskManager>::New()),
      CraftInventory(Ref<ClientLib::CraftInventory>::New()),
      PlayWikiMgr(Ref<ClientLib::ClientPlayWikiMgr>::New()),
      DungeonData(Make<DungeonModel>(*this)),
      FamilyData(Ref<Family::FamilyInfo>::New()),
      MailBox(Ref<Family::MailInventory>::New()),
      Friend(Ref<FriendSession>::New()),
      PlayerAutoCombatSetting(Ref<AutoCombatSetting>::New()),
      AutoProgressManager(Make<ClientLib::AutoProgressManager>(*this)),
      VirtualPlayerInput(Make<VirtualInput>(*this)),
      SkillObjectManager(Make<ClientLib::SkillObjectManager>(*this)),
      ItemInventory(Make<ClientLib::ItemInventory>(*this)),
      SkillManager(Ref<ClientLib::SkillManager>::New(*this, *PlayerAutoCombatSetting)),
      MapFogInventory(Make<ClientLib::MapFogInventory>(*this)),
      QuestAutoPlay(Make<Behaviors::QuestAutoPlayScript>(*this)),
      WaitQueue(Make<ClientLib::WaitQueue>(*this)),
      postUpdate_(Ref<Util::PostUpdateActionHelper>::New()),
      timer_(Ref<base::PromiseTimer>::New()),
      pump_(NewPump()),
      web_(NewWebState()) {}

Client::~Client() = default;

void Client::Init() {
  InitSocket();
  ownPlayerChange_ = {};
  ownPlayerChange_ = onChangePlayer_.Subscribe([this](const Ref<FieldObject>&) { OnChangedPlayer(); });
  IsInWarp = false;
  InitInput(*this);
  if (!MClient) {
    MClient = Ref<Matching::Clients::MatchingClient>::New();
    matchingMessages_ = MClient->OnMatchingMessage.Subscribe(
        [this](Matching::MatchingMessage type, const Matching::IMatchMessage* message) { OnMatchingMessage(*this, type, message); });
  }
  PlayWikiMgr->InitTables();
  Globals::ViewModel().InitLocalRewards();
  InitAchievementData(*this);
  InitFieldAchievementData(*this);
}

void Client::Mode(ServerMode value) {
  if (mode_ == value) return;
  mode_ = value;
  OnMode(value);
}

void Client::SetBufferingTime(float moveBuffering, float /*packetSync*/) { BufferingTime = moveBuffering; }

// The frame.

void Client::Update(double elapsedTime) {
  {
    // Also when a step fails.
    struct Count {
      int32_t& updates;
      ~Count() { ++updates; }
    } count{UpdateCount};

    SkillObjectManager->UpdateRemove(elapsedTime);
    UpdateSocket(elapsedTime);
    UpdateFieldObjects(*this, elapsedTime);
    UpdateFieldObjects_Client(*this, elapsedTime);
    UpdateCollider(*this);
    if (const Ref<FieldMap> map = CurrentFieldMap) map->Update(elapsedTime);
    if (NavInfo) NavInfo->Update(elapsedTime);
    ItemInventory->Update(elapsedTime);
    UpdateMyObject(*this, elapsedTime);
    SkillObjectManager->Update(elapsedTime);
    timer_->Update(elapsedTime);
    UpdateDialog(*this);
    PostUpdateFieldObjects(*this, elapsedTime);
    UpdateNotices();
    postUpdate_->Update();
    ProcessWebRequests(elapsedTime);
    ProcessMarketRequests(*this);
    ProcessWebSessionPooling();
    MapFogInventory->UpdateMapFogCollision(MapFogInventory->CurrentZoneId);
    if (MClient) MClient->Update(elapsedTime);
    ChatClientUpdate(*this, elapsedTime);
    UpdateProgressChecker(*this, elapsedTime);
    QuestAutoPlay->Update(elapsedTime);
    WaitQueue->Update();
  }
  if (!LocalServer) return;
  try {
    LocalServer->Update(elapsedTime);
  } catch (const std::exception& error) {
    Error("Client", "LocalServer.Update occur exception \r\n{0}", error.what());
  }
}

void Client::AddPostUpdateAction(Func<void()> action) { postUpdate_->AddPostUpdate(std::move(action)); }
Promise<> Client::WaitFor(float seconds) { return timer_->WaitFor(seconds); }
Promise<> Client::WaitUntil(Func<bool(const TimeData&)> predicate) { return timer_->WaitUntil(std::move(predicate)); }
Promise<> Client::WaitWhile(Func<bool(const TimeData&)> predicate) { return timer_->WaitWhile(std::move(predicate)); }

// The session's life.

void Client::Reset() {
  LastProgressInfo.reset();  // ClearPlayerInfo remembers the present one
  m_syncInfo.clear();
  PlayerHandle = 0;
  DestToRequest(*this, std::nullopt);
  InputDir = {};
  Timestamp = lastRequestMoveDestTime = LastJumpUseTime = NextJumpUseTime = 0;
  IsBattle = false;
  Ping->Reset();
  NavInfo = nullptr;
  SkillObjectManager->Clear();
  ClearFieldObjects();
  ClearFieldObjects_Client();
  ClearPlayerInfo();
  MsgQueue.clear();
  AchievementDataCollection.clear();
  if (Player) Player->ResetBuffEvent();
  Player = nullptr;
  zoneId_ = -1;
  AutoMode(*this, PlayerAutoMode::None);
  InitCurrQuest(*this);
  CurrentFieldMap = nullptr;
  _currentJobInst = nullptr;
  FixedLookDir = {};
  IsItemInventoryChanged = IsEquipInventoryChanged = IsSkillInventoryChanged = IsJobInventoryChanged = false;
  LastSyncZoneIdOfPlayer = -1;
  OnCurrentMainTargetHandle.Clear();
  TriggerUserInfo = IsRunningLeave = false;
  IsRunningLeave_Debug = "Reset";
  QuestPlayTime = DateTime::MinValue;
  SkillUsage::ResetAiming();
  InitAchievementData(*this);
  InitFieldAchievementData(*this);
  QuestAutoPlay->IsQuestAutoPlay = false;
}

void Client::Restart() {
  Disconnect(ServerMode::NONE).Catch([](const std::exception& error) { Error("Client", "Disconnect raise exception. {0}", error.what()); });
  Reset();
  Connection = ConnectType::None;
  OnNoticeWebState.Clear();
  OnWebState.Clear();
  Mode(ServerMode::NONE);
  State = NetState::DISCONNECTED;
  Exit("Restart");
  if (LocalServer) LocalServer->Reset();
  MapFogInventory->Clear();
}

void Client::Exit(const Str& caller) {
  Info("Client", "Exit - {0}", caller);
  ExitSocket();
  ExitWeb();
  if (MClient) MClient->Disconnect();
  ChatDisconnect(*this);
  FamilyData->Reset();
  MailBox->Clear();
  LastRankingInfos.clear();
  PlayWikiMgr->Clear();
  PlayWikiMgr->InitTables();
  AutoProgressManager->Clear();
  SelectedCraftQuest = {};
  OnClientExit(caller);
  QuestAutoPlay->IsQuestAutoPlay = false;
  MapFogInventory->Clear();
}

void Client::ExitSocket() {
  Info("Disconnect", "ExitSocket");
  Disconnect(ServerMode::NONE);
}

}  // namespace ClientLib
