// What the scripts of all characters do alike: stats, base properties, regeneration.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Scripting::FieldCharBase {

// Binds the stats that every character has. Once for each character.
void SetFieldCharCP(IFieldChar& fc);
void SetFieldCharBaseProperty(IFieldChar& fc);
// On each tick of the script.
void HPUpdate(IFieldChar& fc);
void MPUpdate(IFieldChar& fc);

}  // namespace ZoneServerLib::Scripting::FieldCharBase
