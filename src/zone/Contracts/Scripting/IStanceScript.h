// The script of a stance.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IStanceScript : public ScriptOf<IStance> {
 public:
  using Interface = IStanceScript;
  static constexpr std::string_view Category = "stance";

  virtual void OnEnter(Ptr<IFieldChar> owner) {}
  virtual void OnLeave(Ptr<IFieldChar> owner) {}
};

}  // namespace ZoneServerLib::Scripting
