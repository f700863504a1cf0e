// Between streams and UTF-8 text.
#pragma once

#include <iosfwd>
#include <string>

namespace Util::StreamUtil {

// The whole stream from its start, without a byte-order mark.
std::string StreamToText(std::istream& stream);
std::istringstream StringToStream(std::string text);

}  // namespace Util::StreamUtil
