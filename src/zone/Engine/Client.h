// The zone's view of one connected player.
#pragma once

#include <memory>

#include "foundation/Util/Vec2.h"
#include "zone/Contracts/IClient.h"
#include "zone/Objects/Fwd.h"

namespace SocketLib {
class SocketData;
enum class SocketError : int32_t;
}  // namespace SocketLib

namespace ZoneServerLib {

class Client final : public IClient {
 public:
  Str AccountName, CharacterName;
  uint64_t FamilyGuid = 0;
  // Counts up over all clients of a run.
  const int32_t SeqIndex;
  // Where the player is to be saved, if not where it stands.
  bool LocationCached = false;
  Vec2 CachedPos, CachedLook;
  int32_t CachedMap = 0;

  explicit Client(GameEngine& engine);
  ~Client();
  void Init(std::shared_ptr<IConnectionInstance> connection);

  GameEngine& Engine() const { return engine_; }
  Str FamilyName() override { return familyName_; }
  void FamilyName(const Str& value) { familyName_ = value; }
  // Null before the player enters the world.
  Ptr<FieldObject> Player() const;
  void Player(const std::shared_ptr<FieldObject>& value);
  Ptr<IPersistencyClient> PersistencyClient() override { return persistency_; }
  void PersistencyClient(Ptr<IPersistencyClient> value) { persistency_ = value; }

  // Closed without a connection.
  ClientState EnterState() const;
  void EnterState(ClientState value);
  bool IsConnected() const;
  Str ConnectionId() const;
  void Disconnect(std::string_view caller, SocketLib::SocketError error);

  // ArgumentError for a packet that only travels in others.
  void SendPacket(const Packet::PKS_BASE& msg) override;
  // A packet that was encoded once for many.
  void SendPacket(const SocketLib::SocketData& data);

  void CacheDest(int32_t zoneId, Vec2 position, Vec2 lookDir);
  Str ToString() const;
  void Dispose();

 protected:
  Ptr<IFieldChar> PlayerView() override;

 private:
  GameEngine& engine_;
  std::shared_ptr<IConnectionInstance> connection_;
  Ptr<IPersistencyClient> persistency_;  // belongs to its provider
  std::shared_ptr<FieldObject> player_;
  Str familyName_;
};

}  // namespace ZoneServerLib
