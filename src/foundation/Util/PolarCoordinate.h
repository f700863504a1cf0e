// A place by its distance and direction.
#pragma once

#include "base/Str.h"

namespace Util {

struct PolarCoordinate {
  double r = 0;
  double theta = 0;  // radians

  static const PolarCoordinate Zero;
  Str ToString() const;
};

inline constexpr PolarCoordinate PolarCoordinate::Zero{};

}  // namespace Util
