#include "zone/Engine/Client.h"

#include <atomic>

#include "base/Errors.h"
#include "base/Format.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/FieldObject.h"
#include "zone/Contracts/IConnectionInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

static std::atomic<int32_t> lastSeqIndex = 0;

Client::Client(GameEngine& engine) : SeqIndex(++lastSeqIndex), engine_(engine) {}
Client::~Client() = default;

void Client::Init(std::shared_ptr<IConnectionInstance> connection) { connection_ = std::move(connection); }

Ptr<FieldObject> Client::Player() const { return player_.get(); }
void Client::Player(const std::shared_ptr<FieldObject>& value) { player_ = value; }
Ptr<IFieldChar> Client::PlayerView() { return player_.get(); }

ClientState Client::EnterState() const { return connection_ ? connection_->ConnectState() : ClientState::Closed; }
void Client::EnterState(ClientState value) {
  if (connection_) connection_->ConnectState(value);
}
bool Client::IsConnected() const { return connection_ && connection_->IsConnected(); }
Str Client::ConnectionId() const { return connection_ ? connection_->ConnectionId() : Str(); }

void Client::Disconnect(std::string_view caller, SocketLib::SocketError error) {
  Logger::Log::Error("Client", "Disconnect: {0}", caller);
  if (connection_) connection_->Disconnect(caller, error);
}

void Client::SendPacket(const Packet::PKS_BASE& msg) {
  const std::type_info& type = typeid(msg);
  if (type == typeid(Packet::Message::PKS_ZC_FIELDOBJECT_INFO) || type == typeid(PKS_ZC_IESOBJECT))
    throw ArgumentError("It cannot be sent alone.");
  if (connection_) connection_->SendPacket(msg);
}

void Client::SendPacket(const SocketLib::SocketData& data) {
  if (connection_) connection_->SendPacket(data);
}

void Client::CacheDest(int32_t zoneId, Vec2 position, Vec2 lookDir) {
  CachedMap = zoneId;
  CachedPos = position;
  CachedLook = lookDir;
  LocationCached = true;
}

Str Client::ToString() const { return Format("{0}({1})", familyName_, player_ ? player_->ToString() : Str()); }

void Client::Dispose() {
  player_.reset();
  connection_.reset();
}

}  // namespace ZoneServerLib
