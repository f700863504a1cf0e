// An item that lifts the binding of another one.
#pragma once

#include <cstdint>

// Lets the player choose which one.
void ShowBindUnlock(int32_t unlockHandle);
