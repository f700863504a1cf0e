// Between the names and the values of an enumeration, strictly: no numbers, no
// blanks, no combined flags. EnumHelper<E>::Parse("Fire").
#pragma once

#include "base/EnumInfo.h"

namespace Util {

int64_t ParseEnum(const EnumInfo& info, std::string_view text, bool ignoreCase);
const Str& WriteEnum(const EnumInfo& info, int64_t value);

template <NamedEnum E>
struct EnumHelper {
  // InvalidOperationError if there is no such name.
  static E Parse(std::string_view text, bool ignoreCase = false) { return static_cast<E>(ParseEnum(EnumInfoOf<E>(), text, ignoreCase)); }
  static bool TryParse(std::string_view text, E& value, bool ignoreCase = false) {
    const auto* member = EnumInfoOf<E>().Find(text, ignoreCase);
    value = member ? static_cast<E>(member->Value) : E();
    return member;
  }
  // The first name that was declared for the value; InvalidOperationError if there is none.
  static const Str& Write(E value) { return WriteEnum(EnumInfoOf<E>(), static_cast<int64_t>(value)); }
  static bool TryWrite(E value, Str& text) {
    const auto* member = EnumInfoOf<E>().Find(static_cast<int64_t>(value));
    text = member ? member->Name : Str();
    return member;
  }
  // Reads the names now, so that the first conversion costs nothing.
  static void Caching() { EnumInfoOf<E>(); }
};

}  // namespace Util
