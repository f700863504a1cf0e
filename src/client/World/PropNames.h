// Names of properties that are read in each frame or for each object.
#pragma once

#include "base/Sym.h"

namespace ClientLib::PropNames {

#define NAME(name) \
  inline const Sym name { #name }
NAME(HP);
NAME(MaxHP);
NAME(MP);
NAME(MaxMP);
NAME(Level);
NAME(Faction);
NAME(MoveSpeed);
NAME(Radius);
NAME(OwnerHandle);
NAME(AggroTarget);
NAME(ColliderType);
NAME(UnableToAttack);
NAME(UnusableActiveSkill);
NAME(UnableToMove);
NAME(UnusableConsumeItem);
NAME(IgnoreAttached);
NAME(IgnoreTargeting);
NAME(IgnoreTargetChange);
NAME(HidingType);
NAME(BuffTag);
#undef NAME

}  // namespace ClientLib::PropNames
