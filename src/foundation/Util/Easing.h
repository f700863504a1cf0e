// Eased motion of a number or a ground position over time.
#pragma once

#include "base/Enum.h"
#include "foundation/Util/Vec2.h"

namespace Util {

ENUM(EasingType, int32_t, Linear, Quad, Cubic, Quart, Quint, Sine, Expo, Circ, Elastic, Back, Bounce);
ENUM(EasingFlag, int32_t, In, Out, InOut);

namespace Easing {

// How much of the way is done after `t` of the time, where 0 to 1 is the whole motion.
// KeyNotFoundError for an unknown type.
double Progress(EasingType type, EasingFlag flag, double t);

// Where a move from `start` by `dist` has come to. Past the duration the curve goes on,
// unless `safe` stops it at the end.
double Calculation(EasingType type, EasingFlag flag, double elapsedTime, double start, double dist, double duration, bool safe);
float Calculation(EasingType type, EasingFlag flag, float elapsedTime, float start, float dist, float duration, bool safe);
Vec2 PlayAction(EasingType type, EasingFlag flag, double elapsedTime, Vec2 startPos, Vec2 distPos, double duration, bool safe);

// In or Out, and one of the types from Linear to Expo.
EasingFlag RandomFlag();
EasingType RandomType();

}  // namespace Easing
}  // namespace Util
