// Buttons over the scene in which cutscenes are made: one goes through them, sees the ways in them, and moves, adds and removes events.
#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Panel.h"
#include "frontend/movies/EventProperties.h"
#include "frontend/movies/MovieEditor.h"
#include "frontend/movies/MovieTool.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/movies/TimeLineTrackManager.h"

using namespace engine;
namespace Tables = IES::IESTableManager;

namespace {

constexpr float kText = 16;
constexpr Vector2 kSize{330, 30};

bool Press(const Str& text) { return DevPanel::Button(text, kText, kSize); }
bool Choose(const Str& text, int32_t& chosen, size_t count) {
  return DevPanel::Choose(Format("{0} ({1}/{2})", text, chosen + 1, count), chosen, static_cast<int32_t>(count), kText, kSize);
}

struct MoviePanel final : Component {
  void Update() override {
    const IES::RowList movies =
        Tables::Contains("MovieMatchingTable") ? Tables::GetTable("MovieMatchingTable")->Rows() : IES::RowList{empty};
    if (movies.empty()) return;
    DevPanel::Area({20, 20});
    const auto name = [&] { return movies[static_cast<size_t>(movie_)]->ClassName(); };
    if (Choose(name(), movie_, movies.size()) || editor_.TableId().empty()) {
      if (!editor_.Open(name())) return;
      time_ = 0, track_ = event_ = 0;
      Changed();
    }
    ShowTime();
    ShowTrack();
    if (table_) TimeLinePlayer::Preview(table_, time_);
  }

  void ShowTime() {
    const float end = editor_.TotalTime();
    time_ += static_cast<float>(DevPanel::Step(Format("{0:0.0} of {1:0.0} s", time_, end), kText, kSize)) * TimeLineTrack::kFrame;
    if (Press(isPlaying_ ? "Pause" : "Play")) isPlaying_ = !isPlaying_;
    if (isPlaying_) time_ += Time::deltaTime();
    if (time_ >= end) isPlaying_ = false;
    time_ = std::clamp(time_, 0.f, end);
    if (Press(isFree_ ? "Camera: free" : "Camera: as seen")) {
      isFree_ = !isFree_;
      isFree_ ? MovieEditingViewCamera::Inst->TurnOn() : MovieEditingViewCamera::Inst->TurnOff();
    }
    if (Press("Centre at the marker")) editor_.SetCenterPos(MovieMarkers::Inst->GetPosition()), Changed();
    if (Press("Save")) editor_.SaveTable();
  }

  void ShowTrack() {
    if (editor_.Tracks().Count() == 0) return;
    EditedTrack& track = editor_.Track(static_cast<size_t>(track_));
    if (Choose(track.TrackName, track_, editor_.Tracks().Count())) {
      event_ = 0;
      return ShowWays();
    }
    const IES::RowList kinds = Tables::Contains("MovieEvent") ? Tables::GetTable("MovieEvent")->Rows() : IES::RowList{empty};
    const auto kind = [&] { return kinds[static_cast<size_t>(kind_)]->Category(); };
    if (!kinds.empty()) {
      const Str before = kind();
      if (const int32_t step = DevPanel::Step(Format("New: {0}", before), kText, kSize))
        for (size_t i = 0; i < kinds.size() && kind() == before; ++i)
          kind_ = (kind_ + step + static_cast<int32_t>(kinds.size())) % static_cast<int32_t>(kinds.size());
      if (Press("Add it now")) {
        EventDataConvertor event;
        event.SetEvent(kind(), time_);
        track.AddEvent(event.GetIESClass());
        return Changed();
      }
    }
    const size_t count = track.Events.Count();
    if (count == 0) return;
    event_ = std::min(event_, static_cast<int32_t>(count) - 1);
    IES::IESClass& event = track.Events[static_cast<size_t>(event_)];
    if (Choose(event.GetStringOrDefault("Scp"), event_, count)) return;
    const int32_t frame = event.GetIntOrDefault("Frame");
    if (const int32_t step = DevPanel::Step(Format("At {0:0.0} s", frame * TimeLineTrack::kFrame), kText, kSize)) {
      event.ReplaceProperty("Frame", std::max(frame + step, 0));
      return Changed();
    }
    if (event.ContainsKey("X") && Press("To the marker")) {
      const Vector3 place = MovieMarkers::Inst->GetPosition();
      for (const auto& [column, value] : {std::pair("X", place.x), {"Y", place.y}, {"Z", place.z}}) event.ReplaceProperty(column, value);
      return Changed();
    }
    if (Press("Remove")) {
      track.RemoveEvent(event);
      return Changed();
    }
    for (const auto& [column, value] : event.GetEnumerator()) DevPanel::Label(Format("{0}: {1}", column, value.GetString()), 14);
  }

  void Changed() {
    table_ = editor_.ToTable();
    ShowWays();
  }
  // Of the track's actor.
  void ShowWays() {
    MovieMarkers::Inst->Follow(track_);
    const auto movie = TimeLineTrackManager::Inst();
    const auto at = static_cast<size_t>(track_);
    MovieMarkers::Inst->SetMovements(movie && at < movie->Tracks.size() ? movie->Tracks[at]->Movements() : std::vector<MovementInfo>());
  }

  MovieEditor editor_;
  Ref<IES::IESTable> table_;
  float time_ = 0;
  int32_t movie_ = 0, track_ = 0, event_ = 0, kind_ = 0;
  bool isPlaying_ = false, isFree_ = false;
};
LAYOUT_CLASS(MoviePanel);

}  // namespace
