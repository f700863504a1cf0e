// The script of a fellow.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Contracts::Script {

class IFellowScript : public Scripting::ScriptOf<FellowInstance> {
 public:
  using Interface = IFellowScript;
  static constexpr std::string_view Category = "fellow";

  // The player has the fellow now, so its options apply.
  virtual void OnPossess() {}
};

}  // namespace ZoneServerLib::Contracts::Script
