// What the player sees while his hero lies on the ground: how to come back.
#pragma once

#include "base/Func.h"

namespace DeadScreen {

// In a dungeon, which decides what happens. It ends after so many seconds. Without `resurrect` nobody rises there.
void OpenInDungeon(float seconds, Func<void()> end, Func<void()> resurrect);
// The zone refused the player's last choice.
void OnFailed(float restCooldown);

}  // namespace DeadScreen
