#include "tests/support/Dice.h"

#include <utility>

namespace Tests {

Util::Random Always(double part) {
  // The state that the generator turns into this number.
  auto x = static_cast<uint64_t>(part * 0x1p53) << 11;
  const auto unshift = [&](int by) {
    for (uint64_t y = x; y >>= by;) x ^= y;
  };
  unshift(31);
  x *= 0x319642B2D24D8EC3;
  unshift(27);
  x *= 0x96DE1B173F119089;
  unshift(30);
  return Util::Random(x, 0);
}

Dice::Dice(Util::Random sequence) : before_(std::exchange(Util::RAND::Inst(), sequence)) {}
Dice::~Dice() { Util::RAND::Inst() = before_; }

}  // namespace Tests
