// Small numeric routines for angles, distances, ranges and points on arcs. "Angle" and
// "Degree" mean degrees, "Radian" and "Rad" radians; directions turn from +X towards +Y.
#pragma once

#include <vector>

#include "foundation/Util/PolarCoordinate.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/Range.h"
#include "foundation/Util/Vec2.h"

namespace Util::MATH {

inline constexpr double Deg2Rad = 0.0174532924, Rad2Deg = 57.29578;
// In radians.
inline constexpr double Angle11_25 = 0.19634954, Angle15 = 0.261799, Angle22_5 = 0.3926991, Angle30 = 0.523599, Angle33_75 = 0.58904862,
                        Angle45 = 0.785398, Angle60 = 1.0472, Angle67_5 = 1.178097, Angle75 = 1.309, Angle90 = 1.5708, Angle105 = 1.8326,
                        Angle120 = 2.0944, Angle135 = 2.35619, Angle150 = 2.61799, Angle165 = 2.87979, Angle180 = 3.141592;

constexpr double AngleToRadian(double angle) noexcept { return angle * Deg2Rad; }
constexpr double RadianToAngle(double radian) noexcept { return radian * Rad2Deg; }
Vec2 AngleToVec(double degree) noexcept;
// About -180 to 180; 0 for the zero vector.
double VecToDegree(Vec2 vector) noexcept;
int32_t VecToAngleInt(double x, double y) noexcept;
inline int32_t VecToAngleInt(Vec2 vector) noexcept { return VecToAngleInt(vector.X, vector.Y); }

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
// In degrees, positive if `to` lies anticlockwise of `from`; NaN for a zero vector.
constexpr double AngleWithTwoDirection(Vec2 from, Vec2 to) noexcept { return atan2Approximation(from ^ to, from * to) * Rad2Deg; }
// An arrow that points there, "." for the zero vector.
const char* ToChar(Vec2 direction) noexcept;

constexpr float Lerp(float a, float b, float t) noexcept { return b * t + (1 - t) * a; }
template <class T, class A, class B>
constexpr std::common_type_t<T, A, B> Clamp(T value, A min, B max) noexcept {
  using Common = std::common_type_t<T, A, B>;
  return Common(value) < Common(min) ? Common(min) : Common(value) > Common(max) ? Common(max) : Common(value);
}
constexpr double Clamp01(double value) noexcept { return Clamp(value, 0, 1); }
// A wave between min and max for each whole ratio; the first starts half-way, the second at max.
double Sin(double ratio, double min, double max) noexcept;
double Cos(double ratio, double min, double max) noexcept;
// From 0 to 1 along an S.
double GetSlerpRatio(double ratio) noexcept;
double GetPowRatio(double ratio, bool inverse) noexcept;

constexpr double InnerProduct(Vec2 a, Vec2 b) noexcept { return a * b; }
inline double GetDistance(Vec2 a, Vec2 b) noexcept {
  const double x = a.X - b.X, y = a.Y - b.Y;
  return __builtin_sqrt(x * x + y * y);
}
// Without the boundary, and with it.
inline bool IsInRange(Vec2 origin, Vec2 target, double range) noexcept { return (origin - target).magnitude() < range; }
constexpr bool IsInRadialRange(Vec2 self, Vec2 other, double range) noexcept { return (self - other).sqrMagnitude() <= range * range; }
// Whether the circle's line meets the segment; a segment inside the circle doesn't.
bool IntersectSegment(Vec2 circle, double radius, Vec2 start, Vec2 end) noexcept;

Vec2 ToVec2(PolarCoordinate polar) noexcept;
// Circles of equal size packed around one: how many there are with n rings, and where
// number `index` lies.
constexpr uint32_t CircleCount(uint32_t n) noexcept { return 3 * n + 3 * n * n + 1; }
PolarCoordinate GetHexagonalCirclePackLocation(double radius, uint32_t index) noexcept;
// Adds the points from beginAngle on in steps of angularDistance (degrees; negative is
// clockwise), endAngle excluded.
void PopulateArcEdgePoints(std::vector<Vec2>& points, double radius, double beginAngle, double endAngle, double angularDistance);
// The centres of circles that don't overlap, between two distances from (0, 0), in random
// order. If there is room for fewer, the rest lie at (0, 0).
std::vector<Vec2> PlaceUniformlySizedCirclesRandomlyOnRadialRange(int32_t count, double radius, double minDist, double maxDist);

// Takes a vector or Seq::Edit().
template <class List>
void Shuffle(List&& list) {
  RANDInstance random;
  const auto first = list.begin();
  for (auto n = static_cast<int32_t>(list.end() - first); n > 1; --n) std::swap(first[random.Next(n)], first[n - 1]);
}
// Distinct numbers of the range, in the order drawn.
std::vector<int32_t> RandIndexChoice(Range<int32_t> range, int32_t choiceCount);

}  // namespace Util::MATH
