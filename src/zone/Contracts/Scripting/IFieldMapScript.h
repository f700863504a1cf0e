// The script of a map.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Scripting {

class IFieldMapScript {
 public:
  using Interface = IFieldMapScript;
  static constexpr std::string_view Category = "fieldmap";

  virtual ~IFieldMapScript() = default;

  virtual void OnCreate(Ptr<IFieldMap> self) {}
  virtual void OnUpdate(Ptr<IFieldMap> self, double elapsedTime) {}
  virtual void OnEnter(Ptr<IFieldMap> self, Ptr<IFieldObject> player) {}
  virtual void OnLeave(Ptr<IFieldMap> self, Ptr<IFieldObject> player) {}
};

}  // namespace ZoneServerLib::Scripting
