/*
 * Runs the link as a state machine that Update drives: a frame first moves the socket on, then
 * sends a ping if one is due, then runs the handlers of the packets that ProcessReceive queued.
 * Handlers wait in the queue because several of them call Disconnect, which deletes the socket
 * that would still be delivering lines. `state_` is the game's view and `socket_` the real link;
 * they can differ, as after ReqMatchCancel. Connect has to come first, since Reconnect uses the
 * address it stores.
 */
#include "services/Matching/MatchingClient.h"

#include <cstdio>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "services/Sockets/CustomSocket.h"
#include "services/Sockets/Lines.h"

namespace ClientLib::Matching::Clients {

using namespace MatchingService::Contracts;

namespace {
constexpr char kSeparator = '@';
}

// Has to stand here, not in the header, where CustomSocket is only declared and couldn't be
// deleted properly.
MatchingClient::~MatchingClient() { delete socket_; }

void MatchingClient::Init(Str familyName, Str lastCharName, int32_t level, int32_t jobId, int32_t combatPower) {
  FamilyName = familyName;
  LastCharacterName = lastCharName;
  LastLevel = level;
  LastJobId = jobId;
  LastCombatPower = combatPower;
}

void MatchingClient::Connect(std::string_view ip, int32_t port) {
  const Str address = Sockets::ResolveAddress(ip);
  if (address.IsNull()) return Log(ELogLevel::Error, Format("wrong ip protocol - {0}", ip));
  address_ = address;
  port_ = port;
  StartConnect();
}

void MatchingClient::Reconnect() {
  if (state_ != ConnectState::CONNECT && !address_.IsNull()) StartConnect();
}

void MatchingClient::StartConnect() {
  if (state_ == ConnectState::CONNECTING) return Log(ELogLevel::Warn, "duplicate connect");
  // Late packets of an earlier connection must not end the new match.
  Disconnect();
  received_.clear();
  // A throw leaves the client as Disconnect left it, without a socket and in DISCONNECT, so
  // Reconnect can try again.
  try {
    socket_ = new Sockets::CustomSocket(address_, port_, [this](std::string_view text) { Log(ELogLevel::Debug, text); });
    state_ = ConnectState::CONNECTING;
  } catch (const std::exception& error) {
    Log(ELogLevel::Error, error.what());
  }
}

void MatchingClient::Disconnect() {
  // Leaves `received_` alone: packets read before the link closed still reach their handlers.
  delete std::exchange(socket_, nullptr);
  state_ = ConnectState::DISCONNECT;
}

bool MatchingClient::SocketState() const { return socket_ && socket_->IsConnected(); }

void MatchingClient::Update(double elapsedTime) {
  if (socket_) UpdateConnection();
  // Time counts only while connected, because the first test stops the subtraction. With frames of
  // 0.5 seconds the 20th brings 10 down to 0 and sends the ping.
  if (state_ == ConnectState::CONNECT && (pingCooltime_ -= elapsedTime) <= 0) {
    pingCooltime_ = PingDelay;
    ReqMatchPing();
  }
  // A handler may start a new connection, which clears the queue; hence the second test, and the
  // call is moved out before it runs so that clearing can't destroy it.
  for (size_t count = received_.size(); count > 0 && !received_.empty(); --count) {
    const auto call = std::move(received_.front());
    received_.pop_front();
    try {
      call(*this);
    } catch (const std::exception& error) {
      Log(ELogLevel::Error, error.what());
    }
  }
}

void MatchingClient::UpdateConnection() {
  bool rejected = false;
  // Only notes a bad line, since the socket can't be deleted inside its own Update. Lines after
  // the bad one are still read and queued.
  const auto state = socket_->Update([&](std::string_view line) { rejected |= !ProcessReceive(line); });
  if (state == Sockets::CustomSocket::State::Disconnected) {
    if (state_ == ConnectState::CONNECTING)
      Log(ELogLevel::Error, Format("{0} connect fail : {1} - {2}:{3}", "MatchingClient", socket_->Error(), address_, port_));
    Disconnect();
  } else if (rejected) {
    Disconnect();
  } else if (state == Sockets::CustomSocket::State::Connected && state_ == ConnectState::CONNECTING) {
    state_ = ConnectState::CONNECT;
  }
}

bool MatchingClient::ProcessReceive(std::string_view line) {
  try {
    // A packet is accepted only if its type is listed here, and it needs an OnPacketReceive
    // overload. An unknown name and an unreadable body both end at the log line below.
    if (auto call = Sockets::ReadLine<MatchingClient, PKS_MC_PING, PKS_MC_FORCE_OUT, PKS_MC_ERROR_CODE, PKS_MC_MATCH_START,
                                      PKS_MC_MATCH_UPDATE, PKS_MC_MATCH_CANCEL, PKS_MC_MATCH_RESULT>(line, kSeparator)) {
      received_.push_back(std::move(call));
      return true;
    }
  } catch (const std::exception&) {
  }
  Log(ELogLevel::Fatal, Format("MatchingClient error - not found packet - {0}", line));
  return false;
}

void MatchingClient::Log(ELogLevel level, std::string_view text) {
  if (ExtraLogging) return ExtraLogging(level, text);
  std::puts(Format("[{0}] {1}", level, text).c_str());
}

// Requests.

template <class Packet>
void MatchingClient::Send(const Packet& packet) {
  if (socket_) socket_->Send(Sockets::WriteLine(packet, kSeparator));
}

void MatchingClient::ReqMatchPing() { Send(PKS_CM_PING{}); }
void MatchingClient::ReqCheat(Str cheat) { Send(PKS_CM_CHEAT{cheat}); }
void MatchingClient::ReqMatchStart(int32_t dungeonId, Str familyName, Str playerName, bool isHost, bool isAdditionalReward, Str keyword) {
  Send(PKS_CM_MATCH_START{dungeonId, familyName, playerName, isHost, isAdditionalReward, keyword, LastJobId, LastLevel, LastCombatPower});
}
void MatchingClient::ReqMatchCancel(Str familyName) {
  Send(PKS_CM_MATCH_CANCEL{familyName});
  // The socket stays open so that the service's answer can still arrive, and its handler then
  // closes it. Until then pings stop, and Reconnect would replace the link.
  state_ = ConnectState::DISCONNECT;
}

// Packets.

void MatchingClient::OnPacketReceive(PKS_MC_MATCH_START& packet) {
  // Closing comes before the event, so a listener that connects again at once keeps its new
  // connection. The message lives on the stack: listeners must copy what they want to keep.
  if (!packet.isSuccess) Disconnect();
  const MatchStartMessage message{{MatchingMessage::MATCH_START}, packet.isSuccess, packet.dungeonId, packet.matchQueueId};
  OnMatchingMessage(message.Type, &message);
}

void MatchingClient::OnPacketReceive(PKS_MC_MATCH_UPDATE& packet) {
  // Update catches and logs this; the connection stays and no event is raised.
  if (packet.Members.IsNull()) throw ArgumentNullError("Members");
  const MatchUpdateMessage message{{MatchingMessage::MATCH_UPDATE}, packet.Members};
  OnMatchingMessage(message.Type, &message);
}

void MatchingClient::OnPacketReceive(PKS_MC_MATCH_RESULT& packet) {
  Disconnect();
  const MatchSuccessMessage message{{MatchingMessage::MATCH_SUCCESS}, packet.ip, packet.port, packet.channelCode};
  OnMatchingMessage(message.Type, &message);
}

void MatchingClient::OnPacketReceive(PKS_MC_MATCH_CANCEL&) {
  Disconnect();
  OnMatchingMessage(MatchingMessage::MATCH_CANCEL, nullptr);
}

void MatchingClient::OnPacketReceive(PKS_MC_FORCE_OUT&) {
  Disconnect();
  OnMatchingMessage(MatchingMessage::MATCH_CANCEL, nullptr);
}

void MatchingClient::OnPacketReceive(PKS_MC_ERROR_CODE&) {
  const MatchErrorMessage message{{MatchingMessage::MATCH_ERROR}, MatchErrorMessage::EErrorCode::Disconnecting};
  OnMatchingMessage(message.Type, &message);
}

}  // namespace ClientLib::Matching::Clients
