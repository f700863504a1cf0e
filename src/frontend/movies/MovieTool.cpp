#include "frontend/movies/MovieTool.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "base/Format.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Curves.h"
#include "engine/Device/Input.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Light.h"
#include "engine/Drawing/Lines.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Touch.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/movies/MovieCameraManager.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/movies/TimeLineTrackManager.h"
#include "frontend/sound/SoundManager.h"

using namespace engine;

namespace {

constexpr Color kRed{1, .2f, .15f, 1}, kYellow{1, .85f, .2f, 1}, kBlack{0, 0, 0, 1};
constexpr Vector3 kView{39.87838f, 137.3713f, 0};  // as in cutscenes

Line& Draw(GameObject& object, Color from, Color to) {
  Line& line = object.AddComponent<Line>();
  line.IsInWorld = true;
  line.Color = from, line.EndColor = to;
  return line;
}

}  // namespace

// The scene.

void MovieSceneManager::Awake() {
  if (Application::Platform != Application::PlatformKind::Editor) throw InvalidOperationError("Cutscenes are made in the editor.");
  TimeLineTrackManager::IsMovieTool = true;
  IES::IESTableManager::Clear();
  IES::ParseDataFolder(Application::DataPath);
  WrappedSceneManager::GenerateSceneList();
  AssetBundleManager::Initialize();
  SOUND::Init();
}
void MovieSceneManager::OnDestroy() {
  TimeLinePlayer::Stop();
  TimeLineTrackManager::IsMovieTool = false;
}

// Markers.

void MovieMarkers::Awake() {
  Inst = this;
  setter_ = &GameObject::Create("Setter", &Object());
  ways_ = &GameObject::Create("Movements", &Object());
  trail_ = &GameObject::Create("Trail", &Object());
  Draw(*trail_, kYellow, kBlack);
  Line& ring = setter_->AddComponent<Line>();
  ring.LiesFlat = true, ring.Color = ring.EndColor = kYellow;
  constexpr int kCorners = 24;
  for (int i = 0; i <= kCorners; ++i) {
    const float angle = 6.283185f * static_cast<float>(i) / kCorners;
    ring.Points.push_back({std::cos(angle) * .4f, .05f, std::sin(angle) * .4f});
  }
}
void MovieMarkers::Update() {
  const auto camera = Camera::Main();
  for (const Touch& touch : Touches::All())
    if (touch.Phase == Touch::Is::New && !touch.Began && camera)
      if (const Hit hit = Cast(camera->RayAt(touch.Place), camera->Far)) SetPosition(hit.Point);

  const auto movie = TimeLineTrackManager::Inst();
  const auto agent = movie ? movie->FindTrackAgentByHandle(handle_) : nullptr;
  std::vector<Vector3>& points = trail_->GetComponent<Line>()->Points;
  if (agent.get() != followed_.get()) followed_ = agent.get(), points.clear();  // the cutscene has begun anew
  if (!agent) return;
  const Vector3 place = agent->Object().Position() + Vector3{0, .2f, 0};
  if (points.empty() || (points.back() - place).Length() > .05f) points.push_back(place);
}

void MovieMarkers::SetLocationByMovieAgentTransform(int32_t handle) {
  const auto movie = TimeLineTrackManager::Inst();
  if (const auto agent = movie ? movie->FindTrackAgentByHandle(handle) : nullptr) SetPosition(agent->Object().Position());
}
void MovieMarkers::SetMovements(const std::vector<MovementInfo>& ways) {
  while (!ways_->Children().empty()) ways_->Children().front()->Destroy();
  if (ways.empty()) return;
  Line& line = Draw(GameObject::Create("Line", ways_.get()), kRed, kRed);
  for (size_t i = 0; i < ways.size(); ++i) {
    const Vector3 place = ClientUtil::GetGroundPosition(ways[i].MovementPos) + Vector3{0, .7f, 0};
    GameObject& marker = GameObject::Create(Format("Movement Count : {0} _ Frame : {1}", i + 1, ways[i].Frame), ways_.get());
    marker.Position(place);
    marker.AddComponent<SceneText>().Text = Format("{0}", i + 1);
    line.Points.push_back(place);
  }
}
void MovieMarkers::Follow(int32_t handle) { handle_ = handle; }

// The camera.

void MovieEditingViewCamera::Awake() {
  Inst = this;
  StepOrder = 11;  // after the cutscene's own
  camera_ = &Object().AddComponent<Camera>();
  camera_->Layers = ~(1u << 8 | 1u << 10 | 1u << 16);
  camera_->Degrees = 30, camera_->Near = 1, camera_->Far = 100;
  camera_->Order = 1;
  TurnOff();
}
void MovieEditingViewCamera::TurnOn() {
  camera_->IsMain = true;
  camera_->Enabled(true);
}
void MovieEditingViewCamera::TurnOff() {
  camera_->IsMain = false;
  camera_->Enabled(false);
}
void MovieEditingViewCamera::Rotate(Vector3 angles, float seconds) {
  turnsFrom_ = turn_, turnsTo_ = angles;
  turned_ = 0, turns_ = std::max(seconds, 1e-3f);
}
void MovieEditingViewCamera::Update() {
  constexpr float kStep = .4f, kNotch = 1.3f;
  if (turns_ > 0) turn_ = Between(turnsFrom_, turnsTo_, std::min((turned_ += Time::deltaTime()) / turns_, 1.f));
  const Vector3 angles = kView + turn_;
  if (!camera_->Enabled()) {
    Target = MovieCameraManager::Get(MovieCameraManager::Piece::Anchor);
  } else if (Followed) {
    Target = Followed->Position();
  } else {
    const Vector2 push = Keys::Axes();
    Target = Target + Quaternion::Euler(0, angles.y, 0) * Vector3{push.x, 0, push.y} * kStep;
  }
  if (const float wheel = Keys::Wheel(); wheel != 0 && camera_->Enabled()) distance_ -= wheel > 0 ? kNotch : -kNotch;
  const Quaternion view = TurnOf(angles);
  Object().Rotation(view);
  Object().Position(Target + view * Vector3{0, .5f, -distance_});
  camera_->Background = Surroundings::Now.Sky;
}

LAYOUT_CLASS(MovieSceneManager);
LAYOUT_CLASS(MovieMarkers);
LAYOUT_CLASS(MovieEditingViewCamera);
