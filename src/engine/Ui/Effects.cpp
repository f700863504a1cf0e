#include "engine/Ui/Effects.h"

#include <algorithm>
#include <cmath>

#include "engine/Drawing/Effects.h"
#include "engine/Drawing/UiPicture.h"
#include "engine/Tween.h"
#include "engine/Ui/Layout.h"
#include "engine/Wait.h"

namespace engine {

LAYOUT_CLASS(UiParticles);
LAYOUT_CLASS(Clip);
LAYOUT_CLASS(EffectContainer);
LAYOUT_CLASS(UiLine);

void UiParticles::Name(const Str& name) {
  name_ = name;
  playing_.Choose(name);
  if (IsActive() && PlaysItself) Play();
}
void UiParticles::Play() {
  if (!playing_.Effect()) playing_.Choose(name_);
  playing_.Play();
}
void UiParticles::OnEnable() {
  if (PlaysItself) Play();
}
void UiParticles::Update() {
  if (!playing_.Step(IsRealTime ? Time::unscaledDeltaTime() : Time::deltaTime())) return;
  const Ref<Component> lives = this;
  OnEnd();
  if (RemovesObject && !IsDestroyed) Object().DestroyLater();
}
void UiParticles::Paint(Canvas& canvas, const UiPictures&, float alpha) {
  if (!playing_.IsPlaying()) return;
  art::Stamps stamps(canvas.Pictures);
  const size_t first = canvas.Vertices.size();
  Color tint = Tint;
  tint.a *= alpha;
  // Seen a little from above: rings on the ground would be lines.
  const Quaternion eye = Quaternion::Euler(30, 0, 0);
  art::Draw(canvas, stamps, *playing_.Effect(), {.Size = Scale, .Stops = playing_.StopsAt(), .Tint = tint}, playing_.Age(), eye);
  for (size_t i = first; i < canvas.Vertices.size(); ++i) {
    CanvasVertex& v = canvas.Vertices[i];
    const Vector3 seen = eye.Inverse() * Vector3{v.x, v.y, v.z};
    v.x = seen.x, v.y = seen.y;
  }
  canvas.ToPlace(first);
}

void Clip::Play() {
  isPlaying_ = true;
  for (Tween* tween : Object().GetComponentsBelow<Tween>()) tween->Reset(), tween->Play();
}
void Clip::Stop() {
  isPlaying_ = false;
  for (Tween* tween : Object().GetComponentsBelow<Tween>()) tween->Stop();
}
bool Clip::Play(GameObject& object, std::string_view name) {
  for (Clip* clip : object.GetComponentsBelow<Clip>())
    if (clip->Name == name) return clip->Play(), true;
  return false;
}
void Clip::OnEnable() {
  if (PlaysItself) Play();
}
void Clip::LateUpdate() {
  if (!isPlaying_ || std::ranges::any_of(Object().GetComponentsBelow<Tween>(), [](Tween* tween) { return tween->IsPlaying(); })) return;
  isPlaying_ = false;
  OnEnd();
}

void EffectContainer::Play() {
  Stop();
  OnStart(*this);
  sequence_ = StartRoutine(Run(this));
}
void EffectContainer::PlayNow() {
  for (Component* each : Object().GetComponentsBelow<Component>())
    if (auto* effect = dynamic_cast<PlaysEffect*>(each); effect && each->IsActive()) effect->PlayEffect();
}
void EffectContainer::Stop() {
  StopSequence();
  for (PlaysEffect* effect : Object().GetComponentsBelow<PlaysEffect>()) effect->StopEffect();
}
void EffectContainer::StopSequence() { sequence_.Stop(); }
void EffectContainer::OnEnable() {
  if (PlaysItself) Play();
}
Routine<Wait> EffectContainer::Run(Live<EffectContainer> container) {
  auto hold = Wait::Seconds(container->Hold);
  co_yield hold;
  if (!container) co_return;
  container->PlayNow();
  auto end = Wait::Seconds(container->Seconds);
  co_yield end;
  if (container) container->OnEnd(*container);
}

void UiLine::Paint(Canvas& canvas, const UiPictures& pictures, float alpha) {
  const Tile* tile = Picture.empty() || !pictures.Find ? nullptr : pictures.Find(Picture);
  if (!tile) tile = &pictures.Frame;
  const Color color{Tint.r, Tint.g, Tint.b, Tint.a * alpha};
  const size_t first = canvas.Vertices.size();
  float left = 0;  // of the piece that the last point cut
  for (size_t i = 1; i < Points.size(); ++i) {
    const Vector2 way = Points[i] - Points[i - 1];
    const float length = way.Length();
    if (length <= 0) continue;
    const Vector2 ahead = way * (1 / length), side = Vector2{-ahead.y, ahead.x} * (Thickness / 2);
    const float piece = std::max(1.f, Picture.empty() ? length : Thickness * tile->Width / std::max<float>(tile->Height, 1));
    for (float at = 0; at < length;) {
      const float step = std::min(piece - left, length - at), share = step / piece;
      Tile part = *tile;
      part.X = static_cast<uint16_t>(tile->X + tile->Width * left / piece);
      part.Width = static_cast<uint16_t>(std::max(1.f, tile->Width * share));
      const Vector2 a = Points[i - 1] + ahead * at, b = Points[i - 1] + ahead * (at + step);
      const auto point = [](Vector2 p) { return Vector3{p.x, p.y, 0}; };
      canvas.Quad(part, {point(a + side), point(b + side), point(b - side), point(a - side)}, {color, color, color, color}, 0,
                  Picture.empty());
      at += step;
      left = left + step >= piece ? 0 : left + step;
    }
  }
  canvas.ToPlace(first);
}

}  // namespace engine
