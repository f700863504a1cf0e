// The skill objects and summons that a character brought onto the map. The summons use the
// skills that it uses.
#pragma once

#include "base/OrderedMap.h"
#include "zone/Contracts/Enums.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocReferenceFieldObjects : public FOComponent {
 public:
  void UseSkill(int32_t skillId, int32_t targetHandle, int32_t levelOfCharge);

  void Add(int32_t handle, ReferenceFieldObjectType type);
  // Removes all of a kind: with `isDead` they die, else they vanish.
  void Remove(bool isDead, ReferenceFieldObjectType type);

 private:
  OrderedMap<int32_t, ReferenceFieldObjectType> references_;  // by handle
};

}  // namespace ZoneServerLib::Components::Basic
