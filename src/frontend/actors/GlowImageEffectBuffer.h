// A second camera below another one: it draws only what shines, such as reinforced weapons, into a small picture, which is laid softly over
// the other one's.
#pragma once

#include "engine/Drawing/Camera.h"

class GlowImageEffectBuffer final : public engine::Component {
 public:
  float rtSizeRate = .5f;  // of the screen's size

  // The screen's, with sides that four divides, in the ratio that the first screen had.
  static engine::Vector2 GetTexutreSize();

  template <class V>
  void fields(V& v) {
    v("rtSizeRate", rtSizeRate);
  }

 private:
  void Awake() override;
  void OnDisable() override;
  void LateUpdate() override;
  engine::Live<engine::Camera> camera_;
};
