// The camera of cutscenes. It stands off an anchor that goes through the scene, and looks at a point beside that.
#pragma once

#include "base/Ptr.h"
#include "engine/Math.h"

namespace engine {
class Camera;
class GameObject;
}  // namespace engine

namespace MovieCameraManager {

// It takes over from the field's camera, and gives back.
void TurnOn();
void TurnOff();
// Null without a cutscene. Then all that follows does nothing.
Ptr<engine::Camera> GetPlayingCamera();
void SetShakeValue_PlayingCamera(engine::Vector3 offset);

// The parts of the camera that a Move changes.
enum class Piece : unsigned char {
  Anchor,  // in the world
  Look,    // from the anchor
  Offset   // of the camera, from where it usually stands
};
engine::Vector3 Get(Piece part);
void Put(Piece part, engine::Vector3 place);  // which ends what moves it

struct Move {
  Piece What = Piece::Anchor;
  engine::Vector3 To;
  float Seconds = 0;
  bool HoldsClock = false;  // the cutscene waits for its end
};
void Start(const Move& move);
// The anchor goes there quickly at first, then slowly, and is turned that way.
void Approach(engine::Vector3 place, float seconds);
// The anchor goes wherever that one does. Null: it stays.
void Follow(Ptr<engine::GameObject> target);

// For a while it looks elsewhere: so many degrees up or down, and to the side.
void Turn(float x, float y, float seconds);
void TurnBack();
// How much nearer it comes than before.
void Zoom(float distance, float seconds);

// Goes on by that time: in each frame, but with TimeLineTrackManager::IsMovieTool only when TimeLinePlayer calls it.
void Advance(float seconds);

// Where it looks: what is heard there is heard best.
Ptr<engine::GameObject> LookTarget();

}  // namespace MovieCameraManager
