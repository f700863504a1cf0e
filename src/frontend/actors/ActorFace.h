// The face of an actor: it blinks, and its eyes and mouth follow the expression that its actor has. It stands on the head's model.
#pragma once

#include "base/Enum.h"
#include "engine/Scene.h"

class Actor;
namespace engine {
class Figure;
class FigurePart;
}  // namespace engine

class ActorFace final : public engine::Component {
 public:
  ENUM(FaceState, int32_t, STD, HIT, KNOCKDOWN, STUN, DEAD);
  static constexpr int32_t kCells = 16;

  ActorFace();
  // Eyebrows and decals, by the names of the drawings; empty: the head's own eyebrows, and no decal.
  void ChangeFace(const Str& eyebrow);
  void ChangeFaceDecal(size_t index, const Str& name);  // 0 or 1

  bool enableBlink = true, pauseBlink = false;
  // Of partners, whose faces have more expressions; the actor's own indices count no longer.
  void ChangeCells(int32_t eyeRight, int32_t eyeLeft, int32_t mouth);

  // The eyes as they are now: 1 open, 2 half closed, 3 closed, others as the expression says.
  int32_t EyeIndex() const { return eye_; }

 private:
  void OnDisable() override;
  void LateUpdate() override;
  int32_t Blink(float seconds);

  float blinkTime_ = 0, blinkDelay_ = 4;  // seconds that are left of this one, and until the next
  int32_t eye_ = 1;
  Str own_;                // the head's model as it was made
  int32_t cells_[3] = {};  // 0: the actor's indices count
  uint32_t seed_ = 1;
  engine::Live<engine::Figure> figure_;
  engine::Live<engine::FigurePart> decals_[2];
};
