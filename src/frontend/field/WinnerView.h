// From where the field's camera looks at who has won a dungeon.
#pragma once

#include <vector>

#include "engine/Math.h"

struct WinnerView {
  engine::Vector3 Offset, Angles;  // as the camera has them
  float Near = 1;                  // what stands before that is looked through
};

// Corners of something that has to be in the picture as a whole.
using SeenWhole = std::vector<engine::Vector3>;
// As near as can be, with the winner free to be seen, and nothing hidden behind something else, if there is such a place.
WinnerView FindWinnerView(engine::Vector3 winner, bool isRiding, const std::vector<SeenWhole>& others);
