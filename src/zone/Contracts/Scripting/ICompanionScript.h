// The script of a companion.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

// Hooks for the events of a companion. Each does nothing by default, so a script overrides just
// those it needs; none gets the companion passed, which comes from Self().
class ICompanionScript : public ScriptOf<CompanionInstance> {
 public:
  using Interface = ICompanionScript;
  static constexpr std::string_view Category = "companion";

  virtual void OnInitialize() {}
  virtual void OnLoadCompleted() {}
  virtual void OnEnterMap() {}
  virtual void OnLeftMap() {}
  virtual void OnSpawn() {}
  virtual void OnDespawn() {}
  virtual void OnRide() {}
  virtual void OnRideOff() {}
  virtual void OnLevelUp() {}
};

}  // namespace ZoneServerLib::Scripting
