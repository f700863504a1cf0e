// Chance in the hands of a test, for as long as the object lives. Whoever counts on a hit sees to it that none is dodged:
//
//   const Dice dice(0.5);
//   play->Fight(wolf);
#pragma once

#include "foundation/Util/RAND.h"

namespace Tests {

// Draws the same part of every range: of 0 to 99 the number 50 for 0.5.
Util::Random Always(double part);

class Dice {
 public:
  explicit Dice(double part) : Dice(Always(part)) {}
  // The same sequence each time.
  explicit Dice(Util::Random sequence);
  Dice(const Dice&) = delete;
  ~Dice();

 private:
  const Util::Random before_;
};

}  // namespace Tests
