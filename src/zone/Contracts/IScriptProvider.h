// The module that finds the script classes of data rows.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IScriptProvider {
 public:
  // Null if there is none; an unknown category is logged. Only the category may differ in case.
  virtual Ptr<const Scripting::ScriptClass> GetScriptFunc(std::string_view category, std::string_view className) = 0;
  // All of a category, which must be in lower case.
  virtual Seq<Ptr<const Scripting::ScriptClass>> GetScriptFuncs(std::string_view category) = 0;

 protected:
  ~IScriptProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
