// Cuts a text into parts at separator characters, without copying:
//   for (auto parts = Split(text, ",;"); parts.MoveNext();) Use(parts.Current);
#pragma once

#include <cstdint>
#include <string_view>

namespace Util {

// A set of ASCII characters.
class CharSet {
 public:
  constexpr CharSet(char character) noexcept : CharSet(std::string_view(&character, 1)) {}
  constexpr CharSet(const char* characters) noexcept : CharSet(std::string_view(characters)) {}
  constexpr CharSet(std::string_view characters) noexcept {
    for (char c : characters) bits_[Word(c)] |= Bit(c);
  }
  constexpr bool Has(char c) const noexcept { return bits_[Word(c)] & Bit(c); }

 private:
  static constexpr int Word(char c) noexcept { return static_cast<uint8_t>(c) / 64; }
  static constexpr uint64_t Bit(char c) noexcept { return uint64_t{1} << static_cast<uint8_t>(c) % 64; }

  uint64_t bits_[4] = {};
};

class SpanSplitEnumerator {
 public:
  std::string_view Current;

  constexpr SpanSplitEnumerator(std::string_view text, CharSet separators, bool dropEmpty) noexcept
      : rest_(text), separators_(separators), dropEmpty_(dropEmpty) {}

  constexpr bool MoveNext() noexcept {
    while (!finished_) {
      size_t end = 0;
      while (end < rest_.size() && !separators_.Has(rest_[end])) ++end;
      Current = rest_.substr(0, end);
      finished_ = end == rest_.size();
      if (!finished_) rest_.remove_prefix(end + 1);
      if (!dropEmpty_ || !Current.empty()) return true;
    }
    return false;
  }

 private:
  std::string_view rest_;
  CharSet separators_;
  bool dropEmpty_, finished_ = false;
};

inline constexpr bool RemoveEmptyEntries = true;

// An empty text has one part, the empty one, unless empty parts are dropped.
constexpr SpanSplitEnumerator Split(std::string_view text, CharSet separators, bool removeEmptyEntries = false) noexcept {
  return {text, separators, removeEmptyEntries};
}

}  // namespace Util
