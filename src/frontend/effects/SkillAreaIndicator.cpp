#include "frontend/effects/SkillAreaIndicator.h"

void SkillAreaIndicator::SetGroundSkillUIPressed(GameCommon::ButtonType, int32_t) {}
void SkillAreaIndicator::UseGroundSkill() {}
