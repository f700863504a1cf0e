// The result of a test of two colliders.
#pragma once

#include "foundation/Util/Vec2.h"

namespace ZoneServerLib::Contracts {

struct CollisionData {
  Util::Vec2 depth;  // the way out of the other collider
  bool collided = false;

  static const CollisionData Empty;
  // The same collision seen from the other collider.
  static constexpr CollisionData Negate(CollisionData cd) noexcept { return {-cd.depth, cd.collided}; }
};

inline constexpr CollisionData CollisionData::Empty;

}  // namespace ZoneServerLib::Contracts
