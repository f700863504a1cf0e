// How two colliders touch.
#pragma once

#include "foundation/Util/Vec2.h"

namespace ZoneServerLib::Contracts {

struct CollisionData {
  Util::Vec2 depth;  // the way out of the other one
  bool collided = false;

  static const CollisionData Empty;
  // As the other one sees it.
  static constexpr CollisionData Negate(CollisionData cd) noexcept { return {-cd.depth, cd.collided}; }
};

inline constexpr CollisionData CollisionData::Empty;

}  // namespace ZoneServerLib::Contracts
