// Makes the mixer's sounds audible: finds them among the game's art, and mixes them on the device's own thread.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/Sound/Sounds.h"

namespace engine::sound {

// A sound that is to be heard now.
struct Heard {
  int32_t Number;
  std::string_view Name;
  Role What;
  bool IsEndless;
  float Left, Right;  // loudness
  float Seconds;      // from where on, when it begins and whenever the next number changes
  int32_t Jumps;
};

class Output {
 public:
  explicit Output(const Sounds& sounds);
  ~Output();
  // False: there is no device.
  bool Connect();
  void Pause(bool isPaused);

  // Takes all sounds of the frame. A sound that isn't among them any more fades out at once.
  void Play(const std::vector<Heard>& all);
  // The next samples: left, right, left ... Called by the device, or by tests without one.
  void Mix(std::span<float> out);
  // Waits until all playing sounds have their samples.
  void Wait();

 private:
  struct Work;
  const std::unique_ptr<Work> work_;
};

}  // namespace engine::sound
