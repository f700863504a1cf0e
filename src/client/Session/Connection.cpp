// The connection to a zone, remote or in this process, and the pump that brings its packets to the handlers.
#include <algorithm>
#include <cerrno>
#include <deque>
#include <memory>
#include <mutex>

#include "base/PromiseTimer.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/Exceptions.h"
#include "client/Session/Globals.h"
#include "client/Session/TestMode.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneConnections.h"
#include "client/Session/ZoneRequests.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Ping.h"
#include "foundation/Util/Time.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/PacketParser.h"
#include "wire/Packet/Serializer.h"
#include "wire/SocketLib/ClientSocket.h"
#include "zone/Contracts/IConnectionInstance.h"
#include "zone/Contracts/ILocalServer.h"

namespace ClientLib {

using Exceptions::ConnectFailException;
using Logger::Log::Debug;
using Logger::Log::Error;
using Logger::Log::Info;
using Logger::Log::Warn;
using SocketLib::SocketData;
using SocketLib::StreamSocket::IStreamSocket;
using Util::Time;

namespace {

// The connect timeout bounds both waits, the one for a connection and the one for its end.
constexpr double kConnectTimeout = 30, kPingDelay = 1, kPingDelayLimit = 30;  // seconds
// In a zone the client pings at least every 30 seconds, and the zone answers.
constexpr double kSilenceLimit = 90;
// The bytes of packets that may wait for the next frame, and the cost of each packet besides its bytes.
constexpr size_t kWaitingLimit = 64 << 20, kPacketCost = 64;

// Data from other threads. They share its ownership, so that they never need a living client.
struct Inbox {
  // Guards all the other fields. Each method locks for itself, and the mutex isn't recursive, so
  // no method may call another while it holds the lock.
  std::mutex lock;
  std::vector<SocketData> packets;
  size_t waiting = 0;  // the packets' size
  std::vector<Func<void(Client&)>> notices;

  void Add(const SocketData& data) {
    const std::lock_guard guard(lock);
    packets.push_back(data);
    // A packet of 100 bytes counts as 164. The extra cost makes a flood of tiny packets reach the
    // limit too: empty ones pass it after 1,048,576.
    waiting += data.size() + kPacketCost;
  }
  size_t Count() {
    const std::lock_guard guard(lock);
    return packets.size();
  }
  bool IsFull() {
    const std::lock_guard guard(lock);
    return waiting > kWaitingLimit;
  }
  void Add(Func<void(Client&)> notice) {
    const std::lock_guard guard(lock);
    notices.push_back(std::move(notice));
  }
  // The whole list is swapped out under the lock and handled outside it, so other threads aren't
  // held up by handlers. The count returns to 0 in the same step, so it fits the list again.
  std::vector<SocketData> TakePackets() {
    const std::lock_guard guard(lock);
    waiting = 0;
    return std::exchange(packets, {});
  }
  std::vector<Func<void(Client&)>> TakeNotices() {
    const std::lock_guard guard(lock);
    return std::exchange(notices, {});
  }
};

// Each extra object has a handler table of its own, separate from the parser that serves the
// client's dispatcher.
struct ExtraHandler {
  Packet::PacketHandler::Caller inst;
  std::unique_ptr<Packet::PacketHandler> handler;
};

// Two clocks for two questions: spans are measured with the boot time, which a change of the local
// clock doesn't disturb, and localTime is what callers are told.
struct Sent {
  double bootTime;
  DateTime localTime;
};

}  // namespace

// Makes the friend defined inside Pump visible to CountPackets below; its body stands there
// because Pump is private to Client.
static PacketCounts Count(const Client& client);

// Only the inbox is shared with other threads, and their callbacks hold it by its own pointer.
// Everything else here belongs to the thread that runs Update.
struct Client::Pump {
  const std::shared_ptr<Inbox> inbox = std::make_shared<Inbox>();
  // A member and not a local list, so that ExitSocket can drop the rest even when a handler calls
  // it.
  std::deque<SocketData> toDispatch;
  Packet::PacketHandler parser;
  std::unique_ptr<ClientPacketDispatchers::ClientPacketDispatcher> dispatcher;
  std::vector<ExtraHandler> extra;
  double dispatchStart = 0;  // while a packet is being handled and its time is measured

  std::shared_ptr<IStreamSocket> stream;
  Func<void()> leave;                     // the zone in this process
  SocketLib::SocketError lastError{};     // of a failed connect, or of a connection's end
  int32_t attempt = 0;                    // the number of the last connect: notices of earlier ones come too late
  std::vector<std::optional<Sent>> sent;  // by packet id
  double silence = 0;                     // seconds since the last packet of a remote zone
  double pingCooltime = kPingDelay, forcePingCooltime = kPingDelayLimit;

