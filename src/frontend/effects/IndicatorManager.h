// Marks on the ground: where the player goes, and under the chosen target.
#pragma once

#include "engine/Math.h"

class Agent;

namespace IndicatorManager {

void UpdateGroundIndicator(engine::Vector3 place);
void UpdateGroundIndicatorOnMovie(engine::Vector3 place);
void UpdateTargetIndicator(Agent& target);
void TurnOff(bool immediate);

}  // namespace IndicatorManager
