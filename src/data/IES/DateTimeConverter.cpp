#include "data/IES/DateTimeConverter.h"

#include <algorithm>

namespace IES {

int32_t DateTimeConverter::DateTimeToSeconds(DateTime dateTime) {
  const int64_t seconds = (dateTime - s_begin).Ticks() / TimeSpan::TicksPerSecond;
  return static_cast<int32_t>(std::clamp<int64_t>(seconds, INT32_MIN, INT32_MAX));
}
DateTime DateTimeConverter::SecondsToDateTime(int32_t seconds) { return s_begin + TimeSpan(seconds * TimeSpan::TicksPerSecond); }

}  // namespace IES
