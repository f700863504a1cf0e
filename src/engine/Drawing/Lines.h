// Lines, texts and widgets that stand in the scene.
#pragma once

#include <span>
#include <vector>

#include "engine/Drawing/Meshes.h"

namespace engine {

struct BandPoint {
  Vector3 Place;
  float Width;
  engine::Color Color;
};
// Faces a camera that looks along `ahead`. Each piece shows the whole stamp; without one it is plain.
void DrawBand(Canvas& canvas, std::span<const BandPoint> points, Vector3 ahead, std::string_view stamp, float light);

// Through its points, with a width that may change along it.
class Line : public Renderer {
 public:
  std::vector<Vector3> Points;
  bool IsInWorld = false;  // else they are counted from the object
  bool LiesFlat = false;   // else it faces the camera
  float Width = .1f, EndWidth = .1f;
  engine::Color Color{1, 1, 1, 1}, EndColor{1, 1, 1, 1};
  float Light = 0;  // 0 paints, 1 only adds light
  Str Stamp;        // one of the small pictures that effects are made of, from each point to the next; without one it is plain

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

 private:
  Ref<Component> Copy() const override;
};

// Faces the camera, with its middle where the object is.
class SceneText : public Renderer {
 public:
  Str Text;
  float Size = .3f;  // metres
  engine::Color Color{1, 1, 1, 1};
  bool IsOutlined = true;

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

 private:
  Ref<Component> Copy() const override;
};

// Shows the widgets on its object and below it, facing the camera: icons, plates, speech. The widgets need no root.
class SceneWidgets : public Renderer {
 public:
  float Unit = .01f;  // metres
  float Alpha = 1;

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

 private:
  Ref<Component> Copy() const override;
};

}  // namespace engine
