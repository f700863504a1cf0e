#include "frontend/sound/SoundManager.h"
namespace SOUND {
void Init() {}
void ReloadIES() {}
void Update(float seconds) {}
bool ShowLog() { return {}; }
void ShowLog(bool value) {}
void Log(std::string_view text) {}
void SetMuteMain(bool mute) {}
void SetMuteMusic(bool mute) {}
void SetMuteUI(bool mute) {}
void SetMuteSound(bool mute) {}
void SetMuteVoice(bool mute) {}
void ChangeMainVolume(float volume) {}
void ChangeMusicVolume(float volume) {}
void ChangeUIVolume(float volume) {}
void ChangeSoundVolume(float volume) {}
void ChangeVoiceVolume(float volume) {}
void StopPelbrinSound(int32_t handle, bool immediate) {}
void SetPelbrinSoundParameter(int32_t handle, const Str& name, float value) {}
void StopSystemVoice(bool immediate) {}
bool IsPlayingSystemVoice(const Str& className) { return {}; }
void StopPelbrinVoice(int32_t handle, bool immediate) {}
void SetPelbrinVoiceParameter(int32_t handle, const Str& name, float value) {}
Seq<Str> GetBankNames(const Str& voice) { return {}; }
void PlayTitleCall() {}
void PlayPelbrinSnapshot(const Str& name) {}
void StopPelbrinSnapshot(const Str& name) {}
void ClearPelbrinSnapshot() {}
void SetPelbrinMusicGroup(const Str& group, const Dict<Str, float>& volumes, bool random) {}
void PlayPelbrinMusicGroup(int32_t layer, const Str& group, int32_t position, int32_t timeline, bool continueCheck) {}
void PlayPelbrinMusicGroup(int32_t layer, const Str& group, const Str& parameter, float value) {}
void SetPelbrinMusicGroupParameter(int32_t layer, const Str& group, const Str& parameter, float value) {}
void PlayPelbrinMusicGroupNext(int32_t layer) {}
void PausePelbrinMusicGroup(int32_t layer, bool paused) {}
void StopPelbrinMusicGroup(int32_t layer, bool immediate) {}
void PlayPelbrinMusicSingle(int32_t layer, const Str& track, float volume, int32_t timeline, bool continueCheck) {}
void SetPelbrinMusicSingleParameter(int32_t layer, const Str& track, const Str& parameter, float value) {}
MusicGroupInfo GetMusicGroupInfo(const Str& group) { return {}; }
void ClearMusicLayers() {}
}  // namespace SOUND
