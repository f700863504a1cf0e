// The connection to the service that pairs players for dungeons. Its answers reach
// the game as matching messages.
#pragma once

#include <deque>

#include "base/Event.h"
#include "base/Func.h"
#include "services/Matching/Packets.h"

namespace ClientLib::Sockets {
class CustomSocket;
}

namespace ClientLib::Matching {

ENUM(MatchingMessage, int32_t, MATCH_START, MATCH_UPDATE, MATCH_CANCEL, MATCH_ERROR, MATCH_SUCCESS);

// Its type tells which of the messages below it is.
struct IMatchMessage {
  MatchingMessage Type;
};

struct MatchStartMessage : IMatchMessage {
  bool IsSuccess{};
  int32_t DungeonID{};
  int32_t MatchingQId{};  // the place in the queue
};

struct MatchUpdateMessage : IMatchMessage {
  using Member = MatchingService::Contracts::PKS_MC_MATCH_UPDATE::Member;
  Seq<Member> Members;
};

// The zone server that runs the dungeon.
struct MatchSuccessMessage : IMatchMessage {
  Str Ip;
  int32_t Port{};
  Str ChannelCode;
};

struct MatchErrorMessage : IMatchMessage {
  using EErrorCode = MatchingService::Contracts::PKS_MC_ERROR_CODE::EErrorCode;
  EErrorCode ErrorCode{};
};

namespace Clients {

class MatchingClient {
 public:
  ENUM(ELogLevel, int32_t, Debug, Warn, Error, Fatal);
  ENUM(ConnectState, int32_t, CONNECT, CONNECTING, DISCONNECT);
  static constexpr double PingDelay = 10;  // seconds

  MatchingClient() = default;
  MatchingClient(const MatchingClient&) = delete;
  ~MatchingClient();

  // Goes with every request to start a match.
  void Init(Str familyName, Str lastCharName, int32_t level, int32_t jobId, int32_t combatPower);

  // Takes the place of an earlier connection. Throws Error when the host's name can't be resolved.
  void Connect(std::string_view ip, int32_t port);
  // To the same address again, unless connected.
  void Reconnect();
  void Disconnect();
  // Connected as far as the game is concerned: not any more once a match was cancelled.
  ConnectState ConnectedState() const { return state_; }
  bool SocketState() const;

  // Requests. Without a connection they are dropped.
  void ReqMatchPing();
  void ReqCheat(Str cheat);
  void ReqMatchStart(int32_t dungeonId, Str familyName, Str playerName, bool isHost, bool isAdditionalReward, Str keyword);
  void ReqMatchCancel(Str familyName);

  // In every frame, with its seconds.
  void Update(double elapsedTime);

  Str FamilyName, LastCharacterName;
  int32_t LastLevel{}, LastJobId{}, LastCombatPower{};
  // A cancellation comes without a message.
  base::Event<MatchingMessage, const IMatchMessage*> OnMatchingMessage;
  Func<void(ELogLevel, const Str&)> ExtraLogging;  // else lines go to the standard output

  // The handlers of the packets.
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_PING&) {}
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_MATCH_START& packet);
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_MATCH_UPDATE& packet);
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_MATCH_RESULT& packet);
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_MATCH_CANCEL& packet);
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_FORCE_OUT& packet);
  void OnPacketReceive(MatchingService::Contracts::PKS_MC_ERROR_CODE& packet);

 private:
  template <class Packet>
  void Send(const Packet& packet);
  void StartConnect();
  void UpdateConnection();
  bool ProcessReceive(std::string_view line);
  void Log(ELogLevel level, std::string_view text);

  Str address_;
  int32_t port_ = 0;
  ConnectState state_ = ConnectState::DISCONNECT;
  Sockets::CustomSocket* socket_ = nullptr;
  std::deque<Func<void(MatchingClient&)>> received_;
  double pingCooltime_ = PingDelay;
};

}  // namespace Clients
}  // namespace ClientLib::Matching
