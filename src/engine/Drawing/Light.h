// The scene's light and fog.
#pragma once

#include "engine/Scene.h"

namespace engine {

// The light of a whole place. Set it when a place is shown; Surroundings{} is a clear day.
struct Surroundings {
  Vector3 ToSun{-.45f, .78f, -.42f};
  Color Sun{1.25f, 1.1f, .82f};
  Color FromAbove{.46f, .55f, .72f}, FromBelow{.3f, .27f, .3f};
  Color Fog{.7f, .8f, .9f, 0};          // alpha: how thick it is where it ends
  Color Sky{.66f, .81f, .91f};          // behind all
  float FogBegins = 40, FogEnds = 120;  // metres from the camera

  static Surroundings Now;
};

// A lamp, where its object is. The nearest four light what a camera sees.
class Light : public Component {
 public:
  engine::Color Color{1, .8f, .55f};
  float Strength = 1, Reach = 6;
  bool IsForNight = false;  // the darker it is around, the brighter it seems

  float Shines() const;

  static const std::vector<Light*>& All();

 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
