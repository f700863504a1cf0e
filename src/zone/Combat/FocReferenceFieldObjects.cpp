#include "zone/Combat/FocReferenceFieldObjects.h"

#include <vector>

#include "zone/Ai/FocAICombat.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

static Ptr<FieldObject> FindOnMapOf(const FieldObject& owner, int32_t handle) {
  const auto map = owner.CurrentMap();
  return map ? map->GetFieldObject(handle) : nullptr;
}

void FocReferenceFieldObjects::UseSkill(int32_t skillId, int32_t targetHandle, int32_t levelOfCharge) {
  for (const auto& [handle, type] : references_) {
    const auto summon = type == ReferenceFieldObjectType::SummonFieldObject ? FindOnMapOf(*Parent(), handle) : nullptr;
    if (!summon || !summon->Battle()) continue;
    const auto mind = summon->AICombat();
    if (mind && summon->FindSkill(skillId)) mind->RequestSkillUseInfoQueue()->Add({levelOfCharge, skillId, targetHandle});
  }
}

void FocReferenceFieldObjects::Add(int32_t handle, ReferenceFieldObjectType type) { references_[handle] = type; }

void FocReferenceFieldObjects::Remove(bool isDead, ReferenceFieldObjectType type) {
  std::vector<int32_t> removed;
  for (const auto& [handle, each] : references_)
    if (each == type) removed.push_back(handle);
  for (const int32_t handle : removed) {
    references_.Remove(handle);
    const auto object = FindOnMapOf(*Parent(), handle);
    if (!object) continue;
    if (isDead) {
      object->SetStateTrigger(GameCommon::ACTIONFSMSTATE::DEAD);
    } else {
      object->Suicide();
    }
  }
}

}  // namespace ZoneServerLib::Components::Basic
