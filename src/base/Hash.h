// Hashes for the ground's tables. Types that know nothing of it fall back on
// std::hash; a type of ours may specialise either.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

namespace base {

class Str;

// Secret, and new with each start: who could know them could send keys that all hash alike, and tables of them would take for ever.
extern const struct HashSeeds {
  HashSeeds();
  uint64_t First, Second;
  uint64_t Factor;  // with which the tables spread the bits of numbers
} hashSeeds;

uint64_t HashBytes(const void* data, size_t size) noexcept;

// Texts are looked up by any kind of text, without making a key of it.
template <class T>
inline constexpr bool kIsText = false;
template <>
inline constexpr bool kIsText<Str> = true;
template <>
inline constexpr bool kIsText<std::string> = true;
template <>
inline constexpr bool kIsText<std::string_view> = true;
template <class K>
using KeyArg = std::conditional_t<kIsText<K>, std::string_view, const K&>;

// Integers, enumerations and pointers hash to themselves: the tables spread the
// bits on their own.
template <class T>
struct Hash {
  uint64_t operator()(const T& value) const {
    if constexpr (kIsText<T>) {
      std::string_view text = value;
      return HashBytes(text.data(), text.size());
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      return static_cast<uint64_t>(value);
    } else if constexpr (std::is_pointer_v<T>) {
      return reinterpret_cast<uintptr_t>(value);
    } else {
      return std::hash<T>()(value);
    }
  }
};

template <class A, class B>
struct Hash<std::pair<A, B>> {
  uint64_t operator()(const std::pair<A, B>& value) const {
    uint64_t first = Hash<A>()(value.first) * 0xA0761D6478BD642Full;
    return (first ^ first >> 32) + Hash<B>()(value.second) * 0xE7037ED1A0B428DBull;
  }
};

}  // namespace base

using namespace base;
