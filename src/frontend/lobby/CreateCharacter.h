// A new hero is there. `StartGame`: it is the family's first one, who sets out at once.
#pragma once

#include <cstdint>

struct UIEvent_CreateCharacter {
  int32_t Slot = 0;
  bool StartGame = false;
};
