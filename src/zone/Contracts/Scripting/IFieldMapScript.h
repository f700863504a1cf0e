// The script of a map.
#pragma once

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

// Hooks of a map that do nothing by default. Unlike a ScriptOf, it stores no owner, so each hook
// is given the map.
class IFieldMapScript {
 public:
  using Interface = IFieldMapScript;
  // IDungeonMapScript inherits this and Interface, so dungeon scripts register as "fieldmap" too.
  static constexpr std::string_view Category = "fieldmap";

  virtual ~IFieldMapScript() = default;

  virtual void OnCreate(Ptr<FieldMap> self) {}
  virtual void OnUpdate(Ptr<FieldMap> self, double elapsedTime) {}
  virtual void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) {}
  virtual void OnLeave(Ptr<FieldMap> self, Ptr<FieldObject> player) {}
};

}  // namespace ZoneServerLib::Scripting
