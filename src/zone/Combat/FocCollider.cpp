/*
 * Decides whether two bodies touch and by what vector the first must move to get clear. Test picks
 * the routine by the two shapes and always hands it the circle first. The shape is taken from the
 * object's properties on first use, while position and direction are read afresh at each test.
 */
#include "zone/Combat/FocCollider.h"

#include <cmath>

#include "data/IES/IESObject.h"
#include "foundation/Util/Collision.h"
#include "zone/Contracts/CollisionData.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

Vec2 FocCollider::Position() { return Parent()->Position(); }

const FocCollider::Shape& FocCollider::Read() {
  if (shape_) return *shape_;
  const FieldObject& fo = *Parent();
  const auto size = [&](std::string_view name) { return static_cast<float>(fo.GetOrDefault(name)); };
  Str type = fo.GetStringOrDefault("ColliderType");
  if (type.empty()) type = "Circle";
  // ColliderRadius wins over Radius if the object has both, even when its value is 0.
  return shape_.emplace(Shape{type, type == "Circle", type == "Obb", fo.GetBoolOrDefault("Reversal"),
                              size(fo.ContainsKey("ColliderRadius") ? "ColliderRadius" : "Radius"), size("ColliderWidth"),
                              size("ColliderHeight")});
}

CollisionData FocCollider::Test(Ptr<FocCollider> other, bool reversal) {
  auto* with = dynamic_cast<FocCollider*>(other.get());
  if (!with) return CollisionData::Empty;
  if (Read().isCircle && with->Read().isCircle) return CircleCircleTest(*this, *with, reversal);
  if (Read().isCircle && with->Read().isBox) return CircleObbTest(*this, *with, false);
  // CircleObbTest gives the way out for the circle; here this collider is the box, so the vector
  // is turned round.
  if (Read().isBox && with->Read().isCircle) return CollisionData::Negate(CircleObbTest(*with, *this, reversal));
  return CollisionData::Empty;
}

// With `reversal`, circle a is to stay inside body b, so the way out of b is the other one.
CollisionData FocCollider::CircleCircleTest(FocCollider& a, FocCollider& b, bool reversal) {
  const Vec2 between = a.Position() - b.Position();
  // Radii 1 and 5 touch from outside up to a distance of 6. With reversal the limit is 4: at
  // distance 3 the small circle is wholly inside and the result is Empty, at 5 it sticks out.
  const double reach = reversal ? std::abs(a.Radius() - b.Radius()) : a.Radius() + b.Radius();
  const double out = between.sqrMagnitude() - reach * reach;
  if (reversal ? out < 0 : out > 0) return CollisionData::Empty;
  const Vec2 depth = Util::Collision::CircleDepth(between, reach);
  return {reversal ? -depth : depth, true};
}

CollisionData FocCollider::CircleObbTest(FocCollider& a, FocCollider& b, bool reversal) {
  const double radius = a.Radius(), width = b.Width(), height = b.Height();
  if (!(width > 0 && height > 0)) return CollisionData::Empty;
  const double distance = (a.Position() - b.Position()).magnitude();
  // A cheap check before the exact one: without reversal, a 6 by 8 box has a half diagonal of 5,
  // so a circle of radius 1 that is more than 6 away can't touch it at any angle.
  if (reversal ? distance + radius < width / 2 : distance > std::hypot(width, height) / 2 + radius) return CollisionData::Empty;

  const Vec2 look = b.Parent()->LookDirection();
  const auto box = Util::Geometry::ColliderBox(b.Position(), look == Vec2::zero ? Vec2::right : look, width, height);
  const Util::Circle circle(a.Position().X, a.Position().Y, radius);
  Vec2 depth;
  if (reversal)
    return Util::Collision::ReversalCircleConvexAABBTest(circle, box, depth) ? CollisionData{-depth, true} : CollisionData::Empty;
  return Util::Collision::CircleConvexAABBTest(circle, box, depth) ? CollisionData{depth, true} : CollisionData::Empty;
}

}  // namespace ZoneServerLib::Components::Basic
