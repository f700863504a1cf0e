// The main menu, the bar of shortcuts beside it, and the dots on both.
#pragma once

#include "base/Str.h"

namespace engine {
class GameObject;
}

namespace Hud {

// On a button of the menu, which the dot's content names; on a shortcut. False if there is none.
bool SetMenuDot(const Str& content, bool isOn, bool isRed);
bool SetShortcutDot(const Str& content, bool isOn, bool isRed);
// The trees that switch these dots on and off. They live as long as `field`.
void MakeMenuDots(engine::GameObject& field);

}  // namespace Hud

// A content that the family may use from now on has come to the bar.
void LeftTopQuickButtonUnlockEvent(const Str& unlock);
