/*
 * Builds the parts of the session, drives them once a frame and empties them in stages. Update
 * runs in a fixed order: the zone's packets first, then objects and timers, then web work, and the
 * zone in this process last. Init creates the dispatcher for packets, so before it they reach the
 * client's own handlers in no way. Reset, Restart and Exit share End, whose argument says how much
 * is forgotten; Restart passes through it twice, first for the stay and then for the session.
 */
#include "client/Session/Client.h"

#include "base/PromiseTimer.h"
#include "client/Account/Achievements.h"
#include "client/Account/Character.h"
#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/DungeonModel.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FriendSession.h"
#include "client/Account/ItemInventory.h"
#include "client/Account/MailInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/Acting.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Market/MarketOperations.h"
#include "client/Matching/MatchingOperations.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Globals.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneConnections.h"
#include "client/ViewModels/ViewModel.h"
#include "client/Web/WaitQueue.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "client/World/MapFogInventory.h"
#include "client/World/ObjectUpdate.h"
#include "client/World/SkillObjectManager.h"
#include "client/World/TaskManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Ping.h"
#include "foundation/Util/PostUpdateActionHelper.h"
#include "navigation/PathFinder/NavInfo.h"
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

// Runs while the client is still being constructed, so a subject may keep the reference here but
// can't use members that are declared after it.
Subject::Subject(Client& client) : client_(client) { client.subjects_.push_back(this); }

// Members are made in the order of their declaration in the class, whatever the order of this
// list. SkillManager dereferences PlayerAutoCombatSetting, so the setting must stay declared
// before it.
Client::Client()
    : Ping(Ref<Util::Ping>::New()),
      TaskManager(Ref<ClientLib::TaskManager>::New()),
      CraftInventory(Ref<ClientLib::CraftInventory>::New()),
      PlayWikiMgr(Ref<ClientLib::ClientPlayWikiMgr>::New()),
      DungeonData(Make<DungeonModel>(*this)),
      FamilyData(Ref<Family::FamilyInfo>::New()),
      MailBox(Ref<Family::MailInventory>::New()),
      Friend(Ref<FriendSession>::New()),
      PlayerAutoCombatSetting(Ref<AutoCombatSetting>::New()),
      Clock(Make<WorldClock>(*this)),
      ZoneLeave(Make<ClientLib::ZoneLeave>(*this)),
      Chat(Make<ChatLink>(*this)),
      Market(Make<MarketLink>(*this)),
      Matching(Make<MatchingLink>(*this)),
      Character(Make<ClientLib::Character>(*this)),
      Achievements(Make<ClientLib::Achievements>(*this)),
      DungeonRun(Make<ClientLib::DungeonRun>(*this)),
      Quests(Make<QuestLog>(*this)),
      AutoProgressManager(Make<ClientLib::AutoProgressManager>(*this)),
      AutoPlay(Make<ClientLib::AutoPlay>(*this)),
      Targets(Make<ClientLib::Targets>(*this)),
      Movement(Make<ClientLib::Movement>(*this)),
      SkillRequests(Make<ClientLib::SkillRequests>(*this)),
      Acting(Make<ClientLib::Acting>(*this)),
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
  // On a second Init the old subscription goes before the new one is made, so one change of player
  // doesn't call OnChangedPlayer twice.
  ownPlayerChange_ = {};
  ownPlayerChange_ = onChangePlayer_.Subscribe([this](const Ref<FieldObject>&) { OnChangedPlayer(); });
  IsInWarp = false;
  InitInput(*this);
  PlayWikiMgr->InitTables();
  Globals::ViewModel().InitLocalRewards();
  Achievements->Init();
}

// Setting the same mode again is silent. The field changes before the event, so handlers that ask
// for Mode already see the new one.
void Client::Mode(ServerMode value) {
  if (mode_ == value) return;
  mode_ = value;
  OnMode(value);
}

// Only the buffering of moves counts here, as the delay of the clock; the second value is ignored.
void Client::SetBufferingTime(float moveBuffering, float /*packetSync*/) { Clock->Delay(moveBuffering); }

// The frame.

