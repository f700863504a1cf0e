#include "base/Hash.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace base {
namespace {

uint64_t Mix(uint64_t a, uint64_t b) noexcept {
  unsigned __int128 product = static_cast<unsigned __int128>(a) * b;
  return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

template <class T>
uint64_t Read(const unsigned char* p) noexcept {
  T value;
  std::memcpy(&value, p, sizeof value);
  return value;
}

template <class T>
T Random() {
  T value;
  if (getentropy(&value, sizeof value) != 0) std::abort();
  return value;
}

// Multiples of it lie evenly, as those of the golden ratio do: numbers that follow each other, as most keys do, don't meet.
bool IsEven(uint64_t factor) {
  uint64_t at = factor;
  for (uint64_t i = 1; i <= 1 << 16; ++i, at += factor)
    if (std::min(at, -at) < UINT64_MAX / 7 / i) return false;
  return true;
}

}  // namespace

HashSeeds::HashSeeds() : First(Random<uint64_t>()), Second(Random<uint64_t>()) {
  do Factor = Random<uint64_t>() | 1;
  while (!IsEven(Factor));
}
// Made before all else that may hash.
[[gnu::init_priority(101)]] const HashSeeds hashSeeds;

uint64_t HashBytes(const void* data, size_t size) noexcept {
  auto p = static_cast<const unsigned char*>(data);
  const uint64_t k0 = hashSeeds.First, k1 = hashSeeds.Second;
  uint64_t hash = k0 ^ size;
  size_t left = size;
  for (; left > 16; left -= 16, p += 16) hash = Mix(Read<uint64_t>(p) ^ k1, Read<uint64_t>(p + 8) ^ hash);
  // The last 16 bytes or fewer, read as two words that may overlap.
  uint64_t a = 0, b = 0;
  if (left >= 8) {
    a = Read<uint64_t>(p);
    b = Read<uint64_t>(p + left - 8);
  } else if (left >= 4) {
    a = Read<uint32_t>(p);
    b = Read<uint32_t>(p + left - 4);
  } else if (left > 0) {
    a = uint64_t{p[0]} << 16 | uint64_t{p[left / 2]} << 8 | p[left - 1];
  }
  return Mix(a ^ k1, b ^ hash);
}

}  // namespace base
