// The board of a ranking.
#include <benchmark/benchmark.h>

#include "frontend/kit/Screen.h"
#include "frontend/progress/Rankings.h"
#include "tests/support/Play.h"

// Others are in each place every time.
static void RankingBoardRefilled(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  using Board = Follows<UIElement, ViewModel::RankingInfoViewModel>;
  // The loop sets the model's ranks directly, so the screen has to be of this very type.
  const auto board = dynamic_cast<Board*>(Open("Ranking_Info").get());
  ViewModel::RankingInfoViewModel::Ranks lists[2];
  for (int32_t i = 0; i < 2 * state.range(0); ++i) {
    // Two neighbours share a rank, one in each list: 6 and 7 both come fourth, as Rovers6 with
    // 8994 points and Rovers7 with 8993. No place looks the same in both lists.
    const int32_t rank = i / 2 + 1;
    lists[i % 2][rank] = {
        .Rank = rank, .FamilyName = Format("Rovers{0}", i), .Point = 9000 - i, .CharName = Format("Hero{0}", i), .JobId = 1};
  }
  size_t next = 0;
  for (auto _ : state) board->vm->RankingSlots(lists[next++ % 2]);
  const auto rows = board->Object().Find("Body")->Find("Grid_RankingInfoSlot");
  // Refills must replace rows, not add to them.
  if (!rows || std::ssize(rows->Children()) != state.range(0)) state.SkipWithError("Wrong rows");
  engine::Scene::Clear();
}
BENCHMARK(RankingBoardRefilled)->Arg(100)->Unit(benchmark::kMicrosecond);
