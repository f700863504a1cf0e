// Look-ups of rows and tables that may be missing. IESTableManager reports a missing one as an error.
#pragma once

#include <string_view>

#include "data/IES/Fwd.h"
#include "data/IES/Key.h"

namespace IES::IESTableManager {

// Null if there is none.
Ptr<IESTable> TryGetTable(Key idSpace);
Ptr<IESClass> TryGetClass(Key idSpace, std::string_view className);

}  // namespace IES::IESTableManager
