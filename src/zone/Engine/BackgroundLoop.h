// Runs a step again and again on a thread of its own, beside the engine's frames, until the
// loop is stopped or destroyed.
#pragma once

#include <thread>

#include "base/Func.h"

namespace ZoneServerLib {

class BackgroundLoop {
 public:
  // The step returns the seconds to wait until the next one.
  void Start(Func<double(const std::stop_token&)> step);
  // Ends the wait, and waits for the end of a running step.
  void Stop() { thread_ = {}; }

 private:
  std::jthread thread_;
};

}  // namespace ZoneServerLib
