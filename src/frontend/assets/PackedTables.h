// Tables that the game reads only when they are asked for: packed one by one in a bundle, or, while the data are still being made, among
// the others.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

// Null if neither has it.
Ref<IES::IESTable> FindTable(const Str& id, const char* bundle);
