// A tick clock that its owner advances by time steps, in seconds. A step yields at most one
// tick, and the next is due a period after it: ticks missed in a long step are not made up.
#pragma once

namespace Util {

class Clock {
 public:
  explicit constexpr Clock(double period = 1) noexcept : period_(period), nextTick_(period) {}

  constexpr void Reset() noexcept { *this = Clock(period_); }

  constexpr double TickTime() const noexcept { return period_; }
  constexpr void TickTime(double period) noexcept {
    period_ = period;
    nextTick_ = lastTick_ + period;
  }
  constexpr double TimeSinceReset() const noexcept { return time_; }
  constexpr double ClockTime() const noexcept { return time_; }
  constexpr void ClockTime(double time) noexcept { time_ = time; }

  // Whether a tick came.
  constexpr bool Update(double step) noexcept {
    time_ += step;
    if (!(time_ > nextTick_ + delay_)) return false;
    delay_ = 0;
    Tick();
    return true;
  }
  // The same, but the extra delay doesn't count, and a clock without a period never ticks.
  constexpr bool Update(double step, double& sinceLastTick) noexcept {
    time_ += step;
    sinceLastTick = time_ - lastTick_;
    if (period_ == 0 || !(time_ > nextTick_)) return false;
    Tick();
    return true;
  }
  // Whether a tick would come, without advancing.
  constexpr bool IsTickReached(double step) const noexcept { return time_ + step > nextTick_; }
  // Of the next tick only.
  constexpr void AddTempDelay(double delay) noexcept { delay_ = delay; }

 private:
  constexpr void Tick() noexcept {
    lastTick_ = time_;
    nextTick_ = time_ + period_;
  }

  double period_, nextTick_, lastTick_ = 0, delay_ = 0, time_ = 0;
};

}  // namespace Util
