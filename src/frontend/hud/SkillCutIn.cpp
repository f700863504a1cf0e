#include "frontend/hud/SkillCutIn.h"

void SkillCutIn::Play(const Str&, const Str&, float) {}
void SkillCutIn::Stop() {}
