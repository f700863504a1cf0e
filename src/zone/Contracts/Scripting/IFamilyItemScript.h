// The script of a family item.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IFamilyItemScript : public ScriptOf<FamilyItem> {
 public:
  using Interface = IFamilyItemScript;
  static constexpr std::string_view Category = "familyitem";

  // Whether the item may be used now.
  virtual bool OnPreUse() { return {}; }
  // Called once the service has confirmed the use.
  virtual void OnUse() {}
};

}  // namespace ZoneServerLib::Scripting
