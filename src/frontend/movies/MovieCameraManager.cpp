#include "frontend/movies/MovieCameraManager.h"

#include <algorithm>
#include <optional>

#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Light.h"
#include "engine/Sound/Mixer.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/field/TestCamera.h"
#include "frontend/movies/CameraEvents.h"
#include "frontend/movies/MovieCurves.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/movies/TimeLineTrackManager.h"
#include "frontend/sound/RuntimeManager.h"

using namespace engine;

namespace MovieCameraManager {
namespace {

constexpr Vector3 kView{39.87838f, 137.3713f, 0}, kStand{0, .5f, -19};
constexpr uint32_t kUnseen = 1u << 8 | 1u << 10 | 1u << 16;  // what belongs to the field, and what hides in cutscenes
constexpr int32_t kEars = 0;

// The way of one Piece. Times are those of the frames.
struct Going {
  Vector3 From, Change;
  float Seconds = 0, Passed = 0;
  const Curve* Along = nullptr;  // null: it comes nearer by a share of the rest
  float Share = 0;
  bool HoldsClock = false;

  // False once it is there.
  bool Step(float frame) {
    Passed += frame;
    const float time = Seconds > 0 ? Passed / Seconds : 1;
    Share = Along ? std::min(Along->At(time), 1.f) : Share + (1 - Share) * std::min(time, 1.f);
    return Along ? Share < 1 : (1 - Share) * Change.Length() >= .05f;
  }
  Vector3 Now() const { return From + Change * Share; }
};

class Rig final : public Component {
 public:
  static inline Live<Rig> Inst;

  Live<Camera> Eye;
  Live<GameObject> Anchor, Looks, Follows;
  Vector3 Offset, Shake;
  Live<CameraZoomEvent> Zooms;
  float Nearer = 0;

  Vector3 Get(Piece part) const { return part == Piece::Anchor ? Anchor->Position() : part == Piece::Look ? Looks->LocalPosition : Offset; }
  void Put(Piece part, Vector3 place) {
    if (part == Piece::Anchor) Anchor->Position(place);
    if (part == Piece::Look) Looks->LocalPosition = place;
    if (part == Piece::Offset) Offset = place;
  }
  void Advance(float frame) {
    for (const Piece part : {Piece::Anchor, Piece::Look, Piece::Offset}) {
      auto& way = Way(part);
      if (!way) continue;
      const bool goesOn = way->Step(frame);
      Put(part, way->Now());
      if (!goesOn) End(part);
    }
    if (Follows && !Way(Piece::Anchor)) Anchor->Position(engine::Follow(Anchor->Position(), Follows->Position(), speed_, .2f, frame));
    turned_ += frame;
    if (zooms_ > 0) Nearer = nearest_ * std::min((zoomed_ += frame) / zooms_, 1.f);
  }
  // By its own clock.
  void ZoomBy(float distance, float seconds) { nearest_ = distance, zoomed_ = 0, zooms_ = std::max(seconds, 1e-3f); }
  std::optional<Going>& Way(Piece part) { return ways_[static_cast<size_t>(part)]; }
  void End(Piece part) {
    if (const auto& way = Way(part); way && way->HoldsClock) TimeLinePlayer::LetGo(*this);
    Way(part).reset();
  }
  void Start(Piece part, const Going& way) {
    End(part);
    Way(part) = way;
    if (way.HoldsClock) TimeLinePlayer::Hold(*this);
  }

  void Turn(Quaternion to, float seconds) {
    turnsFrom_ = TurnOf(kView).Inverse() * Eye->Object().Rotation();
    turnsTo_ = to;
    turns_ = seconds, turned_ = 0;
  }

