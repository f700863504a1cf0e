/*
 * Plays the sounds that belong to places of a map. The manager's Load makes one child object with
 * an EnvironmentSound for each row of a table, and that component plays while its object is active
 * and follows it when it moves. Two kinds of handles are in use: the manager's own numbers, by
 * which Find and Remove work, and the RuntimeManager's handle of the sound now playing.
 */
#include "frontend/sound/EnvironmentSounds.h"

#include <utility>

#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/sound/RuntimeManager.h"

using namespace engine;
namespace Sounds = PELBRINZelkor::RuntimeManager;

void EnvironmentSound::SoundName(const Str& name) {
  soundName_ = name;
  Object().Name = Format("[{0}] {1}", handle_, name.empty() ? "None" : name);
  // On an inactive object the name is only kept; OnEnable plays it later.
  if (IsActive()) Play();
}
void EnvironmentSound::Play() {
  if (!Sounds::IsInitialized()) return;
  Stop();
  place_ = Object().Position();
  if (!soundName_.empty()) soundHandle_ = Sounds::PlayOneShot(soundName_, listeners_, place_, volume_);
}
// The handle is reset along with the stop, so that a second Stop or a later Update passes -1 and
// not the old one.
void EnvironmentSound::Stop() { Sounds::Stop(std::exchange(soundHandle_, -1), true); }
void EnvironmentSound::Update() {
  const Vector3 place = Object().Position();
  if (std::exchange(place_, place) != place) Sounds::SetSoundLocation(soundHandle_, place);
}

EnvironmentSoundManager& EnvironmentSoundManager::instance() {
  static Live<EnvironmentSoundManager> manager;
  // Made at the first use, and made anew if the manager has been destroyed.
  if (!manager) {
    GameObject& object = GameObject::Create("Environment Sound Manager");
    object.SurvivesSceneChange = true;
    manager = &object.AddComponent<EnvironmentSoundManager>();
  }
  return *manager;
}

void EnvironmentSoundManager::Load(const Str& table) {
  // Comes before the table is looked up, so that a map without one falls silent.
  Clear();
  const auto rows = IES::IESTableManager::GetTable(table);
  if (!rows) return;
  for (const Ptr<IES::IESClass> row : rows->Rows()) {
    const Util::Vec3 place = IES::GetVec3(*row, "Position", Util::Vec3());
    Add(row->GetStringOrDefault("SoundName"), {static_cast<float>(place.X), static_cast<float>(place.Y), static_cast<float>(place.Z)},
        static_cast<float>(row->GetOrDefault("Volume")));
  }
}
EnvironmentSound& EnvironmentSoundManager::Add(const Str& name, Vector3 place, float volume) {
  GameObject& object = GameObject::Create("Environment Sound", &Object());
  object.LocalPosition = place;
  // The mask is fixed here: a later change of useListenerMask reaches only sounds added after it.
  auto& sound = object.AddComponent<EnvironmentSound>(lastHandle_++, volume, useListenerMask ? 2u : ~0u);
  sound.SoundName(name);
  sounds_.push_back(&sound);
  return sound;
}
Ptr<EnvironmentSound> EnvironmentSoundManager::Find(int32_t handle) const {
  for (const auto& sound : sounds_)
    if (sound && sound->Handle() == handle) return sound.get();
  return nullptr;
}
void EnvironmentSoundManager::Remove(int32_t handle) {
  if (const auto sound = Find(handle)) sound->Object().Destroy();
  std::erase_if(sounds_, [](const auto& sound) { return !sound; });
}
void EnvironmentSoundManager::Clear() {
  // sounds_ is already empty when the first object is destroyed, so nothing that runs then finds a
  // half-cleared list.
  for (const auto& sound : std::exchange(sounds_, {}))
    if (sound) sound->Object().Destroy();
}
