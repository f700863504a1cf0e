#include "base/Errors.h"

#include "base/Format.h"
#include "base/OrderedMap.h"

namespace base {

void ThrowNull() { throw NullError(); }
void ThrowIndex() { throw IndexError(); }
void ThrowKeyNotFound() { throw KeyNotFoundError(); }
void ThrowKeyNotFound(std::string_view key) {
  throw KeyNotFoundError(Format("The given key '{0}' was not present in the dictionary.", key));
}
void ThrowKeyNotFound(int64_t key) { throw KeyNotFoundError(Format("The given key '{0}' was not present in the dictionary.", key)); }

}  // namespace base
