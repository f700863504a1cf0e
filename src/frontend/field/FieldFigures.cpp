/*
 * Mirrors the client's field objects as figures with name plates. Each frame Update shows every
 * object that has an ActionFSM and destroys the figures whose handle has left the list, while Show
 * copies place, direction and state onto the figure. LateUpdate then moves the camera and lays the
 * plates over the heads. Damage packets arrive between the constructor, which registers the
 * handler, and OnDestroy, which removes it. All of them find figures through one map by handle.
 */
#include "frontend/field/FieldFigures.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "client/World/FieldObject.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Grounds.h"
#include "engine/Drawing/Particles.h"
#include "engine/Figures/Figure.h"
#include "engine/Sound/Mixer.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Touch.h"
#include "frontend/actors/GlowImageEffectBuffer.h"
#include "frontend/assets/ZoneGround.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Enums.h"
#include "wire/Packet/SetHandler.h"

using namespace engine;

// The name, and below it how much life is left.
struct FieldFigures::Plate : Component {
  Live<Label> Name;
  Live<Bar> Life;

  void Awake() override {
    // The null pointer only carries the widget's type, from which T is deduced.
    const auto add = [&]<class T>(T*, Str name, Vector2 size, float y, int32_t depth) -> T& {
      GameObject& object = GameObject::Create(name, &Object());
      object.LocalPosition.y = y;
      T& widget = object.AddComponent<T>();
      widget.Size(size), widget.Depth = depth;
      return widget;
    };
    Name = &add(static_cast<Label*>(nullptr), "Name", {200, 20}, 8, 2);
    Name->FontSize = 15, Name->Align = Side::Middle, Name->IsOutlined = true;
    auto& back = add(static_cast<Sprite*>(nullptr), "Back", {64, 8}, -6, 0);
    back.Name = "white", back.Tint = {.05f, .05f, .08f, .8f};
    // Two units smaller on each side than the back, which shows as a dark rim.
    Life = &add(static_cast<Bar*>(nullptr), "Life", {60, 4}, -6, 1);
    Life->Name = "white";
  }
};

namespace {

constexpr Vector3 kView{38, 135, 0};
// Distances along the camera's view, negative because it stands behind the hero. The furthest is
// thus the lower bound.
constexpr float kNearest = -8, kFurthest = -22, kLift = .5f;

// Monsters go by their bare class name, other non-players get "npc_" before it, and players one of
// two fixed outfits by gender.
Str LookOf(const ClientLib::FieldObject& fo) {
  if (!fo.IsPlayer()) return fo.GetStringOrDefault("Type") == "Monster" ? fo.ClassName() : Format("npc_{0}", fo.ClassName());
  const bool isWoman = fo.Gender == 2;
  return Format("warrior_{0}+face+{1}+sword@HoldR+shield_round@HoldL", isWoman ? "f" : "m", isWoman ? "hair_ponytail" : "hair_short");
}

const char* StateOf(const ClientLib::FieldObject& fo) {
  using enum GameCommon::ACTIONFSMSTATE;
  // Being dead outweighs whatever action is still set.
  if (!fo.IsAlive()) return "dead";
  switch (fo.CurrentAction()) {
    case DEAD:
      return "dead";
    case MOVE:
    case QUICKMOVE:
      return "run";
    case STUN:
      return "stun";
    case FREEZE:
    case FLINCH:
      return "hit";
    case KNOCKBACK:
    case ATTACHED:
      return "thrown";
    case JUMP:
      return "ajump";
    case BORN:
      return "born";
    default:
      // The stance depends on whether an attack instance is still held.
      return fo.CurrentAttackInstance ? "astd" : "std";
  }
}

}  // namespace

FieldFigures& FieldFigures::Make(ClientLib::Client& client) {
  GameObject& field = GameObject::Create("Field");
  Camera& camera = GameObject::Create("MainCam", &field).AddComponent<Camera>();
  camera.IsMain = true;
  camera.Degrees = 30, camera.Near = 1, camera.Far = 150;
  // The ground is built from the client's NavInfo, which must be there by now.
  camera.Background = PutGround(field, "meadow", TrianglesOf(*client.NavInfo), kView.y);
  GameObject::Create("Glow", &camera.Object()).AddComponent<GlowImageEffectBuffer>();
  return field.AddComponent<FieldFigures>(client);
}
// Only a reference is kept, so the client must outlive this object, whose OnDestroy still uses it.
FieldFigures::FieldFigures(ClientLib::Client& client) : client_(client) {
  StepOrder = 20;  // once the figures have moved
  plates_ = &GameObject::Create("Plates", &Root::Window());
  plates_->AddComponent<Panel>().Depth = -1000;  // below all screens
  client_.AddPacketHandler(*this);
}
void FieldFigures::OnDestroy() {
  client_.RemovePacketHandler(*this);
  // The plates hang below the UI window, not below this object, so they have to be destroyed
  // separately.
  if (plates_) plates_->Destroy();
}

Ptr<Figure> FieldFigures::Find(int32_t handle) const {
  const Shown* shown = all_.Find(handle);
  return shown ? shown->Figure.get() : nullptr;
}

void FieldFigures::Update() {
  const auto& objects = client_.GetFieldObjectList();
  for (const auto& [handle, fo] : objects)
    if (fo->ActionFSM) Show(*fo, all_[handle]);
  // Handles are collected first, since removing entries would disturb the loop over the map.
  std::vector<int32_t> gone;
  for (const auto& [handle, shown] : all_)
    if (!objects.Find(handle)) gone.push_back(handle);
  for (const int32_t handle : gone) {
    const Shown shown = all_.at(handle);
    if (shown.Figure) shown.Figure->Object().Destroy();
    if (shown.Name) shown.Name->Object().Destroy();
    all_.Remove(handle);
  }
}

