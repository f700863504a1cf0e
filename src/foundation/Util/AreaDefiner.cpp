/*
 * Answers whether a point lies in a region. The simple shapes pass the question to
 * IntersectionTester, while the combined ones ask their two operands and join the answers. The
 * operators build such combinations, which can be operands again, so a query walks down a tree.
 */
#include "foundation/Util/AreaDefiner.h"

#include "foundation/Util/Collision.h"

namespace Util {

Ref<AreaDefiner> AreaDefiner::CreateRadial(double cx, double cy, double radius) { return Ref<RadialArea>::New(cx, cy, radius); }

bool AabbArea::Intersects(Vec2 point) const { return IntersectionTester::Intersects(aabb, point.X, point.Y); }
bool RadialArea::Intersects(Vec2 point) const { return IntersectionTester::Intersects(circle, point.X, point.Y); }
bool ConvexArea::Intersects(Vec2 point) const { return IntersectionTester::Intersects(convex, point.X, point.Y); }
bool UnionArea::Intersects(Vec2 point) const { return a->Intersects(point) || b->Intersects(point); }
bool IntersectArea::Intersects(Vec2 point) const { return a->Intersects(point) && b->Intersects(point); }
// A point on the edge of a simple shape b isn't in b, so the difference keeps it if a has it.
bool DiffArea::Intersects(Vec2 point) const { return a->Intersects(point) && !b->Intersects(point); }

Ref<AreaDefiner> operator+(Ref<AreaDefiner> a, Ref<AreaDefiner> b) { return Ref<UnionArea>::New(a, b); }
Ref<AreaDefiner> operator-(Ref<AreaDefiner> a, Ref<AreaDefiner> b) { return Ref<DiffArea>::New(a, b); }
Ref<AreaDefiner> operator^(Ref<AreaDefiner> a, Ref<AreaDefiner> b) { return Ref<IntersectArea>::New(a, b); }

}  // namespace Util
