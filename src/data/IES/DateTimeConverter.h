// Dates in properties: whole seconds since the start of 2010, UTC.
#pragma once

#include "base/DateTime.h"

namespace IES::DateTimeConverter {

inline constexpr DateTime s_begin{2010, 1, 1, 0, 0, 0, DateTimeKind::Utc};

// Takes the moment as it stands, whatever its kind.
int32_t DateTimeToSeconds(DateTime dateTime);
DateTime SecondsToDateTime(int32_t seconds);

}  // namespace IES::DateTimeConverter
