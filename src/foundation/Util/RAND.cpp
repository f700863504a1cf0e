/*
 * Most of this is about seeds: the clock supplies them, and counters keep apart the generators
 * that are created at nearly the same moment. The random vectors, bytes and texts are then built
 * on the draws of the class Random.
 */
#include "foundation/Util/RAND.h"

#include <atomic>
#include <cmath>
#include <numbers>
#include <string>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "foundation/Util/TSRandomInstance.h"
#include "foundation/Util/Vec2.h"

namespace Util {

void ThrowRandomBounds(bool ofMaximum) {
  if (ofMaximum) throw OutOfRangeError("maxValue", "'maxValue' must be greater than zero.");
  throw OutOfRangeError("minValue", "'minValue' cannot be greater than maxValue.");
}

// Every byte is the low eight bits of a draw of its own, so n bytes advance the sequence by n
// steps.
void Random::NextBytes(std::span<uint8_t> bytes) noexcept {
  for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(Draw());
}

// One draw picks an angle over the full turn, and its sine and cosine give length 1 without a
// division.
Vec2 Random::RandomVec2() noexcept {
  const double angle = Range(0, 2 * std::numbers::pi);
  return {std::sin(angle), std::cos(angle)};
}

// Only so many seeds: objects made together share a sequence.
RANDInstance::RANDInstance() : Random(static_cast<uint16_t>(DateTime::Now().Ticks())) {}

TSRandomInstance::TSRandomInstance()
    : generator_([] {
        // Shared by all instances and raised for each, so that two made within the same clock tick
        // still get different seeds.
        static std::atomic<uint32_t> globalSeed;
        return static_cast<uint32_t>(DateTime::Now().Ticks()) + globalSeed++;
      }()) {}

namespace RAND {

Random& Inst() {
  // The clock is read once, and each thread then takes the next number. That number goes through a
  // generator before it becomes a seed, so threads started one after another don't begin at
  // neighbouring states.
  static std::atomic<uint64_t> seeds = static_cast<uint64_t>(DateTime::UtcNow().Ticks());
  thread_local Random local(static_cast<uint64_t>(Random(seeds++).Next()));
  return local;
}

Vec2 RandomVec2() { return Inst().RandomVec2(); }

}  // namespace RAND

namespace RandomIdGenerator {

// The alphabet size selects a prefix of the characters: 10 leaves the digits, 36 adds the
// capitals, 62 takes all. The generator is shared by all calls and has no lock.
static Str Draw(int32_t length, int32_t alphabet) {
  static Random generator(static_cast<uint64_t>(DateTime::UtcNow().Ticks()));
  // Must precede the cast to size_t, which would turn -1 into a huge length.
  if (length < 0) throw OutOfRangeError("length");
  std::string text(static_cast<size_t>(length), '0');
  for (char& c : text) c = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"[generator.Next(alphabet)];
  return text;
}

Str GetBase62(int32_t length) { return Draw(length, 62); }
Str GetBase36(int32_t length) { return Draw(length, 36); }
Str GetNumChar(int32_t length) { return Draw(length, 10); }

}  // namespace RandomIdGenerator

}  // namespace Util
