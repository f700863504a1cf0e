#include "base/Errors.h"

namespace base {

void ThrowNull() { throw NullError(); }
void ThrowIndex() { throw IndexError(); }
void ThrowKeyNotFound() { throw KeyNotFoundError(); }

}  // namespace base