 private:
  void Awake() override {
    StepOrder = 10;  // once the figures have moved
    Inst = this;
    Anchor = &GameObject::Create("MovieCameraAgent", &Object());
    Looks = &GameObject::Create("LookTarget", Anchor.get());
    Zooms = &Object().AddComponent<CameraZoomEvent>();
    Eye = &GameObject::Create("MovieCamera", &Object()).AddComponent<Camera>();
    Eye->Layers = ~kUnseen;
    Eye->Degrees = 30, Eye->Near = 1, Eye->Far = 180;
    Eye->IsMain = true;
    Eye->Object().Rotation(TurnOf(kView));
  }
  void Update() override {
    if (!TimeLineTrackManager::IsMovieTool) Advance(Time::deltaTime());
  }
  void LateUpdate() override {
    Nearer += Zooms->IncrementValue();
    const Quaternion view = TurnOf(kView);
    GameObject& eye = Eye->Object();
    eye.Position(Anchor->Position() + view * (kStand + Shake + Offset + Vector3{0, 0, Nearer}));
    eye.Rotation(turned_ < turns_ ? view * Between(turnsFrom_, turnsTo_, turned_ / turns_) : LookAlong(Looks->Position() - eye.Position()));
    Eye->Background = Surroundings::Now.Sky;
    if (PELBRINZelkor::RuntimeManager::IsInitialized()) PELBRINZelkor::RuntimeManager::SetListenerLocation(kEars, *Looks);
  }
  void OnDestroy() override { Mixer::Forget(kEars); }  // else all that is to be heard anywhere would sound from there

  std::optional<Going> ways_[3];
  Vector3 speed_;  // of the camera that follows
  Quaternion turnsFrom_, turnsTo_;
  float turns_ = 0, turned_ = 0;
  float nearest_ = 0, zooms_ = 0, zoomed_ = 0;
};

Ptr<Rig> Current() { return Rig::Inst.get(); }

}  // namespace

void TurnOn() {
  if (Current()) return;
  if (TestCamera::inst) TestCamera::inst->EnableCamera(false);
  GameObject::Create("MovieCameraManager").AddComponent<Rig>();
  Actor::OnChangeCamera(Current()->Eye.get());
}
void TurnOff() {
  if (!Current()) return;
  Current()->Object().Destroy();
  if (TestCamera::inst) TestCamera::inst->EnableCamera(true);
  Actor::OnChangeCamera(Camera::Main());
}
Ptr<Camera> GetPlayingCamera() { return Current() ? Current()->Eye.get() : nullptr; }
void SetShakeValue_PlayingCamera(Vector3 offset) {
  if (Current()) Current()->Shake = offset;
}

Vector3 Get(Piece part) { return Current() ? Current()->Get(part) : Vector3(); }
void Put(Piece part, Vector3 place) {
  if (!Current()) return;
  Current()->End(part);
  Current()->Put(part, place);
}
void Start(const Move& move) {
  if (!Current()) return;
  const auto& curves = MovieToolGlobalUtill::AnimationCurve();
  const Vector3 from = Get(move.What);
  Vector3 change = move.To - from;
  if (move.What == Piece::Anchor) Current()->Follows = nullptr;
  // A Piece that is at its goal already moves by 1: cutscenes have been made with that in view.
  if (move.What != Piece::Anchor && change == Vector3()) change = {1, 1, 1};
  Current()->Start(move.What, {.From = from,
                               .Change = change,
                               .Seconds = move.Seconds,
                               .Along = &curves[move.What == Piece::Offset ? 3 : 0],
                               .HoldsClock = move.HoldsClock});
}
void Approach(Vector3 place, float seconds) {
  if (!Current()) return;
  GameObject& anchor = *Current()->Anchor;
  const Vector3 way = ClientUtil::GetGroundPosition(place) - anchor.Position();
  Current()->Follows = nullptr;
  if (way == Vector3()) return;
  anchor.Rotation(LookAlong(way));
  Current()->Start(Piece::Anchor, {.From = anchor.Position(), .Change = way, .Seconds = seconds});
}
void Follow(Ptr<GameObject> target) {
  if (!Current()) return;
  Current()->End(Piece::Anchor);
  Current()->Follows = target;
  if (target) Current()->Anchor->Position(target->Position());
}

void Turn(float x, float y, float seconds) {
  if (Current()) Current()->Turn(Quaternion::Euler(x, y, 0), seconds);
}
void TurnBack() { Turn(0, 0, 0); }
void Zoom(float distance, float seconds) {
  if (!Current()) return;
  Current()->Nearer = 0;
  if (TimeLineTrackManager::IsMovieTool) return Current()->ZoomBy(distance, seconds);
  Current()->Zooms->StopCameraZoom();
  Current()->Zooms->ZoomSetting(seconds, distance);
  Current()->Zooms->CameraZoomStart();
}
void Advance(float seconds) {
  if (Current()) Current()->Advance(seconds);
}
Ptr<GameObject> LookTarget() { return Current() ? Current()->Looks.get() : nullptr; }

}  // namespace MovieCameraManager
