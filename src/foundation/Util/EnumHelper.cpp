/*
 * Looks names and values up in an enumeration's EnumInfo; a failed lookup becomes an
 * InvalidOperationError that tells the text or number and the enumeration.
 */
#include "foundation/Util/EnumHelper.h"

#include "base/Errors.h"
#include "base/Format.h"

namespace Util {

int64_t ParseEnum(const EnumInfo& info, std::string_view text, bool ignoreCase) {
  if (const auto* member = info.Find(text, ignoreCase)) return member->Value;
  throw InvalidOperationError(Format("value {0} is not a valid '{1}' value", text, info.Name()));
}

const Str& WriteEnum(const EnumInfo& info, int64_t value) {
  if (const auto* member = info.Find(value)) return member->Name;
  throw InvalidOperationError(Format("value {0} is not a valid '{1}' value", value, info.Name()));
}

}  // namespace Util
