// What stands in the scene "MovieTool", in which cutscenes are made. Their tables are edited by MovieEditor, and TimeLinePlayer::Preview
// shows any moment of them.
#pragma once

#include "engine/Drawing/Camera.h"
#include "frontend/movies/MovieAgent.h"

// Reads all tables as they lie in the data folder: InvalidOperationError, unless the program runs as an editor.
class MovieSceneManager final : public engine::Component {
  void Awake() override;
  void OnDestroy() override;
};

// Places on the ground.
class MovieMarkers final : public engine::Component {
 public:
  static inline engine::Live<MovieMarkers> Inst;

  // A click on the ground puts it there.
  void SetPosition(engine::Vector3 place) { setter_->Position(place); }
  engine::Vector3 GetPosition() const { return setter_->Position(); }
  // Where that track's actor stands.
  void SetLocationByMovieAgentTransform(int32_t handle);

  // An actor's ways, numbered and with a red line between them.
  void SetMovements(const std::vector<MovementInfo>& ways);
  // Where that track's actor has gone so far; -1: nobody's way is drawn.
  void Follow(int32_t handle);

 private:
  void Awake() override;
  void Update() override;

  engine::Live<engine::GameObject> setter_, ways_, trail_;
  engine::Live<MovieAgent> followed_;
  int32_t handle_ = -1;
};

// Looks at a point that the arrow keys move; the wheel brings it nearer. While it is off, it goes along with the cutscene's own camera, and
// so begins where that is.
class MovieEditingViewCamera final : public engine::Component {
 public:
  static inline engine::Live<MovieEditingViewCamera> Inst;
  engine::Vector3 Target;
  engine::Live<engine::GameObject> Followed;  // in place of the keys

  void TurnOn();
  void TurnOff();
  // Off its usual angles.
  void Rotate(engine::Vector3 angles, float seconds);

 private:
  void Awake() override;
  void Update() override;

  engine::Live<engine::Camera> camera_;
  float distance_ = 19;
  engine::Vector3 turn_, turnsFrom_, turnsTo_;
  float turns_ = 0, turned_ = 0;
};
