// The camera of cutscenes.
#pragma once

#include "base/Ptr.h"
#include "engine/Math.h"

namespace engine {
class Camera;
}

namespace MovieCameraManager {

// Null without a cutscene.
Ptr<engine::Camera> GetPlayingCamera();
void SetShakeValue_PlayingCamera(engine::Vector3 offset);

}  // namespace MovieCameraManager
