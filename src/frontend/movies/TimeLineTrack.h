// A track of a cutscene: events at their frames, five of which make a second, and the ways of its actor.
#pragma once

#include <vector>

#include "data/IES/IESTable.h"
#include "frontend/movies/MovieAgent.h"

namespace MovieScene::TimeLine::Event {
struct TrackEventBase;
struct KeyFrames;
}  // namespace MovieScene::TimeLine::Event

class TimeLineTrack : public Counted {
 public:
  static constexpr float kFrame = .2f;  // seconds

  TimeLineTrack(const Str& name, int32_t handle, const IES::RowList& rows);
  ~TimeLineTrack();
  const Str TrackName;
  const int32_t Handle;
  engine::Live<MovieAgent> Agent;
  bool IsPlayerTrack = false;

  int32_t GetMaxTime() const;  // its last frame
  engine::Vector3 GetLastMovementPosition() const;
  void AddToMovementQueue(engine::Vector3 place);
  const std::vector<MovementInfo>& Movements() const { return movements_; }

  // False, with a line in the log, if the cutscene can't be shown.
  bool BuildTrackEvents();
  bool IsBuilt() const;  // also its actor
  // Up to that time, in seconds; `step` is what has gone by since the last call.
  void Update(float time, float step);
  // Puts back what its events have changed.
  void End();

 private:
  void UpdateMovement(float frame, float step);

  std::vector<Ptr<IES::IESClass>> rows_;
  std::vector<Ref<MovieScene::TimeLine::Event::TrackEventBase>> events_;
  std::vector<MovementInfo> movements_;
  size_t nextEvent_ = 0, nextMovement_ = 0;
  std::vector<MovieScene::TimeLine::Event::KeyFrames> keys_;
};
