// Script behaviour that all characters have in common: stats, base properties, regeneration.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::FieldCharBase {

// Binds the stats that every character has. Once for each character.
void SetFieldCharCP(FieldObject& fc);
void SetFieldCharBaseProperty(FieldObject& fc);
// On each tick of the script.
void HPUpdate(FieldObject& fc);
void MPUpdate(FieldObject& fc);

}  // namespace ZoneServerLib::Scripting::FieldCharBase
