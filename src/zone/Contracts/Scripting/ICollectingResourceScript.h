// The script of a resource to collect from.
#pragma once

#include "zone/Contracts/Scripting/IFieldObjectScript.h"

namespace ZoneServerLib::Scripting {

class ICollectingResourceScript : public IFieldObjectScript {
 public:
  using Interface = ICollectingResourceScript;
  static constexpr std::string_view Category = "collectingresource";

  // The resource is used up: the collector gets its reward.
  virtual void OnReward(Ptr<FieldObject> killer) {}
};

}  // namespace ZoneServerLib::Scripting
