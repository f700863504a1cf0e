/*
 * Times frames on the steady clock and folds each duration into a running count, minimum, maximum
 * and average.
 */
#include "zone/Engine/PerformanceCollector.h"

#include <chrono>

namespace ZoneServerLib {

namespace {
int64_t Now() {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::TicksPerSecond>>;
  return std::chrono::duration_cast<Ticks>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}  // namespace

void TimeStatistics::Add(TimeSpan time) {
  if (Count == 0) TimeMin = TimeMax = time;
  if (time < TimeMin) TimeMin = time;
  if (time > TimeMax) TimeMax = time;
  // Rebuilt from the stored average, which is cut to whole ticks: after 10 and 20 it is 15, then
  // 30 gives (15 * 2 + 30) / 3 = 20.
  TimeAvg = TimeSpan((TimeAvg.Ticks() * Count + time.Ticks()) / (Count + 1));
  ++Count;
}

void PerformanceCollector::BeginFrame(const Str& name) {
  Name = name;
  start_ = Now();
}

void PerformanceCollector::EndFrame() { Add(TimeSpan(Now() - start_)); }

}  // namespace ZoneServerLib
