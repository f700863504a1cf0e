#include "zone/Engine/LocalConnection.h"

#include <cerrno>

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/Serializer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/ClientStateMachine.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Requests/ClientPacketDispatcher.h"
#include "zone/Requests/IncomingPacketValidator.h"

namespace ZoneServerLib::ConnectionProvider {

void LocalConnectionProvider::OnAdded(GameEngine& engine) {
  engine_ = static_cast<GameEngine*>(&engine);
  afterInit_ = engine.AfterInit.Subscribe([this] { Init(); });
}

void LocalConnectionProvider::Init() {
  validator_ = engine_->ProbeForModule<Modules::IncomingPacketValidator>();
  Logger::Log::Info("LocalConnectionProvider", "PacketList is Initialized. count:{0}, code:{1}",
                    Packet::MessagePack::PacketListInitializer::Init(), Packet::PacketList::PacketHashCode);
  ClientPacketDispatchers::ClientPacketDispatcher::Register(handler_);
}

std::shared_ptr<IConnectionInstance> LocalConnectionProvider::Accept(std::shared_ptr<SocketLib::StreamSocket::IStreamSocket>) {
  const auto client = std::make_shared<Client>(*engine_);
  const auto connection = std::make_shared<LocalConnectionInstance>(client, handler_, *this);
  client->Init(connection);
  engine_->ClientMng().AddClient(client);
  return connection;
}

bool LocalConnectionProvider::IsValidatePacket(const Packet::PKS_BASE& pks) { return !validator_ || validator_->IsValidatePacket(pks); }

void LocalConnectionInstance::ConnectState(ClientState value) {
  previousState_ = state_;
  state_ = value;
}

void LocalConnectionInstance::ProcessPacketMsgQueue() {
  const auto client = client_.lock();
  while (!requests_.empty()) {
    const Ref<Packet::PKS_BASE> request = std::move(requests_.front());
    requests_.pop_front();
    // A client still pings until it is told that it has left.
    const bool isPing = typeid(*request) == typeid(Packet::Message::PKS_CZ_PING);
    if (!isPing && !ClientStateMachine::IsDispatch(state_, previousState_, *request))
      Logger::Log::Error("ProcessPacketMsgQueue", "impossible dispatch - {0} : {1}", state_, request->ToString());
    if (!provider_.IsValidatePacket(*request)) {
      Logger::Log::Error("LocalConnectionInstance", "Packet Validation Failed. {0}", request->ToString());
      return ConnectState(ClientState::NotifyLeave);
    }
    handler_.DispatchPacket(client->PacketDispatchInst(), Packet::PacketList::Get(typeid(*request)), *request);
  }
}

void LocalConnectionInstance::SendPacket(const Packet::PKS_BASE& msg) {
  if (receive_) SendPacket(Packet::Serializer::Serialize(dynamic_cast<const void*>(&msg), typeid(msg)));
}

void LocalConnectionInstance::SendPacket(const SocketLib::SocketData& data) {
  static const uint16_t kExit = Packet::PacketList::Get(typeid(Packet::Message::PKS_ZC_SERVER_EXIT));
  if (data.Msg() == kExit && std::exchange(isEndTold_, true)) return;
  if (receive_) receive_(data);
}

void LocalConnectionInstance::Disconnect(std::string_view caller, SocketLib::SocketError) {
  if (state_ < ClientState::NotifyLeave) {
    Packet::Message::PKS_ZC_SERVER_EXIT exit;
    exit.reason = caller;
    SendPacket(exit);
  }
  ConnectState(ClientState::NotifyLeave);
}

void LocalConnectionInstance::ClientSendPacket(const Ref<Packet::PKS_BASE>& msg) {
  if (!msg) throw ArgumentNullError("msg");
  requests_.push_back(msg);
}

void LocalConnectionInstance::ClientDisconnect() {
  receive_ = nullptr;
  if (const auto client = client_.lock()) client->OnDisconnect(SocketLib::SocketError{ESHUTDOWN});
}

}  // namespace ZoneServerLib::ConnectionProvider
