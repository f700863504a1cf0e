// What the camera of cutscenes does for a while: it shakes, and it comes nearer.
#pragma once

#include "engine/Wait.h"
#include "frontend/effects/EventPlayer.h"

class CameraShake_Movie final : public EventPlayer {
 public:
  void Fire(Ptr<IES::IESClass> row, float late) override;
  void OnUpdate(float seconds) override;

 private:
  engine::Vector3 amplitude_;
  double count_ = 0;
  float amount_ = 0;
  int32_t curve_ = -1;
  bool isForward_ = false;
};

// How much further ahead the camera goes. Each zoom begins where the last one has ended.
class CameraZoomEvent final : public engine::Component {
 public:
  void ZoomSetting(float seconds, float distance);
  void CameraZoomStart();
  void StopCameraZoom();
  // At a point of the cutscene's time, for the MovieTool.
  void ImmediatelyZoom(float frame, float frames, float from, float to);
  void ResetMovieEventZoomOffsetZ() { from_ = 0; }

  // By how much the value has grown since it was read. The first value after a start adds nothing.
  float IncrementValue();
  void IncrementValue(float value);

 private:
  static base::Routine<engine::Wait> Zoom(engine::Live<CameraZoomEvent> zoom);

  float from_ = 0, to_ = 0, seconds_ = 0, last_ = 0, added_ = 0;
  bool hasLast_ = false;
  engine::RoutineHandle zooming_;
};
