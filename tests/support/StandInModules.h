// Modules of the engine that do nothing: a test derives from one and overrides what it is about.
#pragma once

#include <memory>

#include "zone/Contracts/IConnectionProvider.h"
#include "zone/Contracts/IPersistencyProvider.h"

namespace Tests {

struct StandInDoor : ZoneServerLib::Contracts::IConnectionProvider {
  std::shared_ptr<ZoneServerLib::Contracts::IConnectionInstance> Accept(std::shared_ptr<SocketLib::StreamSocket::IStreamSocket>) override {
    return {};
  }
  void Exit() override {}
  bool IsValidatePacket(const Packet::PKS_BASE&) override { return false; }
};

struct StandInPersistency : ZoneServerLib::Contracts::IPersistencyProvider {
  using IPersistencyClient = ZoneServerLib::Contracts::IPersistencyClient;

  Seq<Ptr<IPersistencyClient>> PersistencyClients() override { return {}; }
  Ptr<IPersistencyClient> CreateClient(const Str&, const Str&, const Str&, const Str&, const Func<void(const Str&)>&) override {
    return {};
  }
  void RemoveClient(Ptr<IPersistencyClient>) override {}
  void RemoveClient(int32_t, Ptr<IPersistencyClient>) override {}
  void PostUpdate() override {}
  void UpdateQueue(double) override {}
  void Exit() override {}
};

}  // namespace Tests
