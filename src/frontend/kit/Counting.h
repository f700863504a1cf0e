// Numbers that count up or down before the player's eyes:  StartRoutine(SetPoint(Label_Money, 1500, 1200));
#pragma once

#include "engine/Wait.h"

namespace engine {
struct Label;
}

namespace kit {

base::Routine<engine::Wait> SetPoint(engine::Live<engine::Label> label, int64_t target, int64_t current, float seconds = 0.2f);

}  // namespace kit

using namespace kit;
