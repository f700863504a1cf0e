// Work on UTF-8 text. Lengths and places that players or peers see count UTF-16
// units. Functions that return a string_view point into the text that they were given.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace base {

// Each ill-formed piece becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
// The text itself, or a copy in `mended` where a piece is ill-formed.
std::string_view WellFormed(std::string_view text, std::string& mended);
void AppendUtf8(std::string& out, char32_t character);

size_t Utf16Length(std::string_view text) noexcept;
// Up to `count` units from `start` on. A character of two units that an end of the
// piece would cut in half is left out. OutOfRangeError if the text ends before `start`.
std::string_view Utf16Substring(std::string_view text, size_t start, size_t count = std::string_view::npos);

// Without the white space (Unicode's) or the given ASCII characters at the ends.
std::string_view Trim(std::string_view text) noexcept;
std::string_view TrimStart(std::string_view text) noexcept;
std::string_view TrimEnd(std::string_view text) noexcept;
std::string_view Trim(std::string_view text, std::string_view characters) noexcept;
std::string_view TrimStart(std::string_view text, std::string_view characters) noexcept;
std::string_view TrimEnd(std::string_view text, std::string_view characters) noexcept;
bool IsNullOrWhiteSpace(std::string_view text) noexcept;

// An empty text has one part, the empty one; an empty separator is never found.
std::vector<std::string_view> Split(std::string_view text, char separator, bool dropEmpty = false);
std::vector<std::string_view> Split(std::string_view text, std::string_view separator, bool dropEmpty = false);
// The parts would outlive the text: `for (auto part : Split(MakeText(), ','))`.
template <class Text, class Separator>
requires(!std::is_reference_v<Text> && !std::is_trivially_copyable_v<Text>) void Split(Text&&, Separator, bool = false) = delete;

// Joins whatever reads as text.
template <class Items>
std::string Join(std::string_view separator, const Items& items) {
  std::string out;
  bool first = true;
  for (const auto& item : items) {
    if (!first) out += separator;
    first = false;
    out += std::string_view(item);
  }
  return out;
}

// Every occurrence, from the left; an empty `what` is never found.
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
inline bool Contains(std::string_view text, std::string_view part) noexcept { return text.find(part) != std::string_view::npos; }

// Character by character and by no language's rules, so the count of characters
// stays the same ("ß" has no capital).
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b) noexcept;
bool ContainsIgnoreCase(std::string_view text, std::string_view part);

}  // namespace base

using namespace base;
