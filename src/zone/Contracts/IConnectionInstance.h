// One connection between a client and the zone.
#pragma once

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"
#include "wire/SocketLib/SocketData.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Contracts/Enums.h"

namespace ZoneServerLib::Contracts {

class IConnectionInstance {
 public:
  virtual ~IConnectionInstance() = default;

  // The zone's side.
  virtual bool IsConnected() { return {}; }
  virtual void Disconnect(std::string_view caller, SocketLib::SocketError error) {}
  virtual void ProcessPacketMsgQueue() {}
  virtual void SendPacket(const Packet::PKS_BASE& msg) {}
  // Sends a packet that was encoded once for many clients.
  virtual void SendPacket(const SocketLib::SocketData& data) {}
  virtual void PostUpdate(double elapsedTime) {}
  virtual bool NeedHeartBeat() { return {}; }
  virtual double LastHeartBeatTime() { return {}; }
  virtual ClientState ConnectState() { return {}; }
  virtual void ConnectState(ClientState value) {}
  virtual Str ConnectionId() { return {}; }
  virtual Str Ip() { return {}; }

  // The client's side. Its handler gets all packets of the zone.
  virtual void ClientSendPacket(const Ref<Packet::PKS_BASE>& msg) {}
  virtual void ClientDispatchHandler(const Func<void(const SocketLib::SocketData&)>& handler) {}
  virtual void ClientDisconnect() {}
};

}  // namespace ZoneServerLib::Contracts
