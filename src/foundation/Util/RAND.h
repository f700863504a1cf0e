// Random numbers for game rules, none of them for security. RAND::RangeInt(0, 10)
// draws from the calling thread's own generator.
#pragma once

#include <cstdint>
#include <span>

#include "base/Str.h"

namespace Util {

struct Vec2;

[[noreturn]] void ThrowRandomBounds(bool ofMaximum);

// A uniform generator; equal seeds give equal sequences on every machine.
class Random {
 public:
  explicit constexpr Random(uint64_t seed) noexcept : Random(seed, 0x9E3779B97F4A7C15) {}
  // With a step of 0 every draw gives the same.
  constexpr Random(uint64_t seed, uint64_t step) noexcept : state_(seed), step_(step) {}

  // From 0 up to the largest integer, exclusive.
  int32_t Next() noexcept { return Below(INT32_MAX); }
  // From 0, or min, up to max, exclusive; equal bounds give that bound.
  int32_t Next(int32_t max) {
    if (max < 0) ThrowRandomBounds(true);
    return Below(static_cast<uint32_t>(max));
  }
  int32_t Next(int32_t min, int32_t max) {
    if (min > max) ThrowRandomBounds(false);
    return min + Below(static_cast<uint32_t>(max) - static_cast<uint32_t>(min));
  }
  // In [0, 1).
  double NextDouble() noexcept { return static_cast<double>(Draw() >> 11) * 0x1p-53; }
  void NextBytes(std::span<uint8_t> bytes) noexcept;

  int32_t RangeInt(int32_t min, int32_t max) { return Next(min, max); }
  // From 0 to max, both included.
  int32_t RandomMax(int32_t max) { return Next(max + 1); }
  double Range(double min, double max) noexcept { return min + (max - min) * NextDouble(); }
  // Of length 1.
  Vec2 RandomVec2() noexcept;
  bool Bool() noexcept { return Below(2) == 0; }

 private:
  uint64_t Draw() noexcept {
    uint64_t x = state_ += step_;
    x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
    x = (x ^ x >> 27) * 0x94D049BB133111EB;
    return x ^ x >> 31;
  }
  int32_t Below(uint32_t count) noexcept { return static_cast<int32_t>(static_cast<unsigned __int128>(Draw()) * count >> 64); }

  uint64_t state_, step_;
};

// A source of its own for an object, seeded from the clock.
class RANDInstance : public Random {
 public:
  RANDInstance();
};

namespace RAND {

// The calling thread's generator. A test that needs a fixed sequence assigns to it.
Random& Inst();

inline int32_t RangeInt(int32_t min, int32_t max) { return Inst().RangeInt(min, max); }
inline int32_t RandomMax(int32_t max) { return Inst().RandomMax(max); }
inline double Range(double min, double max) { return Inst().Range(min, max); }
Vec2 RandomVec2();
inline bool Bool() { return Inst().Bool(); }

}  // namespace RAND

// Texts of random characters; main thread only.
namespace RandomIdGenerator {
Str GetBase62(int32_t length);   // 0-9, A-Z, a-z
Str GetBase36(int32_t length);   // 0-9, A-Z
Str GetNumChar(int32_t length);  // 0-9
}  // namespace RandomIdGenerator

}  // namespace Util
