#include "frontend/movies/MovieCameraManager.h"

namespace MovieCameraManager {

Ptr<engine::Camera> GetPlayingCamera() { return nullptr; }
void SetShakeValue_PlayingCamera(engine::Vector3) {}

}  // namespace MovieCameraManager
