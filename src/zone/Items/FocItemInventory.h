// A character's items.
#pragma once

#include "zone/Contracts/Items.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocItemInventory : public FOComponent, public Contracts::Items {
 public:
  // What the service confirmed.
  void ReflectionItems(const Seq<DbItemObject>& created, const Seq<DbItemObject>& updated, bool sendOnAddedMessageToFoc) {}
};

}  // namespace ZoneServerLib::Components::Basic
