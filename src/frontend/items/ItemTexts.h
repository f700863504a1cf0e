// Texts that all descriptions of items share, of one that somebody has or of a row.
#pragma once

#include <initializer_list>

#include "base/Str.h"
#include "data/IES/Fwd.h"

// "Sword / One-handed"
Str KindOf(const IES::IPropertyView& item);
// Cards tell of their first level and, in colour, of their own.
Str DescriptionOf(const IES::IPropertyView& item);
// A line each; none for empty ones.
Str Lines(std::initializer_list<Str> lines);
