#include "zone/Combat/FocSkillInventory.h"

#include "zone/Combat/SkillInstance.h"

namespace ZoneServerLib::Components::Basic {

FocSkillInventory::FocSkillInventory() {}
FocSkillInventory::~FocSkillInventory() = default;
bool FocSkillInventory::AddSkill(const std::shared_ptr<SkillInstance>& instance, bool sync) { return {}; }
bool FocSkillInventory::RemoveSkill(SkillInstance& instance) { return {}; }
void FocSkillInventory::Clear() {}
void FocSkillInventory::Refresh() {}
void FocSkillInventory::FOCreated() {}
void FocSkillInventory::JobLevelUp(int32_t level) {}
void FocSkillInventory::DefaultActiveSkill(bool init) {}
Seq<Ptr<IESClass>> FocSkillInventory::GetActiveSkills(Ptr<IJobInstance> job) { return {}; }
void FocSkillInventory::SetStartSkill(int32_t key, const Str& className) {}
Ptr<SkillInstance> FocSkillInventory::FindInstance(int32_t classId) const { return {}; }
Ptr<GameCommon::SkillActivateInfo> FocSkillInventory::FindSkillSlotActivateInfo(GameCommon::ButtonType button) { return {}; }
Ptr<GameCommon::SkillActivateInfo> FocSkillInventory::FindSkillSlotActivateInfo(std::string_view className) { return {}; }
Ptr<GameCommon::SkillActivateInfo> FocSkillInventory::FindSkillSlotActivateInfo(int32_t classId) { return {}; }
GameCommon::UseSkillResult FocSkillInventory::UseSkill(Ptr<SkillInstance> skill) { return {}; }
bool FocSkillInventory::CanBeCancelCurrentSkill(SkillInstance& next) { return {}; }
bool FocSkillInventory::CancelCurrentSkillByJump() { return {}; }
bool FocSkillInventory::HasCooldown(SkillInstance& skill) { return {}; }
bool FocSkillInventory::IsInSkillRange(SkillInstance& skill) { return {}; }
Dict<int32_t, int32_t> FocSkillInventory::GetRemainCooldownSkillList(double time) { return {}; }
Promise<> FocSkillInventory::SaveData() { return {}; }
double FocSkillInventory::TimeTotal() { return {}; }
Seq<Ptr<ISkill>> FocSkillInventory::GetEnumerator() { return {}; }
void FocSkillInventory::Load(const DbSkillInventory& dbInfo, Ptr<IJobInstance> jobId) {}
void FocSkillInventory::OnChangeJob(Ptr<IJobInstance> prevJob, Ptr<IJobInstance> nextJob) {}
Ptr<ISkill> FocSkillInventory::FindSkillByClassID(int32_t skillId) { return {}; }
Ptr<ISkill> FocSkillInventory::FindSkillByClassName(std::string_view skillName) { return {}; }
Ptr<ISkill> FocSkillInventory::FindSkillByHandle(int32_t skillHandle) { return {}; }
Ptr<ISkill> FocSkillInventory::FindSkillByButtonType(GameCommon::ButtonType type) { return {}; }
GameCommon::UseSkillResult FocSkillInventory::UseSkillByClassID(int32_t classid) { return {}; }
GameCommon::UseSkillResult FocSkillInventory::UseSkillByClassName(std::string_view className) { return {}; }
GameCommon::UseSkillResult FocSkillInventory::UseSkillByHandle(int32_t handle) { return {}; }
GameCommon::UseSkillResult FocSkillInventory::UseSkillByButtonType(GameCommon::ButtonType buttonType) { return {}; }
void FocSkillInventory::ForcedUseSkill(std::string_view className) {}
Ptr<ISkill> FocSkillInventory::CurrentSkillInstance() { return {}; }
void FocSkillInventory::CurrentSkillInstance(Ptr<ISkill> value) {}
Ptr<ISkill> FocSkillInventory::LastUsedSkillInstance() { return {}; }
void FocSkillInventory::Reset() {}
bool FocSkillInventory::MoveCanBeCancelCurrentSkill() { return {}; }
bool FocSkillInventory::CanBeCancelCurrentSkillWhenAI(Ptr<ISkill> nextSkill) { return {}; }
bool FocSkillInventory::CanSkillBeCasted(Ptr<ISkill> skillToCast) { return {}; }
bool FocSkillInventory::RequestCurrentSkillCancellation() { return {}; }
Str FocSkillInventory::FindNextSkillName(Ptr<ISkill> skillInst, int32_t transitionKeyCount) { return {}; }
Ptr<ISkill> FocSkillInventory::GetNextSkill(int32_t transitionKey) { return {}; }
Str FocSkillInventory::GetStartSkillName(int32_t key) { return {}; }
int32_t FocSkillInventory::GetHighestTransitionKey() { return {}; }
GameCommon::ButtonType FocSkillInventory::FindButtonTypeByClassId(int32_t classId) { return {}; }
int32_t FocSkillInventory::FindClassIdByButtonTpye(GameCommon::ButtonType type) { return {}; }
void FocSkillInventory::UpdateActivatedSkillSlots(int32_t ownerLevel) {}
bool FocSkillInventory::NoCoolMode() { return {}; }
void FocSkillInventory::NoCoolMode(bool value) {}
void FocSkillInventory::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocSkillInventory::OnUpdate(double elapsedTime) {}
void FocSkillInventory::OnDispose() {}

}  // namespace ZoneServerLib::Components::Basic
