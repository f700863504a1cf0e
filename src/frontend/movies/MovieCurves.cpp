#include "frontend/movies/MovieCurves.h"

using engine::Curve;

const std::vector<Curve>& MovieToolGlobalUtill::AnimationCurve() {
  static const std::vector<Curve> curves{
      Curve::Line(0, 1),
      Curve{{{0, 0, 0, 0}, {1, 1, 2, 2}}},  // ever faster
      Curve{{{0, 0, 2, 2}, {1, 1, 0, 0}}},  // ever slower
      Curve::Ease(0, 1),
  };
  return curves;
}
