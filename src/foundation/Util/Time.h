// The time between frames, and the application's own time, which only moves forward.
#pragma once

#include "base/DateTime.h"

namespace Util {

class Time {
 public:
  void Init() { last_ = DateTime::UtcNow(); }
  // The time since Init or the last Update.
  TimeSpan Update();

  // Seconds since the first call.
  static double GetAppTime();
  // Stands in for GetAppTime while it is set; for tests.
  static double (*AppTimeSource)();

  // Seconds since the machine started, its sleep included: for waits that nobody may cut short or prolong by setting the clock.
  static double GetBootTime();
  static double (*BootTimeSource)();

 private:
  DateTime last_;
};

}  // namespace Util
