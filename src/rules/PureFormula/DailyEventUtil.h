// When daily events run, and which of their rewards comes next. Days are those of the player's calendar.
#pragma once

#include "base/DateTime.h"
#include "data/IES/Fwd.h"

namespace PureFormula::DailyEventUtil {

// Whether the row of an event is active, and now is in its time. A date that can't be read makes it invalid.
bool IsOpen(const IES::IESClass& event);

// How many of the family's clears count: some events ask for one on each day, and begin anew otherwise.
int32_t ClearsThatCount(const IES::IESClass& event, int32_t clears, DateTime lastClear);

// The reward that comes after so many clears, of that many. There may be none: it is -1 then, or lies behind the last.
int32_t NextReward(const IES::IESClass& event, int32_t clears, int32_t rewards);

}  // namespace PureFormula::DailyEventUtil
