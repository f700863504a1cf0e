#include "zone/Combat/FocFieldSkill.h"

#include "zone/Contracts/SkillUseInfo.h"

namespace ZoneServerLib::Components::Basic {

FocFieldSkill::FocFieldSkill() {}
FocFieldSkill::~FocFieldSkill() = default;
int32_t FocFieldSkill::CreateIndex() const { return {}; }
void FocFieldSkill::LifeTime(double value) {}
double FocFieldSkill::GetRemainTime() { return {}; }
bool FocFieldSkill::ContainsHitTargetExclusionList(int32_t handle) const { return {}; }
void FocFieldSkill::ProcessHit() {}
Ptr<IFieldChar> FocFieldSkill::Owner() { return {}; }
Ptr<IFieldObject> FocFieldSkill::Self() { return {}; }
Ptr<ISkillData> FocFieldSkill::SkillInfo() { return {}; }
Ref<Contracts::SkillUseInfo> FocFieldSkill::SkillUseInfo() { return {}; }
int32_t FocFieldSkill::SkillObjectEventClassId() { return {}; }
int32_t FocFieldSkill::HitFieldObjectCount() { return {}; }
void FocFieldSkill::Init(Ptr<IFieldObject> owner, Ptr<ISkillData> skill, const Ref<Contracts::SkillUseInfo>& sui) {}
bool FocFieldSkill::CreateCustomMessage(Ptr<IFieldChar> targetObj, Ref<MessageBase>& msg) { return {}; }
Seq<int32_t> FocFieldSkill::GetHitTargetExclusionList() { return {}; }
bool FocFieldSkill::AddHitTargetExclusionList(int32_t handle) { return {}; }
Seq<Ptr<IFieldChar>> FocFieldSkill::GetCollidedFieldChar() { return {}; }
void FocFieldSkill::Remove() {}
double FocFieldSkill::LifeTime() { return {}; }
void FocFieldSkill::OnUpdate(double deltaTime) {}
void FocFieldSkill::OnChangedParentScript() {}

}  // namespace ZoneServerLib::Components::Basic
