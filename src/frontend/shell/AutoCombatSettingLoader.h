// Whose settings of automatic combat are loaded. Without a name, they are loaded again.
#pragma once

#include "base/Str.h"

namespace AutoCombatSettingLoader {

inline Str CurrentPlayerName;
inline constexpr char Separator[] = "_";

}  // namespace AutoCombatSettingLoader
