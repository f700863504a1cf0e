// Writes lists, triples and maps in the syntax that StringParserNew reads. Nothing is
// escaped: an item that holds a separator doesn't read back as one.
#pragma once

#include "foundation/Util/StringParserNew.h"

namespace Util::StringFormatter {

Str ToStringList(std::span<const Str> items);  // {a,b,c}; the others have ";": {1;2;3}
Str ToStringList(std::span<const double> items);
Str ToStringList(std::span<const int32_t> items);
Str ToStringList(std::span<const Vec2> items);
Str ToStringList(std::span<const Vec3> items);
Str ToStringList(std::span<const Range<int32_t>> items);
Str ToStringList(std::span<const Range<double>> items);

Str ToIESFormString(const StringTuple& triple);                 // a:b:c
Str ToIESFormStringList(std::span<const StringTuple> triples);  // {a:b:c;d:e:f}

Str ToIESFormString(const Dict<Str, Str>& map);  // {hp:10;name:x}
Str ToIESFormStringList(const Dict<Str, int32_t>& map);
Str ToIESFormStringList(const Dict<Str, double>& map);
// An entry for each element, with the key repeated.
Str ToIESFormStringList(const Dict<Str, Seq<Str>>& map);

}  // namespace Util::StringFormatter
