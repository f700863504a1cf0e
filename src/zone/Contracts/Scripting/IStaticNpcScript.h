// The script of a static NPC.
#pragma once

#include "zone/Contracts/Scripting/IFieldObjectCollision.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"

namespace ZoneServerLib::Scripting {

class IStaticNpcScript : public IFieldObjectScript, public IFieldObjectCollision {
 public:
  using Interface = IStaticNpcScript;
  static constexpr std::string_view Category = "staticnpc";
};

}  // namespace ZoneServerLib::Scripting
