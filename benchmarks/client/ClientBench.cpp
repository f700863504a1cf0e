/*
 * Times the client's field objects: frames with moving wolves, the choice of a skill's target, a
 * crowd that comes and goes, and a burst of moves. Each benchmark starts from a test field filled
 * by one helper and then sends it messages, calls its update or asks the player for a target.
 * Wolves get handles from 2 upwards, and the loops that address them rely on that.
 */
#include <benchmark/benchmark.h>

#include "client/Control/SkillInstance.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjectEvents.h"
#include "tests/client/Meadow.h"

using namespace Packet::Message;
using GameCommon::EIdspace;

// So many wolves, all over a field.
static std::unique_ptr<Tests::Meadow> Wolves(int64_t count) {
  auto field = std::make_unique<Tests::Meadow>(std::initializer_list<std::string_view>{
      R"(<idspace id="Skill"><class ClassId="1" ClassName="Hit" ActiveType="Shot" ActiveCondition="target" SkillTargetRelation="Enemy"
           MaxTargetRange="8" ChaseSight="8"/></idspace>)"});
  // Rows of 20, 4 apart. The first coordinate runs from -38 to 38. i / 20 is an integer division,
  // so the second steps by 4 for each full row: 300 wolves make 15 rows, from -30 to 26.
  for (int i = 0; i < count; ++i) field->Enter(Tests::Info(EIdspace::Npc, i + 2, 2, {i % 20 * 4. - 38, i / 20 * 4. - 30}));
  return field;
}

// A frame with so many objects, half of them on the move.
static void ClientFrame(benchmark::State& state) {
  const auto field = Wolves(state.range(0));
  for (int frame = 0; auto _ : state) {
    // Once in 60 frames, a second of game time, the even handles are sent 3 to one side, and the
    // next time 3 back, so they don't drift off the field.
    if (frame % 60 == 0)  // to and fro
      for (int i = 2; i < state.range(0) + 2; i += 2) {
        const Util::Vec2 at = field->client.GetFieldObject(i)->Position();
        field->SayMove(i, at, at + Util::Vec2(frame % 120 ? -3 : 3, 0));
      }
    ++frame;
    field->client.Update(1 / 60.0);
  }
  state.counters["objects"] = static_cast<double>(field->client.GetFieldObjectList().size());
}
BENCHMARK(ClientFrame)->Arg(300)->Unit(benchmark::kMicrosecond);

// Which of so many the player's skill is for.
static void ChooseSkillTarget(benchmark::State& state) {
  const auto field = Wolves(state.range(0));
  // Class id 1 is the skill that Wolves puts into the field's table.
  const auto skill = ClientLib::SkillFactory::CreateInstance(1, 0);
  bool isFound = true;
  // A single miss clears the flag for good and turns the run into an error, so a search that finds
  // nobody can't pass for a fast one.
  for (auto _ : state) isFound &= static_cast<bool>(field->Player().GetSkillTarget(*skill, {1, 0}));
  if (!isFound) state.SkipWithError("there was none");
}
BENCHMARK(ChooseSkillTarget)->Arg(300)->Unit(benchmark::kMicrosecond);

// A crowd comes into view and leaves it.
static void RefreshView(benchmark::State& state) {
  const auto field = Wolves(0);
  // Both messages are built once. The second removes the same 51 handles that the first adds, so
  // each iteration starts from the same field.
  PKS_ZC_VIEW_REFRESH come, go;
  for (int i = 0; i < 51; ++i) {
    auto info = Tests::Info(EIdspace::Npc, i + 2);
    for (int property = 1; property <= 20; ++property) Tests::AddProperty(info, GameCommon::EPropId(property), property);
    come.addList.Add(info);
    go.removedObjectHandleList.Add(i + 2);
  }
  for (auto _ : state) {
    RefreshFieldObject(field->client, come);
    // Read between the two messages, while the crowd is still there.
    state.counters["objects"] = static_cast<double>(field->client.GetFieldObjectList().size());
    RefreshFieldObject(field->client, go);
  }
}
BENCHMARK(RefreshView)->Unit(benchmark::kMicrosecond);

// So many moves arrive in one frame.
static void ReceiveMoves(benchmark::State& state) {
  const auto field = Wolves(100);
  for (auto _ : state) {
    // 1,000 moves go to handles 2 to 101, ten for each wolf, before the single update.
    for (int i = 0; i < state.range(0); ++i) field->SayMove(i % 100 + 2, {}, {1, 0});
    field->client.Update(1 / 60.0);
  }
}
BENCHMARK(ReceiveMoves)->Arg(1000)->Unit(benchmark::kMicrosecond);
