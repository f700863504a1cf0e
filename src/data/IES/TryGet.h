// For rows and tables that there needn't be. What IESTableManager looks up in vain is a mistake, and reported.
#pragma once

#include <string_view>

#include "data/IES/Fwd.h"
#include "data/IES/Key.h"

namespace IES::IESTableManager {

// Null if there is none.
Ptr<IESTable> TryGetTable(Key idSpace);
Ptr<IESClass> TryGetClass(Key idSpace, std::string_view className);

}  // namespace IES::IESTableManager
