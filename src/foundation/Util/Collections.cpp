/*
 * Parses numbers leniently and draws random indexes for the collection templates.
 */
#include "foundation/Util/Collections.h"

#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"

namespace Util {

int32_t ToIntOr0(std::string_view text) noexcept {
  int32_t value;
  return TryParse(text, value) ? value : 0;
}

int32_t RandomIndex(size_t size, const char* warning) {
  if (size) return RAND::RangeInt(0, static_cast<int32_t>(size));
  Logger::Log::Warn("RandomSelect", warning);
  // GetAt turns -1 into the type's default, so RandomSelect needs no check.
  return -1;
}

}  // namespace Util
