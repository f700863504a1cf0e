// What is left of a wait, over what it is for.
#pragma once

#include "frontend/kit/View.h"

// Seconds are rounded up, or cut: then the last one counts down without a number.
enum class Seconds : uint8_t { Up, Cut };
// The sweep shrinks as the wait ends. Both parts may be missing.
void ShowCooldown(const Use<Sprite>& sweep, const Use<Label>& label, double left, double whole, Seconds how);
