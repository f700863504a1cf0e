#include "engine/Sound/Output.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

#include "base/Hash.h"

namespace engine::sound {
namespace {

constexpr int kBlock = 512;  // frames that the device asks for at once: 12 ms

// A variant of a sound. Made on a thread of its own when it is first played, and kept.
struct Recording {
  const Sound* Of;
  int Take;
  std::vector<float> Samples;
  bool IsReady = false;
};

struct Source {
  int32_t number, jumps;
  Recording* recording = nullptr;
  std::unique_ptr<TunePlayer> tune;
  size_t at = 0;  // of the recording
  bool isEndless, isWanted = true;
  float left = 0, right = 0, toLeft = 0, toRight = 0;

  bool HasEnded() const {
    return (!isWanted && left == 0 && right == 0) || (recording && recording->IsReady && !isEndless && at >= recording->Samples.size());
  }
  void Jump(float seconds) {
    at = static_cast<size_t>(std::max(seconds, 0.f) * kRate);
    if (tune) tune->Seek(std::max(seconds, 0.f));
  }
  void AddTo(std::span<float> out, std::vector<float>& buffer) {
    if (recording && !recording->IsReady) return;
    const size_t frames = out.size() / 2;
    const float stepLeft = (toLeft - left) / static_cast<float>(frames), stepRight = (toRight - right) / static_cast<float>(frames);
    const auto add = [&](size_t from, size_t count, const float* samples, size_t stride) {
      float* to = &out[from * 2];
      for (size_t i = 0; i < count; ++i) {
        const auto passed = static_cast<float>(from + i);
        to[i * 2] += samples[i * stride] * (left + stepLeft * passed);
        to[i * 2 + 1] += samples[i * stride + stride - 1] * (right + stepRight * passed);
      }
    };
    if (tune) {
      buffer.resize(out.size());
      tune->Play(buffer);
      add(0, frames, buffer.data(), 2);
    } else {
      const std::vector<float>& samples = recording->Samples;
      if (isEndless && !samples.empty()) at %= samples.size();
      for (size_t done = 0; done < frames && at < samples.size();) {
        const size_t count = std::min(frames - done, samples.size() - at);
        add(done, count, &samples[at], 1);
        done += count;
        at += count;
        if (isEndless && at == samples.size()) at = 0;
      }
    }
    left = toLeft;
    right = toRight;
  }
};

// For names that no file knows: a soft tone, its pitch from the name.
Ref<Sound> MakeTone(std::string_view name) {
  const auto sound = Ref<Sound>::New();
  Layer layer{};
  const float pitch = 262 * std::exp2(static_cast<float>(HashBytes(name.data(), name.size()) % 12) / 12);
  layer.Pitch = {{{{pitch, pitch}}}};
  layer.Attack = 0.02f;
  layer.Fall = 0.4f;
  sound->Name = name;
  sound->Layers = {layer};
  sound->Loud = -6;
  return sound;
}

}  // namespace

struct Output::Work {
  explicit Work(const Sounds& sounds) : sounds(sounds) {}

  const Sounds& sounds;
  std::map<std::string, Ref<Sound>, std::less<>> tones;
  std::map<std::pair<const Sound*, int>, Recording> recordings;

  std::mutex lock;  // of all that follows
  std::vector<std::unique_ptr<Source>> sources;
  std::deque<Recording*> toMake;
  bool isClosing = false, isMaking = false;
  std::condition_variable hasChanged;
  std::vector<float> buffer;

  SDL_AudioDeviceID device = 0;
  std::thread maker{[this] { Make(); }};

  void Make() {
    std::unique_lock hold(lock);
    while (!isClosing) {
      if (toMake.empty()) {
        hasChanged.wait(hold);
        continue;
      }
      Recording& recording = *toMake.front();
      toMake.pop_front();
      isMaking = true;
      hold.unlock();
      std::vector<float> samples = Render(*recording.Of, recording.Take);
      hold.lock();
      recording.Samples = std::move(samples);
      recording.IsReady = true;
      isMaking = false;
      hasChanged.notify_all();
    }
  }

