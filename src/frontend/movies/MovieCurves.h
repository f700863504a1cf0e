// How things move in cutscenes.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/Curves.h"

namespace MovieToolGlobalUtill {

// By the numbers that cutscenes name, over a time of 1.
const std::vector<engine::Curve>& AnimationCurve();
// The first one, with a line in the log, if there is none of that number.
const engine::Curve& CurveOf(int32_t number);

}  // namespace MovieToolGlobalUtill
