// How long effects stay, and how they face the camera.
#pragma once

#include <vector>

#include "engine/Scene.h"

class DeadPartsEffect;
namespace engine {
class Animator;
class MeshRenderer;
class Particles;
class Trail;
}  // namespace engine

// Switches its object off when nothing of the effect plays any more.
class EffectLifeManager final : public engine::Component {
 public:
  EffectLifeManager();

  float duration = 0;  // seconds, after which it fades; 0: it isn't told to

  // The effect fades, unless that's `immediate`. DeadParts always play to their end.
  void Stop(bool immediate);
  // As long as it's shown; then each is as it was made.
  void SetParticleLooping(bool active);

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void Gather();

  bool isGathered_ = false, fades_ = false;
  float age_ = 0;
  std::vector<engine::Live<engine::Particles>> particles_;
  std::vector<bool> loops_;  // of each, before that was changed
  std::vector<engine::Live<engine::Animator>> animators_;
  std::vector<engine::Live<engine::Trail>> trails_;
  std::vector<engine::Live<engine::MeshRenderer>> meshes_;
  engine::Live<DeadPartsEffect> pieces_;
};

// Switches its object off so many seconds after it was shown.
class AutoDeactivate final : public engine::Component {
 public:
  float duration = 1;

  void ResetTime();  // it stays that much longer
  void ResetAll();   // and begins anew

 private:
  void OnEnable() override { ResetAll(); }
  void Update() override;
  double since_ = 0;
};

// Turns about one axis to the main camera.
class Billboard final : public engine::Component {
 public:
  enum class Axis : uint8_t { X, Y, Z } About = Axis::Y;

 private:
  void LateUpdate() override;
};
