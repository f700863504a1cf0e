// Fingers over the screens that show where to touch.
#pragma once

#include "base/Str.h"

// A row of "UITouchGuide". Its touches close it.
void ShowTouchGuide(const Str& name);
void CloseTouchGuide();
