// The computed properties of a skill, from its row and from its owner's modifiers for all skills or
// of this one. The skill's live object is a child of its owner's.
#pragma once

#include "data/IES/Fwd.h"

namespace ZoneServerLib::Scripting::SkillCP {

// Binds all formulas and, for the skills of a player or an NPC, installs the dependency graph.
void Bind(IES::IESObject& skill);

}  // namespace ZoneServerLib::Scripting::SkillCP
