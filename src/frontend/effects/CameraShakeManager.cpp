#include "frontend/effects/CameraShakeManager.h"

#include <algorithm>
#include <cmath>

#include "engine/Scene.h"

using engine::Time::time, engine::Vector3;

namespace CameraShakeManager {
namespace {

ShakeInfo running;
bool isRunning = false;
double began = 0;

}  // namespace

void Apply(const ShakeInfo& shake, bool overwrite) {
  if (shake.count < 1 || !(shake.duration > 0) || shake.amplitude == Vector3{}) return Stop();
  if (ShakeOffset(), isRunning && !overwrite) return;
  running = shake;
  running.fadeTime = std::max(shake.fadeTime, 0.f);
  if (!running.fadecount) running.fadecount = running.count;
  isRunning = true, began = time();
}
void Stop() { isRunning = false; }

// It follows from the time alone.
Vector3 ShakeOffset() {
  const float elapsed = static_cast<float>(time() - began);
  if (!isRunning || elapsed >= running.duration + running.fadeTime || elapsed < 0) {
    isRunning = false;
    return {};
  }
  const float share = std::min(elapsed / running.duration, 1.f);
  const auto count = static_cast<float>(running.count);
  if (running.easing) {
    const float round = std::fmod(share * count, 1.f), at = std::min(round, 1 - round) * elapsed;
    const auto eased = [&](float way) {
      return Util::Easing::Calculation(running.easingType, running.easingFlag, at, 0.f, way, running.duration, true);
    };
    return {eased(running.amplitude.x), eased(running.amplitude.y), eased(running.amplitude.z)};
  }
  const float fade = elapsed < running.duration ? 0 : (elapsed - running.duration) / running.fadeTime;
  const float swings = fade > 0 ? fade * static_cast<float>(running.fadecount) : share * count;
  return running.amplitude * (std::sin(6.2831853f * swings) * (1 - fade));
}

void ShakeDialog() { Apply({.amplitude = {0, .1f, 0}, .duration = .3f, .count = 3}, false); }
void ShakeLevelup() { Apply({.amplitude = {.2f, .1f, .2f}, .duration = .35f, .count = 4}, false); }
void ShakeCritical() { Apply({.amplitude = {.05f, 0, 0}, .duration = .1f, .count = 1}, false); }
void ShakePowerFul() { Apply({.amplitude = {.1f, 0, 0}, .duration = .3f, .count = 3}, false); }
void ShakeOne(bool overwrite) {
  Apply({.amplitude = {10, 0, 0}, .duration = .3f, .count = 1, .easing = true, .easingType = Util::EasingType::Quad}, overwrite);
}
void ShakePower(bool overwrite) {
  Apply({.amplitude = {1, 0, 0}, .duration = .1f, .count = 2, .fadeTime = .4f, .fadecount = 3}, overwrite);
}
void ShakeVibration(bool overwrite) { Apply({.amplitude = {.2f, 0, 0}, .duration = .75f, .count = 15}, overwrite); }
void ShakeZoomIn(bool overwrite) {
  Apply({.amplitude = {0, .5f, 30}, .duration = .2f, .count = 1, .easing = true, .easingType = Util::EasingType::Sine}, overwrite);
}

}  // namespace CameraShakeManager
