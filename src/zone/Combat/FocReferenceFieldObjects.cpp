#include "zone/Combat/FocReferenceFieldObjects.h"

namespace ZoneServerLib::Components::Basic {

void FocReferenceFieldObjects::UseSkill(int32_t skillId, int32_t targetHandle, int32_t levelOfCharge) {}
void FocReferenceFieldObjects::Add(int32_t handle, ReferenceFieldObjectType type) {}
void FocReferenceFieldObjects::Remove(bool isDead, ReferenceFieldObjectType type) {}

}  // namespace ZoneServerLib::Components::Basic
