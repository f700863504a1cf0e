// Shakes the camera, one shake at a time.
#pragma once

#include "engine/Math.h"
#include "foundation/Util/Easing.h"

namespace CameraShakeManager {

struct ShakeInfo {
  engine::Vector3 amplitude;  // right, up and ahead of the camera, in metres
  float duration = 0;         // seconds, without the fade
  int32_t count = 0;          // how often it swings by then
  float fadeTime = 0;
  int32_t fadecount = 0;  // 0: as often as before
  bool easing = false;    // else it swings evenly
  Util::EasingType easingType{};
  Util::EasingFlag easingFlag{};
};
// A ShakeInfo that shakes nothing ends the last one.
void Apply(const ShakeInfo& shake, bool overwrite);
void Stop();

// Right, up and ahead of the camera, in this frame.
engine::Vector3 ShakeOffset();

void ShakeDialog();
void ShakeLevelup();
void ShakeCritical();
void ShakePowerFul();
void ShakeOne(bool overwrite);
void ShakePower(bool overwrite);
void ShakeVibration(bool overwrite);
void ShakeZoomIn(bool overwrite);

}  // namespace CameraShakeManager
