// Base of the things that requests to the web game service are about, such as items. While
// a request is under way nothing else may happen to its thing.
#pragma once

#include <utility>

#include "base/Promise.h"

namespace ZoneServerLib {

class AwaitsWeb {
 public:
  bool IsAwaitWebResponse() const noexcept { return requests_ > 0; }
  // Several may be under way: the first ones store counts that were won or used, the last one is the player's own request.
  void BeginRequest() noexcept { ++requests_; }
  void EndRequest() {
    if (--requests_ == 0 && !answered_.IsNull()) std::exchange(answered_, nullptr).Resolve();
  }
  // Settles when none is under way.
  Promise<> WhenAnswered() {
    if (!IsAwaitWebResponse()) return Promise<>::Resolved();
    if (answered_.IsNull()) answered_ = Promise<>();
    return answered_;
  }

 private:
  int32_t requests_ = 0;
  Promise<> answered_ = nullptr;
};

}  // namespace ZoneServerLib
