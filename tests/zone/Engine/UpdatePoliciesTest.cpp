#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Format.h"
#include "tests/support/LogLines.h"
#include "tests/support/StandInModules.h"
#include "tests/zone/StandInClient.h"
#include "zone/Engine/PromiseExtension.h"
#include "zone/Engine/UpdatePolicies.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::Threading;
using ServiceCommon::ChannelStatus;

namespace {

std::string trace;

struct Map {
  std::string name;
  ChannelStatus Status = ChannelStatus::Open;
  int32_t ClassId() const { return name[0]; }
  void Update(double) {
    if (name == "broken") throw InvalidOperationError("broken");
    trace += name + " ";
  }
  void UpdateNavMesh(double) { trace += name + "-crowd "; }
};
struct MapList {
  std::vector<Map> maps;
  void ForEach(const Func<void(Map&)>& action) {
    for (Map& map : maps) action(map);
  }
};

struct Character {
  Map* map;
  Map* CurrentMap() const { return map; }
};
struct Visitor {
  std::string name;
  Character player{};
  Character* Player() { return player.map ? &player : nullptr; }
  void ProcessPacketMsgQueue() { trace += name + ":"; }
  void Update(float) {
    if (name == "broken") throw InvalidOperationError("broken");
    trace += "ok ";
  }
};
std::string Identify(const Visitor& client) { return "<" + client.name + ">"; }
struct ClientList {
  std::vector<Visitor*> clients;
  auto& Clients() { return clients; }
};

struct Persistency : Tests::StandInPersistency {
  struct Client : StandInClient {
    bool isFinished = false;
    bool Update(double) override { return isFinished; }
  };
  std::vector<std::unique_ptr<Client>> clients;
  explicit Persistency(std::initializer_list<bool> finished) {
    for (bool each : finished) clients.emplace_back(new Client)->isFinished = each;
  }
  Seq<Ptr<IPersistencyClient>> PersistencyClients() override {
    Seq<Ptr<IPersistencyClient>> list;
    for (auto& client : clients) list.Add(client.get());
    return list;
  }
  void RemoveClient(Ptr<IPersistencyClient> client) override {
    std::erase_if(clients, [&](auto& each) { return each.get() == client.get(); });
  }
  void RemoveClient(int32_t index, Ptr<IPersistencyClient> client) override {
    ASSERT_EQ(clients.at(static_cast<size_t>(index)).get(), client.get());
    clients.erase(clients.begin() + index);
  }
};

std::string Take() { return std::exchange(trace, ""); }

}  // namespace

TEST(UpdatePolicies, OnlyOpenMapsRunAndErrorsStayWithThem) {
  LogLines log;
  MapList maps;
  for (auto [name, status] : {std::pair{"a", ChannelStatus::Open},
                              {"loading", ChannelStatus::Loading},
                              {"broken", ChannelStatus::Open},
                              {"full", ChannelStatus::Max_ClientCount},
                              {"closed", ChannelStatus::Close_NoClient}})
    maps.maps.push_back({name, status});
  InlineFieldMapUpdater<MapList>().Update(maps, 0.1);
  EXPECT_EQ(Take(), "a a-crowd full full-crowd ");
  EXPECT_EQ(log.Take(), "E InlineFieldMapUpdater: broken\n");
  ParallelFieldMapUpdater<MapList>().Update(maps, 0.1);
  EXPECT_EQ(Take(), "a full a-crowd broken-crowd full-crowd ");
}

TEST(UpdatePolicies, ClientsRunInOrderOrByZone) {
  LogLines log;
  Map x{"x"}, y{"y"};
  Visitor first{"1", {&x}}, broken{"broken", {&y}}, third{"3", {&x}}, entering{"4"};
  ClientList clients{{&first, &broken, &third, &entering}};
  InlineClientManagerUpdate<ClientList>().Update(clients, 0.1);
  EXPECT_EQ(Take(), "1:ok broken:3:ok 4:ok ");
  EXPECT_EQ(log.Take(), "E ClientManager: [<broken>] broken\n");
  ParallelClientManagerUpdate<ClientList>().Update(clients, 0.1);
  EXPECT_EQ(Take(), "4:ok 1:ok 3:ok broken:");
}

TEST(UpdatePolicies, FinishedPersistenceClientsAreRemoved) {
  Persistency provider{true, false, true, true};
  InlineDBPostUpdater().Update(provider, 0.1);
  EXPECT_EQ(provider.clients.size(), 1u);
}

// The queues can't be turned off again, so all their tests are one test, in a process of its own.
TEST(PromiseExtensionDeathTest, ContinuationsWaitForTheirPlaceInTheFrame) {
  using namespace Extensions::Vow::PromiseExtension;
  const auto run = [] {
    trace.clear();
    FieldMapLvThen(Promise<int>::Resolved(1), "0-1-0", [](int n) { trace += Format("at once {0} ", n); });
    Persistency provider{true};
    ParallelDBPostUpdater policy;
    Promise<int> source;
    InlineLvThen(source, [](int n) { trace += Format("engine {0} ", n); });
    Promise<> inner;
    auto outer = FieldMapLvThen(source, "0-1-0", [&](int n) {
      trace += Format("map {0} ", n);
      return inner;
    });
    auto failed = FieldMapLvThen(source, "0-2-0", [](int) { throw InvalidOperationError("broken"); });
    failed.Catch([](const std::exception& e) { (trace += e.what()) += ' '; });
    source.Resolve(5);
    trace += "frame ";
    policy.Update(provider, 0.1);
    trace += outer.IsPending() && provider.clients.empty() ? "pending " : "wrong ";
    inner.Resolve();
    trace += outer.IsResolved() ? "resolved" : "wrong";
    std::fputs(trace.c_str(), stderr);
    std::_Exit(0);
  };
  EXPECT_EXIT(run(), testing::ExitedWithCode(0), "at once 1 frame map 5 broken engine 5 pending resolved");
}
