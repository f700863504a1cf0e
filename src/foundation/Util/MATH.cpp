/*
 * Converts between angles and vectors, shapes ratios, tests a circle against a segment, and places
 * points on arcs and rings. PolarCoordinate holds its theta in radians, while AngleToVec takes
 * degrees. PlaceUniformlySizedCirclesRandomlyOnRadialRange and RandIndexChoice depend on random
 * numbers.
 */
#include "foundation/Util/MATH.h"

#include <cmath>
#include <numbers>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"

namespace Util {

using std::numbers::pi;

Str PolarCoordinate::ToString() const { return Format("r:{0}, theta:{1:0.00}", r, theta / pi * 180); }

namespace MATH {

Vec2 AngleToVec(double degree) noexcept { return {std::cos(AngleToRadian(degree)), std::sin(AngleToRadian(degree))}; }
double VecToDegree(Vec2 vector) noexcept { return RadianToAngle(std::atan2(vector.Y, vector.X)); }
int32_t VecToAngleInt(double x, double y) noexcept { return ToInt(RadianToAngle(std::atan2(y, x))); }

const char* ToChar(Vec2 direction) noexcept {
  static constexpr const char* arrows[] = {"→", "↗", "↑", "↖", "←", "↙", "↓", "↘", "→"};
  const double angle = direction.PositiveAtan2();
  // Half a sector is added so that each arrow sits in the middle of its 45 degrees. 350 gives
  // 372.5 / 45, index 8, the second "→". From 382.5 on, the index would leave the table.
  return angle < 382.5 ? arrows[ToInt((angle + 22.5) / 45)] : ".";
}

// A ratio of 1 is a full turn. Between 10 and 20, ratio 0 gives 15, 0.25 gives 20 and 0.75 gives
// 10.
double Sin(double ratio, double min, double max) noexcept { return (max - min) * (std::sin(ratio * 2 * pi) * 0.5 + 0.5) + min; }
double Cos(double ratio, double min, double max) noexcept { return (max - min) * (std::cos(ratio * 2 * pi) * 0.5 + 0.5) + min; }
double GetSlerpRatio(double ratio) noexcept { return (1 - std::cos(ratio * pi)) * 0.5; }
double GetPowRatio(double ratio, bool inverse) noexcept {
  const double power = ratio * ratio;
  // For 0.25, the inverse passes on the root, 0.5, and the result is 0.5; otherwise it passes on
  // 0.0625 and the result is about 0.01.
  return GetSlerpRatio(power > 0 && inverse ? std::sqrt(ratio) : power);
}

// Tests the outline: a segment wholly inside the circle gives false. From the centre (0, 0) to (2,
// 0) with radius 1, a = 4, b = 0, c = -1 and d = 16, so t = 4 / 8 = 0.5 is a hit.
bool IntersectSegment(Vec2 circle, double radius, Vec2 start, Vec2 end) noexcept {
  // Where |start + t * way - circle| = radius.
  const Vec2 way = end - start, from = start - circle;
  const double a = way * way, b = 2 * (way * from), c = from * from - radius * radius, d = b * b - 4 * a * c;
  const auto isOnSegment = [](double t) { return 0 <= t && t <= 1; };
  // One touching point. A segment without length gets here as 0 / 0, which fails the test, and the
  // next line returns false.
  if (d == 0 && isOnSegment(-b / (2 * a))) return true;
  if (d <= 0) return false;
  const double root = std::sqrt(d);
  return isOnSegment((root - b) / (2 * a)) || isOnSegment((-b - root) / (2 * a));
}

Vec2 ToVec2(PolarCoordinate polar) noexcept { return Vec2(std::cos(polar.theta), std::sin(polar.theta)) * polar.r; }

// Ring k holds 6 * k places, after the single one in the middle. Index 8 passes ring 1 (1 to 6)
// and is the second place of ring 2, which begins at 7: distance 4 * radius, angle pi / 6.
PolarCoordinate GetHexagonalCirclePackLocation(double radius, uint32_t index) noexcept {
  if (index == 0) return PolarCoordinate::Zero;
  uint64_t ring = 1, first = 1;  // of the ring
  while (index >= first + 6 * ring) first += 6 * ring++;
  const auto k = static_cast<double>(ring);
  return {2 * radius * k, pi / 3 / k * static_cast<double>(index - first)};
}

void PopulateArcEdgePoints(std::vector<Vec2>& points, double radius, double beginAngle, double endAngle, double angularDistance) {
  if (beginAngle > endAngle && angularDistance > 0)
    throw ArgumentError(Format(
        "방향이 시계방향일 때 beginAngle이 endAngle보다 클 수 없습니다. (beginAngle : {0}, endAngle {1}). The arc begins behind its end.",
        beginAngle, endAngle));
  if (beginAngle < endAngle && angularDistance < 0)
    throw ArgumentError(
        Format("방향이 반시계 방향일 때 endAngle이 beginAngle보다 클 수 없습니다. (beginAngle : {0}, endAngle {1}). The arc begins behind "
               "its end.",
               beginAngle, endAngle));
  if (radius <= 0) throw ArgumentError("radius가 0보다 작거나 같을 수 없습니다. The radius must be above 0.");
  // The end is left out: 0 to 90 by 30 gives 0, 30 and 60. A distance of 0 gives no points instead
  // of an endless loop.
  for (double angle = beginAngle; angularDistance > 0 ? angle < endAngle : angularDistance < 0 && angle > endAngle;
       angle += angularDistance)
    points.push_back(Vec2::right.RotateAngleAntiClockwise(angle) * radius);
}

std::vector<Vec2> PlaceUniformlySizedCirclesRandomlyOnRadialRange(int32_t count, double radius, double minDist, double maxDist) {
  if (count < 0) throw OutOfRangeError("count");
  std::vector<Vec2> places;
  for (double distance = minDist; radius > 0 && distance < maxDist; distance += 2 * radius) {
    // Neighbours one step apart just touch. With radius 1 at distance 2, the step is pi / 3 and
    // six circles fit; the 0.001 lets the last one in despite rounding. A positive distance below
    // the radius makes the step NaN, and the ring stays empty.
    const double step = 2 * std::asin(radius / distance), limit = 2 * pi - step + 0.001;
    for (double angle = 0; limit > 0 && angle < limit; angle += step) places.push_back(Vec2(std::cos(angle), std::sin(angle)) * distance);
  }
  // Shuffled before the cut, so that the places kept come from all the rings.
  Shuffle(places);
  places.resize(static_cast<size_t>(count));
  return places;
}

std::vector<int32_t> RandIndexChoice(Range<int32_t> range, int32_t choiceCount) {
  // Both ends belong to the range: 3 to 5 allows three choices. In 64 bits, neither this count nor
  // the loop below can overflow.
  if (int64_t{range.max} - range.min + 1 < choiceCount) throw ArgumentError("chooseCount is bigger than elements count");
  std::vector<int32_t> pool, chosen;
  for (int64_t number = range.min; number <= range.max; ++number) pool.push_back(static_cast<int32_t>(number));
  for (int32_t i = 0; i < choiceCount; ++i) {
    const auto place = pool.begin() + RAND::RangeInt(0, static_cast<int32_t>(pool.size()));
    chosen.push_back(*place);
    // Taken out of the pool, so no number is chosen twice.
    pool.erase(place);
  }
  return chosen;
}

}  // namespace MATH
}  // namespace Util
