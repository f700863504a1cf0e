#include "engine/Ui/FigureView.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Camera.h"
#include "engine/Figures/Figure.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Pictures.h"

namespace engine {

LAYOUT_CLASS(FigureView);

constexpr Quaternion kAhead{0, 1, 0, 0};  // the figure faces the camera

void FigureView::Awake() {
  MakeRig();
  if (TurnsBy && !Object().GetComponent<Collider>()) Object().AddComponent<Collider>();
}
// A screen may take its stage before it is seen for the first time.
void FigureView::MakeRig() {
  if (rig_) return;
  // Each stands alone: no light or shadow of one falls on another.
  static int count = 0;
  GameObject& rig = GameObject::Create("FigureView");
  rig.SurvivesSceneChange = true;
  rig.LocalPosition = {static_cast<float>(count++ % 100) * 50, -1000, 0};
  rig_ = &rig;
  Camera& eye = GameObject::Create("Eye", &rig).AddComponent<Camera>();
  eye.Layers = 1u << kLayer;
  eye.Order = -100;
  eye.Near = .1f, eye.Far = 50;
  eye.IsOfDay = true;
  rig.Active(false);
}
void FigureView::OnEnable() { Choose(); }
void FigureView::OnDisable() {
  if (!rig_) return;
  rig_->Active(false);
  Picture(nullptr);
}
// Of what it shows; null: none, and nothing of it stays in memory.
void FigureView::Picture(const Ref<engine::Picture>& picture) {
  Texture& texture = Attach<Texture>(Object());
  Ref<engine::Picture>& target = Eye()->Target;
  if (!(texture.Picture() == picture) && (picture || texture.Picture() == target)) texture.Picture(picture);
  target = picture;
}
void FigureView::OnDestroy() {
  if (rig_) rig_->Destroy();
}

GameObject& FigureView::Take(Component& user, const Shot& shot) {
  Release(user);
  MakeRig();
  GameObject& stage = GameObject::Create("Stage", rig_.get());
  stage.Layer = kLayer;
  stage.LocalRotation = kAhead;
  places_.push_back({&user, &stage, shot});
  Choose();
  return stage;
}
void FigureView::Release(const Component& user) {
  shown_ = nullptr;
  std::erase_if(places_, [&](const Place& place) {
    if (place.User.get() != &user && place.User && place.Stage) return false;
    if (place.Stage) place.Stage->Destroy();
    return true;
  });
  Choose();
}

Figure& FigureView::Show(Component& user, const Str& look, Func<void()> built) {
  Figure& figure = Figure::Make(Take(user), look);
  figure.Moves().StepsItself = true;
  if (built) figure.OnBuilt.SubscribeForever(static_cast<Func<void()>&&>(built));
  Fit();
  return figure;
}

// The newest whose user is in sight.
void FigureView::Choose() {
  if (!rig_) return;
  shown_ = nullptr;
  for (Place& place : places_)
    if (place.User && place.Stage && place.User->Object().IsActiveInTree()) shown_ = &place;
  for (Place& place : places_)
    if (place.Stage) place.Stage->Active(&place == shown_);
  rig_->Active(shown_ && IsActive());
  if (shown_) Aim(shown_->Aimed);
}

Ptr<Camera> FigureView::Eye() const { return rig_ ? rig_->Children().front()->GetComponent<Camera>() : nullptr; }
Ptr<GameObject> FigureView::Stage() const { return shown_ ? shown_->Stage.get() : nullptr; }

void FigureView::Aim(const Shot& shot) {
  if (!shown_ || !shown_->Stage) return;
  shown_->Aimed = shot;
  shown_->Stage->LocalPosition = shot.Place;
  constexpr float kAway = 10;
  Camera& eye = *Eye();
  eye.IsFlat = shot.IsFlat, eye.FlatSize = shot.Size;
  eye.Degrees = 2 * std::atan(shot.Size / kAway) * 180 / 3.14159265f;
  eye.Object().LocalRotation = Quaternion::Euler(shot.Steepness, 0, 0);
  eye.Object().LocalPosition = eye.Object().LocalRotation * Vector3{0, 0, -kAway};
}

void FigureView::Fit(float nearest) {
  if (!shown_ || !shown_->Stage) return;
  const Quaternion view = Eye()->Object().Rotation().Inverse();
  const Vector3 feet = shown_->Stage->Position();
  Box seen{1e9f, 1e9f, -1e9f, -1e9f};
  const auto add = [&](const GameObject& object, Vector3 point) {
    const Vector3 p = view * (object.ToWorld(point) - feet);
    seen = seen | Box{p.x, p.y, p.x, p.y};
  };
  for (const Figure* figure : shown_->Stage->GetComponentsBelow<Figure>())
    for (const Vector3 point : figure->Points()) add(figure->Object(), point);
  for (const MeshRenderer* mesh : shown_->Stage->GetComponentsBelow<MeshRenderer>())
    if (mesh->Shape && !mesh->Hangs)
      for (const Vertex& vertex : mesh->Shape->Data.Vertices) add(mesh->Object(), vertex.Position);
  if (seen.left > seen.right) return;

  Shot shot = shown_->Aimed;
  const Vector2 area = Attach<Texture>(Object()).Size();
  shot.Size = std::max(nearest, 1.08f * std::max(seen.Height() / 2, seen.Width() / 2 * area.y / std::max(area.x, 1.f)));
  const Vector2 middle = seen.Center();
  shot.Place = view.Inverse() * Vector3{-middle.x, -middle.y, 0};
  Aim(shot);
}

void FigureView::Turn(float degrees) {
  if (const auto stage = Stage()) stage->LocalRotation = stage->LocalRotation * Quaternion::Euler(0, degrees, 0);
}
void FigureView::Pressed(bool isDown) {
  if (const auto stage = Stage(); stage && isDown) dragged_ = AngleBetween(0, AnglesOf(kAhead.Inverse() * stage->LocalRotation).y);
}
bool FigureView::Dragged(Vector2 step) {
  if (!TurnsBy) return false;
  dragged_ -= step.x * TurnsBy;
  if (const auto stage = Stage())
    stage->LocalRotation = kAhead * Quaternion::Euler(0, Angle > 0 ? std::trunc(dragged_ / Angle) * Angle : dragged_, 0);
  return true;
}

void FigureView::LateUpdate() {
  Choose();
  if (!shown_) return Picture(nullptr);
  // As many pixels as the widget has in the window.
  const Vector2 size = Attach<Texture>(Object()).Size() * (Screen::Size().y / Screen::InUnits().y);
  const int width = std::clamp(static_cast<int>(size.x), 16, 2048), height = std::clamp(static_cast<int>(size.y), 16, 2048);
  const Ref<engine::Picture> now = Eye()->Target;
  Picture(now && now->Width() == width && now->Height() == height ? now : Ref<engine::Picture>::New(width, height));
}

}  // namespace engine
