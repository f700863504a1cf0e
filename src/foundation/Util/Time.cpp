/*
 * Measures the span between updates from the system's UTC time, and app and boot time in seconds
 * from clocks that a function pointer can replace.
 */
#include "foundation/Util/Time.h"

#include <chrono>
#include <ctime>

namespace Util {

double (*Time::AppTimeSource)() = nullptr;
double (*Time::BootTimeSource)() = nullptr;

TimeSpan Time::Update() {
  // Init overwrites last_, so the old value has to be kept first.
  const DateTime before = last_;
  Init();
  return last_ - before;
}

double Time::GetAppTime() {
  if (AppTimeSource) return AppTimeSource();
  // Set at the first call that finds no source, which therefore gives about 0.
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double Time::GetBootTime() {
  if (BootTimeSource) return BootTimeSource();
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

}  // namespace Util
