#include "frontend/movies/CameraEvents.h"

#include <algorithm>
#include <cmath>

#include "data/IES/IESClass.h"
#include "frontend/movies/MovieCameraManager.h"
#include "frontend/movies/MovieCurves.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/shell/Shared.h"

using engine::Live, engine::Wait;

void CameraShake_Movie::Fire(Ptr<IES::IESClass> row, float late) {
  EventPlayer::Fire(row, 0);
  curve_ = row->GetIntOrDefault("CurveOption"), count_ = row->GetOrDefault("ShakeCount");
  amount_ = static_cast<float>(row->Get("Amount")), isForward_ = row->GetBoolOrDefault("Increase");
  amplitude_ = OVK::Shared::SplitVector3(row->GetStringOrDefault("EffectPos"));
  isReady = selfUpdate = true;
  OnUpdate(late);
}

void CameraShake_Movie::OnUpdate(float seconds) {
  elapsedTime += seconds;
  const float life = LifeTime();
  if (life <= 0) return End();
  const float at = elapsedTime / life;
  const auto& curves = MovieToolGlobalUtill::AnimationCurve();
  const bool hasCurve = curve_ >= 0 && static_cast<size_t>(curve_) < curves.size();
  const float strength = hasCurve ? curves[static_cast<size_t>(curve_)].At(isForward_ ? at : 1 - at) : 1;
  const auto swing = static_cast<float>(std::sin(count_ * static_cast<double>(at) * 2 * 3.1415927));
  if (TimeLinePlayer::IsPlay()) MovieCameraManager::SetShakeValue_PlayingCamera(amplitude_ * (strength * amount_ * swing));
  if (IsOver()) End();
}

void CameraZoomEvent::ZoomSetting(float seconds, float distance) { seconds_ = seconds, to_ = distance; }
void CameraZoomEvent::StopCameraZoom() {
  zooming_.Stop();
  hasLast_ = false, added_ = 0;
}
void CameraZoomEvent::CameraZoomStart() {
  StopCameraZoom();
  zooming_ = StartRoutine(Zoom(this));
}
base::Routine<Wait> CameraZoomEvent::Zoom(Live<CameraZoomEvent> zoom) {
  for (float share = 0; zoom && share < 1;) {
    share += zoom->seconds_ > 0 ? engine::Time::deltaTime() / zoom->seconds_ : 1;
    zoom->IncrementValue(std::lerp(zoom->from_, zoom->to_, std::min(share, 1.f)));
    auto wait = Wait::Frame();
    co_yield wait;
  }
  if (zoom) zoom->from_ = zoom->to_;
}
void CameraZoomEvent::ImmediatelyZoom(float frame, float frames, float from, float to) {
  IncrementValue(std::lerp(from, to, frames > 0 ? std::clamp(frame / frames, 0.f, 1.f) : 1));
  from_ = to;
}

float CameraZoomEvent::IncrementValue() { return std::exchange(added_, 0.f); }
void CameraZoomEvent::IncrementValue(float value) {
  added_ = hasLast_ ? value - last_ : 0;
  last_ = value, hasLast_ = true;
}
