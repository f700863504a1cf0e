// Small numeric routines for angles, distances and ranges. "Angle" and "Degree"
// mean degrees, "Radian" and "Rad" radians; directions turn from +X towards +Y.
#pragma once

#include "foundation/Util/Vec2.h"

namespace Util::MATH {

inline constexpr double Deg2Rad = 0.0174532924, Rad2Deg = 57.29578;

// A fast arc tangent in radians; NaN for (0, 0).
constexpr double atan2Approximation(double y, double x) noexcept {
  const double ax = __builtin_fabs(x), ay = __builtin_fabs(y);
  const double q = ax < ay ? ax * (1 / ay) : ay * (1 / ax);
  const double s = q * q;
  double r = q * (((((-0.01348047 * s + 0.057477314) * s - 0.121239071) * s + 0.195635925) * s - 0.332994597) * s + 0.99999563);
  if (ay > ax) r = 1.5707963267948966 - r;
  if (x < 0) r = 3.1415927410125732 - r;
  return y < 0 ? -r : r;
}

}  // namespace Util::MATH
