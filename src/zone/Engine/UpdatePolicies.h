// How the frame's work is spread: over the maps, the clients and the persistence
// clients. The engine takes a policy from its modules, else the inline one.
//
// The parallel ones keep apart what may run side by side: maps, the clients of
// different zones, persistence clients. But texts, lists and promises belong to one
// thread, so all of it takes turns on the engine's.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Channel.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Threading {

template <class T>
class IUpdatePolicy {
 public:
  virtual void Update(T& obj, double elapsedTime) = 0;

 protected:
  ~IUpdatePolicy() = default;
};

// Calls the function for each map that is open. An error is logged and ends only that map's call.
template <class Maps, class F>
void ForEachOpenMap(Maps& maps, std::string_view logger, F f) {
  maps.ForEach([&](auto& map) {
    if (map.Status != ServiceCommon::ChannelStatus::Open && map.Status != ServiceCommon::ChannelStatus::Max_ClientCount) return;
    try {
      f(map);
    } catch (const std::exception& e) {
      Logger::Log::Error(logger, "{0}", e.what());
    }
  });
}

template <class Maps>
class InlineFieldMapUpdater final : public IUpdatePolicy<Maps> {
 public:
  void Update(Maps& maps, double elapsedTime) override {
    ForEachOpenMap(maps, "InlineFieldMapUpdater", [&](auto& map) {
      map.Update(elapsedTime);
      map.UpdateNavMesh(elapsedTime);
    });
  }
};

template <class Maps>
class ParallelFieldMapUpdater final : public IUpdatePolicy<Maps> {
 public:
  void Update(Maps& maps, double elapsedTime) override {
    ForEachOpenMap(maps, "ParallelFieldMapUpdater", [&](auto& map) { map.Update(elapsedTime); });
    ForEachOpenMap(maps, "InlineFieldMapUpdater", [&](auto& map) { map.UpdateNavMesh(elapsedTime); });
  }
};

// Runs a client's requests, then the client itself.
template <class Client>
void UpdateClient(Client& client, double elapsedTime) {
  try {
    client.ProcessPacketMsgQueue();
    client.Update(static_cast<float>(elapsedTime));
  } catch (const std::exception& e) {
    Logger::Log::Error("ClientManager", "[{0}] {1}", Identify(client), e.what());
  }
}

template <class Clients>
class InlineClientManagerUpdate final : public IUpdatePolicy<Clients> {
 public:
  void Update(Clients& clients, double elapsedTime) override {
    for (auto& client : clients.Clients()) UpdateClient(*client, elapsedTime);
  }
};

// Updates the clients whose players are on no map first, then the others zone by zone.
template <class Clients>
class ParallelClientManagerUpdate final : public IUpdatePolicy<Clients> {
 public:
  void Update(Clients& clients, double elapsedTime) override {
    using Client = std::remove_reference_t<decltype(**clients.Clients().begin())>;
    OrderedMap<int32_t, std::vector<Client*>> zones;
    for (auto& client : clients.Clients()) {
      const auto player = client->Player();
      const auto map = player ? player->CurrentMap() : nullptr;
      if (map)
        zones[map->ClassId()].push_back(&*client);
      else
        UpdateClient(*client, elapsedTime);
    }
    for (auto& [zone, group] : zones)
      for (Client* client : group) UpdateClient(*client, elapsedTime);
  }
};

// For a persistence module whose PostUpdate leaves it to a policy: finished clients are removed.
class InlineDBPostUpdater final : public IUpdatePolicy<IPersistencyProvider> {
 public:
  void Update(IPersistencyProvider& provider, double elapsedTime) override;
};

// Also runs the continuations that PromiseExtension queues, which it turns on.
class ParallelDBPostUpdater final : public IUpdatePolicy<IPersistencyProvider> {
 public:
  ParallelDBPostUpdater();
  void Update(IPersistencyProvider& provider, double elapsedTime) override;
};

}  // namespace ZoneServerLib::Threading
