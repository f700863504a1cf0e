#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

int32_t FieldObject::GetOwnerHandle() { return {}; }
Str FieldObject::GetOwnerFaction() { return {}; }
GameCommon::Relation FieldObject::GetRelation(Ptr<IFieldChar> target) { return {}; }
bool FieldObject::IsEffectiveByRelation(Ptr<IFieldChar> target, std::string_view relation) { return {}; }
Seq<Ptr<IFieldChar>> FieldObject::EnumerateFieldCharByRelation(double range, std::string_view relation,
                                                               const Func<bool(IFieldChar&)>& predicate) {
  return {};
}
Seq<Ptr<IFieldChar>> FieldObject::EnumerateFieldCharByRelation(Vec2 position, double range, std::string_view relation,
                                                               const Func<bool(IFieldChar&)>& predicate) {
  return {};
}
int32_t FieldObject::EnumerateFieldCharByRelationCount(double range, std::string_view relation, const Func<bool(IFieldChar&)>& predicate) {
  return {};
}
Ptr<IFieldChar> FieldObject::FindNearestAliveFieldCharByRelation(double range, std::string_view relation, bool notInCombatOnly) {
  return {};
}
bool FieldObject::ComparePartnerID(Ptr<IFieldObject> fo) { return {}; }
int32_t FieldObject::ChaseTargetHandle() { return {}; }
Ptr<IFieldObject> FieldObject::ChaseTarget() { return {}; }
void FieldObject::ChaseTarget(Ptr<IFieldObject> value) {}
void FieldObject::SetTarget(int32_t targetHandle) {}
void FieldObject::SetTarget(int32_t targetHandle, double range) {}
void FieldObject::SetTarget(Ptr<IFieldObject> target, double range) {}
void FieldObject::ClearTarget() {}
int32_t FieldObject::ChosenSkillClassId() { return {}; }
void FieldObject::ChosenSkillClassId(int32_t value) {}
Ptr<ISkill> FieldObject::CurrentSkillInstance() { return {}; }
void FieldObject::AddAggro(int32_t targetHandle, double value) {}
Seq<Ptr<IFieldChar>> FieldObject::GetWhoAreTargetingMe() { return {}; }
bool FieldObject::IsInRange(Vec2 pos, double range) { return {}; }
bool FieldObject::IsTargetInMaxTargetRangeOfGivenSkill(Ptr<ISkill> skillInst, Ptr<IFieldChar> target) { return {}; }
bool FieldObject::IsTargetCloserThanMinTargetRange(Ptr<ISkill> skill, Ptr<IFieldChar> target) { return {}; }
double FieldObject::GetDistanceToTarget() { return {}; }
bool FieldObject::NeedToCalcNextTargetPos(Ptr<IFieldChar> target) { return {}; }
Vec2 FieldObject::CalcNextTargetPos(Ptr<IFieldChar> target) { return {}; }
Vec2 FieldObject::CalcSkillPosWithHitTime(Ptr<IFieldChar> target, Vec2 nextTargetPos, int32_t skillClassId) { return {}; }
void FieldObject::GetSlots(Seq<Vec2>& outBuffer, double desiredDistance) {}
void FieldObject::LookTarget(int32_t targetHandle) {}
bool FieldObject::TryAttackTarget(int32_t targetHandle) { return {}; }
bool FieldObject::TryUseSkillOnTarget(int32_t targetHandle, int32_t cidSkill) { return {}; }
bool FieldObject::TryUseSkill(int32_t cidSkill) { return {}; }
bool FieldObject::TryUseItem(std::string_view className) { return {}; }

}  // namespace ZoneServerLib
