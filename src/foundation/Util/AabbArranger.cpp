/*
 * Places boxes greedily: each takes the first free corner where it lies in the window and overlaps
 * no box placed before. A used corner gives way to three new ones around the box.
 */
#include "foundation/Util/AabbArranger.h"

#include "foundation/Util/Collections.h"
#include "foundation/Util/Collision.h"

namespace Util {

std::vector<Aabb> AabbArranger::Arrange() const {
  std::vector<Vec2> places = {window_.LeftTop()};
  std::vector<Aabb> arranged;
  for (const Aabb& box : boxes_) {
    for (auto place = places.begin(); place != places.end(); ++place) {
      const Aabb placed{place->X, place->Y, box.width, box.height};
      if (!IntersectionTester::IsIn(window_, placed) ||
          Exists(arranged, [&](const Aabb& other) { return IntersectionTester::Intersects(placed, other); }))
        continue;
      arranged.push_back(placed);
      // Erasing and appending invalidate the iterator, so the loop must be left right after.
      places.erase(place);
      for (Vec2 gap : {Vec2::one, Vec2::up, Vec2::right})
        places.push_back(Vec2(placed.x + gap.X * box.width, placed.y + gap.Y * box.height) + gap);
      break;
    }
  }
  return arranged;
}

}  // namespace Util
