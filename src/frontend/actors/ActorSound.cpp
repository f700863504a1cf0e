// What an actor sounds like: its steps and blows, its voice.
#include "data/IES/IESClass.h"
#include "frontend/actors/Actor.h"
#include "frontend/shell/Shared.h"

using namespace engine;

// Returns -1 when nothing was started because IsPlaySound forbids it. Without checkPriority that
// question isn't asked.
int32_t Actor::PlaySound(const Str& sound, Vector3 place, float volume, bool checkPriority) {
  return checkPriority && !IsPlaySound() ? -1 : sounds_.PlaySound(sound, place, volume);
}
int32_t Actor::PlayAttachSound(const Str& sound) { return IsPlaySound() ? sounds_.PlayAttachSound(sound, &SoundPlace()) : -1; }
void Actor::PlaySound(const IES::IESClass& event) {
  const Str sound = event.GetStringOrDefault("SoundName");
  // An attached sound is given the object from SoundPlace, the other one just the actor's position
  // at this moment.
  const int32_t handle = event.GetBoolOrDefault("Attach") ? PlayAttachSound(sound) : PlaySound(sound, Object().Position(), 1, true);
  // Only events with "Cancel" leave their handle here, so CancelSound doesn't touch other sounds.
  if (handle != -1 && event.GetBoolOrDefault("Cancel")) cancelSoundHandles_.push_back(handle);
}
void Actor::CancelSound() {
  // The exchange empties the list before the loop, so each handle is stopped once.
  for (const int32_t sound : std::exchange(cancelSoundHandles_, {})) sounds_.StopSound(sound, false);
}

void Actor::PlayVoice(const IES::IESClass& event) {
  const Str voice = event.GetStringOrDefault("VoiceName");
  if (IsPlaySound() && !OVK::Shared::IsNone(voice)) voices_.PlayVoice(voice, SoundPlace());
}
void Actor::StopVoice() { voices_.Stop(); }
void Actor::ChangeVoice(const Str& voice) {
  voice_ = voice;
  voices_.ChangeVoice(voice);
}

void Actor::Listener(int32_t index) { sounds_.Listener(index), voices_.Listener(index); }
void Actor::SyncListener(bool value) { sounds_.SyncListener = voices_.SyncListener = value; }
// Falls back to the actor's own object when SoundDummyTr gives no bone.
GameObject& Actor::SoundPlace() const {
  const auto bone = SoundDummyTr();
  return bone ? *bone : Object();
}
