/*
 * Reads a seekable stream whole into a string, and wraps a string as a stream.
 */
#include "foundation/Util/StreamUtil.h"

#include <iterator>
#include <sstream>

namespace Util::StreamUtil {

std::string StreamToText(std::istream& stream) {
  // A read to the end may leave failbit set, and seekg does nothing then.
  stream.clear();
  stream.seekg(0);
  std::string text(std::istreambuf_iterator<char>(stream), {});
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

std::istringstream StringToStream(std::string text) { return std::istringstream(std::move(text)); }

}  // namespace Util::StreamUtil
