#include "frontend/effects/EffectLife.h"

#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Particles.h"
#include "engine/Figures/Animator.h"
#include "frontend/effects/DeadParts.h"

using namespace engine;

EffectLifeManager::EffectLifeManager() = default;

void EffectLifeManager::Gather() {
  isGathered_ = true;
  const auto gather = [this]<class T>(std::vector<Live<T>>& into) {
    for (T* each : Object().GetComponentsBelow<T>())
      if (each->Object().IsActiveInTree() && each->Enabled()) into.push_back(each);
  };
  gather(particles_), gather(animators_), gather(trails_), gather(meshes_);
  pieces_ = Object().GetComponent<DeadPartsEffect>();
}

void EffectLifeManager::OnEnable() {
  if (!isGathered_) Gather();
  for (const auto& trail : trails_)
    if (trail) trail->Clear();
  for (const auto& mesh : meshes_)
    if (mesh) mesh->Enabled(true);
  age_ = 0, fades_ = false;
}
void EffectLifeManager::OnDisable() {
  for (size_t i = 0; i < loops_.size(); ++i)
    if (particles_[i]) particles_[i]->Loops(loops_[i]);
  loops_.clear();
}

void EffectLifeManager::Stop(bool immediate) {
  if (pieces_) return;
  if (immediate) return Object().Active(false);
  fades_ = true;
}
void EffectLifeManager::SetParticleLooping(bool active) {
  const bool isFirst = loops_.empty();
  for (const auto& particles : particles_) {
    if (isFirst) loops_.push_back(particles && particles->Loops());
    if (particles) particles->Loops(active);
  }
}

void EffectLifeManager::Update() {
  age_ += Time::deltaTime();
  const bool stops = fades_ || (duration > 0 && age_ >= duration);
  fades_ = false;
  bool isAlive = pieces_ && pieces_->IsPlaying();
  for (const auto& particles : particles_) {
    if (!particles || !particles->IsActive() || !particles->IsPlaying()) continue;
    isAlive = true;
    if (stops && particles->Loops() && particles->IsEmitting()) particles->Stop();
  }
  for (const auto& animator : animators_) {
    const auto state = animator && animator->IsActive() ? animator->State() : nullptr;
    if (!state) continue;
    if (stops && state->Loops) {
      animator->Enabled(false);
    } else if (animator->Share() <= 1) {
      isAlive = true;
    }
  }
  for (const auto& trail : trails_) isAlive |= trail && trail->Seconds > age_;
  if (stops)
    for (const auto& mesh : meshes_)
      if (mesh) mesh->Enabled(false);
  if (!isAlive) Object().Active(false);
}

void AutoDeactivate::ResetTime() { since_ = Time::time(); }
void AutoDeactivate::ResetAll() {
  ResetTime();
  for (Animator* animator : Object().GetComponentsBelow<Animator>())
    if (const auto state = animator->State()) animator->Play(state->Name);
  for (Particles* particles : Object().GetComponentsBelow<Particles>()) particles->Play();
}
void AutoDeactivate::Update() {
  if (Time::time() - since_ > duration) Object().Active(false);
}

void Billboard::LateUpdate() {
  const auto camera = Camera::Main();
  if (!camera) return;
  const Vector3 own = Object().Position();
  Vector3 eye = camera->Object().Position();
  (About == Axis::X ? eye.x : About == Axis::Y ? eye.y : eye.z) = About == Axis::X ? own.x : About == Axis::Y ? own.y : own.z;
  Object().Rotation(LookAlong(eye - own));
}
