// What the camera of a cutscene does.
#include "data/IES/IESClass.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/EventContainer.h"
#include "frontend/kit/Text.h"
#include "frontend/movies/TimeLineTrackManager.h"
#include "frontend/movies/TrackEvents.h"

using MovieCameraManager::Move, MovieCameraManager::Piece;

namespace MovieScene::TimeLine::Event {
namespace {

constexpr float kToTarget = 2.5f;  // seconds
constexpr float kZoom = -.055f;    // metres to one of the table's

GLIDE(CameraMoveByVector3Event, DRT_MOVE_CAM) { return {.To = Place(), .Seconds = Strict("Num_0"), .HoldsClock = HoldsClock()}; }
GLIDE(CameraMoveToTargetEvent, DRT_C_TARGET_CAM) {
  const auto target = TimeLineTrackManager::Inst()->FindTrackAgentByHandle(Whole("TargetActor"));
  if (!target) throw base::Error("Invalid Track MovieAgent");
  return {.To = target->Object().Position(), .Seconds = kToTarget, .HoldsClock = HoldsClock()};
}
GLIDE(CameraMoveNotAffectedByOffset, DRT_CAMERA_MOVE_NOT_AFFECTED_BY_OFFSET) {
  return {.What = Piece::Offset, .To = Vector("Num_1"), .Seconds = Strict("Num_0")};
}
GLIDE(CameraLookTargetMoveToDestPosition_Event, DRT_CAMERA_LOOK_TARGET_MOVE) {
  return {.What = Piece::Look, .To = Vector("Num_1"), .Seconds = Strict("Num_0")};
}

// It comes nearer from frame to frame. The MovieTool, which may show any moment, has it go there evenly.
struct CameraChangeEvent : Once {
  using Once::Once;
  void OnUpdate() override {
    const engine::Vector3 place = TimeLineTrackManager::Inst()->GetPositionThroughCenterPosition(Real("Dist"), Real("Angle") - 180);
    if (TimeLineTrackManager::IsMovieTool)
      MovieCameraManager::Start({.To = place, .Seconds = Strict("Num_0")});
    else
      MovieCameraManager::Approach(place, static_cast<float>(Whole("Num_0")));
  }
};
MOVIE_EVENT_CLASS(CameraChangeEvent, DRT_C_CHANGE_CAM);
MOVIE_EVENT_CLASS(CameraChangeEvent, DRT_C_CHANGE_CAM2);

MOVIE_EVENT(SyncCameraToTarget, DRT_SYNC_CAMERA_TO_TARGET, Always) {
  const auto target = TimeLineTrackManager::Inst()->FindTrackAgentByHandle(Whole("SyncTarget"));
  if (!target) throw base::Error(kit::Text(913));
  MovieCameraManager::Follow(&target->Object());
}
MOVIE_EVENT(ImmediateCameraMove_Event, DRT_IMMEDIATE_CAMERA_MOVE, Always) {
  const auto number = [this](const char* column) { return static_cast<float>(Row.Get(column)); };
  MovieCameraManager::Follow(nullptr);
  MovieCameraManager::Put(Piece::Anchor, ClientUtil::GetGroundPosition(engine::Vector3{number("X"), number("Y"), number("Z")}));
}
MOVIE_EVENT(CameraRotationEvent, DRT_CAMERA_AXIS_ROTATE, Once) {
  MovieCameraManager::Turn(Strict("Num_0"), Strict("Num_1"), Strict("Num_2"));
}
MOVIE_EVENT(CameraZoom_Event, DRT_C_CAM_ZOOM_NEW, Once) { MovieCameraManager::Zoom(Real("Num_0") * kZoom, Real("Num_1")); }

struct CameraShakeEvent final : PlayOnly {
  using PlayOnly::PlayOnly;
  void OnUpdate() override {
    const float seconds = Strict("Num_3");
    const int32_t count = Whole("Num_7");
    shake_ = Ref<IES::IESClass>::New();
    shake_->Set("CurveOption", Row.GetIntOrDefault("Num_6", -1));
    shake_->Set("ShakeCount", count ? count : 999);
    shake_->Set("Amount", Row.ContainsKey("Num_8") ? Strict("Num_8") : 1);
    shake_->Set("LifeTime", seconds > 0 ? seconds : 2);
    shake_->Set("Increase", Flag("Boolean_0"));
    shake_->Set("EffectPos", "0.1 0.1 0");
    EventContainer::AddComponent("CameraShake_Movie")->Fire(shake_.get(), 0);
  }

 private:
  Ref<IES::IESClass> shake_;
};
MOVIE_EVENT_CLASS(CameraShakeEvent, DRT_C_SHOCKWAVE);

}  // namespace
}  // namespace MovieScene::TimeLine::Event
