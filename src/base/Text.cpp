/*
 * Decodes UTF-8 one character at a time and builds the rest on that: conversion, UTF-16 counting,
 * trimming by white space and changes of case. TakeCharacter shortens the view it is given by at
 * least one byte, which is what ends the loops around it, and it must not get an empty view.
 * AppendUtf8 is the way back to bytes. Splitting, replacing and trimming by given characters work
 * on plain bytes and decode nothing.
 */
#include "base/Text.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <cstring>

#include "base/Errors.h"

namespace base {
namespace {

// A U+FFFD that really stands in the text decodes to the same value, so callers can't tell it from
// an ill-formed piece.
constexpr char32_t kReplacement = 0xFFFD;

// Takes one character off the text's start. An ill-formed piece (as far as it
// could still have become a character) comes out as U+FFFD.
char32_t TakeCharacter(std::string_view& text) noexcept {
  auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned char lead = byte(0);
  if (lead < 0x80) {
    text.remove_prefix(1);
    return lead;
  }
  // A stray continuation byte also gets size 2 here, but the check of the lead below turns it
  // away, so i stays 1 and one byte comes off as U+FFFD.
  size_t size = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
  // The second byte's range shuts out overlong forms, surrogates and what lies above U+10FFFF.
  unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
  unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
  size_t i = 1;
  // Keeps the lead's payload bits: for size 3 the mask is 0x0F, so E2 82 AC starts with 2, goes on
  // to 0x82 and ends as 0x20AC.
  char32_t character = lead & (0x7F >> size);
  if (lead >= 0xC2 && lead <= 0xF4) {
    for (; i < size && i < text.size() && byte(i) >= low && byte(i) <= high; ++i) {
      character = character << 6 | (byte(i) & 0x3F);
      // Just the second byte has a narrowed range; those after it may be any continuation byte.
      low = 0x80;
      high = 0xBF;
    }
  }
  text.remove_prefix(i);
  // A piece that breaks off is taken as far as it fitted: E2 82 followed by 'a' loses two bytes
  // and gives one U+FFFD, and 'a' comes next.
  return i == size ? character : kReplacement;
}

// The same from the text's end; characters are at most four bytes long.
char32_t LastCharacter(std::string_view text, size_t& size) noexcept {
  size = 1;
  while (size < 4 && size < text.size() && (text[text.size() - size] & 0xC0) == 0x80) ++size;
  std::string_view tail = text.substr(text.size() - size);
  char32_t character = TakeCharacter(tail);
  // Bytes left over mean that the last one belongs to no character. For 'a' followed by 80, the
  // tail decodes to 'a' and leaves 80, so that byte alone counts as the ill-formed end.
  if (tail.empty()) return character;
  size = 1;
  return kReplacement;
}

bool IsWhiteSpace(char32_t c) noexcept {
  return c == ' ' || (c >= 9 && c <= 13) || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 ||
         c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// A few letters (the Turkish i's, the long s) would turn into plain ones, which
// they aren't: names that differ in them must stay apart.
char32_t KeepForeign(char32_t c, UChar32 mapped) noexcept { return mapped < 0x80 ? c : static_cast<char32_t>(mapped); }

char32_t Lower(char32_t c) noexcept {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c | 0x20 : c;
  return KeepForeign(c, u_tolower(static_cast<UChar32>(c)));
}
char32_t Upper(char32_t c) noexcept {
  if (c < 0x80) return c >= 'a' && c <= 'z' ? c & ~0x20u : c;
  return KeepForeign(c, u_toupper(static_cast<UChar32>(c)));
}

char32_t Same(char32_t c) noexcept { return c; }

template <char32_t (*Map)(char32_t) noexcept>
std::string MapCharacters(std::string_view text) {
  std::string out;
  // An estimate: a single ill-formed byte grows to the three bytes of U+FFFD.
  out.reserve(text.size());
  while (!text.empty()) AppendUtf8(out, Map(TakeCharacter(text)));
  return out;
}

template <class Separator>
std::vector<std::string_view> SplitBy(std::string_view text, Separator separator, size_t size, bool dropEmpty) {
  std::vector<std::string_view> parts;
  for (;;) {
    // Searching for an empty separator would find it at once, take nothing off the text and loop
    // forever, so size 0 skips the search.
    size_t end = size ? text.find(separator) : std::string_view::npos;
    std::string_view part = text.substr(0, end);
    if (!dropEmpty || !part.empty()) parts.push_back(part);
    // The part is stored before this check, so a separator at the end leaves an empty last part:
    // "a,b," gives "a", "b" and "".
    if (end == std::string_view::npos) return parts;
    text.remove_prefix(end + size);
  }
}

}  // namespace

std::string_view WellFormed(std::string_view text, std::string& mended) {
  std::string_view rest = text;
  while (!rest.empty()) {
    uint64_t block;
    // Eight bytes without a high bit are ASCII and need no decoding. memcpy reads them because the
    // text may start at any address.
    if (rest.size() >= sizeof block && (std::memcpy(&block, rest.data(), sizeof block), !(block & 0x8080808080808080))) {
      rest.remove_prefix(sizeof block);
    } else if (TakeCharacter(rest) == kReplacement) {
      // A real U+FFFD also leads here; the copy then has the same bytes. The result points into
      // mended and is good only as long as that string is left alone.
      return mended = MapCharacters<Same>(text);
    }
  }
  return text;
}

void AppendUtf8(std::string& out, char32_t c) {
  // Surrogates have no UTF-8 form, so the unpaired ones that ToUtf8 passes on become U+FFFD here.
  if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) c = kReplacement;
  if (c < 0x80) {
    out += static_cast<char>(c);
  } else if (c < 0x800) {
    out += static_cast<char>(0xC0 | c >> 6);
    out += static_cast<char>(0x80 | (c & 0x3F));
  } else if (c < 0x10000) {
    out += static_cast<char>(0xE0 | c >> 12);
    out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
    out += static_cast<char>(0x80 | (c & 0x3F));
  } else {
    out += static_cast<char>(0xF0 | c >> 18);
    out += static_cast<char>(0x80 | (c >> 12 & 0x3F));
    out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
    out += static_cast<char>(0x80 | (c & 0x3F));
  }
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string out;
  out.reserve(text.size());
  while (!text.empty()) {
    char32_t c = TakeCharacter(text);
    if (c >= 0x10000) {
      // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 leaves after the shift. U+1F600 gives 0xD7C0 +
      // 0x7D = 0xD83D, then 0xDE00 as the low half.
      out += static_cast<char16_t>(0xD7C0 + (c >> 10));
      c = 0xDC00 | (c & 0x3FF);
    }
    out += static_cast<char16_t>(c);
  }
  return out;
}

std::string ToUtf8(std::u16string_view text) {
  std::string out;
  out.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t c = text[i];
    // Two halves are joined only if a high one is directly followed by a low one; ++i then steps
    // over the second.
    if ((c & 0xFC00) == 0xD800 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00)
      c = ((c & 0x3FF) << 10 | (text[++i] & 0x3FF)) + 0x10000;
    AppendUtf8(out, c);
  }
  return out;
}