void Client::Update(double elapsedTime) {
  SkillObjectManager->UpdateRemove(elapsedTime);
  // Packets come before the updates of objects, so these work with what the zone has just sent.
  UpdateSocket(elapsedTime);
  UpdateFieldObjects(*this, elapsedTime);
  UpdateFollowers(*this, elapsedTime);
  UpdateCollider(*this);
  // The local reference keeps the map alive through its own update, even if CurrentFieldMap is
  // replaced meanwhile.
  if (const Ref<FieldMap> map = CurrentFieldMap) map->Update(elapsedTime);
  if (NavInfo) NavInfo->Update(elapsedTime);
  ItemInventory->Update(elapsedTime);
  UpdateMyObject(*this, elapsedTime);
  SkillObjectManager->Update(elapsedTime);
  // Waits on the timer are looked at here, before UpdateNotices. A connection that a notice
  // reports in this frame therefore ends the wait of ConnectToPublic in the next one.
  timer_->Update(elapsedTime);
  UpdateDialog(*this);
  PostUpdateFieldObjects(*this, elapsedTime);
  UpdateNotices();
  postUpdate_->Update();
  ProcessWebRequests(elapsedTime);
  Market->Update();
  ProcessWebSessionPooling();
  MapFogInventory->UpdateMapFogCollision(MapFogInventory->CurrentZoneId);
  Matching->Update(elapsedTime);
  Chat->Update(elapsedTime);
  UpdateProgressChecker(*this, elapsedTime);
  QuestAutoPlay->Update(elapsedTime);
  WaitQueue->Update();

  // The local zone runs last: what it sends now lies in the inbox until UpdateSocket of the next
  // frame.
  if (!localServer_) return;
  try {
    localServer_->Update(elapsedTime);
  } catch (const std::exception& error) {
    // An exception costs the zone the rest of this update but not the client its frame; the next
    // frame calls it again.
    Error("Client", "LocalServer.Update occur exception \r\n{0}", error.what());
  }
}

void Client::AddPostUpdateAction(Func<void()> action) { postUpdate_->AddPostUpdate(std::move(action)); }
Promise<> Client::WaitFor(float seconds) { return timer_->WaitFor(seconds); }
Promise<> Client::WaitUntil(Func<bool(const TimeData&)> predicate) { return timer_->WaitUntil(std::move(predicate)); }
Promise<> Client::WaitWhile(Func<bool(const TimeData&)> predicate) { return timer_->WaitWhile(std::move(predicate)); }

// The session's life.

void Client::End(Ended what) {
  // Subjects are told before the inventories below are emptied, so they can still read them while
  // they forget.
  for (Subject* subject : subjects_) subject->Forget(what);
  SkillUsage::ResetAiming();  // who lets go on the way to another zone isn't heard any more
  // The degrees contain one another: Zone stops here, Stay also clears items, skills and tasks,
  // and Session goes on to the family, the mail and the map fog.
  if (what == Ended::Zone) return;

  ItemInventory->Clear();
  SkillManager->Clear();
  CraftInventory->Clear();
  TaskManager->Clear();
  PlayerAutoCombatSetting->Init();
  // Only this subscription is let go. ownPlayerChange_ stays, so the next player is noticed
  // without another Init.
  playerProperties_ = {};
  if (what == Ended::Stay) return;

  FamilyData->Reset();
  MailBox->Clear();
  MapFogInventory->Clear();
  PlayWikiMgr->Clear();
  // Repeats the step of Init, so that a new session finds the tables set up even if Init isn't
  // called again.
  PlayWikiMgr->InitTables();
}

void Client::Reset() {
  NavInfo = nullptr;
  SkillObjectManager->Clear();
  ClearFieldObjects();
  ClearFollowers();
  // Player is let go only after this call, so subjects can still reach it while they forget.
  End(Ended::Stay);
  if (Player) Player->ResetBuffEvent();
  // Set directly, without RaiseChangePlayer: this line doesn't tell the subscribers of
  // onChangePlayer_ that the player is gone.
  Player = nullptr;
  PlayerHandle = 0;
  CurrentFieldMap = nullptr;
  zoneId_ = LastSyncZoneIdOfPlayer = -1;
  IsBattle = TriggerUserInfo = false;
  PendingDeadDialog = nullptr;
  MsgQueue.clear();
  Ping->Reset();
}

void Client::Restart() {
  // Nobody waits for this promise; the steps below go on while a socket may still be closing.
  Disconnect(ServerMode::NONE).Catch([](const std::exception& error) { Error("Client", "Disconnect raise exception. {0}", error.what()); });
  Reset();
  connection_ = ConnectType::None;
  OnNoticeWebState.Clear();
  OnWebState.Clear();
  // Disconnect leaves the mode alone when there is no connection, so it is set here too; if it is
  // NONE already, nothing happens.
  Mode(ServerMode::NONE);
  // Must come before Exit: its Disconnect would throw on a state that is still DISCONNECTING.
  state_ = NetState::DISCONNECTED;
  Exit("Restart");
  if (localServer_) localServer_->Reset();
}

// The event comes last, so its handlers find the connections closed and the session's data
// forgotten.
void Client::Exit(const Str& caller) {
  Info("Client", "Exit - {0}", caller);
  ExitSocket();
  ExitWeb();
  End(Ended::Session);
  OnClientExit(caller);
}

}  // namespace ClientLib
