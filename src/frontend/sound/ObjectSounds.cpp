/*
 * Starts sounds and voices for objects through RuntimeManager, at the listener's place when
 * SyncListener is set. Otherwise a sound plays at its given place and a voice is attached to its
 * target. A voice keeps its handle, so that the next line can cut off the last one.
 */
#include "frontend/sound/ObjectSounds.h"

#include <bit>

#include "base/Format.h"
#include "base/Text.h"
#include "frontend/shell/Shared.h"

namespace RuntimeManager = PELBRINZelkor::RuntimeManager;
using engine::GameObject, engine::Vector3, OVK::Shared::IsNone;

Vector3 ObjectSounds::ListenerPlace() const {
  // With a single listener the mask is turned back into its index: Listener(2) gives the mask 4,
  // whose two trailing zeros give 2.
  return listenerMask == RuntimeManager::kAllListeners ? RuntimeManager::GetActiveListenerLocation()
                                                       : RuntimeManager::GetListenerLocation(std::countr_zero(listenerMask));
}

int32_t PelbrinSoundEvent::PlaySound(const Str& name, Vector3 place, float volume) const {
  return IsNone(name) ? -1 : RuntimeManager::PlayOneShot(name, listenerMask, SyncListener ? ListenerPlace() : place, volume);
}
int32_t PelbrinSoundEvent::PlayAttachSound(const Str& name, Ptr<GameObject> object) const {
  return !object || IsNone(name) ? -1 : RuntimeManager::PlayOneShotAttached(name, *object, listenerMask);
}

Str PelbrinVoiceEvent::NameOf(const Str& line, const Str& voice) {
  // With the voice "b", "hello_default_01" becomes "hello_b_01".
  return voice.empty() ? line : Str(Replace(line, "_default_", Format("_{0}_", voice)));
}
void PelbrinVoiceEvent::PlayVoice(const Str& name, GameObject& target) {
  if (!RuntimeManager::IsInitialized()) return;
  // Comes before the check for an empty name, so an empty name silences the line that is playing.
  Stop();
  if (name.empty()) return;
  const Str line = NameOf(name, voice_);
  handle_ = SyncListener ? RuntimeManager::PlayOneShot(line, listenerMask, ListenerPlace())
                         : RuntimeManager::PlayOneShotAttached(line, target, listenerMask);
}
void PelbrinVoiceEvent::Stop() {
  if (handle_ != -1 && RuntimeManager::IsInitialized()) RuntimeManager::Stop(std::exchange(handle_, -1), true);
}
