// Work that goes on beside the engine's frames, on a thread of its own, until the
// loop is stopped or gone.
#pragma once

#include <thread>

#include "base/Func.h"

namespace ZoneServerLib {

class BackgroundLoop {
 public:
  // The step gives the seconds to wait until the next one.
  void Start(Func<double(const std::stop_token&)> step);
  // Cuts the wait short and lets a running step end.
  void Stop() { thread_ = {}; }

 private:
  std::jthread thread_;
};

}  // namespace ZoneServerLib
