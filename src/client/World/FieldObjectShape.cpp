// The body of an object that the player bumps into.
#include <cmath>

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "foundation/Util/Collision.h"
#include "foundation/Util/StringParserNew.h"

namespace ClientLib {

using CollisionData = FieldObject::CollisionData;
using Util::Circle;
using Util::Vec2;
namespace Collision = Util::Collision;

namespace {

constexpr std::string_view kCircle = "Circle", kObb = "Obb";

// Compares squares to spare a root. Radii of 2 and 2 with centres 3 apart give 9 < 16, a hit; at
// exactly 4 apart they only touch, which is none.
CollisionData CircleCircleTest(FieldObject& a, FieldObject& b) {
  const Vec2 way = a.Position() - b.Position();
  const double reach = a.Collider().Radius + b.Collider().Radius;
  if (way.sqrMagnitude() >= reach * reach) return {};
  return {Collision::CircleDepth(way, reach), true};
}

// The depths of reversal tests point outwards; callers turn them round.
CollisionData ReversalCircleCircleTest(FieldObject& a, FieldObject& b) {
  // One circle is meant to stay inside the other: radii 5 and 1 allow centres less than 4 apart,
  // and from 4 on there is a hit.
  const Vec2 way = a.Position() - b.Position();
  const double reach = std::fabs(a.Collider().Radius - b.Collider().Radius);
  if (way.sqrMagnitude() < reach * reach) return {};
  return {-Collision::CircleDepth(way, reach), true};
}

// The box is computed only when a test needs it. A refresh that gives up leaves Obb as it was, so
// the value has to be tested afterwards.
bool HasBox(FieldObject& fo) {
  if (fo.ObbOutdated) fo.RefreshObb();
  return fo.Obb.has_value();
}
Circle BodyOf(const FieldObject& fo) { return {fo.Position().X, fo.Position().Y, fo.Radius()}; }

CollisionData CircleObbTest(FieldObject& a, FieldObject& b) {
  if (!HasBox(b)) return {};
  // A cheap test against the circle around the box spares the exact one for objects far apart.
  const double reach = b.BoundingCircle.radius + a.Collider().Radius;
  if (a.Position().SqrDistanceTo(b.Position()) > reach * reach) return {};
  Vec2 depth;
  return Collision::CircleConvexAABBTest(BodyOf(a), *b.Obb, depth) ? CollisionData{depth, true} : CollisionData();
}

CollisionData ReversalCircleObbTest(FieldObject& a, FieldObject& b) {
  // Near the middle of the box the exact test is spared: with a width of 10, a circle of radius 1
  // at distance 3 reaches 4, less than 5.
  if (!HasBox(b) || a.Position().DistanceTo(b.Position()) + a.Radius() < b.Collider().Width * 0.5) return {};
  Vec2 depth;
  return Collision::ReversalCircleConvexAABBTest(BodyOf(a), *b.Obb, depth) ? CollisionData{-depth, true} : CollisionData();
}

}  // namespace

// Read from the properties at the first call and then kept in collider_; while that is set,
// changed properties have no effect. A "ColliderRadius" that is present wins over the body's
// radius, even if it is 0.
const FieldObject::ColliderShape& FieldObject::Collider() {
  if (collider_) return *collider_;
  ColliderShape shape{.Type = GetStringOrDefault(PropNames::ColliderType),
                      .Radius = static_cast<float>(ContainsKey("ColliderRadius") ? GetOrDefault("ColliderRadius") : Radius()),
                      .Width = static_cast<float>(GetOrDefault("ColliderWidth")),
                      .Height = static_cast<float>(GetOrDefault("ColliderHeight")),
                      .IsReversal = ContainsKey("Reversal") && Util::StringParserNew::ToBoolOrDefault(GetStringOrDefault("Reversal"))};
  if (shape.Type.empty()) shape.Type = kCircle;
  return collider_.emplace(shape);
}

// The tests take the circle first, so for a box against a circle the two are swapped and the depth
// is negated to hold for this object again. Two boxes are not tested and give no collision. For a
// circle against a box the reversal flag makes no difference.
CollisionData FieldObject::Test(FieldObject& other, bool reversal) {
  if (&other == this) return {};
  const Str &type = Collider().Type, &otherType = other.Collider().Type;
  if (type == kCircle && otherType == kCircle) return reversal ? ReversalCircleCircleTest(*this, other) : CircleCircleTest(*this, other);
  if (type == kCircle && otherType == kObb) return CircleObbTest(*this, other);
  if (type == kObb && otherType == kCircle)
    return CollisionData::Negate(reversal ? ReversalCircleObbTest(other, *this) : CircleObbTest(other, *this));
  return {};
}

void FieldObject::RefreshObb() {
  const auto& [type, radius, width, height, isReversal] = Collider();
  // A box without a direction or an area is computed again at the next test.
  if (type != kObb || lookDir_ == Vec2::zero || !(width > 0 && height > 0)) return;
  Obb = Util::Geometry::ColliderBox(Position(), lookDir_, width, height);
  // Half the diagonal, the smallest circle around the box: 6 by 8 gives 5. It is written together
  // with Obb because CircleObbTest reads both.
  BoundingCircle = {Position().X, Position().Y, std::sqrt(width * width + height * height) * 0.5};
  ObbOutdated = false;
}

}  // namespace ClientLib
