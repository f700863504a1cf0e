// The operators' commands by name. Each is a function in one of this folder's ...Cheats.cpp files, which registers it.
#pragma once

#include <string_view>
#include <unordered_map>

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Modules {

// A command line that an operator has typed.
struct CheatLine {
  Str Command;     // in lower case
  Seq<Str> Words;  // the first is the command, as it was typed

  // These return the default for a word that is missing or can't be read.
  Str Text(size_t word) const { return word < Words.size() ? Words[word] : Str(""); }
  int32_t Int(size_t word, int32_t missing = 0) const;
  double Real(size_t word, double missing) const;
  bool Flag(size_t word) const;
  // These throw in that case, which ends the command.
  const Str& MustText(size_t word) const;
  int32_t MustInt(size_t word) const;
};

using CheatCommand = void (*)(FieldObject& fo, const CheatLine& line);

// Registers a command when the program starts. Never destroyed.
struct CheatRegistration {
  const char* const Name;
  const CheatCommand Run;
  const CheatRegistration* const Next;  // the one registered before
  CheatRegistration(const char* name, CheatCommand run);
};

class CheatHandlerModule final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;
  const std::unordered_map<std::string_view, CheatCommand>& GetCheatHandler() const { return m_cheatHandler; }

 private:
  std::unordered_map<std::string_view, CheatCommand> m_cheatHandler;
};

}  // namespace ZoneServerLib::Modules
