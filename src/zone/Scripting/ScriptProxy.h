// A script's owner holds it behind a proxy, which keeps the script's exceptions from
// the rest of the zone. An exception is logged, the caller gets a neutral value, and that
// callback of that one script is not called again. Messages still reach a script that has
// failed on one.
#pragma once

#include <memory>
#include <string_view>

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

// A new script for a row that names it, behind its proxy: null if there is none of that name. The owner then makes
// itself known to it (Self).
template <class Script>
std::unique_ptr<Script> NewScript(GameEngine& engine, std::string_view className);

// A new script for a field object; `category` is the object's kind. Owner is to be set.
std::unique_ptr<IFieldObjectScript> NewScript(GameEngine& engine, std::string_view category, std::string_view className);

// Puts a script behind its proxy. ArgumentNullError if it is null.
template <class Script>
std::unique_ptr<Script> Guarded(std::unique_ptr<Script> script);

}  // namespace ZoneServerLib::Scripting
