#include "engine/Drawing/Particles.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Effects.h"
#include "engine/Drawing/Light.h"
#include "engine/Drawing/Lines.h"

namespace engine {

void Playing::Choose(const Str& name) {
  effect_ = name.empty() ? nullptr : &art::Effects::OfTheGame().Find(name);
  loops_ = effect_ && effect_->Seconds == 0;
}

void Playing::Play() {
  age_ = 0;
  isPlaying_ = effect_, isStopped_ = false;
  stopsAt_ = loops_ || !effect_ ? kNever : effect_->Begins;
}
void Playing::Stop() {
  isStopped_ = true;
  stopsAt_ = std::min(stopsAt_, age_);
}

void Playing::Loops(bool value) {
  loops_ = value;
  if (IsEmitting()) stopsAt_ = value ? kNever : std::max(age_, effect_->Begins);
}

bool Playing::Step(float seconds) {
  if (!isPlaying_) return false;
  age_ += seconds;
  const float whole = effect_->Seconds;
  // An effect with a length of its own begins again.
  if (stopsAt_ == kNever && whole > 0) age_ = std::fmod(age_, whole);
  if (age_ < stopsAt_ + effect_->Life && (loops_ || whole == 0 || age_ < whole)) return false;
  isPlaying_ = false;
  return true;
}

void Particles::Name(const Str& name) {
  name_ = name;
  playing_.Choose(name);
  if (IsActive() && PlaysItself) Play();
}
void Particles::Play() {
  static uint32_t last = 0;
  seed_ = ++last;
  path_.clear();
  if (Limit > 0) playing_.Play();
}

void Particles::OnEnable() {
  Renderer::OnEnable();
  if (!playing_.Effect()) playing_.Choose(name_);
  if (PlaysItself) Play();
}
void Particles::Update() {
  const bool hasEnded = playing_.Step(IsRealTime ? Time::unscaledDeltaTime() : Time::deltaTime());
  if (playing_.IsEmitting()) {
    path_.insert(path_.begin(), Object().Position());
    if (path_.size() > 20) path_.pop_back();
  } else if (!path_.empty()) {
    path_.pop_back();
  }
  Shine();
  if (!hasEnded) return;
  const Ref<Component> lives = this;
  OnEnd();
  if (RemovesObject && !IsDestroyed) Object().DestroyLater();
}

// What its lamp lights: once it is dark.
void Particles::Shine() {
  const bool isLit = playing_.Effect() && playing_.Effect()->HasLamp && playing_.IsEmitting();
  if (lamp_) lamp_->Active(isLit);
  if (!isLit || lamp_) return;
  const auto& layer = *std::ranges::find(playing_.Effect()->Layers, art::EffectLayer::Lamp, &art::EffectLayer::Kind);
  lamp_ = &GameObject::Create("Lamp", &Object());
  lamp_->LocalPosition = layer.At;
  Light& light = lamp_->AddComponent<Light>();
  light.Color = layer.Color.At(0), light.Strength = layer.Light, light.Reach = layer.Size.At(0), light.IsForNight = true;
}

void Particles::Bounds(Vector3& low, Vector3& high) const {
  const float reach = playing_.Effect() ? playing_.Effect()->Reach * Size * Object().Scale().x : 0;
  low = high = Object().Position();
  const auto add = [&](Vector3 p, float far) {
    low = {std::min(low.x, p.x - far), std::min(low.y, p.y - far), std::min(low.z, p.z - far)};
    high = {std::max(high.x, p.x + far), std::max(high.y, p.y + far), std::max(high.z, p.z + far)};
  };
  add(low, reach);
  if (!(Target == Vector3{})) add(Target, reach);
  for (const Vector3 place : path_) add(place, Size);
}
void Particles::Draw(Canvas& canvas, const Camera& camera) {
  if (!IsPlaying()) return;
  std::vector<Vector3> surface;
  if (From && From->Shape && !From->Hangs)
    for (size_t i = 0; i < From->Shape->Data.Vertices.size(); i += 7)
      surface.push_back(From->Object().ToWorld(From->Shape->Data.Vertices[i].Position));
  art::Stamps stamps(canvas.Pictures);
  // On a figure that is drawn flat, the effect is drawn at that place.
  const Vector3 at = Object().Position();
  const Func<float(float, float)> ground = [&](float x, float z) {
    ground_.Measure(at, .65f * playing_.Effect()->Reach * Size * Object().Scale().x);  // no ring is as wide as it reaches
    return ground_.At(x, z);
  };
  const art::EffectPlace place{.Position = Own.Has(Looks::Flat) ? Own.Matrix(Looks::Flat).Project(at) : at,
                               .Heading = AnglesOf(Object().Rotation()).y,
                               .Size = Size * Object().Scale().x,
                               .Target = Target,
                               .Path = path_,
                               .From = surface,
                               .Ground = &ground,
                               .Seed = seed_,
                               .Stops = playing_.StopsAt(),
                               .Tint = Color};
  art::Draw(canvas, stamps, *playing_.Effect(), place, playing_.Age(), camera.Object().Rotation());
}
Ref<Component> Particles::Copy() const {
  const auto copy = Ref<Particles>::New();
  copy->Color = Color, copy->Size = Size, copy->Limit = Limit, copy->PlaysItself = PlaysItself, copy->RemovesObject = RemovesObject;
  copy->IsRealTime = IsRealTime, copy->name_ = name_;
  return copy;
}

void Trail::OnEnable() {
  Renderer::OnEnable();
  places_.clear();
}
void Trail::LateUpdate() {
  for (Place& place : places_) place.Age += Time::deltaTime();
  while (!places_.empty() && places_.back().Age > Seconds) places_.pop_back();
  const Vector3 now = Object().Position();
  if (IsEmitting && (places_.empty() || (places_.front().Point - now).Length() > .02f)) places_.insert(places_.begin(), {now, 0});
}
void Trail::Bounds(Vector3& low, Vector3& high) const {
  low = high = Object().Position();
  for (const Place& place : places_) {
    const Vector3 p = place.Point;
    low = {std::min(low.x, p.x - Width), std::min(low.y, p.y - Width), std::min(low.z, p.z - Width)};
    high = {std::max(high.x, p.x + Width), std::max(high.y, p.y + Width), std::max(high.z, p.z + Width)};
  }
}
void Trail::Draw(Canvas& canvas, const Camera& camera) {
  std::vector<BandPoint> line;
  for (const Place& place : places_) {
    const float share = Seconds > 0 ? place.Age / Seconds : 1;
    line.push_back({place.Point, Width + (EndWidth - Width) * share, Between(Color, EndColor, share)});
  }
  DrawBand(canvas, line, camera.Object().Rotation() * Vector3{0, 0, 1}, {}, Light);
}
Ref<Component> Trail::Copy() const {
  const auto copy = Ref<Trail>::New();
  copy->Seconds = Seconds, copy->Width = Width, copy->EndWidth = EndWidth, copy->Color = Color, copy->EndColor = EndColor;
  copy->Light = Light, copy->IsEmitting = IsEmitting;
  return copy;
}

}  // namespace engine
