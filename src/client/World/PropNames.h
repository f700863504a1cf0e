// Names of properties that are read in each frame or for each object.
#pragma once

#include "base/Sym.h"

namespace ClientLib::PropNames {

// As inline constants these exist once for the whole program, so a lookup needn't make a Sym from
// text each time.
inline const Sym HP{"HP"};
inline const Sym MaxHP{"MaxHP"};
inline const Sym MP{"MP"};
inline const Sym MaxMP{"MaxMP"};
inline const Sym Level{"Level"};
// ForEachAliveByRelation passes over objects without this property.
inline const Sym Faction{"Faction"};
inline const Sym MoveSpeed{"MoveSpeed"};
inline const Sym Radius{"Radius"};
inline const Sym OwnerHandle{"OwnerHandle"};
// Holds a handle, which GetFieldObjectHavingAggro compares with the one it is given.
inline const Sym AggroTarget{"AggroTarget"};
// Its presence alone, whatever the value, lets RegisterActiveCollider list an object.
inline const Sym ColliderType{"ColliderType"};
inline const Sym UnableToAttack{"UnableToAttack"};
inline const Sym UnusableActiveSkill{"UnusableActiveSkill"};
inline const Sym UnableToMove{"UnableToMove"};
inline const Sym UnusableConsumeItem{"UnusableConsumeItem"};
inline const Sym IgnoreAttached{"IgnoreAttached"};
inline const Sym IgnoreTargeting{"IgnoreTargeting"};
inline const Sym IgnoreTargetChange{"IgnoreTargetChange"};
inline const Sym HidingType{"HidingType"};
inline const Sym BuffTag{"BuffTag"};

}  // namespace ClientLib::PropNames
