// The zone's view of one connected player: from its first request over the entry into a
// zone and the moves between zones to the last save.
#pragma once

#include <memory>
#include <optional>

#include "base/DateTime.h"
#include "base/Promise.h"
#include "foundation/Util/PostUpdateActionHelper.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Enums.h"
#include "zone/Fwd.h"

namespace Packet::Message {
struct PKS_CZ_LEAVE_WORLD;
struct PKS_ZC_LEAVE_CHANNEL;
}  // namespace Packet::Message
namespace SocketLib {
class SocketData;
enum class SocketError : int32_t;
}  // namespace SocketLib

namespace ZoneServerLib {

namespace ClientPacketDispatchers {
class ClientPacketDispatcher;
}

class Client final : public std::enable_shared_from_this<Client> {
 public:
  using PlayerPtr = std::shared_ptr<FieldObject>;

  Str AccountName, CharacterName, AccessToken;
  uint64_t FamilyGuid = 0;  // 0 before the entry
  // The client's number among all clients of the process.
  const int32_t SeqIndex;
  // Whether the player is to be saved at the cached place instead of its own.
  bool LocationCached = false;
  Vec2 CachedPos, CachedLook;
  int32_t CachedMap = 0;
  // Whether the service was told that the player is idle.
  bool IsAfkState = false;
  // Whether the player's program has loaded the zone that it was last sent to.
  bool ZoneLoadFinish = false;
  // The saves after the player has left. Settled before that.
  Promise<> LeaveSave = Promise<>::Resolved();

  explicit Client(GameEngine& engine);
  ~Client();
  void Init(std::shared_ptr<IConnectionInstance> connection);
  // False if the service can't be reached with the token.
  bool InitializePersistency(const Str& accessToken);

  GameEngine& Engine() const { return engine_; }
  Str FamilyName() { return familyName_; }
  void FamilyName(const Str& value) { familyName_ = value; }
  // Null before the player enters the world.
  Ptr<FieldObject> Player() const;
  void Player(const PlayerPtr& value);
  Ptr<IPersistencyClient> PersistencyClient() { return persistency_; }
  void PersistencyClient(Ptr<IPersistencyClient> value) { persistency_ = value; }
  ClientPacketDispatchers::ClientPacketDispatcher& PacketDispatchInst() const { return *dispatcher_; }
  Str ToString() const;

  // The frame.
  void ProcessPacketMsgQueue();
  void Update(float dt);
  void PostUpdate(double elapsed);

  // The connection. Without one the state is Closed and nothing is sent.
  ClientState EnterState() const;
  void EnterState(ClientState value);
  // The client is leaving, or has left.
  bool ProgressedEnd() const { return EnterState() >= ClientState::NotifyLeave; }
  bool IsConnected() const;
  Str ConnectionId() const;
  Str Ip() const;
  // ArgumentError for a packet type that is only a part of others.
  void SendPacket(const Packet::PKS_BASE& msg);
  // Sends a packet that was encoded once for many clients.
  void SendPacket(const SocketLib::SocketData& data);
  // `isPlanned`: not an error, but because the map or the engine ends.
  void Disconnect(std::string_view caller, SocketLib::SocketError error, bool isPlanned = false);
  // The reason is one of PKS_ZC_KICKOUT. The player's program then ends the connection.
  void Kick(int32_t reasonCode);
  // Called by the connection when the player's side has gone: the player leaves its map and is saved.
  void OnDisconnect(SocketLib::SocketError error);
  // Forgets player and connection.
  void Dispose();

  // The entry into the world on a new connection: the service sends the character, which then enters its zone or the dungeon.
  // Any failure on the way disconnects the client.
  void InitUserAndEnterField(int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, EnterZoneType type);
  void InitUserAndEnterInstanceZone(int32_t zoneId, std::optional<int32_t> channelId, int32_t dungeonId);
  // Shows a zone without a character.
  void EnterZoneWithoutPlayer(int32_t zoneId);

  // Moves between places. They do nothing without a player, or while it is moving already.
  void WarpZone(int32_t zoneClassId, Vec2 destPos, Vec2 lookDir, bool stopAuto = true, bool playAni = false, const Str& actionId = {},
                EnterZoneType type = EnterZoneType::Warp);
  // Chooses between this server, the zone in the player's own program and a public server.
  void MoveZone(int32_t zoneId, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId = {},
                EnterZoneType type = EnterZoneType::Undefine);
  // These stay on this server.
  void MoveZone(int32_t zoneId, int32_t channel, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId = {},
                EnterZoneType type = EnterZoneType::Undefine);
  void MoveInstanceZone(int32_t zoneId, int32_t channel, int32_t dungeonId, Vec2 lookDir, bool resetStateWhenEnter);
  // Moves the player to the start of the map, behind a dark screen. Durations are in seconds.
  void MoveSafeSectorFadeInOut(FieldMap& zone, float inDuration, float outDuration, float waitTime);

  // Leaving.
  void OnLeaveWorld(const Packet::Message::PKS_CZ_LEAVE_WORLD& request);
  // Sends `custom`, or else the usual packet that lets the player go.
  void OnLeaveChannel(Ptr<const Packet::Message::PKS_ZC_LEAVE_CHANNEL> custom = {});
  void CacheDest(int32_t zoneId, Vec2 position, Vec2 lookDir);

 private:
  // Runs an operation of which only one may be under way, and marks it until its promise has settled.
  template <class F>
  auto Marked(bool Client::*mark, F operation);

  void EnterWorld(const Ref<PcLoadInfo>& loadInfo, const Ref<FamilyLoadInfo>& familyInfo);
  // These two throw if a move is under way already. They resolve when the player stands on the map.
  Promise<PlayerPtr> EnterZone(int32_t zoneId, int32_t channelId, Vec2 startPoint, Vec2 lookDir, const Str& actionId, EnterZoneType type);
  Promise<PlayerPtr> EnterInstanceZone(Vec2 lookDir, int32_t zoneId, std::optional<int32_t> channelId, bool sameDaemon, int32_t dungeonId);
  Promise<> MoveZoneLocalToPublic(int32_t zoneId, Vec2 startPoint, Vec2 lookDir);
  void MoveWithinServer(std::string_view caller, std::string_view kind, int32_t zoneId, int32_t channel, bool resetStateWhenEnter,
                        const Func<Promise<PlayerPtr>()>& enter);

  void CheckHeartbeat();
  void CheckAfk();
  void EndProcess();
  void LeaveMap(FieldMap& map, FieldObject& fo, bool returnPool);

  GameEngine& engine_;
  std::shared_ptr<IConnectionInstance> connection_;
  std::unique_ptr<ClientPacketDispatchers::ClientPacketDispatcher> dispatcher_;
  Ptr<IPersistencyClient> persistency_;  // owned by IPersistencyProvider
  PlayerPtr player_;
  std::weak_ptr<FieldObject> lastPlayer_;
  Str familyName_;
  DateTime afkCheckTime_;
  Util::PostUpdateActionHelper postUpdateActions_;
  bool isRunning_EnterZone_ = false, isRunning_EnterInstanceZone_ = false, isRunning_EnterZoneWithoutPlayer_ = false,
       isRunning_MoveZone_ = false;
};

}  // namespace ZoneServerLib
