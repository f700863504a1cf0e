// Where an actor is and how it is turned to the camera. Heroes are drawn flat: as a picture that faces the camera, always seen from
// the same height.
#include <cmath>

#include "base/Errors.h"
#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Figures/Figure.h"
#include "frontend/actors/Wears.h"

using namespace engine;

namespace {

constexpr float kTilt = 23;  // degrees from above
Live<Camera> mainCam;

}  // namespace

void Actor::OnChangeCamera(Ptr<Camera> camera) {
  if (camera) mainCam = camera;
}
void Actor::UICamera(Ptr<Camera> camera) { uiCamera_ = camera.get(); }
void Actor::Is2D(bool value) {
  look_.UpdatesLooks |= is2D_ != value;
  is2D_ = value;
}
Vector3 Actor::Get2DPosition(Vector3 point) const { return is2D_ ? flat_.Project(point) : point; }

// Its points as one sees them from there, put up again before the camera that really looks.
bool Actor::Update2DMatrix() {
  const Camera* camera = IsUI                             ? static_cast<Camera*>(uiCamera_.get())
                         : mainCam && mainCam->IsActive() ? mainCam.get()
                                                          : Camera::Main().get();
  if (!is2D_ || !camera) return false;
  const Quaternion view = camera->Object().Rotation();
  const Vector3 place = Object().Position();
  if (view == seenFrom_ && place == seenAt_) return false;
  seenFrom_ = view, seenAt_ = place;
  const Quaternion tilted = Quaternion::Euler(kTilt, AnglesOf(view).y, 0);
  constexpr Matrix4 noDepth{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1}};
  flat_ = Matrix4::Place(place, view) * noDepth * Matrix4::View(place, tilted);
  return true;
}

void Actor::Turn() {
  if (actorDirection != ActorDirection::NUM) Object().Rotation(Quaternion::Euler(0, static_cast<float>(actorDirection) * 45, 0));
  const auto root = ModelRoot();
  if (!root || (hitDuration <= 0 && root->LocalPosition == Vector3())) return;
  root->LocalPosition = {};
  if (hitDuration <= 0) return;
  const float shake = std::sin(hitDuration * 40) * .05f;
  root->Position(root->Position() + Vector3{shake, shake, shake});
  hitDuration -= Time::deltaTime();
}

void Actor::ChangeScale(float scale) {
  DefaultScale = scale;
  Object().LocalScale = {scale, scale, scale};
}
void Actor::ChangeLocalPosition(Vector3 position) { Object().LocalPosition = look_.Place = position; }
void Actor::SetOffset(Vector3 position, Vector3 scale) {
  if (scale == Vector3()) throw ArgumentError("scale length is zero");
  Object().LocalPosition = position, Object().LocalScale = scale;
}
void Actor::ResetOffset() {
  going_.HasSlid = false;
  SetOffset(look_.Place, {DefaultScale, DefaultScale, DefaultScale});
}
bool Actor::GetBounds(Vector3& low, Vector3& high) const {
  const auto bones = wears_->Bones();
  return bones && bones->Bounds(low, high);
}