size_t Utf16Length(std::string_view text) noexcept {
  size_t length = 0;
  while (!text.empty()) length += TakeCharacter(text) >= 0x10000 ? 2 : 1;
  return length;
}

// Start and count are in UTF-16 units, but the cuts fall between whole characters. If start lies
// inside a character of two units, place ends one past it: for U+1F600 followed by "ab", start 1
// and count 2, one unit is used up by the skipped half and the result is "a".
std::string_view Utf16Substring(std::string_view text, size_t start, size_t count) {
  size_t place = 0;
  while (place < start) {
    if (text.empty()) throw OutOfRangeError("startIndex", "startIndex cannot be larger than length of string.");
    place += TakeCharacter(text) >= 0x10000 ? 2 : 1;
  }
  // The half that was stepped over is part of the count.
  count -= std::min(count, place - start);
  std::string_view rest = text;
  while (!rest.empty()) {
    std::string_view next = rest;
    size_t units = TakeCharacter(next) >= 0x10000 ? 2 : 1;
    // A character of two units doesn't fit when one is left, so the piece ends before it, one unit
    // short.
    if (units > count) break;
    count -= units;
    rest = next;
  }
  return text.substr(0, text.size() - rest.size());
}

std::string_view TrimStart(std::string_view text) noexcept {
  // text catches up with rest only after the character taken proved to be white space, so the
  // first other character stays in.
  for (std::string_view rest = text; !rest.empty(); text = rest)
    if (!IsWhiteSpace(TakeCharacter(rest))) break;
  return text;
}

std::string_view TrimEnd(std::string_view text) noexcept {
  size_t size;
  while (!text.empty() && IsWhiteSpace(LastCharacter(text, size))) text.remove_suffix(size);
  return text;
}

std::string_view Trim(std::string_view text) noexcept { return TrimEnd(TrimStart(text)); }

std::string_view TrimStart(std::string_view text, std::string_view characters) noexcept {
  // If the text has nothing but these characters, the search gives npos, which min turns into the
  // whole length.
  text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
  return text;
}

std::string_view TrimEnd(std::string_view text, std::string_view characters) noexcept {
  // When nothing else is found, npos + 1 wraps around to 0 and the result is empty.
  return text.substr(0, text.find_last_not_of(characters) + 1);
}

std::string_view Trim(std::string_view text, std::string_view characters) noexcept {
  return TrimEnd(TrimStart(text, characters), characters);
}

bool IsNullOrWhiteSpace(std::string_view text) noexcept { return TrimStart(text).empty(); }

std::vector<std::string_view> Split(std::string_view text, char separator, bool dropEmpty) {
  return SplitBy(text, separator, 1, dropEmpty);
}
std::vector<std::string_view> Split(std::string_view text, std::string_view separator, bool dropEmpty) {
  return SplitBy(text, separator, separator.size(), dropEmpty);
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  std::string out;
  size_t found;
  // The search goes on behind each match, so what was put in isn't searched again: replacing "aa"
  // by "b" in "aaa" gives "ba".
  while (!what.empty() && (found = text.find(what)) != std::string_view::npos) {
    out += text.substr(0, found);
    out += with;
    text.remove_prefix(found + what.size());
  }
  return out += text;
}

std::string ToLower(std::string_view text) { return MapCharacters<Lower>(text); }
std::string ToUpper(std::string_view text) { return MapCharacters<Upper>(text); }

// Compares characters, not bytes, since the two cases of a letter can differ in length. Ill-formed
// pieces count as equal to each other, as all of them decode to U+FFFD.
bool EqualsIgnoreCase(std::string_view a, std::string_view b) noexcept {
  while (!a.empty() && !b.empty())
    if (Upper(TakeCharacter(a)) != Upper(TakeCharacter(b))) return false;
  return a.empty() && b.empty();
}

// Both sides go through the same mapping to capitals, after which a plain byte search is enough;
// an empty part is found in any text.
bool ContainsIgnoreCase(std::string_view text, std::string_view part) { return Contains(ToUpper(text), ToUpper(part)); }

}  // namespace base
