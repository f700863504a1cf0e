/*
 * Finds the rule for a text's purpose and applies its checks in turn: blanks, length, characters,
 * forbidden words. The first failure decides the error code. Forbidden words are reached in two
 * ways: Slang reads the registered table at each call, while Convert uses the trie that Init
 * built.
 */
#include "rules/ServiceCommon/TextChecker.h"

#include <algorithm>
#include <optional>

#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/NameCharacters.h"
#include "rules/ServiceCommon/TableNames.h"
#include "rules/ServiceCommon/Trie.h"

namespace ServiceCommon::TextChecker {
namespace {

// Empty until Init gets a table. Init replaces it without a lock, so Convert must not run at the
// same time.
std::optional<Trie> trie;

// The columns are Min, Max, AbleToKigou, WhiteSpace and HangulJamo. A new purpose needs its row at
// the same position as in the enumeration.
constexpr Contents kRules[] = {  // in the order of ELengthType
    {4, 16, false, false, false}, {4, 16, false, false, false}, {4, 16, false, false, false}, {2, 10, false, false, false},
    {0, 120, true, true, true},   {0, 30, true, true, true},    {1, 240, true, true, true},   {1, 100, true, true, true}};

// A negative value turns into a huge index, so this one comparison rejects it too.
const Contents* RuleOf(ELengthType type) {
  const auto index = static_cast<size_t>(type);
  return index < std::size(kRules) ? &kRules[index] : nullptr;
}

constexpr bool IsIn(char16_t c, char16_t first, char16_t last) { return c >= first && c <= last; }
bool IsIn(char16_t c, std::u16string_view sorted) { return std::binary_search(sorted.begin(), sorted.end(), c); }

// The order matters: letters and digits have returned before the ASCII test, which leaves only
// punctuation to it.
bool IsAllowed(char16_t c, const Contents& contents) {
  if (IsIn(c, u'0', u'9') || IsIn(c, u'A', u'Z') || IsIn(c, u'a', u'z')) return true;
  if (c > u' ' && c < 0x7F) return contents.HangulJamo;
  if (IsIn(c, 0x3131, 0x319E)) return contents.HangulJamo;
  if (IsIn(c, 0xAC00, 0xD7AF)) return true;                             // Hangul
  if (IsIn(c, 0x3041, 0x3093) || IsIn(c, 0x30A1, 0x30F4)) return true;  // kana
  return IsIn(c, Japanese_Kigou_Sorted) ? contents.AbleToKigou : IsIn(c, Japanese_CJK_Sorted);
}

}  // namespace

void Init(Ptr<const IES::IESTable> textFilter) {
  if (!textFilter) return;
  std::vector<Str> words;
  for (const auto row : textFilter->Rows()) {
    if (Str word = row->GetStringOrDefault("Text"); !word.empty()) words.push_back(word);
  }
  trie.emplace(words);
}

bool TryGetLength(ELengthType type, int32_t& min, int32_t& max) {
  const Contents* rule = RuleOf(type);
  min = rule ? rule->Min : 0;
  max = rule ? rule->Max : 0;
  return rule;
}

Result Validate(ELengthType type, const Str& text, bool chatting) {
  if (chatting) return ValidateWith(type, text, {});
  return ValidateWith(type, text, [](std::string_view bare) { return Slang(bare, false); });
}

Result ValidateWith(ELengthType type, const Str& text, const Func<Str(std::string_view)>& slang) {
  const Contents* rule = RuleOf(type);
  const Contents contents = rule ? *rule : Contents();
  // A blank anywhere in a name gives Empty too, not only a missing text.
  if (!contents.WhiteSpace && (text.empty() || Contains(text, " "))) return {false, EErrorCode::Empty, {}};
  if (!Length(text, contents)) return {false, EErrorCode::LengthOver, {}};
  // An empty text gets this far only where Min is 0 and blanks are allowed, as for GuildNotice.
  if (text.empty() || !slang) return {true, EErrorCode::Ok, {}};
  // Without its blanks, a text can't hide a word by spreading its letters, and IsValid needn't
  // know the blank.
  const std::string bare = Replace(text, " ", "");
  if (!IsValid(bare, contents)) return {false, EErrorCode::UnavailableChar, {}};
  if (Str word = slang(bare); !word.empty()) return {false, EErrorCode::UnavailableChar, word};
  return {true, EErrorCode::Ok, {}};
}

bool Length(std::string_view text, const Contents& contents) {
  int32_t length = 0;
  // "ab가" counts 1 + 1 + 2 = 4. A character outside the BMP takes two UTF-16 units and so counts
  // 4.
  for (const char16_t unit : ToUtf16(text)) length += unit < 0x80 ? 1 : 2;
  return length >= contents.Min && length <= contents.Max;
}

bool IsValid(std::string_view text, const Contents& contents) {
  const std::u16string units = ToUtf16(text);
  return std::all_of(units.begin(), units.end(), [&](char16_t c) { return IsAllowed(c, contents); });
}

Str Slang(std::string_view text, bool replace) {
  const auto table = IES::IESTableManager::GetTable(IESNames::TableNames::TextFilter);
  if (!table) {
    Logger::Log::Error("ServiceCommon", "Filter Table is Null");
    throw InvalidOperationError();
  }
  // Both sides are put in upper case for the comparison, but the word is returned as the table
  // spells it.
  const std::string searched = ToUpper(replace ? Replace(text, " ", "") : text);
  for (const auto row : table->Rows()) {
    const Str word = row->GetStringOrDefault("Text");
    if (!word.empty() && Contains(searched, ToUpper(word))) return word;
  }
  return "";
}

Str Convert(std::string_view text) { return trie ? trie->Validate(Trim(text)) : ""; }

}  // namespace ServiceCommon::TextChecker
