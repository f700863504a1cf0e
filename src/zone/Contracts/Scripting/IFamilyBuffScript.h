// The script of a family buff.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

// Hooks for the life of a family buff, all empty by default. They take no buff as an argument;
// scripts reach it through Self().
class IFamilyBuffScript : public ScriptOf<FamilyBuffInstance> {
 public:
  using Interface = IFamilyBuffScript;
  static constexpr std::string_view Category = "familybuff";

  virtual void OnInitialize() {}
  virtual void OnUpdate(double elapsedTime) {}
  virtual void OnRemove() {}
};

}  // namespace ZoneServerLib::Scripting
