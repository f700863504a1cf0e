// A screen that closes as soon as the player clicks anywhere beside it: lists to sort and filter by.
#pragma once

#include "frontend/kit/Screen.h"

namespace UIClickFocus {

// For OnShown. Another such screen closes at once.
void Register(UIElement& target);
// Whether a click there leaves it open: on the screen itself, on a system popup, or if there is none.
bool NotExist(GameObject& clicked);
void CloseRegisteredElement();

}  // namespace UIClickFocus
