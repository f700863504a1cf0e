#include "frontend/kit/Easing.h"

#include "foundation/Util/Easing.h"

namespace Easing {

float Ease(EasingType type, float elapsedTime, float start, float change, float duration) {
  if (elapsedTime == 0) return start;
  if (elapsedTime == duration || duration <= 0) return start + change;
  // Each curve comes three times: in, out, both.
  int32_t number = static_cast<int32_t>(type);
  if (number == static_cast<int32_t>(EasingType::easeSwing)) number = static_cast<int32_t>(EasingType::easeOutQuad);
  const bool isStraight = number < 2 || number > static_cast<int32_t>(EasingType::easeInOutBounce);
  const double t = static_cast<double>(elapsedTime) / duration;
  const double done = isStraight ? t
                                 : Util::Easing::Progress(static_cast<Util::EasingType>((number - 2) / 3 + 1),
                                                          static_cast<Util::EasingFlag>((number - 2) % 3), t);
  return start + static_cast<float>(change * done);
}

engine::Vector3 EasingForVector3(EasingType, float elapsedTime, float duration, engine::Vector3 start, engine::Vector3 dist) {
  if (dist.x * dist.x + dist.y * dist.y + dist.z * dist.z < 1e-10f) dist = {1, 1, 1};
  return start + dist * (elapsedTime / duration);
}

}  // namespace Easing
