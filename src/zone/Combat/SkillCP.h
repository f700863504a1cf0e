// The numbers of a skill, from its row's and from what its owner changes of all skills or
// of this one. The skill's live object is a child of its owner's.
#pragma once

#include "data/IES/Fwd.h"

namespace ZoneServerLib::Scripting::SkillCP {

// Binds all formulas and, for the skills of a player or an NPC, gives the graph.
void Bind(IES::IESObject& skill);

}  // namespace ZoneServerLib::Scripting::SkillCP
