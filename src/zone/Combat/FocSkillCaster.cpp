#include "zone/Combat/FocSkillCaster.h"

namespace ZoneServerLib::Components::Basic {

void FocSkillCaster::InitAnimControllerInfo() {}
void FocSkillCaster::CasterState(GameCommon::CasterState value) {}
void FocSkillCaster::Canceled(bool value) {}
void FocSkillCaster::ResetCasterState() {}
void FocSkillCaster::ApplyHitDelay(int32_t classId, int32_t createIndex) {}
void FocSkillCaster::SkillCooldown(Ptr<SkillInstance> skill) {}

}  // namespace ZoneServerLib::Components::Basic
