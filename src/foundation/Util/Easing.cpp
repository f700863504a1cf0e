/*
 * Works out how far an eased motion has come. The Calculation overloads and PlayAction go through
 * Ease, which deals with the start, the end and unknown flags, turns the time into a ratio, and
 * scales the start-to-end way by Progress. Progress derives the Out and InOut curves from the one
 * In curve by mirroring it.
 */
#include "foundation/Util/Easing.h"

#include <cmath>
#include <numbers>

#include "base/Errors.h"
#include "foundation/Util/RAND.h"

namespace Util::Easing {

namespace {

using std::numbers::pi;

// Four parabolas that meet at height 1: with t = 1 / 2.75, the first gives 7.5625 / 7.5625 = 1,
// and the second starts from there.
double Bounce(double t) {
  const auto arc = [t](double middle, double height) { return 7.5625 * (t - middle) * (t - middle) + height; };
  if (t < 1 / 2.75) return arc(0, 0);
  if (t < 2 / 2.75) return arc(1.5 / 2.75, 0.75);
  if (t < 2.5 / 2.75) return arc(2.25 / 2.75, 0.9375);
  return arc(2.625 / 2.75, 0.984375);
}

// The curve that gathers speed. The others mirror it.
double In(EasingType type, double t, EasingFlag flag) {
  const bool both = flag == EasingFlag::InOut;
  switch (type) {
    case EasingType::Linear:
      return t;
    case EasingType::Quad:
      return t * t;
    case EasingType::Cubic:
      return t * t * t;
    case EasingType::Quart:
      return t * t * t * t;
    case EasingType::Quint:
      return t * t * t * t * t;
    case EasingType::Sine:
      return 1 - std::cos(t * pi / 2);
    case EasingType::Expo:
      // Begins at 2^-10, about 0.001, and not at 0.
      return std::exp2(10 * (t - 1));
    case EasingType::Circ:
      return 1 - std::sqrt(1 - t * t);
    case EasingType::Elastic: {
      const double period = both ? 0.45f : flag == EasingFlag::Out ? 0.3f : 0.3;
      // The shift by a quarter period puts the sine at -1 when t = 1, so the curve ends exactly at
      // 1.
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
    }
    case EasingType::Back: {
      const double overshoot = both ? 2.5949095 : 1.70158;
      // Below 0 until t = overshoot / (overshoot + 1), about 0.63 for 1.70158: the motion first
      // backs away from its goal.
      return t * t * ((overshoot + 1) * t - overshoot);
    }
    case EasingType::Bounce:
      return 1 - Bounce(1 - t);
  }
  ThrowKeyNotFound();
}

template <class V>
V Ease(EasingType type, EasingFlag flag, double elapsedTime, V start, V dist, double duration, bool safe) {
  // Comes before the division, so that a duration of 0 at time 0 doesn't give 0 / 0.
  if (std::fabs(elapsedTime) <= Constants::EpsilonDouble) return start;
  if (elapsedTime > duration && safe) return start + dist;
  if (flag != EasingFlag::In && flag != EasingFlag::Out && flag != EasingFlag::InOut) return start;
  return dist * Progress(type, flag, elapsedTime / duration) + start;
}

}  // namespace

double Progress(EasingType type, EasingFlag flag, double t) {
  if (flag == EasingFlag::In) return In(type, t, flag);
  if (flag == EasingFlag::Out) return 1 - In(type, 1 - t, flag);
  // Each half runs the whole In curve at half height. Quad at t = 0.75 gives 1 - 0.5 * 0.5 / 2 =
  // 0.875.
  return t < 0.5 ? In(type, 2 * t, flag) / 2 : 1 - In(type, 2 - 2 * t, flag) / 2;
}

double Calculation(EasingType type, EasingFlag flag, double elapsedTime, double start, double dist, double duration, bool safe) {
  return Ease(type, flag, elapsedTime, start, dist, duration, safe);
}
float Calculation(EasingType type, EasingFlag flag, float elapsedTime, float start, float dist, float duration, bool safe) {
  return static_cast<float>(Ease<double>(type, flag, elapsedTime, start, dist, duration, safe));
}
Vec2 PlayAction(EasingType type, EasingFlag flag, double elapsedTime, Vec2 startPos, Vec2 distPos, double duration, bool safe) {
  return Ease(type, flag, elapsedTime, startPos, distPos, duration, safe);
}

EasingFlag RandomFlag() { return static_cast<EasingFlag>(RAND::RangeInt(0, 2)); }
EasingType RandomType() { return static_cast<EasingType>(RAND::RangeInt(0, 7)); }

}  // namespace Util::Easing
