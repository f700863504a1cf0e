// The board of a ranking, and the screen that lies over the battleground.
#include <benchmark/benchmark.h>

#include "client/ViewModels/SanctumWar.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/progress/Rankings.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/FactionTable.h"
#include "tests/support/Game.h"

namespace {

struct Field final : Tests::Game {
  using Game::Game;
  void TestBody() override {}
};

// Others are in each place every time.
void RankingBoardRefilled(benchmark::State& state) {
  Field field(false, true);
  using Board = Follows<UIElement, ViewModel::RankingInfoViewModel>;
  const auto board = dynamic_cast<Board*>(Open("Ranking_Info").get());
  ViewModel::RankingInfoViewModel::Ranks lists[2];
  for (int32_t i = 0; i < 2 * state.range(0); ++i) {
    const int32_t rank = i / 2 + 1;
    lists[i % 2][rank] = {.Rank = rank, .FamilyName = Format("Fam{0}", i), .Point = 9000 - i, .CharName = Format("Hero{0}", i), .JobId = 1};
  }
  size_t next = 0;
  for (auto _ : state) board->vm->RankingSlots(lists[next++ % 2]);
}
BENCHMARK(RankingBoardRefilled)->Arg(100)->Unit(benchmark::kMicrosecond);

// A frame with 12 players and so many monsters in sight; without the battleground's screen, and with it.
void BattlegroundFrame(benchmark::State& state) {
  using namespace ClientLib::ViewModels;
  Tests::Play::Populate(static_cast<int32_t>(state.range(0)), false);
  Field field;
  const auto board = Ref<SanctumWarScoreboardViewModel>::New();
  for (int32_t i = 0; i < 12; ++i) {
    const auto player = Ref<SanctumWarPlayerViewModel>::New();
    player->Handle = i == 0 ? field.client.Player->Handle : -10 - i;
    player->Name = Format("Hero{0}", i);
    player->FactionId = GameCommon::FactionTable::GetFactionID(field.client.Player->Faction());
    player->JobId = 1;
    board->PlayerList.push_back(player);
  }
  board->InitializeViewModel();
  field.client.CurrentFieldMap->SanctumWarScoreboard = board;
  if (state.range(1)) UIGlobal::OpenWindow("UIWindow_SanctumWar");
  field.play->Run(1);
  for (auto _ : state) engine::Scene::RunFrame(.016f);
  state.counters["agents"] = static_cast<double>(FieldObjectGenerator::Agents().size());
}
BENCHMARK(BattlegroundFrame)->Args({100, 0})->Args({100, 1})->Unit(benchmark::kMicrosecond);

}  // namespace
