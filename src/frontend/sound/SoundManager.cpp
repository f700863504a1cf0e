/*
 * Plays sounds and voices by the class names of the tables "Sound" and "Voice", which are read
 * into maps in advance and turned into event names for RuntimeManager. A voice may first need its
 * banks: PlayVoice then remembers it in waiting and returns -2, and UpdateSystemVoice tries it
 * again on later updates while no system voice has a real handle. The system voice's handle, its
 * class name and the waiting line are shared state that the play, stop and update functions must
 * keep in step. Init carries the options over to the buses and reads the tables, so it has to come
 * before the first sound.
 */
#include "frontend/sound/SoundManager.h"

#include <vector>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Log.h"
#include "foundation/Util/RAND.h"
#include "frontend/session/Options.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/Music.h"
#include "frontend/sound/RuntimeManager.h"

namespace SOUND {
namespace {

namespace RuntimeManager = PELBRINZelkor::RuntimeManager;
using PELBRINZelkor::SoundType;

// Both are below zero, so a test for a handle below zero covers "none" and "waiting" alike. Only a
// real handle may go to the mixer.
constexpr int32_t kNone = -1, kWaiting = -2;

struct SoundInfo {
  Str soundName;
  float volume = 1;
};
// A null voice, not merely an empty one, means that one of randomVoices is to be drawn.
struct VoiceInfo {
  Str voice;
  Seq<Str> randomVoices;
  float volume = 1;
};

bool showLog = true;
OrderedMap<Str, SoundInfo> soundList;
OrderedMap<Str, VoiceInfo> voiceList;
// Class names of the voices in the category "Title", from which PlayTitleCall draws.
std::vector<Str> titleNames;

int32_t systemVoiceHandle = kNone;
Str playingVoiceClassName;
struct Waiting {  // for its banks
  Str className, name;
  float volume = 1;
} waiting;

// Ties a bus to the options for its use and volume. The options are held by reference, so Init
// reads their present values.
struct TypeOptions {
  SoundType Type;
  Option<int32_t>& Use;
  Option<float>& Volume;
};
const TypeOptions kTypes[]{{SoundType::Main, OptionUseSoundMain, OptionVolumeMain},
                           {SoundType::Music, OptionUseSoundMusic, OptionVolumeMusic},
                           {SoundType::UI, OptionUseSoundUI, OptionVolumeUI},
                           {SoundType::Sound, OptionUseSoundNormal, OptionVolumeSound},
                           {SoundType::Voice, OptionUseSoundVoice, OptionVolumeVoice}};

IES::RowList Rows(std::string_view table) {
  const auto found = IES::IESTableManager::GetTable(table);
  // A missing table counts as one without rows, so the readers simply end up with empty lists.
  return found ? found->Rows() : IES::RowList();
}
float VolumeOf(const IES::IESClass& row) { return static_cast<float>(row.GetOrDefault("Volume", 1)); }

void ReadSounds() {
  // Cleared first, so that rows gone from the table don't survive a reload. If a class name comes
  // twice, the later row wins.
  soundList.clear();
  for (const Ptr<IES::IESClass> row : Rows("Sound")) {
    const Str name = row->GetStringOrDefault("SoundName");
    if (name.empty())
      engine::Log::Error(Format("{0} has no SoundName.", row->ToString()));
    else
      soundList[row->ClassName()] = {name, VolumeOf(*row)};
  }
}
void ReadVoices() {
  voiceList.clear();
  titleNames.clear();
  for (const Ptr<IES::IESClass> row : Rows("Voice")) {
    const Str prefix = row->GetStringOrDefault("Prefix"), voice = row->GetStringOrDefault("Voice");
    VoiceInfo info{{}, {}, VolumeOf(*row)};
    // Stays null without a "Voice", which is what sends PlayPelbrinVoice and ReserveVoice to the
    // random ones. With the prefix "vo_" and the voice "hi" it is "vo_hi".
    if (!voice.empty()) info.voice = Format("{0}{1}", prefix, voice);
    for (const Str& each : IES::GetStringArray(*row, "RandomVoices"))
      if (!each.empty()) info.randomVoices.Add(Format("{0}{1}", prefix, each));
    voiceList[row->ClassName()] = info;
    if (row->Category() == "Title") titleNames.push_back(row->ClassName());
  }
}

// False if the braces ask for more than there is.
bool Fill(Str& text, const Seq<Str>& arguments) {
  // Without arguments the text isn't formatted at all, so braces in it stay as they are.
  if (arguments.IsNull()) return true;
  if (text.IsNull()) return false;
  const std::vector<FormatArg> list(arguments.begin(), arguments.end());
  try {
    // "hello_{0}" with the one argument "b" becomes "hello_b"; "hello_{1}" would ask for a second
    // one and give false.
    text = FormatV(text, list.data(), list.size());
    return true;
  } catch (const FormatError&) {
    return false;
  }
}

int32_t PlayVoice(const Str& className, const Str& name, float volume) {
  if (const auto loader = PELBRINStudioBankAssetBundleLoader::instance()) {
    const Seq<Str> banks = GetBankNames(name);
    // Absent bank names mean that the voice is unknown, so nothing is tried. An empty list goes on
    // and plays at once.
    if (banks.IsNull()) return kNone;
    bool isLoading = false;
    for (const Str& bank : banks) {
      loader->LoadSoundBank(bank);
      // The loop doesn't stop at the first bank that is still loading, so all of them are
      // requested in the same call.
      isLoading |= loader->IsLoadingSoundBank(bank);
    }
    if (isLoading) {
      waiting = {className, name, volume};
      return kWaiting;
    }
    playingVoiceClassName = className;
    // Cleared before playing, so a line that then fails to start isn't tried again on every
    // update.
    waiting = {};
  }
  const int32_t handle =
      RuntimeManager::PlayOneShot(name, RuntimeManager::kAllListeners, RuntimeManager::GetActiveListenerLocation(), volume);
  Log(Format(handle == kNone ? "[Voice][Failed] {0} : {1}" : "[Voice] {0} : {1}", className, name));
  return handle;
}

// Has three cases: without a real handle it retries the waiting line, a sounding voice is moved
// along with the active listener, and an ended one is forgotten.
void UpdateSystemVoice() {
  if (systemVoiceHandle < 0) {
    if (waiting.className.empty()) return;
    // A copy, because PlayVoice takes references and overwrites waiting while it still needs the
    // names.
    const Waiting line = waiting;
    systemVoiceHandle = PlayVoice(line.className, line.name, line.volume);
  } else if (RuntimeManager::IsPlaying(systemVoiceHandle)) {
    RuntimeManager::SetSoundLocation(systemVoiceHandle, RuntimeManager::GetActiveListenerLocation());
  } else {
    systemVoiceHandle = kNone;
    playingVoiceClassName = {};
  }
}

void SetParameter(const char* kind, int32_t handle, const Str& name, float value) {
  if (name.empty()) return;
  const bool isSet = RuntimeManager::SetParameterValue(handle, name, value);
  Log(Format("[{0}][Parameter]{1} Handle {2} ({3} : {4})", kind, isSet ? "" : "[Failed]", handle, name, value));
}
void Stop(int32_t handle, bool immediate) {
  if (handle < 0) return;
  // Keeps the system voice's state right even when its handle is stopped through StopPelbrinSound
  // or StopPelbrinVoice.
  if (handle == systemVoiceHandle) systemVoiceHandle = kNone;
  RuntimeManager::Stop(handle, immediate);
}

}  // namespace

void Init() {
  for (const TypeOptions& type : kTypes) {
    // A use option of 0 mutes the bus, and its volume is set all the same, ready for when it is
    // unmuted.
    RuntimeManager::SetMute(type.Type, type.Use() == 0);
    RuntimeManager::SetVolume(type.Type, type.Volume());
  }
  playingVoiceClassName = {};
  waiting = {};
  ReloadIES();
  ClearMusicLayers();
}
void ReloadIES() {
  ReadSounds();
  ReadVoices();
  ReadMusicPlayList();
}
void Update(float seconds) {
  // Until the banks are there, a waiting voice stays waiting and the music doesn't advance.
  if (!RuntimeManager::IsInitialized()) return;
  UpdateSystemVoice();
  UpdateMusic(seconds);
}
bool ShowLog() { return showLog; }
void ShowLog(bool value) { showLog = value; }
void Log(std::string_view text) {
  if (showLog) engine::Log::Message(text);
}

// The name is pasted into both functions and also picks the enum value, so it must be one of
// SoundType: Music makes SetMuteMusic and ChangeMusicVolume.
#define SOUND_TYPE(Type)                                                            \
  void SetMute##Type(bool mute) { RuntimeManager::SetMute(SoundType::Type, mute); } \
  void Change##Type##Volume(float volume) { RuntimeManager::SetVolume(SoundType::Type, volume); }
SOUND_TYPE(Main)
SOUND_TYPE(Music)
SOUND_TYPE(UI)
SOUND_TYPE(Sound)
SOUND_TYPE(Voice)
#undef SOUND_TYPE

int32_t PlayPelbrinSound(const Str& className, Vector3 place, float volume) {
  // The table's volume and the caller's are multiplied: 0.5 in the table and 0.8 from the caller
  // play at 0.4.
  if (const SoundInfo* sound = soundList.Find(className))
    return RuntimeManager::PlayOneShot(sound->soundName, RuntimeManager::kAllListeners, place, sound->volume * volume);
  if (!soundList.empty()) Log(Format("[Sound][NotFound] ClassName in Sound.xml : {0}", className));  // else it is too early for sounds
  return kNone;
}
void StopPelbrinSound(int32_t handle, bool immediate) { Stop(handle, immediate); }
void SetPelbrinSoundParameter(int32_t handle, const Str& name, float value) { SetParameter("Sound", handle, name, value); }

int32_t PlaySystemVoice(const Str& className, float volume, const Seq<Str>& arguments) {
  // Has to come first: it ends the previous voice and clears the class name, which PlayVoice may
  // set anew.
  StopSystemVoice();
  return systemVoiceHandle = PlayPelbrinVoice(className, volume, arguments);
}
void StopSystemVoice(bool immediate) {
  // A waiting line has no sound to stop. It must be dropped here, or UpdateSystemVoice would still
  // start it once its banks are loaded.
  if (systemVoiceHandle == kWaiting) waiting = {};
  Stop(systemVoiceHandle, immediate);
  systemVoiceHandle = kNone;
  playingVoiceClassName = {};
}
bool IsPlayingSystemVoice(const Str& className) {
  if (className.empty() || systemVoiceHandle == kNone) return false;
  // A voice that waits for its banks counts as playing too.
  return className == playingVoiceClassName || (systemVoiceHandle == kWaiting && className == waiting.className);
}

int32_t PlayPelbrinVoice(const Str& className, float volume, const Seq<Str>& arguments) {
  if (className.empty()) return kNone;
  const VoiceInfo* voice = voiceList.Find(className);
  if (!voice) {
    if (!voiceList.empty()) Log(Format("[Voice][NotFound] ClassName in Voice.xml : {0}", className));
    return kNone;
  }
  // A copy, so that filling in the arguments leaves the table's text with its braces for the next
  // call.
  Str name = voice->voice;
  if (name.IsNull() && !voice->randomVoices.empty())
    name = voice->randomVoices[Util::RAND::RangeInt(0, static_cast<int32_t>(voice->randomVoices.size()))];
  if (!Fill(name, arguments)) {
    Log(Format("[Voice][Failed] {0} : {1}", className, name));
    return kNone;
  }
  return PlayVoice(className, name, voice->volume * volume);
}
void StopPelbrinVoice(int32_t handle, bool immediate) { Stop(handle, immediate); }
void SetPelbrinVoiceParameter(int32_t handle, const Str& name, float value) { SetParameter("Voice", handle, name, value); }

void ReserveVoice(const Str& className, const Seq<Str>& arguments) {
  const auto loader = PELBRINStudioBankAssetBundleLoader::instance();
  if (!loader) return;
  const VoiceInfo* voice = voiceList.Find(className);
  if (!voice) return Log(Format("[Voice][Reserve][NotFound] ClassName in Voice.xml : {0}", className));
  // Which random voice will be drawn later isn't known yet, so the banks of all of them are
  // requested. One that can't be filled is logged and skipped.
  for (Str name : voice->voice.IsNull() ? voice->randomVoices : Seq<Str>{voice->voice}) {
    if (!Fill(name, arguments)) {
      Log(Format("[Voice][Reserve][Failed] {0} : {1}", className, name));
      continue;
    }
    for (const Str& bank : GetBankNames(name)) loader->LoadSoundBank(bank);
  }
}
Seq<Str> GetBankNames(const Str& voice) {
  const auto row = voice.empty() ? nullptr : IES::IESTableManager::TryGetClass("SoundBank", voice);
  // Absent and empty differ for PlayVoice: without a row the voice is given up, while a row
  // without bank names means there is nothing to wait for.
  if (!row) return {};
  const Seq<Str> names = IES::GetStringArray(*row, "BankNames");
  return names.IsNull() ? Seq<Str>(empty) : names;
}
void PlayTitleCall() {
  // Goes through the system voice, so it replaces whichever one is playing or waiting.
  if (!titleNames.empty()) PlaySystemVoice(titleNames[Util::RAND::RangeInt(0, static_cast<int32_t>(titleNames.size()))]);
}

void PlayPelbrinSnapshot(const Str& name) { RuntimeManager::PlaySnapshot(name); }
// Always stops at once, though RuntimeManager would by default not.
void StopPelbrinSnapshot(const Str& name) { RuntimeManager::StopSnapshot(name, true); }
void ClearPelbrinSnapshot() { RuntimeManager::ClearSnapshots(); }

}  // namespace SOUND
