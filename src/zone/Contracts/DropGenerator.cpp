/*
 * Gives each thread its own generator, seeded from one shared source at the thread's first call.
 */
#include "zone/Contracts/DropGenerator.h"

#include "foundation/Util/TSRandomInstance.h"

namespace ZoneServerLib::Contracts::DropGenerator {

Util::Random& Inst() {
  static Util::TSRandomInstance seeds;
  thread_local Util::Random generator(static_cast<uint64_t>(seeds.Next()));
  return generator;
}

}  // namespace ZoneServerLib::Contracts::DropGenerator
