#include <benchmark/benchmark.h>

#include "client/World/FieldObject.h"
#include "client/World/FieldObjectEvents.h"
#include "tests/client/FakeZone.h"
#include "tests/client/Infos.h"
#include "tests/support/Tables.h"

using namespace Packet::Message;
using GameCommon::EIdspace;

namespace {

struct Field {
  Tests::Tables tables{Tests::kConstants, R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior" MaxHP="100"/></idspace>)",
                       R"(<idspace id="Npc"><class ClassId="1" ClassName="Wolf" Radius="1" MaxHP="10"/></idspace>)"};
  Tests::FakeZone zone;
  ClientLib::Client client;

  // The player and some wolves.
  explicit Field(int wolves) {
    client.Init();
    client.ConnectToPrivate(zone);
    client.PlayerHandle = 1;
    FieldObjectEnter(client, Tests::Info(EIdspace::PC, 1));
    for (int i = 0; i < wolves; ++i) FieldObjectEnter(client, Tests::Info(EIdspace::Npc, i + 2, 0, {i * 1., 0}));
    for (const auto& [handle, fo] : client.GetFieldObjectList()) fo->LateInit();
  }
  static PKS_ZC_FIELDOBJECT_MOVE_INFO Move(int32_t handle, bool moves) {
    PKS_ZC_FIELDOBJECT_MOVE_INFO info;
    info.handle = handle;
    info.moveType = moves;
    info.dx = 1;
    return info;
  }
};

}  // namespace

// A frame with so many objects, half of them on the move.
static void ClientFrame(benchmark::State& state) {
  Field field(static_cast<int>(state.range(0)));
  for (int i = 0; i < state.range(0); i += 2) field.zone.Say(Field::Move(i + 2, true));
  for (auto _ : state) field.client.Update(1 / 60.0);
  state.counters["objects"] = static_cast<double>(field.client.GetFieldObjectList().size());
}
BENCHMARK(ClientFrame)->Arg(300)->Unit(benchmark::kMicrosecond);

// A crowd comes into view and leaves it.
static void RefreshView(benchmark::State& state) {
  Field field(0);
  PKS_ZC_VIEW_REFRESH come, go;
  for (int i = 0; i < 51; ++i) {
    auto info = Tests::Info(EIdspace::Npc, i + 2);
    for (int property = 1; property <= 20; ++property) Tests::AddProperty(info, GameCommon::EPropId{property}, property);
    come.addList.Add(info);
    go.removedObjectHandleList.Add(i + 2);
  }
  for (auto _ : state) {
    RefreshFieldObject(field.client, come);
    state.counters["objects"] = static_cast<double>(field.client.GetFieldObjectList().size());
    RefreshFieldObject(field.client, go);
  }
}
BENCHMARK(RefreshView)->Unit(benchmark::kMicrosecond);

// So many moves arrive in one frame.
static void ReceiveMoves(benchmark::State& state) {
  Field field(100);
  for (auto _ : state) {
    for (int i = 0; i < state.range(0); ++i) field.zone.Say(Field::Move(i % 100 + 2, true));
    field.client.Update(1 / 60.0);
  }
}
BENCHMARK(ReceiveMoves)->Arg(1000)->Unit(benchmark::kMicrosecond);
