#include "zone/Combat/FocBuffInventory.h"

#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Contracts/RepresentData.h"

namespace ZoneServerLib::Components::Basic {

FocBuffInventory::FocBuffInventory() {}
FocBuffInventory::~FocBuffInventory() = default;
Seq<Ptr<IBuff>> FocBuffInventory::GetEnumerator() { return {}; }
int32_t FocBuffInventory::Count() { return {}; }
Ptr<IBuff> FocBuffInventory::FindBuffClassName(std::string_view className) { return {}; }
int32_t FocBuffInventory::GetBuffLevel(std::string_view buffName) { return {}; }
bool FocBuffInventory::ImmuneDebuffGroup(std::string_view key) { return {}; }
bool FocBuffInventory::UnusableActiveSkill() { return {}; }
void FocBuffInventory::AddBuff(Ptr<AddBuffMessage> msg) {}
void FocBuffInventory::RemoveBuff(std::string_view buffName, GameCommon::ACTIONFSMSTATE removeTargetState) {}
void FocBuffInventory::RemoveBuffGroup(std::string_view buffGroupName) {}
void FocBuffInventory::RemoveBuffTag(std::string_view buffTagName) {}
void FocBuffInventory::RemoveBuffDebuffRank(int32_t debuffRank) {}
void FocBuffInventory::RemoveBuffIgnoreTargeting() {}
void FocBuffInventory::ApplyBuffs(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocBuffInventory::SendBuff(Ptr<IFieldObject> target, std::string_view buffName, int32_t buffLevel, int32_t lifeTime) {}
void FocBuffInventory::SendBuff(Ptr<IFieldObject> target, std::string_view buffName, int32_t buffLevel) {}
void FocBuffInventory::SendBuff(Ptr<IFieldObject> target, Ptr<AddBuffMessage> message) {}
void FocBuffInventory::SendBuffBySelf(std::string_view buffName, int32_t buffLevel) {}
void FocBuffInventory::SendBuffBySelf(Ptr<AddBuffMessage> message) {}
void FocBuffInventory::RemoveBuff(int32_t buffHandle) {}
void FocBuffInventory::RemoveBuffs(const Seq<Str>& classNames) {}
Promise<> FocBuffInventory::SaveData() { return {}; }
void FocBuffInventory::LoadBuffs(const Seq<BuffData>& buffs) {}
void FocBuffInventory::LoadBuff(const BuffData& buff) {}
void FocBuffInventory::LoadBuff(std::string_view className, int32_t level, int32_t duration) {}
Seq<RepresentData> FocBuffInventory::DataList() { return {}; }
Ref<Packet::Message::PKS_ZC_IESOBJECT_ADD_LIST> FocBuffInventory::GetBuffListPacket(std::string_view visibility) { return {}; }
void FocBuffInventory::RefreshByJobChange(std::string_view newJobName) {}
bool FocBuffInventory::UnableToAttack() const { return {}; }
bool FocBuffInventory::UnableToMove() const { return {}; }
bool FocBuffInventory::UnusableConsumeItem() const { return {}; }
bool FocBuffInventory::IgnoreAttached() const { return {}; }
bool FocBuffInventory::IgnoreFlinch() const { return {}; }
bool FocBuffInventory::IgnoreAggro() const { return {}; }
bool FocBuffInventory::IgnoreTargeting() const { return {}; }
bool FocBuffInventory::IgnoreTargetChange() const { return {}; }
bool FocBuffInventory::IsDetecting() const { return {}; }
bool FocBuffInventory::IsWatchingMovie() const { return {}; }
Ptr<BuffInstance> FocBuffInventory::FindBuffByClassID(int32_t classId) const { return {}; }
Ptr<BuffInstance> FocBuffInventory::FindBuffTargetState(GameCommon::ACTIONFSMSTATE state) const { return {}; }
Ptr<BuffInstance> FocBuffInventory::FindBuffByHandle(int32_t handle) const { return {}; }
bool FocBuffInventory::HasBuff(std::string_view className) const { return {}; }
bool FocBuffInventory::HasBuffTag(std::string_view tag) const { return {}; }
bool FocBuffInventory::HasBuffGroup(std::string_view group) const { return {}; }
int32_t FocBuffInventory::DebuffCount() const { return {}; }
void FocBuffInventory::OnUpdate(double elapsedTime) {}
void FocBuffInventory::OnDispose() {}

}  // namespace ZoneServerLib::Components::Basic
