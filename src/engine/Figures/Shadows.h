// Marks on the ground below an object, which go along with it: round shadows, rings, arrows, areas where a blow will land. Where no
// ground is within reach, nothing is shown.
#pragma once

#include "engine/Drawing/Areas.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Meshes.h"

namespace engine {

class GroundMark : public Renderer {
 public:
  GroundMark() { LiesOnGround = true; }
  Str Stamp = "soft";  // one of the small pictures that effects are made of
  engine::Color Color{0, 0, 0, .45f};
  float Light = 0;                       // 0 paints, 1 only adds light
  float Size = .5f;                      // half its width
  float Aspect = 1;                      // its length ahead, compared with its width
  float Reach = 5;                       // how far below the object the ground may be: the higher it is, the fainter the mark
  uint32_t Grounds = kGround | kSlopes;  // layers

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

  template <class V>
  void fields(V& v) {
    v("stamp, color, light, size, aspect, reach", Stamp, Color, Light, Size, Aspect, Reach);
  }

 private:
  Ref<Component> Copy() const override;
};

// Fills from the inside. Its place and heading are added to those of its object.
class AreaMark : public Renderer {
 public:
  AreaMark() { LiesOnGround = true; }
  art::Area Area;
  uint32_t Grounds = kGround | kSlopes;  // layers

  void Bounds(Vector3& low, Vector3& high) const override;
  void Draw(Canvas& canvas, const Camera& camera) override;

 private:
  Ref<Component> Copy() const override;
  GroundHeights ground_;
};

}  // namespace engine
