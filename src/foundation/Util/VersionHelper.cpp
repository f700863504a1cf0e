/*
 * Reads a version text part by part, refusing negative numbers.
 */
#include "foundation/Util/VersionHelper.h"

#include "base/Numbers.h"
#include "foundation/Util/Split.h"

namespace Util {

bool VersionHelper::TryParse(std::string_view text, Version& version) {
  version = {};
  // Filled separately, so that a failure leaves the caller the defaults, not half a version.
  Version read;
  int32_t* const places[] = {&read.Major, &read.Minor, &read.Build, &read.Revision};
  size_t count = 0;
  // A fifth part fails before places is indexed with 4.
  for (auto parts = Split(text, '.'); parts.MoveNext(); ++count)
    if (count == 4 || !base::TryParse(parts.Current, *places[count]) || *places[count] < 0) return false;
  if (count < 2) return false;
  version = read;
  return true;
}

}  // namespace Util
