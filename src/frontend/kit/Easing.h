// How bars and cameras of the screens ease. Moves of the game itself take Util::Easing, which these share.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "engine/Math.h"

namespace Easing {

ENUM(EasingType, int32_t, easeLinear, easeSwing, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic,
     easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine, easeOutSine, easeInOutSine,
     easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, easeInElastic, easeOutElastic, easeInOutElastic,
     easeInBack, easeOutBack, easeInOutBack, easeInBounce, easeOutBounce, easeInOutBounce);

// From `start` by `change`, in that time.
float Ease(EasingType type, float elapsedTime, float start, float change, float duration);
// Always straight on.
engine::Vector3 EasingForVector3(EasingType type, float elapsedTime, float duration, engine::Vector3 start, engine::Vector3 dist);

}  // namespace Easing