  // Milliseconds since the handling of the current packet began: 0.25 seconds give 250. It is 0
  // outside of handling, or when nobody listens for the times.
  int64_t ElapsedTime() const { return dispatchStart == 0 ? 0 : static_cast<int64_t>((Time::GetAppTime() - dispatchStart) * 1000); }
  // Null if the class was never sent, whether its id lies beyond the table or its entry is empty.
  const std::optional<Sent>* LastSent(const std::type_info& packet) const {
    const uint16_t id = Packet::PacketList::Get(packet);
    return id < sent.size() && sent[id] ? &sent[id] : nullptr;
  }

  // A new connection, remote or not: whatever is left of the one before is over.
  int32_t Begin() {
    stream = nullptr;
    // Raising the number makes all notices of earlier attempts void: after a step from 3 to 4, one
    // that carries 3 returns without effect.
    return ++attempt;
  }

  // Handlers of the connection's events, in the main thread.
  void OnConnect(Client& client, int32_t number, const std::shared_ptr<IStreamSocket>& newStream);
  void OnConnectFail(Client& client, int32_t number, SocketLib::SocketError error);
  void OnDisconnect(Client& client, int32_t number, SocketLib::SocketError error);

  static const Pump& Of(const Client& client) { return *client.pump_; }
  friend PacketCounts Count(const Client& client) {
    const Pump& pump = Of(client);
    // Packets wait in two places: those not yet fetched from the inbox, and those fetched but not
    // yet handled.
    return {pump.inbox->Count() + pump.toDispatch.size(), pump.extra.size()};
  }
};
PacketCounts CountPackets(const Client& client) { return Count(client); }

Ref<Client::Pump> Client::NewPump() { return Ref<Pump>::New(); }

void Client::InitSocket() {
  const double start = Time::GetAppTime();
  const int32_t count = Packet::MessagePack::PacketListInitializer::Init();
  Info("ClientLib", "PacketList is Initialized. value:{0}, code:{1}, elapsed:{2}", count, Packet::PacketList::PacketHashCode,
       Time::GetAppTime() - start);
  // The packet list is set up before the handlers are registered. A second call replaces the
  // dispatcher with a new one.
  ClientPacketDispatchers::ClientPacketDispatcher::Register(pump_->parser);
  pump_->dispatcher = std::make_unique<ClientPacketDispatchers::ClientPacketDispatcher>(*this);
}

// Connecting.

Promise<> Client::ConnectToPublic(const Str& host, int32_t port) {
  // Wrong arguments and states throw at once and not through the promise, before anything has
  // changed. CONNECTED is allowed: Begin lets go of the old stream.
  if (host.empty()) throw ArgumentNullError("host");
  if (port < 0) throw ArgumentError(Format("invalid port number : {0}", port));
  if (state_ == NetState::DISCONNECTING) throw InvalidOperationError("connecting state is invalid");
  if (state_ == NetState::CONNECTING) throw InvalidOperationError("duplicate request");

  Pump& pump = *pump_;
  const int32_t number = pump.Begin();
  Clock->Delay(Globals::ZoneServerBufferingTime);
  connection_ = ConnectType::ZoneServer;
  // With a receiver in place requests already have somewhere to go, so no socket is opened and the
  // promise is resolved on return.
  if (receiver_) {
    state_ = NetState::CONNECTED;
    return Promise<>::Resolved();
  }

  state_ = NetState::CONNECTING;
  try {
    // The callbacks may run in another thread, so they touch only the inbox. The notices they
    // leave run in UpdateNotices, where their number is compared with the current attempt.
    SocketLib::ClientSocket::Connect(
        host, port,
        [inbox = pump.inbox, number](std::shared_ptr<IStreamSocket> stream) {
          inbox->Add([number, stream](Client& client) { client.pump_->OnConnect(client, number, stream); });
        },
        [inbox = pump.inbox, number](SocketLib::SocketError error) {
          inbox->Add([number, error](Client& client) { client.pump_->OnConnectFail(client, number, error); });
        });
  } catch (const std::exception& error) {  // an unknown host
    Warn("Socket", "{0}", error.what());
    // The caller gets no exception here; the wait below sees this state and rejects the promise.
    state_ = NetState::DISCONNECTED;
  }
  // The timer is the client's own, and so are its waits.
  return WaitWhile([this](const TimeData& time) {
    // False ends the wait, true continues it, and the throw rejects the promise. Lateness is
    // looked at first: a connection seen at 29.9 seconds succeeds, one first seen at 30 fails.
    const bool isLate = time.ElapsedTime >= kConnectTimeout;
    if (!isLate && state_ == NetState::CONNECTED) return false;
    if (!isLate && state_ == NetState::CONNECTING) return true;
    const Str reason = isLate ? Str("ConnectTime is out") : Format("Connected Fail - {0}", state_);
    // Gives the attempt up, so a stream that still arrives for it is ignored by OnConnect.
    pump_->Begin();
    connection_ = ConnectType::None;
    state_ = NetState::DISCONNECTED;
    throw ConnectFailException(reason);
  });
}

void Client::Pump::OnConnect(Client& client, int32_t number, const std::shared_ptr<IStreamSocket>& newStream) {
  if (number != attempt) return;  // this attempt was given up: the stream closes
  Debug("Socket", "OnConnect : {0}-{1}", client.state_, SocketLib::NameOf(lastError));
  stream = newStream;
  stream->OnReceive([inbox = inbox, number, isOver = false](SocketData data) mutable {
    // isOver lives in the callback and stays set: after an overflow this stream adds nothing more,
    // and its end is reported once, even when the next frame has emptied the inbox. The packet
    // that crossed the limit is still kept.
    if (isOver) return;
    inbox->Add(data);
    if (!inbox->IsFull()) return;
    isOver = true;
    Error("Socket", "The zone sends more than can be handled: the connection ends.");
    inbox->Add([number](Client& receiver) { receiver.pump_->OnDisconnect(receiver, number, SocketLib::SocketError{ENOBUFS}); });
  });
  stream->OnDisconnect([inbox = inbox, number](SocketLib::SocketError error) {
    inbox->Add([number, error](Client& receiver) { receiver.pump_->OnDisconnect(receiver, number, error); });
  });
  client.state_ = NetState::CONNECTED;
}

// Only notes the failure. The promise is rejected by the wait in ConnectToPublic, which finds the
// state no longer CONNECTING.
void Client::Pump::OnConnectFail(Client& client, int32_t number, SocketLib::SocketError error) {
  if (number != attempt) return;
  Warn("Socket", "OnConnectFail : {0}-{1}", client.state_, SocketLib::NameOf(lastError));
  client.state_ = NetState::DISCONNECTED;
  lastError = error;
  stream = nullptr;
}

void Client::Pump::OnDisconnect(Client& client, int32_t number, SocketLib::SocketError error) {
  // The end of one connection can be reported twice, for instance by an overflow and then by the
  // socket. The first report clears stream, so the second does nothing.
  if (number != attempt || !stream) return;
  Debug("Socket", "OnDisconnect : {0}-{1}", client.state_, SocketLib::NameOf(lastError));
  lastError = error;
  stream = nullptr;
  client.state_ = NetState::DISCONNECTED;
  client.connection_ = ConnectType::None;
  // Disconnect sets its mode before the socket closes, so an end requested with NONE isn't taken
  // for a failure; one that comes unasked in a zone is.
  if (client.Mode() == ServerMode::ZONE || client.Mode() == ServerMode::ZONE_ENTERING) FailedToPublic(client);
}

// Connects without a socket and without waiting. Requests go to the zone as objects through
// receiver_, while its answers come as data into the inbox and are handled like those of a remote
// zone.
void Client::ConnectToPrivate(ZoneServerLib::Contracts::ILocalServer& server) {
  pump_->Begin();
  Clock->Delay(Globals::LocalServerBufferingTime);
  connection_ = ConnectType::LocalServer;
  state_ = NetState::CONNECTING;
  const auto connection = server.CreateConnection();
  // This function and leave hold the connection, so it lives on after the local variable is gone.
  receiver_ = [connection](const Ref<Packet::PKS_BASE>& msg) { connection->ClientSendPacket(msg); };
  pump_->leave = [connection] { connection->ClientDisconnect(); };
  connection->ClientDispatchHandler([inbox = pump_->inbox](const SocketData& data) { inbox->Add(data); });
  state_ = NetState::CONNECTED;
}

Promise<> Client::Disconnect(ServerMode serverMode) {
  if (state_ == NetState::DISCONNECTING) throw InvalidOperationError("duplicate request ");
  if (state_ == NetState::CONNECTING) throw InvalidOperationError("invalid state");
  // Without a connection the given mode isn't set either; a caller that needs it must set it.
  if (connection_ == ConnectType::None) return Promise<>::Resolved();

  // A copy of its own, because Mode calls handlers, and these may change what the pump holds
  // before the stream is closed.
  const std::shared_ptr<IStreamSocket> stream = pump_->stream;
  connection_ = ConnectType::None;
  state_ = stream ? NetState::DISCONNECTING : NetState::DISCONNECTED;
  Mode(serverMode);
  if (stream) stream->Disconnect(Format("Client_Socket.Disconnect {0}", serverMode));
  receiver_ = nullptr;
  // Emptied before the call, so a second Disconnect can't leave the same zone twice.
  if (const auto disconnect = std::exchange(pump_->leave, nullptr)) disconnect();
  Ping->Reset();
  if (!stream) return Promise<>::Resolved();

  return WaitUntil([this, serverMode, number = pump_->attempt](const TimeData& time) {
    // A newer attempt has replaced this connection, so there is nothing left to wait for, and the
    // mode is no longer this call's to set.
    if (number != pump_->attempt) return true;
    if (time.ElapsedTime >= kConnectTimeout) {
      Error("Client_Socket", "DisconnectTime is out");
      // The socket closes with its last holder, whatever the other side does.
      pump_->OnDisconnect(*this, number, SocketLib::SocketError{ETIMEDOUT});
      throw base::Error("DisconnectTime is out");
    }
    if (state_ != NetState::DISCONNECTED) return false;
    // Set again because the mode may have changed while the socket was closing; if it hasn't, this
    // is silent.
    Mode(serverMode);
    return true;
  });
}

void Client::ExitSocket() {
  Info("Disconnect", "ExitSocket");
  Disconnect(ServerMode::NONE);
  // What the zone said last doesn't concern the next session.
  pump_->inbox->TakePackets();
  pump_->toDispatch.clear();
}

// Also true with no connection at all, and while a remote one is still being made.
bool Client::IsConnectLocalServer() const { return !pump_->stream; }

// Packets.

void Client::DispatchPacket(const SocketData& data) { pump_->inbox->Add(data); }

void Client::UpdateSocket(double deltaTime) {
  // The clock moves first, so handlers see the time of this frame.
  Clock->Advance(deltaTime);
  Pump& pump = *pump_;
  for (SocketData& data : pump.inbox->TakePackets()) pump.toDispatch.push_back(std::move(data));
  // A frame that takes long, as after the machine has slept, says nothing about the zone.
  const bool isHeard = !pump.toDispatch.empty() || !pump.stream || Mode() != ServerMode::ZONE;
  // A frame adds at most one second: after a sleep of 600 seconds the silence grows by 1, so at
  // least 91 silent frames are needed to pass the limit.
  pump.silence = isHeard ? 0 : pump.silence + std::min(deltaTime, 1.);
  // A handler may end this connection and begin another: what has come is handled all the same.
  while (!pump.toDispatch.empty()) {
    // Taken out of the queue before it is handled, so a handler that clears the queue doesn't
    // destroy the data in use.
    SocketData data = std::move(pump.toDispatch.front());
    pump.toDispatch.pop_front();
    const Ref<Packet::PKS_BASE> packet = Packet::PacketParser::Parse(data);
    // What can't be parsed is skipped and reaches neither the handlers nor OnPacketReceived.
    if (!packet) continue;

    const bool isTimed = OnPacketReceived.IsUsed() || OnPacketSent.IsUsed();
    pump.dispatchStart = isTimed ? Time::GetAppTime() : 0;
    // There is no dispatcher until InitSocket has run.
    if (pump.dispatcher) pump.parser.DispatchPacket(*pump.dispatcher, data.Msg(), *packet);
    for (size_t i = 0; i < pump.extra.size(); ++i) pump.extra[i].handler->DispatchPacket(pump.extra[i].inst, data.Msg(), *packet);
    const int64_t elapsed = pump.ElapsedTime();
    pump.dispatchStart = 0;
    OnPacketReceived({data.Msg(), packet, static_cast<int64_t>(data.size()), elapsed});
    // The data is moved away here, so this must stay behind the handlers and the event, which
    // still read it. The stream is checked anew because a handler may have ended the connection.
    if (pump.stream) pump.stream->SocketDataPush(std::move(data));
  }
  if (pump.silence > kSilenceLimit) {
    Error("Socket", "The zone has been silent for {0} seconds: the connection ends.", kSilenceLimit);
    // Takes the same way as an end reported by the socket, with the current number so that it
    // isn't turned away as outdated.
    pump.OnDisconnect(*this, pump.attempt, SocketLib::SocketError{ETIMEDOUT});
  }
  // Asked after the packets, because their handlers may have changed the state or the mode.
  if (state_ == NetState::CONNECTED && Mode() == ServerMode::ZONE) UpdatePing(deltaTime);
}

void Client::UpdateNotices() {
  // The list is taken as a whole, so a notice added while these run waits for the next frame.
  for (const auto& notice : pump_->inbox->TakeNotices()) notice(*this);
}

void Client::Send(const Ref<Packet::PKS_BASE>& msg) {
  Pump& pump = *pump_;
  const std::type_info& type = typeid(*msg);
  const auto* known = Packet::PacketList::Find(type);
  const uint16_t id = known ? known->Id : 0;
  // The zone in this process gets the object itself; OnPacketSent is raised only for what goes
  // through a stream.
  if (receiver_) receiver_(msg);
  if (pump.stream) {
    // The cast to void gives the address of the complete object, which is what the type from
    // typeid describes, even if the base lies elsewhere in it.
    const SocketData data = Packet::Serializer::Serialize(dynamic_cast<const void*>(msg.get()), type);
    pump.stream->Send(data, known ? known->Name : "");
    OnPacketSent({id, msg, static_cast<int64_t>(data.size()), pump.ElapsedTime()});
  }
  // Each request puts off the idle ping by a full second, unless pings are to go out regardless.
  // The 30 second countdown isn't touched here.
  if (!pingsAlways_) pump.pingCooltime = kPingDelay;
  // The table grows up to the id: 300 on an empty table makes 301 entries, of which the others
  // stay empty. The time is noted even if there was no connection to take the packet.
  if (pump.sent.size() <= id) pump.sent.resize(id + 1);
  pump.sent[id] = Sent{Time::GetBootTime(), DateTime::Now()};
}

void Client::ReceiveVirtualPacket(const Packet::PKS_BASE& msg) {
  // Goes through the same bytes and inbox as a packet from the zone, so msg needn't outlive the
  // call.
  DispatchPacket(Packet::Serializer::Serialize(dynamic_cast<const void*>(&msg), typeid(msg)));
}

std::optional<DateTime> Client::QueryPacketSendTime(const std::type_info& packet) const {
  const auto* last = pump_->LastSent(packet);
  return last ? std::optional((*last)->localTime) : std::nullopt;
}

bool Client::QueryAbleToSendPacket(const std::type_info& packet, double timeDelta) const {
  const auto* last = pump_->LastSent(packet);
  // A class never sent may go at once. The comparison is strict: with a timeDelta of 5 it is
  // refused after exactly 5 seconds and allowed after 5.1.
  return !last || Time::GetBootTime() - (*last)->bootTime > timeDelta;
}

void Client::UpdatePing(double dt) {
  Pump& pump = *pump_;
  pump.pingCooltime -= dt;
  pump.forcePingCooltime -= dt;
  // Steady requests keep the short countdown above 0, so this one forces a ping after 30 seconds
  // all the same. It is looked at first, so one ping goes out when both are due.
  if (pump.forcePingCooltime <= 0) {
    pump.forcePingCooltime += kPingDelayLimit;
  } else if (pump.pingCooltime <= 0) {
    // Adding instead of setting keeps the remainder: -0.02 becomes 0.98, so pings that ignore
    // other requests hold their pace.
    pump.pingCooltime += kPingDelay;
    pump.forcePingCooltime = kPingDelayLimit;
  } else {
    return;
  }
  ReqZonePing(*this);
}

// The next UpdatePing takes this below 0 and pings. A request sent before then sets the wait back
// to a second, unless pings always go.
void Client::PingSoon() { pump_->pingCooltime = 0; }

// Handlers besides the client's own.

void Client::AddPacketHandler(Packet::PacketHandler::Caller inst, bool (Packet::PacketHandler::*set)()) {
  // Compares classes and not objects: a second object of a known class is ignored, and the first
  // keeps receiving.
  for (const ExtraHandler& each : pump_->extra)
    if (*each.inst.Class == *inst.Class) return;
  // The table is filled by SetHandler of the caller's class, which the template in the header
  // passes as a member pointer.
  auto handler = std::make_unique<Packet::PacketHandler>();
  (*handler.*set)();
  pump_->extra.push_back({inst, std::move(handler)});
}

bool Client::RemovePacketHandler(const std::type_info& type) {
  // The number of removed entries becomes the answer: false if no object of that class was there.
  return std::erase_if(pump_->extra, [&](const ExtraHandler& each) { return *each.inst.Class == type; });
}

// The client's own dispatcher isn't in this list and goes on receiving.
void Client::ClearPacketHandler() { pump_->extra.clear(); }

}  // namespace ClientLib
