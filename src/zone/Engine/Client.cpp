/*
 * Carries one connection through the frames and winds it up at the end. In each frame Update first
 * runs the deferred actions and then checks the heartbeat and the idle state. When the connection
 * is lost, OnDisconnect only queues EndProcess, which takes the client from its manager and the
 * player from its map, starts the saves and disposes of the player once they have settled. The
 * connection, the persistency client and the player can each be absent, so the methods test for
 * them before use. Callbacks that may come late hold the client weakly, while the steps of leaving
 * keep it alive.
 */
#include "zone/Engine/Client.h"

#include <atomic>
#include <cerrno>
#include <cmath>

#include "foundation/Logger/Log.h"
#include "services/WebGameService/Character.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/World.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Contracts/IConnectionInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectTravel.h"
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib {

using namespace Packet::Message;
using SocketLib::SocketError;

// Atomic, so clients made on different threads still get different numbers. The increment comes
// first, so the first client is number 1.
static std::atomic<int32_t> lastSeqIndex = 0;

Client::Client(GameEngine& engine) : SeqIndex(++lastSeqIndex), engine_(engine), afkCheckTime_(DateTime::UtcNow()) {}

// Goes by lastPlayer_, because player_ may have been reset long before. The player's link is
// cleared only if it still points here: another client may have taken the player over, and its
// link must stay.
Client::~Client() {
  if (const auto player = lastPlayer_.lock(); player && player->Client() == this) player->Client(nullptr);
}

void Client::Init(std::shared_ptr<IConnectionInstance> connection) {
  connection_ = std::move(connection);
  dispatcher_ = std::make_unique<ClientPacketDispatchers::ClientPacketDispatcher>(*this);
}

bool Client::InitializePersistency(const Str& accessToken) {
  AccessToken = accessToken;
  const auto provider = engine_.PersistencyProvider();
  if (!provider) return false;
  // Holds the client weakly, so that the callback doesn't keep it alive and does nothing once it
  // is gone. The exit packet goes out before Disconnect, while there is still a connection to
  // carry it.
  const auto giveUp = [weak = weak_from_this()](const Str&) {
    const auto self = weak.lock();
    if (!self) return;
    PKS_ZC_SERVER_EXIT exit;
    exit.reason = "ZoneServer PersistencyClient Close";
    self->SendPacket(exit);
    self->Disconnect("PKS_ZC_SERVER_EXIT", SocketError{ECONNABORTED});
    self->persistency_->Status(PersistencyStatus::Closed);
  };
  persistency_ = provider->CreateClient(engine_.WorldName, accessToken, ClientSeqLog::Identify(*this), Ip(), giveUp);
  return bool(persistency_);
}

Ptr<FieldObject> Client::Player() const { return player_.get(); }
// A null value leaves lastPlayer_ as it is, so that the destructor can still detach a player that
// was let go.
void Client::Player(const PlayerPtr& value) {
  player_ = value;
  if (value) lastPlayer_ = value;
}

Str Client::ToString() const { return Format("{0}({1})", familyName_, player_ ? player_->ToString() : Str()); }

// The frame.

void Client::ProcessPacketMsgQueue() {
  if (connection_) connection_->ProcessPacketMsgQueue();
}

void Client::Update(float) {
  // Stands before the early return, because the end of the client is queued here and has to run
  // when the connection is already down.
  postUpdateActions_.Update();
  // While a zone is loading, both checks rest. An entry into a field allows 300 seconds for that,
  // far more than the 60 that CheckHeartbeat grants.
  if (!connection_ || !connection_->NeedHeartBeat() || !connection_->IsConnected() || !ZoneLoadFinish) return;
  CheckHeartbeat();
  CheckAfk();
}

void Client::PostUpdate(double elapsed) {
  if (connection_) connection_->PostUpdate(elapsed);
}

void Client::CheckHeartbeat() {
  constexpr double kLongestGap = 60;
  const double gap = engine_.Timestamp() - connection_->LastHeartBeatTime();
  // A gap of exactly 60 seconds still passes; one of 61.7 is logged as 61 and disconnects.
  if (gap <= kLongestGap) return;
  ClientSeqLog::Info(this, Format("Heartbeat {0}", std::trunc(gap)));
  Disconnect("Heartbeat", SocketError::Success);
}

void Client::CheckAfk() {
  const DateTime now = DateTime::UtcNow();
  if (now <= afkCheckTime_ || !persistency_) return;
  // Set before the answer is there, so that a slow service gets one query a minute and not one per
  // frame.
  afkCheckTime_ = now + TimeSpan::FromMinutes(1);
  persistency_->SendUnchecked(Web::QueryAFK{}).Then([weak = weak_from_this()](const Web::QueryAFK::Response& answer) {
    if (const auto self = weak.lock()) self->IsAfkState = DateTime::UtcNow().Ticks() > answer.AfkStartTime;
  });
}

// The connection.

ClientState Client::EnterState() const { return connection_ ? connection_->ConnectState() : ClientState::Closed; }
void Client::EnterState(ClientState value) {
  if (connection_) connection_->ConnectState(value);
}
bool Client::IsConnected() const { return connection_ && connection_->IsConnected(); }
Str Client::ConnectionId() const { return connection_ ? connection_->ConnectionId() : Str(); }
Str Client::Ip() const { return connection_ ? connection_->Ip() : Str(); }

void Client::SendPacket(const Packet::PKS_BASE& msg) {
  const std::type_info& type = typeid(msg);
  // These two types travel inside list packets, as SendIESObjectList does with PKS_ZC_IESOBJECT.
  // The check comes before the one for a connection, so the mistake shows even without one.
  if (type == typeid(PKS_ZC_FIELDOBJECT_INFO) || type == typeid(PKS_ZC_IESOBJECT)) throw ArgumentError("It cannot be sent alone.");
  if (connection_) connection_->SendPacket(msg);
}

void Client::SendPacket(const SocketLib::SocketData& data) {
  if (connection_) connection_->SendPacket(data);
}

void Client::Disconnect(std::string_view caller, SocketError error, bool isPlanned) {
  if (isPlanned)
    Logger::Log::Info("Client", "Disconnect: {0}", caller);
  else
    Logger::Log::Error("Client", "Disconnect: {0}", caller);
  if (connection_) connection_->Disconnect(caller, error);
}

void Client::Kick(int32_t reasonCode) {
  PKS_ZC_KICKOUT kick;
  kick.reasonCode = static_cast<PKS_ZC_KICKOUT::REASON>(reasonCode);
  SendPacket(kick);
}

void Client::OnDisconnect(SocketError) {
  // Capturing the bare pointer is enough here, since the queue is a member and can't outlive the
  // client.
  postUpdateActions_.AddPostUpdate([this] { EndProcess(); });
}

void Client::EndProcess() {
  ClientSeqLog::Info(this, "[CONN] 월드 퇴장");
  // Needs a shared pointer to this client, which also keeps it alive for the call if the manager
  // held the last one.
  engine_.ClientMng().RemoveClient(shared_from_this());
  if (!persistency_) return;
  const auto player = player_;
  // Without a usable player there is nothing to take off a map or to save, so only a status of
  // Ready is turned into Closed.
  if (!player || player->Handle() == FieldMap::InvalidHandle) {
    if (persistency_->Status() == PersistencyStatus::Ready) persistency_->Status(PersistencyStatus::Closed);
    return;
  }
  if (const auto map = player->CurrentMap()) LeaveMap(*map, *player, false);
  // A status of Closing skips the notice and the save; the wait below then ends as soon as the
  // player is off its map.
  if (persistency_->Status() != PersistencyStatus::Closing) FieldObjectTravel::NotifyLeaveWorldAndSaveData(*player);
  // Deferred, because the saves need the player and its client, and the map removes the player at the end of the frame.
  engine_.PromiseTimer
      .WaitUntil([self = shared_from_this(), player](const TimeData&) { return !self->LeaveSave.IsPending() && !player->CurrentMap(); })
      .Then([player] { player->Dispose(); });
}

void Client::Dispose() {
  player_.reset();
  connection_.reset();
}

// Leaving.

void Client::OnLeaveWorld(const PKS_CZ_LEAVE_WORLD& request) {
  if (persistency_) persistency_->Send(Web::CharacterNotifyExit{});
  PKS_ZC_LEAVE_WORLD reply;
  switch (request.reason) {
    case PKS_CZ_LEAVE_WORLD::REASON::BARRACK_MOVE:
      reply.result = PKS_ZC_LEAVE_WORLD::RESULT::BARRACK_MOVE;
      break;
    case PKS_CZ_LEAVE_WORLD::REASON::END_GAME:
      reply.result = PKS_ZC_LEAVE_WORLD::RESULT::EXIT;
      break;
    default:
      // Any other reason ends the connection without a reply.
      return Disconnect("PKS_CZ_LEAVE_WORLD", SocketError::Success);
  }
  // What he sees next is what the service has: it is asked once all that he has won is there.
  const auto saved = player_ && !player_->AlreadySaved ? FieldObjectTravel::SaveAll(*player_) : Promise<>::Resolved();
  // A failed save is swallowed, so the player gets the reply in either case. The capture keeps the
  // client alive until then.
  saved.Catch([] {}).Then([self = shared_from_this(), reply] { self->SendPacket(reply); });
}

void Client::OnLeaveChannel(Ptr<const PKS_ZC_LEAVE_CHANNEL> custom) {
  if (custom) return SendPacket(*custom);
  PKS_ZC_LEAVE_CHANNEL reply;
  reply.ReadyToMove = true;
  SendPacket(reply);
}

void Client::CacheDest(int32_t zoneId, Vec2 position, Vec2 lookDir) {
  CachedMap = zoneId;
  CachedPos = position;
  CachedLook = lookDir;
  LocationCached = true;
}

// The client is looked up for the log alone, so an object without one can leave, too.
void Client::LeaveMap(FieldMap& map, FieldObject& fo, bool returnPool) {
  if (const auto client = fo.Client()) ClientSeqLog::Info(client, Format("[MAP] 맵 퇴장 요청 - {0} : {1}", map.ClassName(), map.ClassId()));
  map.MoveToOtherMapRequest(fo);
  engine_.FieldMapManager().ExitMap(map.ClassId(), map.ChannelId(), fo, returnPool);
  map.SendMsg(&fo, ServerMsg::leavingmap);
}

}  // namespace ZoneServerLib
