// Where an object is, looks and goes.
#pragma once

#include "foundation/Util/Easing.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib::Models {

struct MoveInfo {
  double time = 0;  // of the client's clock
  Util::Vec2 pos;
  int32_t state = 0;  // 1: moving, 0: standing

  static const MoveInfo Null;  // marks the absence of one
  friend constexpr bool operator==(const MoveInfo& a, const MoveInfo& b) {
    return a.time == b.time && a.pos == b.pos && a.state == b.state;
  }
};
inline constexpr MoveInfo MoveInfo::Null{-1, {}, -1};

struct LookInfo {
  double timestamp = 0;  // of the zone's clock
  Util::Vec2 look;
};

// A jump or push along a curve.
struct FixedMoveInfo {
  Util::EasingType Type{};
  Util::EasingFlag Flag{};
  float Duration = 0, DistY = 0;  // seconds; the way up
  double StartTime = 0;
  Util::Vec2 StartPos, DistPos;
};

}  // namespace ClientLib::Models
