/*
 * Follows the player with the camera and carries the listener along. Update places the listener
 * and slides the view when a mission is cleared; LateUpdate then applies the zoom, moves the
 * followed point and puts the camera at Offset from it, turned by Angles. SetTarget has to name an
 * agent first, as without one LateUpdate only sets the background.
 */
#include "frontend/field/TestCamera.h"

#include <algorithm>
#include <cmath>

#include "client/Control/AutoMode.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "engine/Curves.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Light.h"
#include "engine/Layers.h"
#include "engine/Sound/Mixer.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Touch.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/field/Agent.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/sound/RuntimeManager.h"

using namespace engine;

LAYOUT_CLASS(TestCamera);

namespace {

constexpr int32_t kEars = 1, kMovieLayer = 30;
constexpr Vector3 kView{38, 135, 0}, kClearView{15, 124, 0}, kClearOffset{0, .77f, -8.15f};

}  // namespace

// What it follows.

void FollowTarget::Init(Agent& agent) {
  agent_ = &agent;
  SyncPositionViaTarget();
}
void FollowTarget::SyncPositionViaTarget() {
  if (!agent_) return;
  Place = agent_->Position();
  // Old speed would otherwise carry the point past its new place.
  speed_ = {};
}
void FollowTarget::Step() {
  if (!agent_) return;
  constexpr float kSeconds = .25f;
  const Vector3 goal = agent_->Position();
  Vector3 place = Follow(Place, goal + Ahead(), speed_, kSeconds, Time::deltaTime());
  // The lag and the look ahead are for automatic play only. Otherwise the point sits exactly at
  // the agent, and the height comes from Height() in both cases.
  if (!agent_->Info->Client().AutoPlay->IsOn()) place = goal;
  Place = {place.x, Height(), place.z};
}

// After a moment of going the same way, the camera shows more of what comes.
Vector3 FollowTarget::Ahead() {
  constexpr float kMost = 2, kSpeed = 2, kDelay = .2f;
  const ClientLib::FieldObject& fo = *agent_->Info;
  if (!fo.Client().AutoPlay->IsOn() || fo.LastMoveLen <= 1e-6) {
    ahead_ = steady_ = 0;
    return {};
  }
  const Util::Vec2 now = fo.LookDir(), change = (now - heading_).Normalize();
  heading_ = now;
  // For directions that are 1 long, this product is the sine of half the angle turned since the
  // last call. More than .5 is thus a turn of over 60 degrees: 90 gives .71 and starts the wait
  // anew, 40 gives .34 and doesn't.
  if (now.X * change.X + now.Y * change.Y > .5) {
    ahead_ = steady_ = 0;
    return {};
  }
  steady_ += Time::deltaTime();
  // After .2 seconds the lead grows by 2 a second up to 2, so it is full about 1.2 seconds after
  // the last sharp turn.
  if (steady_ > kDelay) ahead_ = std::min(ahead_ + kSpeed * Time::deltaTime(), kMost);
  return ZelkorUtil::ToVector3(now, 0) * ahead_;
}

// It rises with a jump, but more calmly.
float FollowTarget::Height() {
  constexpr float kTop = 1;
  using enum Util::EasingType;
  using enum Util::EasingFlag;
  const ClientLib::FieldObject& fo = *agent_->Info;
  const float ground = agent_->GroundHeight(), half = agent_->HalfDuration();
  const float time = static_cast<float>(fo.Client().Clock->Now() - fo.FixedMoveInfo.StartTime);
  const bool jumps = fo.IsInJump() && fo.JumpState() != ClientLib::JumpState::None && fo.JumpState() != ClientLib::JumpState::End;
  // The first half of the jump, which eases up to kTop. Only here is hasLanded_ cleared, so the
  // way down below needs a rise before it.
  if (jumps && time < half) {
    hasLanded_ = false;
    return ground + Util::Easing::Calculation(Circ, Out, time, 0.f, kTop, half, true);
  }
  // A half of 0 must not reach the easing below, which takes it as its duration.
  if (hasLanded_ || half <= 0) return ground;
  // When time equals half the easing is at its start and the height is kTop, so the fall begins
  // where the rise ends.
  const float height = kTop - Util::Easing::Calculation(Sine, In, time - half, 0.f, kTop, half, true);
  // Low height alone isn't enough, the jump must be over as well. If it ends early, the camera
  // still comes down gradually.
  hasLanded_ = !jumps && height < .01f;
  return ground + (hasLanded_ ? 0 : height);
}

// The camera.

Ptr<Camera> TestCamera::Eye() { return inst ? inst->camera_.get() : nullptr; }

void TestCamera::Awake() {
  inst = this;
  StepOrder = 10;  // once the figures have moved
  camera_ = Object().GetComponent<Camera>();
  if (!camera_) camera_ = &Object().AddComponent<Camera>();
  camera_->IsMain = true;
  camera_->Layers = ~(1u << kMovieLayer | 1u << LayerOf("Portrait"));  // whose figures are made in the field's midst
  camera_->Degrees = 30;
  ClipPlanes();
  Offset = {0, height, zoomDefault};
  Angles = kView;
  Object().Rotation(TurnOf(Angles));
}

