// New dots for the abilities that the character may learn by now, below "Job" and the job's name:
//   NewDots()->Find("Job", "Duelist", "JobAbility")
//   NewDots()->Find("Job", "Duelist", "SkillAbility", "SkillSlot1")
#pragma once

#include "data/IES/IESClass.h"
#include "frontend/dots/Tree.h"

namespace Dots {

// Nothing if the tree has no "Job", or the job already.
void SetJobNode(Tree& tree, const IES::IESClass& job);

}  // namespace Dots
