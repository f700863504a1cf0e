#include "frontend/movies/GachaStage.h"

#include <algorithm>

#include "base/Fields.h"
#include "base/Format.h"
#include "engine/Assets/StandIns.h"
#include "engine/Curves.h"
#include "engine/Device/Screen.h"
#include "engine/Figures/Figure.h"
#include "engine/Layers.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"

using engine::GameObject, engine::Quaternion, engine::Vector3, engine::Vector4;

namespace {

// Backgrounds that move, by the game's art.
void MakeBackground(GameObject& object, std::string_view, std::string_view name) {
  engine::Figure& figure = engine::Figure::Make(object, name);
  for (const Str& bone : figure.BoneNames()) figure.Bone(bone);
}
const engine::StandIns::Maker kBackgrounds{engine::AssetKind::Object, "gacha", MakeBackground};

struct GachaView final : engine::Component, GachaCamera::View {
  FIELDS(pos, rot, interest, distance, fov)
};
struct GachaEffect final : engine::Component {
  Str preset;
  FIELDS(preset)
};
// A thing of the game's art.
struct GachaProp final : engine::Component {
  Str model;
  FIELDS(model)

 private:
  void Awake() override { engine::PutModel(Object(), model).CastsShadow = false; }
};
LAYOUT_CLASS(GachaProp);
LAYOUT_CLASS(GachaView);
LAYOUT_CLASS(GachaEffect);
LAYOUT_CLASS(GachaCamera);
LAYOUT_CLASS(GachaEffects);

constexpr float kWide = 16.f / 9, kSize = 2.5f;

Vector4 ToFour(Vector3 v) { return {v.x, v.y, v.z, 0}; }
Vector3 ToThree(Vector4 v) { return {v.x, v.y, v.z}; }

}  // namespace

Gacha::Grade Gacha::GachaUtil::ConvertGrade(int32_t grade) {
  return grade < 3 ? Grade::R : grade < 5 ? Grade::SR : grade == 5 ? Grade::SSR : Grade::UR;
}
Gacha::Grade Gacha::GachaUtil::ConvertDisplayGrade(Grade grade) { return grade == Grade::SSR ? Grade::SR : grade; }
Gacha::VarezazGrade Gacha::GachaUtil::ConvertVarezazGrade(int32_t index) {
  return index >= 1 && index <= 4 ? static_cast<VarezazGrade>(5 - index) : VarezazGrade::C;
}

void GachaCamera::Awake() {
  pivot_ = &GameObject::Create("Pivot", &Object());
  interest_ = &GameObject::Create("Interest", pivot_.get());
  Eye = &GameObject::Create("GachaCam", interest_.get()).AddComponent<engine::Camera>();
  Eye->Object().LocalPosition = {0, 0, kSize};
  Eye->Object().LocalRotation = Quaternion::Euler(0, 180, 0);
  Eye->Order = 1;
  Eye->Clears = engine::Camera::Clearing::Depth;
  Eye->Near = .1f, Eye->Far = 100;
  SetCullingMask(1u << engine::LayerOf(Gacha::kLayer));
  for (const auto& child : Object().Children())
    if (const auto view = child->GetComponent<GachaView>(); view && !viewByName_.Find(child->Name)) viewByName_[child->Name] = *view;
}

Vector4 GachaCamera::Get(Piece piece) const {
  const Quaternion turn = pivot_->LocalRotation;
  switch (piece) {
    case Position:
      return ToFour(pivot_->LocalPosition);
    case Rotation:
      return {turn.x, turn.y, turn.z, turn.w};
    case Distance:
      return {Eye->Object().LocalPosition.z};
    case Interest:
      return ToFour(interest_->LocalPosition);
    default:
      return {Eye->Degrees};
  }
}
void GachaCamera::Put(Piece piece, Vector4 value) {
  switch (piece) {
    case Position:
      pivot_->LocalPosition = ToThree(value);
      break;
    case Rotation:
      pivot_->LocalRotation = {value.x, value.y, value.z, value.w};
      break;
    case Distance:
      Eye->Object().LocalPosition.z = value.x;
      break;
    case Interest:
      interest_->LocalPosition = ToThree(value);
      break;
    default:
      Eye->Degrees = value.x;
  }
}