void FieldFigures::Show(const ClientLib::FieldObject& fo, Shown& shown) {
  if (!shown.Figure) {
    shown.Figure = &Figure::Make(Object(), LookOf(fo));
    shown.Figure->Object().Name = fo.Name;
    shown.Figure->Moves().StepsItself = true;
    shown.Name = &GameObject::Create(Format("Plate {0}", fo.Name), plates_.get()).AddComponent<Plate>();
    shown.Name->Name->Text = fo.Name;
  }
  GameObject& object = shown.Figure->Object();
  // The client's flat X and Y become x and z here.
  Vector3 place{static_cast<float>(fo.Position().X), 0, static_cast<float>(fo.Position().Y)};
  // The ray starts at 100 and reaches down to -100. Where it meets no ground the figure stands at
  // height 0.
  if (const Hit ground = CastDown(place + Vector3{0, 100, 0}, 200)) place.y = ground.Point.y;
  object.Position(place);
  // A zero direction keeps the last rotation. (0, 1) gives 0 degrees and (1, 0) gives 90.
  const Util::Vec2 ahead = fo.LookDir();
  if (ahead.X != 0 || ahead.Y != 0)
    object.Rotation(Quaternion::Euler(0, static_cast<float>(std::atan2(ahead.X, ahead.Y) * 57.29577951), 0));

  Animator& moves = shown.Figure->Moves();
  const bool attacks = fo.IsAlive() && fo.IsInAttack();
  if (!attacks) {
    // Forgotten between attacks, so the next one starts afresh even if its instance lies at the
    // same address.
    shown.Attack = nullptr;
    moves.PlayOn(Sym(StateOf(fo)));
  } else if (const void* attack = fo.CurrentAttackInstance.get(); attack != shown.Attack || moves.HasEnded(Sym("atk"))) {
    // Reached when the attack is a new one, or when the same one still lasts after its clip has
    // ended and has to play again.
    shown.Attack = attack;
    moves.Play(Sym("atk"));
  }
}

void FieldFigures::OnPacketReceive(const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE& blow) {
  const auto victim = Find(blow.mainTargetHandle);
  // Hit types are bits, and any one of these is enough for no burst and no sound.
  constexpr int32_t kNoBlow = static_cast<int32_t>(GameCommon::HitType::HEAL) | static_cast<int32_t>(GameCommon::HitType::MPHEAL) |
                              static_cast<int32_t>(GameCommon::HitType::MISS) | static_cast<int32_t>(GameCommon::HitType::DODGE);
  if (!victim || blow.hitType & kNoBlow) return;
  const Vector3 place = victim->Object().Position() + Vector3{0, .7f, 0};
  GameObject& burst = GameObject::Create("Hit", &Object());
  burst.Position(place);
  auto& particles = burst.AddComponent<Particles>();
  // The burst's object goes by itself once done, so nothing here keeps it.
  particles.Name("hit"), particles.RemovesObject = true;
  Mixer::Play({.Path = "event:/se/hit", .Near = 5, .Far = 40}, {.Place = place});
}

void FieldFigures::LateUpdate() {
  // The camera moves first, because the plates are placed by what it sees.
  if (const auto hero = client_.Player ? Find(client_.Player->Handle) : nullptr) Follow(hero->Object());
  const auto camera = Camera::Main();
  for (const auto& [handle, shown] : all_) {
    const auto fo = client_.GetFieldObject(handle);
    if (!shown.Name || !shown.Figure || !fo) continue;
    // A figure without that bone has its plate measured from its own position.
    const auto head = shown.Figure->Bone("Bip01 Head");
    const Vector3 place = (head ? head->Position() : shown.Figure->Object().Position()) + Vector3{0, .9f, 0};
    GameObject& plate = shown.Name->Object();
    plate.Active(camera && camera->Sees(place) && fo->IsAlive());
    if (!plate.Active()) continue;
    const Vector2 at = camera->ToUi(place);
    // Whole units keep the text from landing between them.
    plate.LocalPosition = {std::round(at.x), std::round(at.y), 0};
    // 50 of 200 fills a quarter. Without a maximum the bar is full, which also avoids dividing by
    // zero.
    shown.Name->Life->Fill = fo->MaxHP() > 0 ? std::clamp(fo->HP() / fo->MaxHP(), 0.f, 1.f) : 1;
    shown.Name->Life->Tint = fo->IsPlayer() ? Color{.35f, .85f, .35f, 1} : Color{.9f, .25f, .2f, 1};
  }
}

void FieldFigures::Follow(const GameObject& hero) {
  const auto camera = Object().Find("MainCam");
  if (!camera) return;
  // One step of the wheel moves the camera 1.5 units, from -19 to -17.5 for example, and the
  // result is kept for the next frame.
  zoom_ = std::clamp(zoom_ + Touches::Wheel() * 1.5f, kFurthest, kNearest);
  const Quaternion view = Quaternion::Euler(kView.x, kView.y, kView.z);
  camera->Rotation(view);
  // The offset is turned with the view, so the hero stays in the picture's middle at any zoom.
  camera->Position(hero.Position() + view * Vector3{0, kLift, zoom_});
  // Sounds are heard from the hero's place, not the camera's.
  Mixer::Listen(0, hero);
}
