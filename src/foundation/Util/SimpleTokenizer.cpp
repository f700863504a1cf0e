/*
 * Splits a line into words at white space, and keeps a phrase in double quotes together as one
 * token. Each round trims the front, finds where the token ends, adds it and cuts it off, so the
 * line shrinks until nothing is left.
 */
#include "foundation/Util/SimpleTokenizer.h"

#include "base/Text.h"

namespace Util {

namespace {

// A quote behind a backslash doesn't end the phrase. Without a closing quote the phrase takes the
// rest of the line.
size_t PhraseEnd(std::string_view text) {
  size_t end = text.find('"');
  while (end != text.npos && end > 0 && text[end - 1] == '\\') end = text.find('"', end + 1);
  return std::min(end, text.size());
}

// Stops where TrimStart would remove something, so words end at just the characters that are
// skipped between tokens.
size_t WordEnd(std::string_view text) {
  size_t end = 0;
  while (end < text.size() && TrimStart(text.substr(end)).size() == text.size() - end) ++end;
  return end;
}

// Removes a whole UTF-8 character: its first byte, then the continuation bytes, whose top bits are
// 10. Does nothing to an empty text.
void DropCharacter(std::string_view& text) {
  do {
    if (!text.empty()) text.remove_prefix(1);
  } while (!text.empty() && (text[0] & 0xC0) == 0x80);
}

}  // namespace

Seq<Str> SimpleTokenizer::Tokenize(std::string_view line) const {
  Seq<Str> tokens(base::empty);
  while (!(line = TrimStart(line)).empty()) {
    const bool phrase = line[0] == '"';
    if (phrase) line.remove_prefix(1);
    const size_t end = phrase ? PhraseEnd(line) : WordEnd(line);
    // Turns \" into a plain quote, in words as well as phrases.
    tokens.Add(Replace(line.substr(0, end), "\\\"", "\""));
    line.remove_prefix(end);
    if (phrase) {
      // First the closing quote goes, then the one character behind it, whatever it is.
      DropCharacter(line);
      DropCharacter(line);
    }
  }
  return tokens;
}

}  // namespace Util
