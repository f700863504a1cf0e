/*
 * Draws the rest of a wait as a sweep and a number, and leaves the label alone while it already
 * shows that number.
 */
#include "frontend/hud/Cooldown.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"

void ShowCooldown(const Use<Sprite>& sweep, const Use<Label>& label, double left, double whole, Seconds how) {
  left = std::max(left, 0.);
  if (sweep) sweep->Fill = left > 0 ? Share(left, whole) : 0;
  if (!label) return;
  const auto seconds = static_cast<int32_t>(how == Seconds::Up ? std::ceil(left) : left);
  int32_t shown = 0;
  // An empty label counts as 0; text that isn't a number becomes -1, which no wait gives, so it is
  // replaced.
  if (!label->Text.empty() && !TryParse(label->Text, shown)) shown = -1;
  if (shown != seconds) SetLabelText(label, seconds);
}
