// The game's texts by their ids.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

// In the language that was loaded. A missing one is empty.
namespace TextDictionary {
Str Get(int32_t id);
// Texts that tell how long an input may or must be, in full-width and half-width characters.
Str TextLengthMax(int32_t full, int32_t half);
Str TextLengthMin(int32_t full, int32_t half);
}  // namespace TextDictionary

// A row's text in the device's language, else the one for all: "Name_jp" or "Name".
Str GetStringWithLangCode(const IES::IESClass& row, std::string_view propName);

// The few that are needed before the others are loaded, in the device's language.
namespace BuiltinTextDictionary {
Str Get(int32_t id);
}
