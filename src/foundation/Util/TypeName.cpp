/*
 * Turns a type's mangled name into a readable one and keeps what follows the last colon.
 */
#include "foundation/Util/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Util {

Str TypeName(const std::type_info& type) {
  int status;
  const std::unique_ptr<char, decltype(&std::free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
  const std::string_view name = full ? full.get() : type.name();
  // Without a colon, rfind gives npos, and npos + 1 is 0: the whole name stays.
  return Str(name.substr(name.rfind(':') + 1));
}

}  // namespace Util
