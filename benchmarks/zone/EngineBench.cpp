/*
 * Measures whole frames of the zone's engine, first with objects and pending waits, then with a
 * flood of requests from a client in the same process. Both run on a stage whose host modules read
 * the project's content folder and connect locally. The first times a frame by itself. In the
 * second, requests pile up on the connection, the next frame works through them, and the replies
 * are counted in a callback.
 */
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/IConnectionProvider.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/LocalConnection.h"
#include "zone/Maps/FieldMapManager.h"

using namespace ZoneServerLib;
using Tests::Stage;

static std::vector<std::shared_ptr<IServerModule>> HostModules() {
  return {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
          std::make_shared<ConnectionProvider::LocalConnectionProvider>()};
}

// A frame of a zone with one player among its objects, and with waits that don't end in it.
static void EngineFrame(benchmark::State& state) {
  Stage stage("test_field", HostModules());
  const auto map = stage.Engine.FieldMapManager().GetOrInit(1001, 0);
  // The factors scatter the objects over a field of 80 by 80: number 3 stands at -9, -7. Both
  // coordinates repeat after 80, so 500 objects share 80 places.
  for (int i = 0; i < state.range(0); ++i) map->Add(*stage.Make("Npc", "test_boar", {i * 37 % 80 - 40.0, i * 11 % 80 - 40.0}), nullptr);
  auto& client = stage.AddPlayer();
  // The player leaves the stage's own map before joining the measured one, and its client goes
  // back to loading as at any change of map.
  stage.Map->Remove(client.Player(), false);
  client.State = Tests::FakeClient::ClientState::Loading;
  map->Add(client.Player(), nullptr);
  // Half of the waits are for a time far away and half for a condition that stays false. None of
  // them ends, so the timer has the same number to look after in every frame.
  for (int64_t i = 0; i < state.range(1); ++i) {
    if (i % 2)
      stage.Engine.PromiseTimer.WaitFor(1e9f).Done();
    else
      stage.Engine.PromiseTimer.WaitUntil([](const TimeData&) { return false; }).Done();
  }
  for (auto _ : state) stage.Engine.UpdateFrame(1 / 60.0);
}
BENCHMARK(EngineFrame)->ArgNames({"objects", "waits"})->Args({0, 0})->Args({0, 1000})->Args({500, 1000})->Unit(benchmark::kMicrosecond);

// Requests of the client in the same process, each with a reply.
static void LocalRequests(benchmark::State& state) {
  Stage stage("test_field", HostModules());
  const auto connection = stage.Engine.ConnectionProvider()->Accept({});
  int64_t replies = 0;
  connection->ClientDispatchHandler([&](const SocketLib::SocketData&) { ++replies; });
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(0); ++i) connection->ClientSendPacket(Ref<Packet::Message::PKS_CZ_PING>::New());
    stage.Engine.UpdateFrame(1 / 60.0);
  }
  // One lost or doubled reply in the whole run makes the numbers differ, and the result is then
  // thrown away.
  if (replies != state.iterations() * state.range(0)) state.SkipWithError("replies are missing");
  state.SetItemsProcessed(replies);
}
BENCHMARK(LocalRequests)->Arg(10000)->Unit(benchmark::kMillisecond);
