// Shows how far a skill reaches, and where on the ground it will strike.
#pragma once

#include "engine/Scene.h"
#include "rules/GameCommon/Fwd.h"

struct UI_SkillTouchArea;

namespace SkillAreaIndicator {

inline engine::Live<engine::Component> TouchArea;  // the UI_SkillTouchArea, shown while the player aims

// The player's finger lies on the area for the skill of that button.
void SetGroundSkillUIPressed(GameCommon::ButtonType button, int32_t finger);
void UseGroundSkill();

}  // namespace SkillAreaIndicator
