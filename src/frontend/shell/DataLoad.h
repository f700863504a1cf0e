// The game's tables.
#pragma once

#include "base/Str.h"
#include "data/IES/IESParseOptions.h"

namespace GameManager {

// For texts in another language, which add nothing.
inline constexpr IES::IESParseOptions kTranslate{IES::IESParseOptions::ResolveAction::Merge,
                                                 IES::IESParseOptions::ResolveAction::MergeIfExist,
                                                 IES::IESParseOptions::ResolveAction::Replace};

// In place of all others: those that the program brings along, for its first screens.
void LoadDataInResources();

// Why ReloadXML, which is over then, hasn't completed; absent else.
const Str& DataLoadError();

}  // namespace GameManager
