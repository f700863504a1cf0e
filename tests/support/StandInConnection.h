// A connection that does nothing: a test derives from it and overrides what it is about.
#pragma once

#include "zone/Contracts/IConnectionInstance.h"

namespace Tests {

struct StandInConnection : ZoneServerLib::Contracts::IConnectionInstance {
  using ClientState = ZoneServerLib::Contracts::ClientState;

  bool IsConnected() override { return false; }
  void Disconnect(std::string_view, SocketLib::SocketError) override {}
  void ProcessPacketMsgQueue() override {}
  void SendPacket(const Packet::PKS_BASE&) override {}
  void SendPacket(const SocketLib::SocketData&) override {}
  void PostUpdate(double) override {}
  bool NeedHeartBeat() override { return false; }
  double LastHeartBeatTime() override { return 0; }
  ClientState ConnectState() override { return {}; }
  void ConnectState(ClientState) override {}
  Str ConnectionId() override { return {}; }
  Str Ip() override { return {}; }
  void ClientSendPacket(const Ref<Packet::PKS_BASE>&) override {}
  void ClientDispatchHandler(const Func<void(const SocketLib::SocketData&)>&) override {}
  void ClientDisconnect() override {}
};

}  // namespace Tests
