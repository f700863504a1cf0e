// How long frames take on the processor, whatever else the machine is doing:
//
//   times.Begin();
//   session.Frame();
//   times.End();
//   times.Report(state.counters);
#pragma once

#include <algorithm>
#include <ctime>
#include <numeric>
#include <vector>

namespace Tests {

class FrameTimes {
 public:
  void Begin() { start_ = Now(); }
  void End() { times_.push_back(Now() - start_); }

  // To a benchmark's counters: the mean, what 99 of 100 frames stay below, and the worst.
  template <class Counters>
  void Report(Counters& counters) {
    std::ranges::sort(times_);
    counters["mean_us"] = std::accumulate(times_.begin(), times_.end(), 0.0) / static_cast<double>(times_.size());
    counters["p99_us"] = times_[times_.size() * 99 / 100];
    counters["worst_us"] = times_.back();
  }

 private:
  // Of this thread.
  static double Now() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
  }

  double start_ = 0;
  std::vector<double> times_;
};

}  // namespace Tests
