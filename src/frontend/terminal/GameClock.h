// While it lives, the program's clocks move only when it is told to: a session can then run as fast as the machine can,
// and everything that waits or measures in it agrees. One at a time.
#pragma once

#include "base/DateTime.h"

namespace Terminal {

class GameClock {
 public:
  GameClock();
  GameClock(const GameClock&) = delete;
  ~GameClock();
  void Advance(double seconds);

 private:
  Clock::Source dateBefore_;
  double (*appBefore_)();
  double (*bootBefore_)();
};

}  // namespace Terminal
