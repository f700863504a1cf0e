#include "frontend/lobby/HeroRoom.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Light.h"
#include "engine/Figures/Figure.h"
#include "engine/Ui/Touch.h"
#include "frontend/actors/Actor.h"
#include "frontend/actors/Heroes.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "services/WebGameService/StoredCharacter.h"

using namespace engine;

namespace {

constexpr size_t kInRow = 5;
constexpr float kApart = 1.25f, kHeight = 1.8f;

// What makes them feel at home.
constexpr struct {
  const char* Model;
  Vector3 Place;
} kThings[] = {{"hero_room", {}},
               {"rug", {-1.3f, 0, .3f}},
               {"rug", {1.3f, 0, .3f}},
               {"shelf", {-3.1f, 0, -1.7f}},
               {"lamp", {-4.4f, 0, -1.5f}},
               {"pot_plant", {-1.9f, 0, -1.6f}},
               {"window", {-.6f, 1.1f, -1.97f}},
               {"window", {1.2f, 1.1f, -1.97f}},
               {"weapon_stand", {2.9f, 0, -1.5f}},
               {"armor_stand", {4.3f, 0, -1.5f}}};

const Surroundings kIndoors{.ToSun = {-.35f, .75f, .55f},
                            .Sun = {1.05f, .92f, .72f},
                            .FromAbove = {.5f, .47f, .5f},
                            .FromBelow = {.36f, .29f, .25f},
                            .Sky = {.16f, .13f, .14f}};

}  // namespace

void HeroRoom::Awake() {
  for (const auto& [model, place] : kThings) {
    GameObject& thing = GameObject::Create(model, &Object());
    thing.LocalPosition = place;
    PutModel(thing, model);
  }
  GameObject& floor = GameObject::Create("Floor", &Object());
  floor.Layer = kGroundLayer;
  BoxCollider& ground = floor.AddComponent<BoxCollider>();
  ground.Size = {20, 1, 12}, ground.Center = {0, -.5f, 0};

  Camera& camera = GameObject::Create("RoomCamera", &Object()).AddComponent<Camera>();
  camera.IsMain = camera.IsFlat = true;
  camera.FlatSize = 2.1f;
  camera.Background = kIndoors.Sky;
  Tilt(false);
}

void HeroRoom::Tilt(bool isTilted) {
  const auto camera = Object().Find("RoomCamera");
  const Quaternion turn = Quaternion::Euler(isTilted ? 32 : 14, 180, 0);
  camera->Rotation(turn);
  camera->Position(Object().Position() + Vector3{0, 1.1f, 0} + turn * Vector3{0, 0, -12});
}

void HeroRoom::OnEnable() { Surroundings::Now = kIndoors; }

void HeroRoom::Put(const Hero& hero) {
  Remove(hero.Slot);
  GameObject& object = GameObject::Create(Format("{0}", hero.Slot), &Object());
  CapsuleCollider& touched = object.AddComponent<CapsuleCollider>();
  touched.Height = kHeight, touched.Center = {0, kHeight / 2, 0};
  Actor& actor = object.AddComponent<Actor>();
  actor.isInBarrack = true;
  actor.applyLightMap = false;
  actor.buildCallbacks.onControllerBuildFinish.SubscribeForever([](Actor& built) { built.PlayAnimation("stand"); });
  actor.buildCallbacks.onBuildFinish.SubscribeForever([](Actor& built) {
    ReusableActorQueue::GetShadow(built);
    built.Is2D(false);
    built.ResetFaceLook();
  });
  if (!BuildHero(actor, hero)) return object.Destroy();
  figures_[hero.Slot] = &object;
  Arrange();
}

void HeroRoom::Remove(int32_t slot) {
  const auto* figure = figures_.Find(slot);
  if (!figure) return;
  if (*figure) (*figure)->Destroy();
  figures_.Remove(slot);
  Arrange();
}

Ptr<Actor> HeroRoom::Find(int32_t slot) const {
  const auto* figure = figures_.Find(slot);
  return figure && *figure ? (*figure)->GetComponent<Actor>() : nullptr;
}

bool HeroRoom::IsLoading() const {
  return std::ranges::any_of(figures_, [this](const auto& each) { return Find(each.first)->IsInLoadingOperation(); });
}

void HeroRoom::Select(int32_t slot) {
  selected_ = slot;
  Arrange();
}

// Those of the second row look through the gaps of the first one.
void HeroRoom::Arrange() {
  size_t number = 0;
  for (const auto& [slot, figure] : figures_) {
    const size_t row = number / kInRow, inRow = std::min(kInRow, figures_.size() - row * kInRow);
    const float right = (static_cast<float>(number % kInRow) - static_cast<float>(inRow - 1) / 2 + (row % 2 ? .5f : 0)) * kApart;
    if (figure) figure->LocalPosition = {-right, 0, (slot == selected_ ? .8f : .2f) - static_cast<float>(row) * 1.2f};
    ++number;
  }
}

void HeroRoom::Update() {
  for (const auto& [slot, figure] : figures_)
    if (const auto actor = Find(slot); actor && !actor->IsInLoadingOperation()) actor->Update_Animation(Time::deltaTime());
  for (const Touch& touch : Touches::All()) {
    // One that has closed a popup belongs to nobody by now, but it began there.
    if (touch.Phase == Touch::Is::New) isOnRoom_ = !touch.Began && !touch.Over();
    if (touch.Phase == Touch::Is::Ended && !touch.IsMoved && std::exchange(isOnRoom_, false)) return Touched(touch.Place);
  }
}

void HeroRoom::Touched(Vector2 place) {
  const auto camera = Camera::Find("RoomCamera");
  const Hit hit = camera ? Cast(camera->RayAt(place), camera->Far) : Hit();
  for (const auto& [slot, figure] : figures_)
    if (hit && figure.get() == &hit.What->Object()) return OnTouched(slot);
}
