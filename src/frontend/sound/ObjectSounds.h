// Sounds and voices of an object, which one listener hears: the field's objects have another one than those of cutscenes.
#pragma once

#include "frontend/sound/RuntimeManager.h"

class ObjectSounds {
 public:
  bool SyncListener = false;  // heard as if beside the listener
  uint32_t listenerMask = PELBRINZelkor::RuntimeManager::kAllListeners;

  void Listener(int32_t index) { listenerMask = 1u << (static_cast<uint32_t>(index) % 32); }

 protected:
  engine::Vector3 ListenerPlace() const;
};

// -1 is none, also for an empty name and for "None".
class PelbrinSoundEvent final : public ObjectSounds {
 public:
  int32_t PlaySound(const Str& name, engine::Vector3 place, float volume = 1) const;
  int32_t PlayAttachSound(const Str& name, Ptr<engine::GameObject> object) const;
  void StopSound(int32_t handle, bool immediate) const { PELBRINZelkor::RuntimeManager::Stop(handle, immediate); }
};

// A voice that says one line at a time.
class PelbrinVoiceEvent final : public ObjectSounds {
 public:
  void PlayVoice(const Str& name, engine::GameObject& target);
  void Stop();
  void ChangeVoice(const Str& voice) { voice_ = voice; }
  // "_default_" in a line's name stands for the voice, if there is one.
  static Str NameOf(const Str& line, const Str& voice);

 private:
  Str voice_ = "";
  int32_t handle_ = -1;
};
