/*
 * Turns a tone into a colour offset by blending between neighbours of five evenly spaced entries.
 */
#include "rules/PureFormula/SkinTone.h"

#include <algorithm>
#include <cmath>

namespace PureFormula {

Util::Vec3 SkinTone::Colorize(double tone) {
  constexpr struct { double Y, Z; } kTones[] = {{-.3, -.7}, {-.2, -.6}, {-.3, -.4}, {-.2, -.2}, {0, 0}};
  const double at = std::clamp(tone, 0., 1.) * 4;
  // Capped at 3 so that tone 1 still has a next entry to blend to.
  const int first = std::min(static_cast<int>(at), 3);
  const auto &from = kTones[first], &to = kTones[first + 1];
  return {0, std::lerp(from.Y, to.Y, at - first), std::lerp(from.Z, to.Z, at - first)};
}

}  // namespace PureFormula
