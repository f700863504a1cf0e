#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

GameCommon::ACTIONFSMSTATE FieldObject::CurrentAction() { return {}; }
GameCommon::CasterState FieldObject::CasterState() { return {}; }
bool FieldObject::IsInAction() { return {}; }
bool FieldObject::IsStanding() { return {}; }
bool FieldObject::IsInAttack() { return {}; }
bool FieldObject::IsInJump() { return {}; }
bool FieldObject::IsInKnockback() { return {}; }
bool FieldObject::IsInQuickMove() { return {}; }
bool FieldObject::IsFreeze() { return {}; }
bool FieldObject::IsAttached() { return {}; }
bool FieldObject::IsStun() { return {}; }
bool FieldObject::IsFlinch() { return {}; }
bool FieldObject::IsInMove() { return {}; }
bool FieldObject::IsInCombat() { return {}; }
bool FieldObject::IsPlayer() { return {}; }
bool FieldObject::IsCurrentAttackHolding() { return {}; }
bool FieldObject::IsAbleToToAttack() { return {}; }
bool FieldObject::IsAbleToCastSkill() { return {}; }
bool FieldObject::IsAbleToUseItem() { return {}; }
bool FieldObject::IsAbleToCancelSkill() { return {}; }
bool FieldObject::IsAbleToMove() { return {}; }
bool FieldObject::IsAbleToJump() { return {}; }
bool FieldObject::IsAbleToAttached() { return {}; }
bool FieldObject::IsAbleToTargeting() { return {}; }
bool FieldObject::IsAbleToUseCompanion() { return {}; }
bool FieldObject::IsAbleToChangeLookdir(Vec2 dir) { return {}; }
bool FieldObject::IsknockBackImmune() { return {}; }
bool FieldObject::IgnoreAttached() { return {}; }
bool FieldObject::IgnoreFlinch() { return {}; }
bool FieldObject::IgnoreAggro() { return {}; }
bool FieldObject::IgnoreTargetChange() { return {}; }
bool FieldObject::IsDetecting() { return {}; }
bool FieldObject::IsWatchingMovie() { return {}; }
bool FieldObject::JumpElapsedCooltime() { return {}; }
void FieldObject::ResetState() {}
void FieldObject::StopAction() {}
void FieldObject::StopMove() {}
void FieldObject::ApplyBuffs(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FieldObject::ApplyAbilities(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FieldObject::ApplyItemEquipments(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FieldObject::ApplyVidaruEquipment(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
bool FieldObject::HasBuff(int32_t classid) { return {}; }
bool FieldObject::HasBuff(std::string_view classname) { return {}; }
bool FieldObject::HasBuffTag(std::string_view buffTagName) { return {}; }
bool FieldObject::HasBuffGroup(std::string_view buffGroup) { return {}; }
bool FieldObject::HasDebuff() { return {}; }
int32_t FieldObject::DebuffCount() { return {}; }
Str FieldObject::GetCustomize() { return {}; }
Ptr<IStance> FieldObject::GetCurrentStance() { return {}; }
Seq<Ptr<IStance>> FieldObject::GetStanceList() { return {}; }
Str FieldObject::CurrentStanceName() { return {}; }
bool FieldObject::ChangeStanceByIndex(int32_t index) { return {}; }
bool FieldObject::ChangeStanceByName(std::string_view name) { return {}; }
void FieldObject::SetPosition(Vec2 dest) {}
void FieldObject::MoveToBeginPosFadeInOut(Ptr<IFieldMap> zone, float inDuration, float outDuration, float waitTime) {}
Vec3 FieldObject::GetAgentPos() { return {}; }
int32_t FieldObject::GetPolyId() { return {}; }
int32_t FieldObject::Gender() { return {}; }
int32_t FieldObject::ItemInventoryMaxSlots() { return {}; }
bool FieldObject::HasCompanion(std::string_view companionName) { return {}; }
int32_t FieldObject::FellowHandle() { return {}; }
void FieldObject::AddTmpFellowHandle(int32_t handle) {}
void FieldObject::RemoveAllAndSuicideTmpFellow() {}
void FieldObject::Resurrection(std::string_view choice) {}
bool FieldObject::FindDistrictObj(std::string_view districtObjName) { return {}; }
Ptr<IProgressChecker> FieldObject::GetProgressChecker(std::string_view className) { return {}; }
bool FieldObject::IsUnlockedButNotStartQuest(std::string_view className) { return {}; }
void FieldObject::SetPacketPropertyCategory(std::string_view category) {}
void FieldObject::SetGameMoneyByZone(int32_t gameMoney) {}
void FieldObject::SetCash(const ServiceCommon::CashSimpleInfo& info) {}
Seq<std::pair<int32_t, Ptr<IStorageItemInstance>>> FieldObject::StorageDisplaySlots() { return {}; }
int32_t FieldObject::TokenMulLocalRewardValue() { return {}; }
void FieldObject::SendSanctumWarShopItemUsed(int32_t shopId, double timestamp, std::string_view error) {}
void FieldObject::SetBehavior(std::string_view fileName) {}

}  // namespace ZoneServerLib
