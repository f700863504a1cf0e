/*
 * Times two stages of a movie with 20 tracks of 25 rows: building the tracks from a table, and
 * stepping them while their rows still wait. Rows writes the table as text with one category for
 * each track, and Tracks finds them again by the same numbers, so the table must be loaded before
 * Tracks is called.
 */
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "data/IES/IESTable.h"
#include "frontend/movies/TimeLineTrack.h"
#include "tests/support/Tables.h"

static constexpr int kTracks = 20, kRows = 25;

static std::string Rows(std::string_view row) {
  std::string text = R"(<idspace id="movie">)";
  for (int track = 0; track < kTracks; ++track) {
    text += Format(R"(<category name="{0}">)", track);
    // ClassIds go on from track to track: the second starts at 26. Frames do not, so every track
    // has its rows at 500 to 524.
    for (int i = 0; i < kRows; ++i) text += Format(R"(<class ClassId="{0}" Frame="{1}" {2}/>)", track * kRows + i + 1, 500 + i, row);
    text += "</category>";
  }
  return text + "</idspace>";
}
static std::vector<Ref<TimeLineTrack>> Tracks() {
  std::vector<Ref<TimeLineTrack>> tracks;
  const auto table = IES::IESTableManager::GetTable("movie");
  for (int track = 0; track < kTracks; ++track) {
    tracks.push_back(Ref<TimeLineTrack>::New("", track, table->GetByCategory(Format("{0}", track))));
    tracks.back()->BuildTrackEvents();
  }
  return tracks;
}

static void SetUpMovie(benchmark::State& state) {
  const Tests::Tables tables{Rows(R"(Scp="DRT_C_PLAYSOUND" Str_0="birds")")};
  // The tracks are dropped at once, so letting them go is timed too.
  for (auto _ : state) Tracks();
}
BENCHMARK(SetUpMovie)->Unit(benchmark::kMicrosecond);

// While nothing of it is due, with as many who are on their way.
static void StepMovie(benchmark::State& state) {
  const Tests::Tables tables{
      Rows(state.range(0) ? R"(Scp="DRT_CHARACTER_MOVE" Arg2="1" X="90000" Boolean_1="true")" : R"(Scp="DRT_C_PLAYSOUND" Str_0="birds")")};
  const auto tracks = Tracks();
  for (int64_t i = 0; i < state.range(0); ++i) {
    // One walker for each track, so the argument may not exceed kTracks.
    const auto& track = tracks[static_cast<size_t>(i)];
    track->Agent = &engine::GameObject::Create("Walker").AddComponent<MovieAgent>(track->Handle, "Walker");
  }
  float time = 0;
  for (auto _ : state) {
    time = time < 90 ? time + .00001f : 0;
    for (const auto& track : tracks) track->Update(time, .00001f);
  }
  for (const auto& track : tracks) track->End();
}
BENCHMARK(StepMovie)->Arg(0)->Arg(kTracks)->Unit(benchmark::kMicrosecond);
