// Statistics of durations.
#pragma once

#include <cstdint>

#include "base/DateTime.h"
#include "base/Str.h"

namespace ZoneServerLib {

struct TimeStatistics {
  int32_t Count = 0;
  TimeSpan TimeMin, TimeMax, TimeAvg;

  void Add(TimeSpan time);
};

// Durations of a map's frames.
class PerformanceCollector : public TimeStatistics {
 public:
  Str Name;

  void BeginFrame(const Str& name);
  void EndFrame();

 private:
  int64_t start_ = 0;
};

}  // namespace ZoneServerLib
