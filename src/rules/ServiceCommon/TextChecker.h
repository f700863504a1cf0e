// Checks a player's text for its purpose: its length, its characters,
// and the forbidden words of the table "TextFilter".
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Func.h"
#include "base/Ptr.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace ServiceCommon::TextChecker {

ENUM(ELengthType, int32_t, Family, Character, Guild, GuildGradeStr, GuildNotice, GuildGreetings, BarrackWallboard, Chatting);
ENUM(EErrorCode, int32_t, Unknown, Ok, Empty, Duplicate, UnavailableStr, UnavailableChar, LengthOver, Invalid);

// A purpose's rule. Characters beyond ASCII count 2.
struct Contents {
  int32_t Min = 4, Max = 16;
  bool AbleToKigou = true;  // Japanese symbols
  bool WhiteSpace = false;
  bool HangulJamo = false;  // single Hangul letters, and ASCII punctuation
};

struct Result {
  bool IsValid = false;
  EErrorCode ErrorCode = EErrorCode::Unknown;
  Str ErrorText;  // the forbidden word
};

// Takes the words that Convert hides. Null changes nothing.
void Init(Ptr<const IES::IESTable> textFilter);

// False, and zeros, for a purpose without a rule.
bool TryGetLength(ELengthType type, int32_t& min, int32_t& max);
// Of chat only the length is checked: its words are hidden with Convert instead.
Result Validate(ELengthType type, const Str& text, bool chatting = false);
// The same with another list of words, on any thread: `slang` finds the first forbidden one, as Slang does. Without it, only the length is
// checked.
Result ValidateWith(ELengthType type, const Str& text, const Func<Str(std::string_view text)>& slang);
bool Length(std::string_view text, const Contents& contents);
// Whether all characters are allowed.
bool IsValid(std::string_view text, const Contents& contents);
// The first forbidden word in the text, in any letter case, or the empty text. `replace` takes
// the blanks out first. InvalidOperationError if there is no table.
Str Slang(std::string_view text, bool replace);
// The trimmed text with "*" for forbidden words; empty before Init.
Str Convert(std::string_view text);

}  // namespace ServiceCommon::TextChecker
