// How things move in cutscenes.
#pragma once

#include <vector>

#include "engine/Curves.h"

namespace MovieToolGlobalUtill {

// By the numbers that cutscenes name, over a time of 1.
const std::vector<engine::Curve>& AnimationCurve();

}  // namespace MovieToolGlobalUtill
