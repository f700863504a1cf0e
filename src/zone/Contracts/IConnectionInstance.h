// One connection between a client and the zone: its two ends.
#pragma once

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"
#include "wire/SocketLib/SocketData.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Contracts/Enums.h"

namespace ZoneServerLib::Contracts {

// What the client does with it. Its handler gets all packets of the zone.
class IClientConnection {
 public:
  virtual ~IClientConnection() = default;

  virtual void ClientSendPacket(const Ref<Packet::PKS_BASE>& msg) = 0;
  virtual void ClientDispatchHandler(const Func<void(const SocketLib::SocketData&)>& handler) = 0;
  virtual void ClientDisconnect() = 0;
};

class IConnectionInstance : public IClientConnection {
 public:
  virtual bool IsConnected() = 0;
  virtual void Disconnect(std::string_view caller, SocketLib::SocketError error) = 0;
  virtual void ProcessPacketMsgQueue() = 0;
  virtual void SendPacket(const Packet::PKS_BASE& msg) = 0;
  // Sends a packet that was encoded once for many clients.
  virtual void SendPacket(const SocketLib::SocketData& data) = 0;
  virtual void PostUpdate(double elapsedTime) = 0;
  virtual bool NeedHeartBeat() = 0;
  virtual double LastHeartBeatTime() = 0;
  virtual ClientState ConnectState() = 0;
  virtual void ConnectState(ClientState value) = 0;
  virtual Str ConnectionId() = 0;
  virtual Str Ip() = 0;
};

}  // namespace ZoneServerLib::Contracts
