// Finds forbidden words in a text and hides them, also where blanks and some other
// characters stand between their letters.
#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Str.h"

namespace ServiceCommon {

class Trie {
 public:
  // The characters of ignoreSet are skipped besides space ! @ # $ % 1 2 3 4.
  explicit Trie(const std::vector<Str>& words, std::string_view ignoreSet = {});
  void AddWord(std::string_view word);
  // The text with "*" for each character of a match, the longest from its start. Case counts.
  std::string Validate(std::string_view word) const;

 private:
  uint32_t Next(uint32_t node, char16_t character) const {
    const uint32_t* next = next_.Find(uint64_t{node} << 16 | character);
    return next ? *next : 0;
  }

  // Node 0 is the root. A node and a character lead to the next one.
  OrderedMap<uint64_t, uint32_t> next_;
  std::vector<bool> isTerminal_{false};
  std::u16string ignored_;
};

}  // namespace ServiceCommon
