// The sounds of all loaded banks, by name, and what sounds now, by number. Numbers are those of the mixer; -1 is none.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Str.h"
#include "engine/Scene.h"
#include "engine/Sound/Mixer.h"

namespace engine {
struct Asset;
}

namespace PELBRINZelkor {

ENUM(SoundType, int32_t, Main, Music, UI, Sound, Voice);

namespace RuntimeManager {

constexpr uint32_t kAllListeners = ~0u;

struct EventInfo {
  Str path, bankName;  // several banks stand one after another, with "|" between them
  engine::SoundEvent sound;
};

// Whether the banks are there that every sound needs.
bool IsInitialized();
void LoadBank(const engine::Asset& bank);
void FinishAssetBundleBankLoading();
void UnloadBank(const Str& name);
bool HasBankLoaded(const Str& name);
void ClearBanks();

// By the event's short name, or its whole path.
int32_t PlayOneShot(const Str& name, uint32_t listeners, engine::Vector3 place, float volume = 1);
int32_t PlayOneShotAttached(const Str& name, engine::GameObject& object, uint32_t listeners = kAllListeners, float volume = 1);
void Stop(int32_t handle, bool immediate = false);
bool IsPlaying(int32_t handle);
void SetTimelinePosition(int32_t handle, int32_t milliseconds);
int32_t GetTimelinePosition(int32_t handle);
void SetSoundLocation(int32_t handle, engine::Vector3 place);
bool SetParameterValue(int32_t handle, const Str& name, float value);

void PlaySnapshot(const Str& name);
void StopSnapshot(const Str& name, bool immediate = false);
void ClearSnapshots();
bool IsPlayingSnapshot(const Str& name);

// Null if no bank has it.
Ptr<const engine::SoundEvent> GetEventDescription(const Str& name);
Dict<Str, EventInfo> GetAllEventList();

void SetListenerLocation(int32_t listener, const engine::GameObject& from);
engine::Vector3 GetListenerLocation(int32_t listener);
// Of the first one in use.
engine::Vector3 GetActiveListenerLocation();

void SetMute(SoundType type, bool mute);
void SetVolume(SoundType type, float volume);

}  // namespace RuntimeManager
}  // namespace PELBRINZelkor
