/*
 * Keeps all words as paths in one map from node and UTF-16 unit to the next node; the size of
 * isTerminal_ gives the next free node number.
 */
#include "rules/ServiceCommon/Trie.h"

#include <algorithm>

#include "base/Text.h"

namespace ServiceCommon {

Trie::Trie(const std::vector<Str>& words, std::string_view ignoreSet) : ignored_(u" !@#$%1234" + ToUtf16(ignoreSet)) {
  for (const Str& word : words) AddWord(word);
}

void Trie::AddWord(std::string_view word) {
  const std::string normal = Replace(word, " ", "");
  uint32_t node = 0;
  for (const char16_t character : ToUtf16(Trim(normal))) {
    // The unit fills the low 16 bits: node 3 with 'a' (0x61) gives the key 0x30061.
    const auto [next, isNew] = next_.TryAdd(uint64_t{node} << 16 | character, static_cast<uint32_t>(isTerminal_.size()));
    if (isNew) isTerminal_.push_back(false);
    node = *next;
  }
  isTerminal_[node] = true;
}

std::string Trie::Validate(std::string_view word) const {
  std::u16string text = ToUtf16(word);
  for (size_t start = 0; start + 1 < text.size(); ++start) {
    uint32_t node = Next(0, text[start]);
    size_t end = 0;
    for (size_t at = start + 1; node && at < text.size(); ++at) {
      if (ignored_.find(text[at]) != ignored_.npos) continue;
      node = Next(node, text[at]);
      // Goes on after a hit to find a longer one. With "ab" and "abcd", the text "abcx" ends at
      // "ab".
      if (node && isTerminal_[node]) end = at;
    }
    if (!end) continue;
    std::fill(text.begin() + start, text.begin() + end + 1, u'*');
    start = end;
  }
  return ToUtf8(text);
}

}  // namespace ServiceCommon
