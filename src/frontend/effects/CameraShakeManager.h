// Shakes the camera.
#pragma once

#include "engine/Math.h"

namespace CameraShakeManager {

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
void Stop();

}  // namespace CameraShakeManager
