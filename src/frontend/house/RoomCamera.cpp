/*
 * Holds the room's camera on a pivot and moves it by finger, wheel and keys, or lets it glide to a
 * point of interest. Step takes the input of one frame, tilts, glides and tells when the view has
 * changed. The camera's place is derived from size_ and cameraMove_, so a change of either has to
 * end in SyncCameraPosition. isCameraChanged_ stays set until InitTouch clears it. Make comes
 * first, as the rest uses the pivot and camera that it creates.
 */
#include "frontend/house/RoomCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Device/Input.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Light.h"
#include "engine/Ui/Touch.h"
#include "engine/Ui/Widget.h"
#include "frontend/house/RoomManager.h"
#include "frontend/house/RoomMessages.h"

using namespace engine;

namespace {

constexpr float kDegrees = 25, kYaw = 225;  // actors that look towards 45 degrees face it
constexpr float kTiltTime = .5f, kFocusTime = .2f, kEdgeTime = .5f;
// In shares of the room's range: half of what is seen, and how far it may go, looking down and straight ahead.
constexpr float kZoomMin = .35f, kZoomMax = .85f;
constexpr Box kMoveLimit{-1, -.5f, 1, .7f}, kMoveLimitTilt{-1, .1f, 1, .1f};
constexpr float kPixels = 1, kHeld = .1f;  // what is less is no move yet

}  // namespace

void RoomCamera::Make() {
  pivot_ = &GameObject::Create("RoomCameraPivot", &room_.Object());
  mainCamera = &GameObject::Create("RoomCamera", pivot_.get()).AddComponent<Camera>();
  mainCamera->IsMain = true;
  mainCamera->Near = .2f, mainCamera->Far = 250, mainCamera->Degrees = kDegrees;
  See((kZoomMin + kZoomMax) / 2);
  TiltCamera(0);
}

void RoomCamera::InitTouch() {
  isCameraChanged_ = isCameraZooming_ = isCameraMoving_ = false;
  pressedTime_ = 0;
}

void RoomCamera::Step(float seconds) {
  mainCamera->Background = Surroundings::Now.Sky;
  if (!room_.enableTouch || !room_.Can.enableCameraControl) return InitTouch();
  if (room_.IsTouched()) Touch(seconds);
  if (const float notches = Touches::Wheel()) Zoom(notches * -.5f);
  if (room_.Can.enableCameraTilt) TiltCamera(seconds);

  // A focusPoint takes precedence over the followed actor.
  const auto followed = room_.Can.enableActorFocusing ? room_.Actors.Focus() : nullptr;
  if (focusPoint)
    Glide(*focusPoint, kFocusTime, seconds);
  else if (followed)
    Glide(followed->go->Position(), kFocusTime, seconds);

  const bool isTilting = cameraTilt_ > 0 && cameraTilt_ < 1;
  // From here on the view counts as moving: changed by hand, between the two tilts, or still
  // gliding. A press on furniture is then given up.
  if (!isCameraChanged_ && !isTilting && focusVelocity_.Length() < .03f) return;
  room_.Items.PressItem(nullptr);
  RoomProxy::FromRoomEvent(FromRoomMessage_ChangeCamera{1});
}

void RoomCamera::Touch(float seconds) {
  const auto& touches = Touches::All();
  if (touches.size() == 2 && !room_.Items.IsDragged()) {
    isCameraZooming_ = true;
    // Taking back both steps gives the fingers' distance one frame ago. From 100 to 110 apart is
    // 10000 - 12100, a negative step: size_ shrinks and the camera comes nearer.
    const Vector2 apart = touches[0].Place - touches[1].Place, before = apart - touches[0].Step + touches[1].Step;
    const float now = apart.Length(), then = before.Length();
    if (now != then) Zoom((then * then - now * now) / 1280 / 2 * seconds);
  }
  if (touches.size() != 1) return;
  // The finger that remains after a pinch is ignored for one frame, so its step isn't taken for a
  // drag.
  if (std::exchange(isCameraZooming_, false)) return;
  const engine::Touch& touch = touches.front();
  pressedTime_ = touch.Phase == engine::Touch::Is::New ? 0 : pressedTime_ + seconds;
  if (touch.Phase != engine::Touch::Is::Moved || pressedTime_ <= kHeld || room_.Items.IsDragged() || room_.IsPressOnItem()) return;
  if (!isCameraMoving_ && std::abs(touch.Step.x) <= kPixels && std::abs(touch.Step.y) <= kPixels) return;
  // The view is 2 * size_ high, so a drag over the whole window moves the camera by one view
  // height, against the finger. If the limit stops it, the focus is kept.
  if (!Move(touch.Step * (-2 * size_ / Screen::InUnits().y))) return;
  focusPoint = {};
  focusVelocity_ = {};
  room_.Actors.Unfocus();
  isCameraChanged_ = isCameraMoving_ = true;
}

