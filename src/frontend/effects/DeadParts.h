// What a monster bursts into: pieces that fly off, bounce on the ground and fade. An effect like others; it begins anew whenever it's
// shown.
//
// Without art, the preset "effect/deadparts|wolf" has pieces in the colours of that model.
#pragma once

#include <vector>

#include "engine/Drawing/Meshes.h"

class DeadPart final : public engine::Renderer {
 public:
  engine::Color Color{1, 1, 1, 1};
  float Size = .15f;  // half its width

  void Reset();  // flies off anew
  bool IsPlaying() const { return isPlaying_; }

  void Bounds(engine::Vector3& low, engine::Vector3& high) const override;
  void Draw(engine::Canvas& canvas, const engine::Camera& camera) override;

 private:
  void OnEnable() override;
  void Update() override;

  bool isPlaying_ = false;
  engine::Vector3 force_;  // metres a second
  float spin_ = 0;         // degrees a second
  float spinTime_ = 0;
  int32_t bounces_ = 0, mostBounces_ = 3;
};

class DeadPartsEffect final : public engine::Component {
 public:
  std::vector<engine::Live<DeadPart>> sprites;
  bool IsPlaying() const;
};
