// The body of an object that others bump into: a circle, or a box that turns with it. What
// the object's properties say of it is read once.
#pragma once

#include <optional>

#include "zone/Contracts/ICollider.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCollider : public FOComponent, public ICollider {
 public:
  bool CollideHostileOnly() override { return collideHostileOnly_; }
  void CollideHostileOnly(bool value) override { collideHostileOnly_ = value; }
  bool Passive() override { return passive_; }
  void Passive(bool value) override { passive_ = value; }
  bool ResponseEnabled() override { return responseEnabled_; }
  void ResponseEnabled(bool value) override { responseEnabled_ = value; }
  bool IsReversal() override { return Read().isReversal; }
  Vec2 Position() override;
  float Radius() override { return Read().radius; }
  float Width() override { return Read().width; }
  float Height() { return Read().height; }
  // "Circle" or "Obb"; any other text is a shape that touches nothing.
  Str Type() override { return Read().type; }
  CollisionData Test(Ptr<ICollider> other, bool reversal) override;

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
