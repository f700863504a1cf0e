#include "frontend/effects/EffectSystem.h"

#include "engine/Curves.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Figures/Animator.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/shell/Shared.h"
#include "frontend/sound/EffectSound.h"

using engine::Animator, engine::GameObject, engine::Live, engine::Quaternion, engine::Renderer, engine::Vector3, OVK::Shared::IsNone;

namespace EffectSystem {
namespace {

constexpr float kKept = 30;  // seconds that nobody needs it

// An effect that was made, and its last user.
struct Pooled : Counted {
  Live<GameObject> Go;
  Live<ovkEffect::EffectSound> Sound;
  std::vector<Live<GameObject>> Parts;  // it and all below it
  std::vector<Live<Animator>> Animators;
  std::vector<Live<Renderer>> Renderers;
  Ref<EffectInstance> User;
  bool Is2D = false, HasOwnRotation = false;
  Quaternion Rotation;
  float Idle = 0;

  bool IsFree() const { return User->reusable && Go && !Go->IsActiveInTree(); }
};

struct Taken final : EffectInstance {
  Pooled* From = nullptr;  // lives as long as `go`
};

// All effects hang below it, but for those that go along with something.
class Effects final : public engine::Component {
 public:
  Loads Presets{engine::AssetKind::Object, "[Effect][NotFound] {0}", "effect"};
  OrderedMap<Str, std::vector<Ref<Pooled>>> All;

  static Effects& Get() {
    static Live<Effects> effects;
    if (!effects) {
      GameObject& root = GameObject::Create("Effects");
      root.SurvivesSceneChange = true;
      effects = &root.AddComponent<Effects>();
    }
    return *effects;
  }

  void Clear() {
    for (auto& [name, group] : All) {
      const auto ends = std::exchange(group, {});
      for (const auto& effect : ends)
        if (effect->Go) effect->Go->Destroy();
    }
  }

 private:
  void OnDestroy() override { Clear(); }
  void Update() override {
    Presets.Step();
    for (auto& [name, group] : All)
      std::erase_if(group, [](const Ref<Pooled>& effect) {
        if (!effect->Go) return true;
        if (!effect->IsFree() || (effect->Idle += engine::Time::deltaTime()) <= kKept) return false;
        effect->Go->Destroy();
        return true;
      });
  }
  void LateUpdate() override {
    for (auto& [name, group] : All)
      for (const auto& effect : group)
        if (effect->HasOwnRotation && effect->Go && effect->Go->IsActiveInTree()) effect->Go->Rotation(effect->Rotation);
  }
};

void AddAll(std::vector<Live<GameObject>>& all, GameObject& object) {
  all.push_back(&object);
  for (const auto& child : object.Children()) AddAll(all, *child);
}

Ref<Pooled> Make(Effects& effects, const engine::Asset& preset, bool is2D) {
  const auto made = Ref<Pooled>::New();
  GameObject& go = preset.MakeIn(effects.Object());
  made->Go = &go, made->Is2D = is2D;
  go.AddComponent<EffectLifeManager>();
  made->Sound = &go.AddComponent<ovkEffect::EffectSound>();
  AddAll(made->Parts, go);
  for (Animator* animator : go.GetComponentsBelow<Animator>()) made->Animators.push_back(animator);
  for (Renderer* renderer : go.GetComponentsBelow<Renderer>()) made->Renderers.push_back(renderer);
  return made;
}

}  // namespace

Ref<EffectInstance> Create(const Str& name, const Placed& place) {
  if (IsNone(name)) return {};
  Effects& effects = Effects::Get();
  const Ref<engine::Asset> preset = effects.Presets.Get(name).Asset;
  if (!preset) return {};

  auto& group = effects.All[name];
  const auto taken = Ref<Taken>::New();
  Ref<Pooled> effect;
  for (const auto& idle : group) {
    if (!idle->IsFree() || idle->Go->Active() || idle->Is2D != place.Is2D) continue;
    effect = idle;
    effect->User->go = {}, effect->User->lifeManager = {};
    // Where it ended may be hidden by now, or move.
    effect->Go->Parent(&effects.Object());
    break;
  }
  if (!effect) group.push_back(effect = Make(effects, *preset, place.Is2D));
  effect->User = taken, effect->Idle = 0;
  taken->From = effect.get(), taken->go = effect->Go;

  for (const auto& part : effect->Parts)
    if (part) part->Layer = place.Layer;
  AttachToTarget(*taken, place);
  effect->Go->Active(true);
  if (effect->Sound) effect->Sound->effectName = name;
  taken->lifeManager = effect->Go->GetComponent<EffectLifeManager>();
  taken->lifeManager->duration = 0;
  for (const auto& animator : effect->Animators) {
    if (!animator) continue;
    animator->Enabled(true), animator->StepsItself = true;
    // The last one has seen it to its end.
    if (const auto state = animator->State()) animator->Play(state->Name), animator->Step(0);
  }
  for (const auto& renderer : effect->Renderers) {
    if (!renderer) continue;
    renderer->Own.Remove(engine::Looks::Flat);  // of the last one's figure
    for (const auto& material : renderer->Materials) material->Keyword(engine::Looks::IsFlat, place.Is2D);
  }
  return taken;
}

void AttachToTarget(EffectInstance& effect, const Placed& place) {
  if (!effect.go) return;
  GameObject& go = *effect.go;
  const Quaternion turn = TurnOf(place.Rotation);
  Pooled& pooled = *static_cast<Taken&>(effect).From;
  pooled.HasOwnRotation = place.HasOwnRotation, pooled.Rotation = turn;
  if (!place.Target) {
    go.Position(place.Position), go.Rotation(turn);
  } else {
    go.Parent(place.Target, false);
    go.LocalPosition = place.Position;
    place.HasOwnRotation ? go.Rotation(turn) : static_cast<void>(go.LocalRotation = turn);
  }
  go.LocalScale = place.Scale;
  if (place.Target && !place.IsAttached) go.Parent(&Effects::Get().Object());
}

void Return(const Ref<EffectInstance>& effect, bool immediate) {
  if (!effect || !effect->go) return;
  GameObject& go = *effect->go;
  if (!go.IsActiveInTree()) go.Active(false);
  go.Parent(&Effects::Get().Object());
  if (effect->lifeManager) effect->lifeManager->Stop(immediate);
  effect->reusable = true, effect->go = {}, effect->lifeManager = {};
}

void Reserve(const Str& name, int32_t priority) {
  if (!IsNone(name)) Effects::Get().Presets.Reserve(name, priority);
}
bool IsReserveLoading() { return Effects::Get().Presets.IsReserveLoading(); }
LoadState StateOf(const Str& name) {
  if (IsNone(name)) return LoadState::NotFound;
  const auto preset = Effects::Get().Presets.Find(name);
  return preset ? preset->State : LoadState::Nothing;
}
void Clear(int32_t priority) {
  Effects& effects = Effects::Get();
  effects.Clear();
  effects.Presets.Clear(priority);
}

}  // namespace EffectSystem
