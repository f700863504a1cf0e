// A generator that several threads share: every draw takes its lock.
#pragma once

#include <mutex>

#include "foundation/Util/RAND.h"

namespace Util {

// Guards one generator with one mutex. Each call reaches the generator through a temporary that
// holds the lock until the full expression ends, so a draw finishes before another begins.
class TSRandomInstance {
 public:
  TSRandomInstance();

  int32_t Next() { return Locked()->Next(); }
  int32_t Next(int32_t max) { return Locked()->Next(max); }
  int32_t Next(int32_t min, int32_t max) { return Locked()->Next(min, max); }
  double NextDouble() { return Locked()->NextDouble(); }
  void NextBytes(std::span<uint8_t> bytes) { Locked()->NextBytes(bytes); }

 private:
  struct Access {
    std::lock_guard<std::mutex> lock;
    Random& generator;
    Random* operator->() const noexcept { return &generator; }
  };
  // Builds the guard in place, as it can't be copied or moved.
  Access Locked() { return {std::lock_guard(mutex_), generator_}; }

  std::mutex mutex_;
  Random generator_;
};

}  // namespace Util
