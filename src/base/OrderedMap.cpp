#include "base/OrderedMap.h"

#include "base/Errors.h"

namespace base {

void ThrowDuplicateKey() { throw ArgumentError("An item with the same key has already been added."); }
void ThrowTableTooLarge() { throw OverflowError("A table can't hold that many items."); }

}  // namespace base
