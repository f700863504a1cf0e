/*
 * Times whole map frames and single costs within them: broadcasting a move, a player meeting a
 * crowd, a search by relation. Crowd fills a stage's map and swaps the finder of its NPCs for a
 * Walker, which moves them on each update. The benchmarks build their scene before the timed loop,
 * so only the update, broadcast or search inside the loop is measured.
 */
#include <benchmark/benchmark.h>

#include "tests/support/Stage.h"
#include "wire/Packet/Message/Movement.h"
#include "zone/Combat/FocFind.h"

using namespace ZoneServerLib;

namespace {

// Walks up and down.
struct Walker : FocFind {
  double speed = 3;
  void OnUpdate(double elapsed) override {
    FieldObject& fo = *Parent();
    // Place starts everybody between -40 and 39, so a walker has room before it turns. With even
    // frames the step back is as long as the one that crossed 42, so the sign flips once per turn.
    if (std::abs(fo.Position().X) > 42) speed = -speed;
    fo.Position(fo.Position() + Vec2(speed * elapsed, 0));
  }
};

// A thousand NPCs, and players, spread over the map.
struct Crowd {
  Tests::Stage stage;

  explicit Crowd(int players) {
    stage.Map = stage.MakeMap("test_field", 1, {}, 1000 + players);
    for (int i = 0; i < 1000; ++i) Tests::Replace<FocFind, Walker>(stage.Add("Npc", "test_boar", Place(i, 1000)));
    for (int i = 0; i < players; ++i) stage.AddPlayer(Place(i, players));
  }
  // For i = 3 of 1000, x is 111 % 80 - 40 = -9 and y is 0.24 - 40 = -39.76.
  static Vec2 Place(int i, int count) { return {i * 37 % 80 - 40.0, 80.0 * i / count - 40}; }
};

}  // namespace

static void MapFrame(benchmark::State& state) {
  Crowd crowd(50);
  crowd.stage.Run(10, 1);
  crowd.stage.KeepPackets(false);
  for (auto _ : state) crowd.stage.Map->Update(0.05);
}
BENCHMARK(MapFrame)->Unit(benchmark::kMicrosecond);

// All of them asleep, though the map is awake.
static void MapFrameAsleep(benchmark::State& state) {
  Crowd crowd(0);
  crowd.stage.Run(10, 1);
  crowd.stage.Map->IsAutoField = true;
  for (auto _ : state) crowd.stage.Map->Update(0.05);
}
BENCHMARK(MapFrameAsleep)->Unit(benchmark::kMicrosecond);

static void MoveBroadcast(benchmark::State& state) {
  Tests::Stage stage;
  for (int i = 0; i < 50; ++i) stage.AddPlayer();
  FieldObject& fo = stage.Add("Npc", "test_boar");
  Packet::Message::PKS_ZC_FIELDOBJECT_MOVE_INFO move;
  // Filled once, so the loop times only the sending.
  move.handle = fo.Handle();
  stage.KeepPackets(false);
  for (auto _ : state) fo.BroadcastPacket_InRange(move);
}
BENCHMARK(MoveBroadcast)->Unit(benchmark::kMicrosecond);

// Everybody sees everybody, and a tenth of them is hit in each frame.
static void MapFrameInOnePlace(benchmark::State& state) {
  Crowd crowd(50);
  const auto& objects = crowd.stage.Map->Objects();
  for (const auto& fo : objects) {
    // The cast is unchecked: it relies on Crowd having put a Walker into each NPC.
    if (auto walker = fo->Find()) static_cast<Walker*>(walker.get())->speed = 0;
    // Squeezes the 80 by 80 square into 20 by 20.
    fo->Position({fo->Position().X / 4, fo->Position().Y / 4});
  }
  crowd.stage.Run(1, 0.5);
  crowd.stage.KeepPackets(false);
  double hp = 1000;
  for (auto _ : state) {
    for (size_t i = 0; i < objects.size(); i += 10) objects[i]->Set("HP", hp);
    // A new value for each frame, so that no write repeats the last one.
    --hp;
    crowd.stage.Map->Update(0.05);
  }
}
BENCHMARK(MapFrameInOnePlace)->Unit(benchmark::kMicrosecond);

// A player goes where three hundred objects are, and back.
static void PlayerMeetsMany(benchmark::State& state) {
  Tests::Stage stage;
  FieldObject& player = stage.AddPlayer({-40, -40}).Player();
  for (int i = 0; i < 300; ++i) stage.Add("Npc", "test_boar", {40, 40});
  stage.KeepPackets(false);
  for (auto _ : state) {
    // One iteration holds both the arrival and the departure.
    player.Position({40, 40});
    player.PostUpdate();
    player.Position({-40, -40});
    player.PostUpdate();
  }
}
BENCHMARK(PlayerMeetsMany)->Unit(benchmark::kMicrosecond);

static void SearchByRelation(benchmark::State& state) {
  Tests::Stage stage;
  FieldObject& player = stage.AddPlayer().Player();
  // A grid of ten by ten, half a unit apart: i = 37 stands at {3.5, 1.5}.
  for (int i = 0; i < 100; ++i) stage.Add("Npc", "test_boar", {i % 10 * 0.5, i / 10 * 0.5});
  for (auto _ : state) benchmark::DoNotOptimize(player.EnumerateFieldCharByRelation(10, "Enemy"));
}
BENCHMARK(SearchByRelation)->Unit(benchmark::kMicrosecond);
