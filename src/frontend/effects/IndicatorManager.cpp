#include "frontend/effects/IndicatorManager.h"

#include <algorithm>

#include "client/World/FieldObject.h"
#include "engine/Curves.h"
#include "engine/Figures/Shadows.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/field/Agent.h"
#include "frontend/shell/Shared.h"

using namespace engine;

namespace IndicatorManager {
namespace {

constexpr int32_t kLayer = 10, kMovieLayer = 30;
constexpr Color kEnemy{1, .78f, .2f, 1}, kOther{1, 1, 1, 1};  // red is what the ground shows before a blow

// A ring that closes around the place where the player goes.
struct GroundRing final : Component {
  static constexpr float kSeconds = .45f, kWide = .9f, kClosed = .25f;
  Live<GroundMark> Mark;
  float Age = 0;

  void OnEnable() override {
    Age = 0;
    Show();
  }
  void Update() override {
    Age += Time::deltaTime();
    Show();
  }
  void Show() {
    const float share = std::min(Age / kSeconds, 1.f), left = 1 - share;
    Mark->Size = kClosed + (kWide - kClosed) * left * left;
    Mark->Color = {.55f, 1, .75f, std::min(4 * left, 1.f)};
  }
};

// The ring under the target that the player has chosen. It stays with the last one while it's off.
struct Target final : Component {
  Live<GroundMark> Mark;
  Live<AutoDeactivate> End;
  Live<Agent> On;

  Target() { StepOrder = 20; }
  void LateUpdate() override {
    Object().Rotation({});
    if (On && (!On->Info || !On->Info->IsAlive())) TurnOff(false);
  }
  void Release() {
    if (On && On->actor) On->actor->DecolorizeTargetIndicator();
    On = {};
  }
};

Live<GameObject> ground;
Live<Target> target;

void ShowGround(Vector3 place, int32_t layer) {
  if (!ground) {
    ground = &GameObject::Create("Indicator_Ground");
    ground->Active(false);
    auto& mark = ground->AddComponent<GroundMark>();
    mark.Stamp = "target", mark.Light = .5f, mark.Reach = 1;
    ground->AddComponent<GroundRing>().Mark = &mark;
    ground->AddComponent<AutoDeactivate>().duration = GroundRing::kSeconds;
  }
  ground->Active(false);
  ground->Position(place);
  OVK::Shared::SetLayer(*ground, layer);
  ground->Active(true);
}

}  // namespace

void UpdateGroundIndicator(Vector3 place) { ShowGround(place, kLayer); }
void UpdateGroundIndicatorOnMovie(Vector3 place) { ShowGround(place, kMovieLayer); }

void UpdateTargetIndicator(Agent& agent) {
  if (!agent.Info || !agent.Info->IsAlive()) return TurnOff(false);
  const auto relation = agent.Info->RelationWithPlayer();
  if (relation == GameCommon::Relation::Self) return;
  if (!target) {
    GameObject& ring = GameObject::Create("Indicator_Target");
    target = &ring.AddComponent<Target>();
    target->Mark = &ring.AddComponent<GroundMark>();
    target->End = &ring.AddComponent<AutoDeactivate>();
    target->Mark->Stamp = "target", target->Mark->Reach = 5;
  }
  const bool isEnemy = relation == GameCommon::Relation::Enemy;
  target->Mark->Color = isEnemy ? kEnemy : kOther;
  target->End->Enabled(false);
  if (target->On.get() != &agent) target->Release();
  target->On = &agent;
  GameObject& ring = target->Object();
  ring.Parent(&agent.Object(), false);
  ring.LocalPosition = {}, ring.LocalScale = {1, 1, 1};
  ring.Active(true);
  if (!agent.actor) return;
  ring.Layer = agent.actor->Object().Layer;
  target->Mark->Size = 1.5f * agent.actor->shadowSize;
  if (isEnemy) agent.actor->ColorizeTargetIndicator();
}

void TurnOff(bool immediate) {
  if (!target) return;
  target->Release();
  if (immediate) return target->Object().Active(false);
  target->End->duration = .3f;
  target->End->Enabled(true);
  target->End->ResetTime();
}

}  // namespace IndicatorManager