void TestCamera::OnDestroy() { Mixer::Forget(kEars); }

void TestCamera::SetTarget(Agent& agent) {
  player_ = &agent.Object();
  target_.Init(agent);
  Offset = {0, height, zoomDefault};
  Angles = kView;
  isMissionClear_ = false;
}

void TestCamera::Update() {
  Listen();
  // Each frame covers a part of the remaining way equal to its seconds, at 30 frames a thirtieth.
  // The cap at 1 keeps a long frame from overshooting.
  if (isMissionClear_) Offset = Between(Offset, kClearOffset, std::min(Time::deltaTime(), 1.f));
}
void TestCamera::LateUpdate() {
  camera_->Background = Surroundings::Now.Sky;
  if (!player_) {
    isMissionClear_ = false;
    return;
  }
  CheckZoom();
  target_.Step();
  const Quaternion turn = TurnOf(Angles);
  const Vector3 shake = CameraShakeManager::ShakeOffset();
  Object().Rotation(turn);
  // The shake is added before turning, so it moves along the camera's own axes, and it isn't
  // stored in Offset, so it can't add up.
  Object().Position(target_.Place + turn * (Offset + shake));
  if (effects_) effects_->Position(target_.Place);
}

// By two fingers or the wheel, while these aren't needed elsewhere.
void TestCamera::CheckZoom() {
  const std::vector<Touch>& touches = Touches::All();
  float way = 0, speed = 0;
  const auto isMoving = [](const Touch& touch) { return touch.Phase == Touch::Is::Moved && !touch.Began; };
  if (touches.size() == 2 && std::ranges::all_of(touches, isMoving) && !GameManager::IsDirJoystickActivated) {
    // The earlier gap is worked out by taking each finger's last step back.
    const Vector2 now = touches[0].Place - touches[1].Place, before = now - touches[0].Step + touches[1].Step;
    const Vector2 screen = Screen::Size();
    // Compares the squares of the gaps. On a screen of 1280 by 720, fingers going from 300 to 310
    // apart give 6100, so way is about 143; spreading raises Offset.z and pinching lowers it.
    const float pixels = screen.y / 720, size = now.Length() * now.Length() - before.Length() * before.Length();
    way = size * pixels * pixels / screen.x * 30, speed = 20;
  } else if (touches.size() < 2 && !Touches::Hovered()) {
    way = Touches::Wheel() * 50, speed = 100;
  }
  if (way == 0) return;
  const float frame = Time::deltaTime();
  // way sets the goal within the zoom's limits and speed caps the step. With way 143 and a frame
  // of .02 seconds the goal is 2.86 further, but Offset.z moves by .4 at most.
  Offset.z = Approach(Offset.z, std::clamp(Offset.z + way * frame, zoomMin, zoomMax), speed * frame);
}

// At the character, but turned as the camera is.
void TestCamera::Listen() {
  // While the camera is disabled the listener stays where it was last put.
  if (!player_ || !camera_->Enabled()) return;
  if (!ears_) ears_ = &GameObject::Create("Pelbrin Listener", Object().Parent());
  ears_->Position(player_->Position());
  // Only the turn about the upright axis counts, so the camera's downward tilt doesn't tilt the
  // hearing.
  ears_->Rotation(Quaternion::Euler(0, Angles.y, 0));
  if (PELBRINZelkor::RuntimeManager::IsInitialized()) PELBRINZelkor::RuntimeManager::SetListenerLocation(kEars, *ears_);
}

void TestCamera::SetMissionClear() {
  isMissionClear_ = true;
  // The angle jumps at once while Offset slides there in Update. SetTarget brings back the usual
  // view.
  Angles = kClearView;
}

void TestCamera::FocusDof(bool enable, Ptr<GameObject> focus) {
  camera_->Focus = focus;
  camera_->Aperture = enable ? aperture_ : 0;
}
void TestCamera::SetDofAperture(float value) {
  // A value of 0 gives .5 and 1 gives .9. Since this stays above 0 for such values, the next line
  // can take an Aperture of 0 to mean that the blur is off.
  aperture_ = value * .4f + .5f;
  if (camera_->Aperture > 0) camera_->Aperture = aperture_;
}

GameObject& TestCamera::CamEffectTr() {
  // Made beside the camera, not under it, so it doesn't turn with it; LateUpdate moves it to the
  // followed point.
  if (!effects_) effects_ = &GameObject::Create("CamFlowEffect", Object().Parent());
  return *effects_;
}
void TestCamera::InitCamFlowEffect() {
  while (effects_ && !effects_->Children().empty()) effects_->Children().front()->Destroy();
}

void TestCamera::ClipPlanes(float near, float far) { camera_->Near = near, camera_->Far = far; }

void TestCamera::EnableCamera(bool enable) {
  camera_->IsMain = enable;
  camera_->Enabled(enable);
}
