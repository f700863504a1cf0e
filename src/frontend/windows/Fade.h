// Darkens the whole window and uncovers it again, on the way from one place to another:
//
//   FadeOut(0, 0.5f, [] { ChangeRoom(); FadeIn(0.3f, 0.5f); });
//
// All times are in seconds. A new one takes the place of the one under way, whose end isn't told: what was to be done then is done at the
// end of the new one, unless that has something of its own to do.
#pragma once

#include "base/Func.h"

// After a wait, dark or clear within so many seconds.
void FadeOut(float wait, float seconds, Func<void()> then = {});
void FadeIn(float wait, float seconds, Func<void()> then = {});
// Dark within `in`, clear again within `out`, which begins `wait` after the start. Until then, `eachFrame` holds the camera where it
// belongs.
void FadeInOut(float in, float out, float wait, Func<void()> then = {}, Func<void()> eachFrame = {});

// Too dark to read.
bool IsDark();
