// The body of an object in collisions: a circle, or a box that turns with the object. The
// properties of the object that describe it are read once.
#pragma once

#include <optional>

#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCollider : public FOComponent {
 public:
  bool CollideHostileOnly() { return collideHostileOnly_; }
  void CollideHostileOnly(bool value) { collideHostileOnly_ = value; }
  // Others are pushed by it, but it isn't pushed itself.
  bool Passive() { return passive_; }
  void Passive(bool value) { passive_ = value; }
  bool ResponseEnabled() { return responseEnabled_; }
  void ResponseEnabled(bool value) { responseEnabled_ = value; }
  // Keeps objects inside instead of outside.
  bool IsReversal() { return Read().isReversal; }
  Vec2 Position();
  float Radius() { return Read().radius; }
  float Width() { return Read().width; }
  float Height() { return Read().height; }
  // "Circle" or "Obb"; any other text is a shape that touches nothing.
  Str Type() { return Read().type; }
  // How far this collider must move to leave the other one.
  CollisionData Test(Ptr<FocCollider> other, bool reversal);

 private:
  struct Shape {
    Str type;
    bool isCircle, isBox, isReversal;
    float radius, width, height;
  };

  const Shape& Read();
  static CollisionData CircleCircleTest(FocCollider& a, FocCollider& b, bool reversal);
  static CollisionData CircleObbTest(FocCollider& a, FocCollider& b, bool reversal);

  std::optional<Shape> shape_;
  bool collideHostileOnly_ = false, passive_ = true, responseEnabled_ = true;
};

}  // namespace ZoneServerLib::Components::Basic
