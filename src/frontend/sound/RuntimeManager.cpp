/*
 * Keeps the events and snapshots read from text banks, finds them by name and hands them to the
 * mixer, whose handles go back to the caller. LoadBank fills the tables line by line, and the play
 * functions only look things up there. Mute and volume are merely stored by the setters and reach
 * the mixer in the component's LateUpdate. That step and the buses wait until the component is
 * enabled and FinishAssetBundleBankLoading has been called.
 */
#include "frontend/sound/RuntimeManager.h"

#include <iterator>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/OrderedMap.h"
#include "base/Text.h"
#include "engine/Application.h"
#include "engine/Assets/Bundles.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "frontend/sound/Music.h"

namespace PELBRINZelkor {
namespace {

using namespace engine;

constexpr std::string_view kEvent = "event:/", kSnapshot = "snapshot:/";
// In the order of the sound types.
constexpr std::string_view kBuses[]{"bus:/", "bus:/bgm", "bus:/ui", "bus:/se", "bus:/skilvoice"};

struct BusInfo {
  bool mute = false;
  float volume = 1;
};

OrderedMap<Str, int32_t> loadedBanks;                  // how often each was loaded
OrderedMap<Str, RuntimeManager::EventInfo> allEvents;  // by the short name
OrderedMap<Str, SoundSnapshot> allSnapshots;           // without "snapshot:/"
OrderedMap<Str, int32_t> playingSnapshots;             // their handles
BusInfo buses[std::size(kBuses)];
// The buses start as modified, so the first ApplyBuses that gets through sets them all.
bool assetBundleBanksLoaded = false, isModifiedBus = true, isRunning = false;

// "event:/se/coins" gives "coins". Without a slash, rfind gives npos, and adding 1 wraps to 0, so
// the whole name is kept.
std::string_view ShortName(std::string_view path) { return path.substr(path.rfind('/') + 1); }

template <class T>
T Read(std::string_view word) {
  T value{};
  if (!TryParse(word, value)) throw FormatError(Format("\"{0}\" is no number", word));
  return value;
}

// A line for each sound, "event:/se/coins bus:/se 1.2 3 30" with its seconds and how far it is heard fully and at all, and for each
// snapshot, "snapshot:/pause bus:/bgm 0.3" with its changes.
void ReadLine(std::string_view line, const Str& bank) {
  const auto words = Split(line, ' ', true);
  // Blank lines and those that begin with "#" are skipped.
  if (words.empty() || words[0].starts_with('#')) return;
  if (words[0].starts_with(kEvent) && words.size() >= 3) {
    SoundEvent sound{words[0], words[1], Read<float>(words[2])};
    // The distances count only as a pair; with four words the fourth is ignored and Near and Far
    // keep their defaults.
    if (words.size() >= 5) sound.Near = Read<float>(words[3]), sound.Far = Read<float>(words[4]);
    const auto is = [&](SoundType type) { return EqualsIgnoreCase(words[1], kBuses[static_cast<int>(type)]); };
    sound.What = is(SoundType::Music) ? sound::Role::Music : is(SoundType::Voice) ? sound::Role::Voice : sound::Role::Effect;
    // If several banks have an event, the first one describes it.
    auto& event = allEvents[ShortName(words[0])];
    if (event.path.empty()) event = {words[0], bank, sound};
    // The bars on both sides make whole names match: "se" is not found in "|se2|ui|", though "se2"
    // contains it. A new event already has this bank, so nothing is added to it.
    if (!Split(event.bankName, '|').empty() && !Contains(Format("|{0}|", event.bankName), Format("|{0}|", bank)))
      event.bankName = Format("{0}|{1}", event.bankName, bank);
  } else if (words[0].starts_with(kSnapshot) && words.size() % 2 == 1) {
    SoundSnapshot snapshot{words[0], {}};
    for (size_t i = 1; i < words.size(); i += 2) snapshot.Changes.push_back({words[i], Read<float>(words[i + 1])});
    const Str name(words[0].substr(kSnapshot.size()));
    // As with events, the first description of a name stays.
    if (!allSnapshots.Find(name)) allSnapshots[name] = snapshot;
  } else {
    throw FormatError(Format("\"{0}\" can't be read", line));
  }
}

// Takes the bank out of each event's list, "a|b|c" without "b" becoming "a|c", and drops the
// events that no bank has any more. An event that stays keeps its description, even if that came
// from this bank.
void Forget(const Str& bank) {
  std::vector<Str> gone;
  for (auto& [name, event] : allEvents) {
    std::vector<std::string_view> left = Split(event.bankName, '|');
    std::erase(left, bank.view());
    // The pieces in left are views into bankName, so the new text must be complete before bankName
    // is overwritten.
    const Str rest = Join("|", left);
    event.bankName = rest;
    // Only noted here, because removing from the map would disturb the loop that walks it.
    if (rest.empty()) gone.push_back(name);
  }
  for (const Str& name : gone) allEvents.Remove(name);
}

void ApplyBuses() {
  // The order matters: the flag is lowered only once sounds are initialized, so changes made
  // earlier are kept until then.
  if (!RuntimeManager::IsInitialized() || !std::exchange(isModifiedBus, false)) return;
  // Mute is sent as volume 0 while the stored volume stays, so unmuting brings it back.
  for (size_t i = 0; i < std::size(kBuses); ++i) Mixer::Bus(kBuses[i], buses[i].mute ? 0 : buses[i].volume);
}

// Looks up the short name, but a whole path must also match: "event:/ui/coins" doesn't play
// "event:/se/coins". An unknown path is logged, an unknown short name just gives -1.
int32_t Play(const Str& name, const Mixer::Start& start) {
  const auto* event = allEvents.Find(Str(ShortName(name)));
  const bool isPath = Contains(name, kEvent);
  if (event && (!isPath || event->path == name)) return Mixer::Play(event->sound, start);
  if (isPath) Log::Warning(Format("[PELBRIN] Event not found: {0}", name));
  return -1;
}

}  // namespace

bool RuntimeManager::IsInitialized() { return isRunning && assetBundleBanksLoaded; }

void RuntimeManager::LoadBank(const Asset& bank) {
  if (loadedBanks.Find(bank.Name)) return;
  // Must be entered before the lines are read, because UnloadBank does nothing for a name that
  // isn't in here, and the failure below relies on it.
  loadedBanks[bank.Name] = 1;
  int32_t number = 0;
  for (std::string_view line : Split(bank.Bytes.view(), '\n')) {
    ++number;
    try {
      ReadLine(Trim(line), bank.Name);
    } catch (const std::exception& error) {
      // Takes back the events from the lines before the bad one, so that no half-read bank stays
      // listed as loaded.
      UnloadBank(bank.Name);
      throw Error(Format("The bank {0} can't be loaded, line {1}: {2}", bank.Name, number, error.what()));
    }
  }
}
void RuntimeManager::FinishAssetBundleBankLoading() { assetBundleBanksLoaded = true; }
void RuntimeManager::UnloadBank(const Str& name) {
  int32_t* count = loadedBanks.Find(name);
  if (!count || --*count > 0) return;
  loadedBanks.Remove(name);
  Forget(name);
}
bool RuntimeManager::HasBankLoaded(const Str& name) { return loadedBanks.Find(name); }
// Also makes IsInitialized false, which holds back buses, voices and music until
// FinishAssetBundleBankLoading is called again.
void RuntimeManager::ClearBanks() {
  loadedBanks.clear();
  allEvents.clear();
  assetBundleBanksLoaded = false;
}

int32_t RuntimeManager::PlayOneShot(const Str& name, uint32_t listeners, Vector3 place, float volume) {
  return Play(name, {place, nullptr, volume, listeners});
}
int32_t RuntimeManager::PlayOneShotAttached(const Str& name, GameObject& object, uint32_t listeners, float volume) {
  // Starts at the object's present position and passes the object along as well.
  return Play(name, {object.Position(), &object, volume, listeners});
}
void RuntimeManager::Stop(int32_t handle, bool immediate) { Mixer::Stop(handle, immediate); }
bool RuntimeManager::IsPlaying(int32_t handle) { return Mixer::IsPlaying(handle); }
void RuntimeManager::SetTimelinePosition(int32_t handle, int32_t milliseconds) { Mixer::Milliseconds(handle, milliseconds); }
int32_t RuntimeManager::GetTimelinePosition(int32_t handle) { return Mixer::Milliseconds(handle); }
void RuntimeManager::SetSoundLocation(int32_t handle, Vector3 place) { Mixer::Place(handle, place); }
bool RuntimeManager::SetParameterValue(int32_t handle, const Str& name, float value) {
  return !name.empty() && Mixer::Parameter(handle, name, value);
}

void RuntimeManager::PlaySnapshot(const Str& name) {
  const bool isPath = Contains(name, kSnapshot);
  // "snapshot:/pause" and "pause" give the same key. While that key is in playingSnapshots, a
  // further call does nothing; StopSnapshot and ClearSnapshots take it out.
  const Str key = Replace(name, kSnapshot, "");
  const SoundSnapshot* snapshot = allSnapshots.Find(key);
  if (!snapshot) {
    if (isPath) Log::Warning(Format("[PELBRIN] Snapshot not found: {0}", name));
  } else if (!playingSnapshots.Find(key)) {
    playingSnapshots[key] = Mixer::PlaySnapshot(*snapshot);
    Log::Message(Format("[PELBRIN][Snapshot][Play] {0}", key));
  }
}
void RuntimeManager::StopSnapshot(const Str& name, bool immediate) {
  const int32_t* handle = playingSnapshots.Find(name);
  if (!handle) return;
  if (Mixer::IsPlaying(*handle)) Log::Message(Format("[PELBRIN][Snapshot][Stop] {0}", name));
  // The handle points into the map, so the entry may be removed only after its last use here.
  Mixer::Stop(*handle, immediate);
  playingSnapshots.Remove(name);
}
void RuntimeManager::ClearSnapshots() {
  for (const auto& [name, handle] : playingSnapshots) Mixer::Stop(handle, true);
  playingSnapshots.clear();
  Log::Message("[PELBRIN][Snapshot][Clear]");
}
bool RuntimeManager::IsPlayingSnapshot(const Str& name) {
  const int32_t* handle = playingSnapshots.Find(name);
  return handle && Mixer::IsPlaying(*handle);
}

// Goes by the part after the last slash alone, without Play's comparison of the whole path. The
// result points into allEvents, so it must not be kept beyond the unloading of the event's banks.
Ptr<const SoundEvent> RuntimeManager::GetEventDescription(const Str& name) {
  const EventInfo* event = allEvents.Find(Str(ShortName(name)));
  return event ? &event->sound : nullptr;
}
Dict<Str, RuntimeManager::EventInfo> RuntimeManager::GetAllEventList() {
  Dict<Str, EventInfo> all{empty};
  for (const auto& [name, event] : allEvents) all.Set(name, event);
  return all;
}

void RuntimeManager::SetListenerLocation(int32_t listener, const GameObject& from) { Mixer::Listen(listener, from); }
Vector3 RuntimeManager::GetListenerLocation(int32_t listener) { return Mixer::PlaceOf(listener); }
Vector3 RuntimeManager::GetActiveListenerLocation() {
  int32_t listener = 0;
  while (listener < 8 && !Mixer::IsListening(listener)) ++listener;
  return Mixer::PlaceOf(listener);
}

// The type is the index into buses and kBuses, so both must follow the order of SoundType.
void RuntimeManager::SetMute(SoundType type, bool mute) {
  buses[static_cast<int>(type)].mute = mute;
  isModifiedBus = true;
}
void RuntimeManager::SetVolume(SoundType type, float volume) {
  buses[static_cast<int>(type)].volume = volume;
  isModifiedBus = true;
}

}  // namespace PELBRINZelkor

namespace {

// Lets the sounds go on, from the scene "Main".
struct RuntimeManager final : engine::Component {
  RuntimeManager() { StepOrder = 100; }  // after what moves

 private:
  void OnEnable() override {
    PELBRINZelkor::isRunning = true;
    // The subscription lasts as long as pausing_ holds it; OnDisable lets go of it by assigning an
    // empty one.
    pausing_ = engine::Application::OnPause.Subscribe(engine::Mixer::Pause);
  }
  void OnDisable() override {
    PELBRINZelkor::isRunning = false;
    pausing_ = {};
  }
  // The mixer steps last, so that it already has this frame's bus volumes and whatever
  // SOUND::Update started or moved. It gets unscaled time and so keeps its pace when the game's
  // time is slowed, while SOUND::Update gets the scaled time.
  void LateUpdate() override {
    PELBRINZelkor::ApplyBuses();
    SOUND::Update(engine::Time::deltaTime());
    engine::Mixer::Step(engine::Time::unscaledDeltaTime());
  }

  Subscription pausing_;
};
LAYOUT_CLASS(RuntimeManager);

}  // namespace
