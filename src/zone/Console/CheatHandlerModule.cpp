/*
 * Reads the arguments of a command line, and gathers the commands that link themselves into a list
 * at program start into the map used for lookup.
 */
#include "zone/Console/CheatHandlerModule.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Util/StringParserNew.h"

namespace ZoneServerLib::Modules {

namespace Parser = Util::StringParserNew;

int32_t CheatLine::Int(size_t word, int32_t missing) const { return Parser::ToIntOrDefault(Text(word), missing); }
double CheatLine::Real(size_t word, double missing) const {
  double value;
  return TryParse(Text(word), value) ? value : missing;
}
bool CheatLine::Flag(size_t word) const { return Parser::ToBoolOrDefault(Text(word)); }
const Str& CheatLine::MustText(size_t word) const {
  // Word 0 is the command, so the index equals the arguments needed: MustText(1) on a lone command
  // reports 1.
  if (word >= Words.size()) throw ArgumentError(Format("{0} needs {1} arguments.", Command, word));
  return Words[word];
}
int32_t CheatLine::MustInt(size_t word) const { return ParseInt32(MustText(word)); }

// Constant-initialised to null before any registration's constructor runs, so the order in which
// files are initialised doesn't matter.
static const CheatRegistration* lastRegistered = nullptr;

CheatRegistration::CheatRegistration(const char* name, CheatCommand run) : Name(name), Run(run), Next(lastRegistered) {
  lastRegistered = this;
}

void CheatHandlerModule::OnAdded(GameEngine&) {
  // The newest comes first and emplace keeps an existing key, so of two with one name the later
  // registered wins.
  for (const auto* each = lastRegistered; each; each = each->Next) m_cheatHandler.emplace(each->Name, each->Run);
}

}  // namespace ZoneServerLib::Modules