  void Begin(const Heard& heard) {
    auto source = std::make_unique<Source>(Source{heard.Number, heard.Jumps});
    source->isEndless = heard.IsEndless;
    const Tune* tune = heard.What == Role::Music ? sounds.FindTune(heard.Name) : nullptr;
    if (tune) {
      source->tune = std::make_unique<TunePlayer>(*tune);
    } else {
      const Sound* sound = heard.What == Role::Voice ? sounds.FindVoice(heard.Name) : sounds.FindSound(heard.Name);
      if (!sound) {
        Ref<Sound>& tone = tones[std::string(heard.Name)];
        if (!tone) tone = MakeTone(heard.Name);
        sound = tone.get();
      }
      const int take = heard.Number % std::max(sound->Takes, 1);
      const auto [found, isNew] = recordings.try_emplace({sound, take}, Recording{sound, take, {}});
      source->recording = &found->second;
      if (isNew) {
        toMake.push_back(source->recording);
        hasChanged.notify_all();
      }
    }
    if (heard.Seconds > 0) source->Jump(heard.Seconds);
    // From its first sample on as loud as it is to be.
    source->left = heard.Left;
    source->right = heard.Right;
    sources.push_back(std::move(source));
  }
};

Output::Output(const Sounds& sounds) : work_(std::make_unique<Work>(sounds)) {}

Output::~Output() {
  if (work_->device) {
    SDL_CloseAudioDevice(work_->device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  {
    const std::lock_guard hold(work_->lock);
    work_->isClosing = true;
  }
  work_->hasChanged.notify_all();
  work_->maker.join();
}

bool Output::Connect() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return false;
  SDL_AudioSpec wanted{};
  wanted.freq = kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = kBlock;
  wanted.userdata = this;
  wanted.callback = [](void* self, Uint8* out, int bytes) {
    static_cast<Output*>(self)->Mix({reinterpret_cast<float*>(out), static_cast<size_t>(bytes) / sizeof(float)});
  };
  work_->device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (!work_->device) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }
  Pause(false);
  return true;
}
void Output::Pause(bool isPaused) {
  if (work_->device) SDL_PauseAudioDevice(work_->device, isPaused);
}

void Output::Play(const std::vector<Heard>& all) {
  const std::lock_guard hold(work_->lock);
  for (const auto& source : work_->sources) source->isWanted = false;
  for (const Heard& heard : all) {
    auto found =
        std::find_if(work_->sources.begin(), work_->sources.end(), [&](const auto& source) { return source->number == heard.Number; });
    if (found == work_->sources.end()) {
      work_->Begin(heard);
      found = work_->sources.end() - 1;
    }
    Source& source = **found;
    source.isWanted = true;
    source.toLeft = heard.Left;
    source.toRight = heard.Right;
    if (std::exchange(source.jumps, heard.Jumps) != heard.Jumps) source.Jump(heard.Seconds);
  }
  for (const auto& source : work_->sources)
    if (!source->isWanted) source->toLeft = source->toRight = 0;
  std::erase_if(work_->sources, [](const auto& source) { return !source->isWanted && source->HasEnded(); });
}

void Output::Mix(std::span<float> out) {
  std::fill(out.begin(), out.end(), 0.f);
  const std::lock_guard hold(work_->lock);
  for (const auto& source : work_->sources)
    if (!source->HasEnded()) source->AddTo(out, work_->buffer);
  // Many at once press against the ceiling; they don't break through.
  constexpr float kFrom = 0.7f, kRoom = 0.3f;
  for (float& sample : out)
    if (const float size = std::abs(sample); size > kFrom)
      sample = std::copysign(kFrom + kRoom * std::tanh((size - kFrom) / kRoom), sample);
}

void Output::Wait() {
  std::unique_lock hold(work_->lock);
  while (!work_->toMake.empty() || work_->isMaking) work_->hasChanged.wait(hold);
}

}  // namespace engine::sound
