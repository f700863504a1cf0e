// The script of a stance.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

// Hooks for entering and leaving a stance, both empty by default. Self() is the stance, and the
// owner is passed.
class IStanceScript : public ScriptOf<StanceInstance> {
 public:
  using Interface = IStanceScript;
  static constexpr std::string_view Category = "stance";

  virtual void OnEnter(Ptr<FieldObject> owner) {}
  virtual void OnLeave(Ptr<FieldObject> owner) {}
};

}  // namespace ZoneServerLib::Scripting
