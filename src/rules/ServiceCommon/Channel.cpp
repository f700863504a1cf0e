/*
 * Joins three numbers into a channel code with dashes and splits such a code again.
 */
#include "rules/ServiceCommon/Channel.h"

#include <string>

#include "base/Numbers.h"

namespace ServiceCommon::ChannelCodeParser {

Str Parse(int32_t daemonId, int32_t zoneId, int32_t channelHandle) {
  return std::to_string(daemonId) + '-' + std::to_string(zoneId) + '-' + std::to_string(channelHandle);
}

Str ParseLocal(int32_t zoneId) { return Parse(0, zoneId, 0); }

Code GetValueFromCode(std::string_view channelCode) {
  const size_t first = channelCode.find('-');
  const size_t second = channelCode.find('-', first + 1);
  Code code;
  // Only the last number needs a sign check: a minus before the others is taken for a separator
  // and leaves an empty part, while "1-2--3" would yield -3.
  if (first == channelCode.npos || second == channelCode.npos || !TryParse(channelCode.substr(0, first), code.daemonId) ||
      !TryParse(channelCode.substr(first + 1, second - first - 1), code.zoneId) ||
      !TryParse(channelCode.substr(second + 1), code.channelHandle) || code.channelHandle < 0)
    return {};
  return code;
}

}  // namespace ServiceCommon::ChannelCodeParser
