// Plays one effect at the origin, and edits when it sounds. Its scene is "EffectStudio".
#pragma once

#include "frontend/effects/EffectSystem.h"
#include "frontend/sound/EffectSound.h"

class EffectStudioTool final : public engine::Component {
 public:
  float PlayTime = 0;                   // seconds, after which it fades; 0: it ends by itself
  Ref<ovkEffect::SoundList> SoundList;  // null: it has none

  const Str& EffectName() const { return effectName_; }
  void EffectName(const Str& name);
  float ElapsedTime() const { return elapsedTime_; }

  // An effect that isn't loaded yet begins as soon as it is.
  void Play();
  void Stop(bool immediate);

  void Reload() { SoundList = ovkEffect::SoundManager::GetSoundList(effectName_); }
  void Add() { SoundList = ovkEffect::SoundManager::AddSoundInfo(effectName_); }
  void Remove(int32_t index) { ovkEffect::SoundManager::RemoveSoundInfo(effectName_, index); }
  bool Save() { return ovkEffect::SoundManager::Save(); }
  void Delete();

 private:
  void Awake() override;
  void Update() override;
  void OnDestroy() override { Stop(true); }

  Str effectName_ = "";
  Ref<EffectSystem::EffectInstance> effect_;
  engine::Live<engine::GameObject> seen_;  // also while it fades, when it is the pool's again
  float elapsedTime_ = 0;
  bool tryNextFrame_ = false;
};
