#include "engine/Sound/Mixer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <memory>
#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Log.h"
#include "engine/Sound/Output.h"

namespace engine {
namespace {

constexpr float kFade = 0.3f, kMusicFade = 1.2f;  // seconds
constexpr size_t kMostHistory = 200;

struct Voice {
  int32_t number;
  SoundEvent event;
  Mixer::Start start;
  float seconds = 0, jumpedTo = 0;
  int32_t jumps = 0;
  float left = 1;  // of it, while it fades out
  bool isEnding = false;
  std::map<std::string, float, std::less<>> parameters;

  std::string_view Name() const { return event.Path.view().substr(event.Path.view().rfind('/') + 1); }
  bool IsMusic() const { return event.What == sound::Role::Music; }
  float FadeSeconds() const { return IsMusic() ? kMusicFade : kFade; }
};
struct Snapshot {
  int32_t number;
  SoundSnapshot what;
  float strength = 0;
  bool isEnding = false;
};
struct Ears {
  bool isThere = false;
  Vector3 place, right{1, 0, 0};
};

std::vector<Voice> voices;  // in the order of their numbers
std::vector<Snapshot> snapshots;
std::array<Ears, 8> ears;
std::map<std::string, float, std::less<>> buses;
std::vector<Mixer::Played> history;
double time = 0;
int32_t lastNumber = 0;
std::unique_ptr<sound::Output> output;

// Null once it has ended, or is about to.
Voice* Find(int32_t number) {
  const auto found = std::lower_bound(voices.begin(), voices.end(), number, [](const Voice& voice, int32_t n) { return voice.number < n; });
  return found != voices.end() && found->number == number && !found->isEnding ? &*found : nullptr;
}

float LoudnessOfBus(std::string_view path) {
  const std::string_view both[]{"bus:/", path};
  float loudness = 1;
  for (size_t i = 0; i < (path == both[0] ? 1u : 2u); ++i) {
    loudness *= Mixer::Bus(both[i]);
    for (const Snapshot& snapshot : snapshots)
      for (const auto& change : snapshot.what.Changes)
        if (EqualsIgnoreCase(change.Bus, both[i])) loudness *= std::lerp(1.f, change.Volume, snapshot.strength);
  }
  return loudness;
}

// Left and right, by the nearest ears that may hear it.
std::pair<float, float> Spread(const Voice& voice) {
  if (voice.event.Far <= 0) return {1, 1};
  const Ears* nearest = nullptr;
  float distance = 0;
  bool isAnywhere = false;
  for (size_t i = 0; i < ears.size(); ++i) {
    isAnywhere |= ears[i].isThere;
    if (!ears[i].isThere || !(voice.start.Listeners >> i & 1)) continue;
    const float here = (voice.start.Place - ears[i].place).Length();
    if (nearest && here >= distance) continue;
    nearest = &ears[i];
    distance = here;
  }
  if (!nearest) return isAnywhere ? std::pair(0.f, 0.f) : std::pair(1.f, 1.f);
  const float near = voice.event.Near, far = std::max(voice.event.Far, near + 0.01f),
              loudness = std::clamp((far - distance) / (far - near), 0.f, 1.f);
  const Vector3 way = voice.start.Place - nearest->place;
  // A close sound comes from all around, not from one side.
  const float side =
      distance > 0 ? (way.x * nearest->right.x + way.y * nearest->right.y + way.z * nearest->right.z) / std::max(distance, 2.f) * 0.7f : 0;
  return {loudness * loudness * std::sqrt(1 - side), loudness * loudness * std::sqrt(1 + side)};
}

void Hear() {
  std::vector<sound::Heard> all;
  for (const Voice& voice : voices) {
    float loudness = voice.start.Volume * voice.left * LoudnessOfBus(voice.event.Bus);
    for (const auto& [name, value] : voice.parameters)
      if (ContainsIgnoreCase(name, "Volume")) loudness *= std::clamp(value, 0.f, 1.f);
    const auto [left, right] = Spread(voice);
    const bool isEndless = voice.event.Seconds <= 0;
    // A short one out of earshot has passed before anybody comes near.
    if (loudness * (left + right) < 0.0005f && !isEndless && !voice.IsMusic()) continue;
    all.push_back(
        {voice.number, voice.Name(), voice.event.What, isEndless, loudness * left, loudness * right, voice.jumpedTo, voice.jumps});
  }
  output->Play(all);
}

}  // namespace

int32_t Mixer::Play(const SoundEvent& event, const Start& start) {
  Voice& voice = voices.emplace_back(Voice{++lastNumber, event, start});
  if (start.On) voice.start.Place = start.On->Position();
  if (history.size() == kMostHistory) history.erase(history.begin());
  history.push_back({voice.Name(), voice.start.Place, start.Volume, time});
  return lastNumber;
}
void Mixer::Stop(int32_t sound, bool isImmediate) {
  const auto snapshot = std::find_if(snapshots.begin(), snapshots.end(), [&](const auto& each) { return each.number == sound; });
  if (snapshot != snapshots.end()) {
    isImmediate ? void(snapshots.erase(snapshot)) : void(snapshot->isEnding = true);
  } else if (Voice* voice = Find(sound)) {
    isImmediate ? void(voices.erase(voices.begin() + (voice - voices.data()))) : void(voice->isEnding = true);
  }
}
bool Mixer::IsPlaying(int32_t sound) {
  return Find(sound) ||
         std::any_of(snapshots.begin(), snapshots.end(), [&](const auto& each) { return each.number == sound && !each.isEnding; });
}
void Mixer::Place(int32_t sound, Vector3 place) {
  Voice* voice = Find(sound);
  if (!voice) return;
  voice->start.Place = place;
  voice->start.On = nullptr;
}
void Mixer::Volume(int32_t sound, float volume) {
  if (Voice* voice = Find(sound)) voice->start.Volume = volume;
}
bool Mixer::Parameter(int32_t sound, std::string_view name, float value) {
  Voice* voice = Find(sound);
  if (!voice || !std::isfinite(value)) return false;
  voice->parameters[std::string(name)] = value;
  return true;
}
int32_t Mixer::Milliseconds(int32_t sound) {
  const Voice* voice = Find(sound);
  return voice ? static_cast<int32_t>(std::lround(voice->seconds * 1000)) : 0;
}
void Mixer::Milliseconds(int32_t sound, int32_t place) {
  Voice* voice = Find(sound);
  if (!voice) return;
  voice->seconds = voice->jumpedTo = static_cast<float>(std::max(place, 0)) / 1000;
  ++voice->jumps;
}

int32_t Mixer::PlaySnapshot(const SoundSnapshot& snapshot) {
  snapshots.push_back({++lastNumber, snapshot});
  return lastNumber;
}

void Mixer::Bus(std::string_view path, float volume) { buses[ToLower(path)] = volume; }
float Mixer::Bus(std::string_view path) {
  const auto found = buses.find(ToLower(path));
  return found == buses.end() ? 1 : found->second;
}

void Mixer::Listen(int32_t listener, const GameObject& from) {
  if (listener < 0 || listener >= std::ssize(ears)) return;
  ears[listener] = {true, from.Position(), from.Rotation() * Vector3{1, 0, 0}};
}
void Mixer::Forget(int32_t listener) {
  if (IsListening(listener)) ears[listener] = {};
}
bool Mixer::IsListening(int32_t listener) { return listener >= 0 && listener < std::ssize(ears) && ears[listener].isThere; }
Vector3 Mixer::PlaceOf(int32_t listener) { return IsListening(listener) ? ears[listener].place : Vector3{}; }

void Mixer::Step(float seconds) {
  time += seconds;
  for (Voice& voice : voices) {
    voice.seconds += seconds;
    if (voice.isEnding) voice.left -= seconds / voice.FadeSeconds();
    if (voice.start.On) voice.start.Place = voice.start.On->Position();
  }
  std::erase_if(voices,
                [](const Voice& voice) { return voice.left <= 0 || (voice.event.Seconds > 0 && voice.seconds >= voice.event.Seconds); });
  for (Snapshot& snapshot : snapshots)
    snapshot.strength = std::clamp(snapshot.strength + (snapshot.isEnding ? -seconds : seconds) / kFade, 0.f, 1.f);
  std::erase_if(snapshots, [](const Snapshot& snapshot) { return snapshot.isEnding && snapshot.strength <= 0; });
  if (output) Hear();
}
void Mixer::StopAll() {
  voices.clear();
  snapshots.clear();
}

bool Mixer::Open() {
  try {
    output = std::make_unique<sound::Output>(sound::Sounds::OfGame());
    if (output->Connect()) return true;
    Log::Warning("No device plays sounds.");
  } catch (const std::exception& error) {
    Log::Error(Format("The sounds can't be read: {0}", error.what()));
  }
  output.reset();
  return false;
}
void Mixer::Close() { output.reset(); }
void Mixer::Pause(bool isPaused) {
  if (output) output->Pause(isPaused);
}

const std::vector<Mixer::Played>& Mixer::History() { return history; }
void Mixer::ForgetHistory() { history.clear(); }

}  // namespace engine
