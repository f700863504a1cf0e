// The zone's clock, in seconds, and how far what is shown lags behind it.
#pragma once

#include "client/Session/Subject.h"

namespace ClientLib {

class WorldClock final : public Subject {
 public:
  using Subject::Subject;

  double Now() const { return now_; }
  void Set(double now) { now_ = now; }
  void Advance(double seconds) { now_ += seconds; }

  // The time up to which the zone's reports are shown: now, less the delay.
  double Shown() const { return now_ - delay_; }
  float Delay() const { return delay_; }
  void Delay(float value) { delay_ = value; }

  void Forget(Ended what) override {
    if (what != Ended::Zone) now_ = 0;  // a new zone has set it already
  }

 private:
  double now_ = 0;
  float delay_ = 0.2f;
};

}  // namespace ClientLib
