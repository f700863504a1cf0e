// The connection between the client and the zone in one process: requests are passed as objects and
// wait for the engine's next frame, replies are encoded and passed to the client at once.
#pragma once

#include <deque>
#include <memory>

#include "wire/Packet/PKS_BASE.h"
#include "wire/Packet/PacketHandler.h"
#include "zone/Contracts/IConnectionInstance.h"
#include "zone/Contracts/IConnectionProvider.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

namespace Modules {
class IncomingPacketValidator;
}

namespace ConnectionProvider {

class LocalConnectionProvider final : public IServerModule, public IConnectionProvider {
 public:
  void OnAdded(GameEngine& engine) override;
  std::shared_ptr<IConnectionInstance> Accept(std::shared_ptr<SocketLib::StreamSocket::IStreamSocket> stream = {}) override;
  bool IsValidatePacket(const Packet::PKS_BASE& pks) override;
  void Exit() override {}

 private:
  void Init();

  GameEngine* engine_ = nullptr;
  Packet::PacketHandler handler_;
  Ptr<Modules::IncomingPacketValidator> validator_;
  Subscription afterInit_;
};

class LocalConnectionInstance final : public IConnectionInstance {
 public:
  LocalConnectionInstance(const std::shared_ptr<Client>& client, Packet::PacketHandler& handler, IConnectionProvider& provider)
      : client_(client), handler_(handler), provider_(provider) {}

  bool IsConnected() override { return true; }
  // Also tells the client: a connection within the process has no socket whose end it would notice.
  void Disconnect(std::string_view caller, SocketLib::SocketError error) override;
  void ProcessPacketMsgQueue() override;
  void SendPacket(const Packet::PKS_BASE& msg) override;
  void SendPacket(const SocketLib::SocketData& data) override;
  void PostUpdate(double) override {}
  bool NeedHeartBeat() override { return false; }
  double LastHeartBeatTime() override { return 0; }
  Str Ip() override { return {}; }
  ClientState ConnectState() override { return state_; }
  void ConnectState(ClientState value) override;
  Str ConnectionId() override { return "Local"; }

  void ClientSendPacket(const Ref<Packet::PKS_BASE>& msg) override;
  void ClientDispatchHandler(const Func<void(const SocketLib::SocketData&)>& handler) override { receive_ = handler; }
  void ClientDisconnect() override;

 private:
  const std::weak_ptr<Client> client_;  // holds this connection
  Packet::PacketHandler& handler_;
  IConnectionProvider& provider_;
  ClientState state_{}, previousState_{};
  bool isEndTold_ = false;
  std::deque<Ref<Packet::PKS_BASE>> requests_;
  Func<void(const SocketLib::SocketData&)> receive_;
};

}  // namespace ConnectionProvider

}  // namespace ZoneServerLib
