// Version texts of two to four numbers: "1.2", "1.2.3.4".
#pragma once

#include <compare>
#include <cstdint>
#include <string_view>

namespace Util {

struct Version {
  int32_t Major = 0, Minor = 0, Build = -1, Revision = -1;  // -1: not given
  friend auto operator<=>(const Version&, const Version&) = default;
};

namespace VersionHelper {
bool TryParse(std::string_view text, Version& version);
}

}  // namespace Util
