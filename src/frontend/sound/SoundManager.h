// Sounds, voices and music by the names of the game's tables:
//
//   SOUND::PlayPelbrinSound("button_click_big");
//   SOUND::PlaySystemVoice("kupole_hello");
//   SOUND::PlayPelbrinMusicGroup(0, "town");
//
// It goes on by itself, with the scene "Main". A sound's number is -1 if there is none, and -2 for a voice whose banks are still on their
// way.
#pragma once

#include "base/Dict.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "engine/Math.h"

namespace SOUND {

using engine::Vector3;

// Reads options and tables; again after these have changed.
void Init();
void ReloadIES();
bool ShowLog();
void ShowLog(bool value);
void Log(std::string_view text);

void SetMuteMain(bool mute);
void SetMuteMusic(bool mute);
void SetMuteUI(bool mute);
void SetMuteSound(bool mute);
void SetMuteVoice(bool mute);
void ChangeMainVolume(float volume);
void ChangeMusicVolume(float volume);
void ChangeUIVolume(float volume);
void ChangeSoundVolume(float volume);
void ChangeVoiceVolume(float volume);

// By a class of "Sound".
int32_t PlayPelbrinSound(const Str& className, Vector3 place = {}, float volume = 1);
void StopPelbrinSound(int32_t handle, bool immediate = false);
void SetPelbrinSoundParameter(int32_t handle, const Str& name, float value);

// By a class of "Voice"; the arguments fill the braces in its name. There is one system voice at a time.
int32_t PlaySystemVoice(const Str& className, float volume = 1, const Seq<Str>& arguments = {});
void StopSystemVoice(bool immediate = false);
bool IsPlayingSystemVoice(const Str& className);
int32_t PlayPelbrinVoice(const Str& className, float volume = 1, const Seq<Str>& arguments = {});
void StopPelbrinVoice(int32_t handle, bool immediate = false);
void SetPelbrinVoiceParameter(int32_t handle, const Str& name, float value);
void ReserveVoice(const Str& className, const Seq<Str>& arguments = {});  // so that it is there when it's wanted
Seq<Str> GetBankNames(const Str& voice);                                  // absent if nobody knows
void PlayTitleCall();

void PlayPelbrinSnapshot(const Str& name);
void StopPelbrinSnapshot(const Str& name);
void ClearPelbrinSnapshot();

// Music plays in groups, on layers: 0 for the place where one is, 1 for cutscenes, 2 for loot boxes. The highest one is heard, those below
// wait.
struct MusicInfo {
  Str musicName, bankName;
  float volume = 1;
};
struct MusicGroupInfo {
  bool random = false;
  Seq<MusicInfo> musicList;
};
void SetPelbrinMusicGroup(const Str& group, const Dict<Str, float>& volumes, bool random);
// From that track on (-1: where it is), so many milliseconds into it. With the check, a track that plays already goes on.
void PlayPelbrinMusicGroup(int32_t layer, const Str& group, int32_t position = -1, int32_t timeline = 0, bool continueCheck = true);
void PlayPelbrinMusicGroup(int32_t layer, const Str& group, const Str& parameter, float value);
void SetPelbrinMusicGroupParameter(int32_t layer, const Str& group, const Str& parameter, float value);
void PlayPelbrinMusicGroupNext(int32_t layer);
void PausePelbrinMusicGroup(int32_t layer, bool paused);
void StopPelbrinMusicGroup(int32_t layer, bool immediate = false);
void PlayPelbrinMusicSingle(int32_t layer, const Str& track, float volume = 1, int32_t timeline = 0, bool continueCheck = true);
void SetPelbrinMusicSingleParameter(int32_t layer, const Str& track, const Str& parameter, float value);
MusicGroupInfo GetMusicGroupInfo(const Str& group);
void ClearMusicLayers();

}  // namespace SOUND