void GachaCamera::UpdateView(const Str& name, float seconds) {
  const View* view = viewByName_.Find(name);
  if (!view) return engine::Log::Error(Format("could not find view. viewname : {0}", name));
  const Quaternion turn = TurnOf(view->rot);
  const Vector4 goals[kPieces] = {
      ToFour(view->pos), {turn.x, turn.y, turn.z, turn.w}, {view->distance}, ToFour(view->interest), {view->fov}};
  for (int piece = 0; piece < kPieces; ++piece) {
    if (seconds > 0)
      ways_[piece] = {Get(static_cast<Piece>(piece)), goals[piece], seconds, 0, true};
    else
      Put(static_cast<Piece>(piece), goals[piece]);
  }
}
GachaCamera::View GachaCamera::GetView() const {
  return {pivot_->LocalPosition, AnglesOf(pivot_->LocalRotation), interest_->LocalPosition, Eye->Object().LocalPosition.z, Eye->Degrees};
}

void GachaCamera::Update() {
  for (int piece = 0; piece < kPieces; ++piece) {
    Way& way = ways_[piece];
    if (!way.IsActive) continue;
    way.Elapsed += engine::Time::deltaTime();
    const float share = std::min(way.Elapsed / way.Seconds, 1.f);
    way.IsActive = share < 1;
    const Vector4 &a = way.From, &b = way.To;
    if (piece == Rotation) {
      const Quaternion turn = engine::Between(Quaternion{a.x, a.y, a.z, a.w}, Quaternion{b.x, b.y, b.z, b.w}, share);
      Put(Rotation, {turn.x, turn.y, turn.z, turn.w});
    } else {
      const auto mix = [share](float from, float to) { return from + (to - from) * share; };
      Put(static_cast<Piece>(piece), {mix(a.x, b.x), mix(a.y, b.y), mix(a.z, b.z), 0});
    }
  }
}

float GachaCamera::Narrowness() {
  const engine::Vector2 window = engine::Screen::Size();
  return std::max(1.f, kWide / (window.x / window.y));
}
void GachaCamera::ApplyAspect() {
  Eye->FlatSize = Narrowness() * kSize;
  if (!Eye->IsFlat) Eye->Object().LocalPosition = {0, 0, Eye->FlatSize};
}
Vector3 GachaCamera::ScreenPoint(Vector3 world) const {
  const engine::Vector2 point = Eye->ToUi(world);
  return {point.x, point.y, 0};
}

void GachaEffects::Reserve() {
  for (const auto& child : Object().Children())
    if (const auto effect = child->GetComponent<GachaEffect>()) EffectSystem::Reserve(effect->preset, 100);
}
void GachaEffects::Play(const Str& name, Vector3 place, int32_t number) {
  for (const auto& child : Object().Children()) {
    const auto known = child->Name == name ? child->GetComponent<GachaEffect>() : nullptr;
    if (!known) continue;
    const auto effect =
        EffectSystem::Create(known->preset, {.Position = place + child->LocalPosition, .Scale = child->LocalScale, .Layer = child->Layer});
    if (effect) live_.push_back({name, number, effect});
    return;
  }
}
void GachaEffects::Return(std::string_view names, int32_t number) {
  std::erase_if(live_, [&](const Live& each) {
    if (!each.Name.view().starts_with(names) || (number >= 0 && each.Number != number)) return false;
    EffectSystem::Return(each.Effect, true);
    return true;
  });
}
Ptr<GameObject> GachaEffects::Playing(std::string_view names) const {
  for (size_t i = live_.size(); i-- > 0;)
    if (live_[i].Name.view().starts_with(names) && live_[i].Effect->IsPlaying()) return live_[i].Effect->go.get();
  return nullptr;
}
