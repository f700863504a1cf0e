// How long something takes, over many times.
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

// The frames of a map.
class PerformanceCollector : public TimeStatistics {
 public:
  Str Name;

  void BeginFrame(const Str& name);
  void EndFrame();

 private:
  int64_t start_ = 0;
};

}  // namespace ZoneServerLib
