#include "frontend/movies/MovieCurves.h"

#include "base/Format.h"
#include "engine/Log.h"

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
const Curve& MovieToolGlobalUtill::CurveOf(int32_t number) {
  const auto& curves = AnimationCurve();
  if (number >= 0 && static_cast<size_t>(number) < curves.size()) return curves[static_cast<size_t>(number)];
  engine::Log::Error(Format("Invalid Curve Option {0}", number));
  return curves.front();
}