void RoomCamera::See(float share) {
  size_ = room_.Grid.roomRange * std::clamp(share, kZoomMin, kZoomMax);
  SyncCameraPosition();
  isCameraChanged_ = true;
}
void RoomCamera::Zoom(float step) { See((size_ + step) / room_.Grid.roomRange); }

void RoomCamera::TiltCamera(float seconds) {
  if (Keys::WentDown(Key::PageUp)) cameraTiltDirection_ = 1;
  if (Keys::WentDown(Key::PageDown)) cameraTiltDirection_ = -1;
  cameraTilt_ = std::clamp(cameraTilt_ + cameraTiltDirection_ * seconds / kTiltTime, 0.f, 1.f);
  pivot_->Rotation(Quaternion::Euler(std::lerp(cameraTiltMin, cameraTiltMax, cameraTilt_), kYaw, 0));
  // The limits depend on the tilt, so the place is clamped again even without a step.
  Move({});
}

// Its view's half height where the room's middle is: so it is zoomed by going nearer.
void RoomCamera::SyncCameraPosition() {
  // With size_ 10 and 25 degrees, 10 / tan(12.5 degrees) puts it about 45 units away.
  const float far = size_ / std::tan(mainCamera->Degrees / 2 * 3.14159265f / 180);
  mainCamera->Object().LocalPosition = {cameraMove_.x, cameraMove_.y, -far};
}

bool RoomCamera::Move(Vector2 by) {
  const float tilt = room_.Can.enableCameraTilt ? cameraTilt_ : 1, range = room_.Grid.roomRange;
  // At tilt 0 bottom and top are both .1 of the range, which leaves only sideways moves. Without
  // the right to tilt, the full limits hold.
  const auto limit = [&](float Box::*side) { return std::lerp(kMoveLimitTilt.*side, kMoveLimit.*side, tilt) * range; };
  const Vector2 to = cameraMove_ + by, before = cameraMove_;
  cameraMove_ = {std::clamp(to.x, limit(&Box::left), limit(&Box::right)), std::clamp(to.y, limit(&Box::bottom), limit(&Box::top))};
  SyncCameraPosition();
  return !(cameraMove_ == before);
}

void RoomCamera::Glide(Vector3 target, float smoothTime, float seconds) {
  // Depth is left out, since the distance belongs to the zoom.
  const Vector3 away = mainCamera->Object().ToLocal(target);
  const Vector3 step = Follow({}, {away.x, away.y, 0}, focusVelocity_, smoothTime, seconds);
  Move({step.x, step.y});
}

void RoomCamera::Pan(Vector2 touch, float seconds) {
  const Vector2 window = Screen::InUnits();
  const float high = window.y / 4, wide = window.x / 4;
  // Touches are measured from the window's middle, and its inner half moves nothing: in a window
  // 800 high, that is up to 200 above or below.
  const Vector2 inner{std::clamp(touch.x, -wide, wide), std::clamp(touch.y, -high, high)};
  if (inner == touch) return;
  const Vector2 away = inner * (2 * size_ / window.y);
  const Vector3 step = Follow({}, {away.x, away.y, 0}, focusVelocity_, kEdgeTime, seconds);
  Move({step.x, step.y});
}
