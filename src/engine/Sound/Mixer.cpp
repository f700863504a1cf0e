#include "engine/Sound/Mixer.h"
namespace engine::Mixer {
void Stop(int32_t sound, bool isImmediate) {}
bool IsPlaying(int32_t sound) { return {}; }
void Place(int32_t sound, Vector3 place) {}
void Volume(int32_t sound, float volume) {}
bool Parameter(int32_t sound, std::string_view name, float value) { return {}; }
int32_t Milliseconds(int32_t sound) { return -1; }
void Milliseconds(int32_t sound, int32_t place) {}
int32_t PlaySnapshot(const SoundSnapshot& snapshot) { return -1; }
void Bus(std::string_view path, float volume) {}
float Bus(std::string_view path) { return {}; }
void Listen(int32_t listener, const GameObject& from) {}
void Forget(int32_t listener) {}
bool IsListening(int32_t listener) { return {}; }
Vector3 PlaceOf(int32_t listener) { return {}; }
void Step(float seconds) {}
void StopAll() {}
bool Open(const Str& art) { return {}; }
void Close() {}
void Pause(bool isPaused) {}
const std::vector<Played>& History() {
  static const std::vector<Played> none;
  return none;
}
void ForgetHistory() {}
}  // namespace engine::Mixer
