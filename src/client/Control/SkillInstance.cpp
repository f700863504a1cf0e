#include "client/Control/SkillInstance.h"

#include "data/IES/IESTableManager.h"

namespace ClientLib {

using IES::IESTableManager::GetClass;

bool SkillUsage::IsAimingAtGroundSkill = false;

namespace {
Ref<SkillInstance> Create(Ptr<IESClass> row, int32_t handle) { return row ? Ref<SkillInstance>::New(row, handle) : nullptr; }
}  // namespace

Ref<SkillInstance> SkillFactory::CreateInstance(int32_t skillId, int32_t handle) { return Create(GetClass("Skill", skillId), handle); }
Ref<SkillInstance> SkillFactory::CreateInstance(const Str& name, int32_t handle) { return Create(GetClass("Skill", name), handle); }

}  // namespace ClientLib
