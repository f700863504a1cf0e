/*
 * Checks an event row against the current time and maps a count of clears to a reward index,
 * keeping no state between calls.
 */
#include "rules/PureFormula/DailyEventUtil.h"

#include <algorithm>

#include "data/IES/IESClass.h"
#include "foundation/Util/StringParserNew.h"

namespace PureFormula::DailyEventUtil {

bool IsOpen(const IES::IESClass& event) {
  if (!event.GetBoolOrDefault("Activate")) return false;
  // An empty date leaves that end open, and both ends are inclusive.
  const auto read = [&](const char* column, DateTime otherwise) {
    const Str text = event.GetStringOrDefault(column);
    return text.empty() ? otherwise : Util::StringParserNew::ToDateTime(text);
  };
  try {
    const DateTime now = DateTime::Now();
    return read("StartDateTime", DateTime::MinValue) <= now && now <= read("EndDateTime", DateTime::MaxValue);
  } catch (const std::exception&) {
    return false;
  }
}

int32_t ClearsThatCount(const IES::IESClass& event, int32_t clears, DateTime lastClear) {
  // Only the dates are compared, so a clear late yesterday still continues the run.
  const bool isBroken = event.GetStringOrDefault("EventType") == "Continuous" && lastClear.Date() != DateTime::Now().Date().AddDays(-1);
  return isBroken ? 0 : clears;
}

int32_t NextReward(const IES::IESClass& event, int32_t clears, int32_t rewards) {
  const Str type = event.GetStringOrDefault("RewardType");
  if (type == "Once") return clears;
  // With 5 rewards, 7 clears give index 2; the check for 0 avoids a division by zero.
  if (type == "Rotate") return rewards ? clears % rewards : clears;
  // Stays on the last index: 9 clears of 5 rewards give 4, and 0 rewards give -1.
  if (type == "Last") return std::min(clears, rewards - 1);
  return -1;
}

}  // namespace PureFormula::DailyEventUtil
