#include "frontend/effects/EffectEvent.h"

#include <algorithm>

#include "data/IES/IESClass.h"
#include "engine/Curves.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Figures/Animator.h"
#include "engine/Wait.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/shell/Shared.h"

using EffectSystem::EffectInstance, engine::GameObject, engine::Live, engine::Wait;

void EffectEvent::Add(const Ref<EffectInstance>& effect, const EffectInfo& info, bool is2D, float late) {
  effect->immediateStop = info.immediateStop, effect->handle = info.handle;
  Shown& shown = shown_.emplace_back(effect, is2D);
  for (engine::Animator* animator : effect->go->GetComponentsBelow<engine::Animator>()) {
    animator->StepsItself = false;
    animator->Step(late);
    shown.Animators.push_back(animator);
  }
}

// Once actors and cameras have moved.
EffectEvent::EffectEvent() { StepOrder = 20; }

void EffectEvent::Create(const EffectInfo& info, float late, int32_t layer) {
  if (!actor_) actor_ = Object().GetComponent<Actor>();
  if (!actor_ || !actor_->IsShowEffect()) return;
  const auto node = info.attachNode.empty() ? nullptr : actor_->ModelTransform(info.attachNode);
  const bool is2D = info.is2D && actor_->Is2D();
  const auto effect = EffectSystem::Create(info.effectName, {.Position = info.position,
                                                             .Rotation = info.rotation,
                                                             .Scale = info.scale,
                                                             .Target = node ? node : Ptr<GameObject>(&actor_->Object()),
                                                             .IsAttached = info.isAttached,
                                                             .Is2D = is2D,
                                                             .Layer = layer});
  if (effect) Add(effect, info, is2D, late);
}

Ref<EffectInstance> EffectEvent::CreateNonActorEffect(const EffectInfo& info, Ptr<GameObject> parent, float lifeTime) {
  const auto effect = EffectSystem::Create(info.effectName, {.Target = parent, .IsAttached = info.isAttached, .Layer = 30});
  if (!effect) return {};
  GameObject& go = *effect->go;
  go.Position(info.position), go.Rotation(TurnOf(info.rotation));
  go.LocalScale = info.scale;
  effect->lifeManager->duration = lifeTime;
  Add(effect, info, false, 0);
  return effect;
}

bool EffectEvent::Delete(const IES::IESClass& event) {
  const Str handle = event.GetStringOrDefault("EventHandle");
  if (OVK::Shared::IsNone(handle)) return false;
  const auto found =
      std::find_if(shown_.begin(), shown_.end(), [&](const Shown& shown) { return shown.Effect->go && shown.Effect->handle == handle; });
  if (found == shown_.end()) return false;
  const auto effect = found->Effect;
  shown_.erase(found);
  EffectSystem::Return(effect, true);
  return true;
}

void EffectEvent::OnUpdate(float seconds) {
  for (const Shown& shown : shown_)
    if (shown.Effect->IsPlaying())
      for (const auto& animator : shown.Animators)
        if (animator) animator->Step(seconds);
}

void EffectEvent::Clear() {
  for (const Shown& shown : std::exchange(shown_, {})) EffectSystem::Return(shown.Effect, shown.Effect->immediateStop);
}
void EffectEvent::Clear(bool immediateStop) {
  for (const Shown& shown : std::exchange(shown_, {})) EffectSystem::Return(shown.Effect, immediateStop);
}

void EffectEvent::Update() {
  std::erase_if(shown_, [](const Shown& shown) {
    if (shown.Effect->go && shown.Effect->go->Active()) return false;
    EffectSystem::Return(shown.Effect);
    return true;
  });
}
// Effects of a flat actor are drawn where he is.
void EffectEvent::LateUpdate() {
  for (const Shown& shown : shown_)
    if (shown.Is2D && actor_ && shown.Effect->IsPlaying())
      actor_->ApplyShaderProperties(shown.Effect->go->GetComponentsBelow<engine::Renderer>());
}

namespace {

EffectInfo InfoOf(const DummyEffectEvent::Given& given) {
  EffectInfo info;
  info.effectName = given.effectName, info.isAttached = given.isAttach;
  info.position = given.position, info.rotation = given.rotation, info.scale = {given.scale, given.scale, given.scale};
  return info;
}

base::Routine<Wait> CreateDummyKv7Effect(Live<DummyEffectEvent> dummy, DummyEffectEvent::Given given) {
  EffectSystem::Reserve(given.effectName);
  auto wait = Wait::While([name = given.effectName] {
    const LoadState state = EffectSystem::StateOf(name);
    return state == LoadState::Waiting || state == LoadState::Loading;
  });
  co_yield wait;
  if (!dummy) co_return;
  const auto effects = dummy->Object().GetComponent<EffectEvent>();
  if (effects) effects->CreateNonActorEffect(InfoOf(given), given.parent.get(), given.lifeTime);
}

}  // namespace

void DummyEffectEvent::CreateKv7Effect(const Given& given) { StartRoutine(CreateDummyKv7Effect(this, given)); }
void DummyEffectEvent::RemoveAllDummyEffect() {
  if (const auto effects = Object().GetComponent<EffectEvent>()) effects->Clear();
}
