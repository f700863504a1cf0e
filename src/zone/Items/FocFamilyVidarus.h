// The family's kupoles.
#pragma once

#include "zone/Contracts/IVidaruInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyVidarus : public FOComponent, public IVidaruInventory {
 public:
  void MapChanged() {}
  // A battle event, one of ApplyMsg, for the equipped one.
  void Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
};

}  // namespace ZoneServerLib::Components::Family
