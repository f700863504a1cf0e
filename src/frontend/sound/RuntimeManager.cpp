#include "frontend/sound/RuntimeManager.h"
namespace PELBRINZelkor::RuntimeManager {
bool IsInitialized() { return {}; }
void LoadBank(const engine::Asset& bank) {}
void FinishAssetBundleBankLoading() {}
void UnloadBank(const Str& name) {}
bool HasBankLoaded(const Str& name) { return {}; }
void ClearBanks() {}
int32_t PlayOneShot(const Str& name, uint32_t listeners, engine::Vector3 place, float volume) { return -1; }
int32_t PlayOneShotAttached(const Str& name, engine::GameObject& object, uint32_t listeners, float volume) { return -1; }
void Stop(int32_t handle, bool immediate) {}
bool IsPlaying(int32_t handle) { return {}; }
void SetTimelinePosition(int32_t handle, int32_t milliseconds) {}
int32_t GetTimelinePosition(int32_t handle) { return -1; }
void SetSoundLocation(int32_t handle, engine::Vector3 place) {}
bool SetParameterValue(int32_t handle, const Str& name, float value) { return {}; }
void PlaySnapshot(const Str& name) {}
void StopSnapshot(const Str& name, bool immediate) {}
void ClearSnapshots() {}
bool IsPlayingSnapshot(const Str& name) { return {}; }
Ptr<const engine::SoundEvent> GetEventDescription(const Str& name) { return {}; }
Dict<Str, EventInfo> GetAllEventList() { return {}; }
void SetListenerLocation(int32_t listener, const engine::GameObject& from) {}
engine::Vector3 GetListenerLocation(int32_t listener) { return {}; }
engine::Vector3 GetActiveListenerLocation() { return {}; }
void SetMute(SoundType type, bool mute) {}
void SetVolume(SoundType type, float volume) {}
}  // namespace PELBRINZelkor::RuntimeManager
