#include "zone/Combat/BattleFunc.h"

#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"

namespace ZoneServerLib::Scripting::BattleFunc {

double GetHPRatio(const IMessageTarget& fo) { return {}; }
double GetMPRatio(const IMessageTarget& fo) { return {}; }
double GetDistance(IFieldObject& a, IFieldObject& b) { return {}; }
double GetDistancePos(Vec2 p1, Vec2 p2) { return {}; }
bool IsCharTagCheck(IFieldObject& fo, std::string_view tag) { return {}; }
Vec2 GetRandomPosition(IFieldMap& map, Vec2 center, double range) { return {}; }
Vec2 GetRandomPosition(IFieldMap& map, Vec2 center, double min, double max) { return {}; }
GameCommon::ESkillAttribute GetSkillAttributeToString(std::string_view text) { return {}; }
GameCommon::EWeaponAttribute GetWeaponAttributeToString(std::string_view text) { return {}; }
GameCommon::EdefenderAttribute GetDefenderAttributeToString(std::string_view text) { return {}; }
GameCommon::EDamageType GetDamageTypeToString(std::string_view text) { return {}; }
bool CheckFlagHitTypeDamageType(GameCommon::HitType hitType, GameCommon::EDamageType damageType) { return {}; }
bool CheckFlagHitTypeAttribute(GameCommon::HitType hitType, GameCommon::ESkillAttribute attribute) { return {}; }
Seq<Ptr<IFieldChar>> GetHostileListOnTargetNotInExclusion(IFieldSkill& fieldSkill, IFieldObject& target, double range,
                                                          std::string_view faction) {
  return {};
}
Ref<SkillUseInfo> SetBaseSkillUseInfo(IFieldChar& user) { return {}; }
Ref<SkillPropertyInfo> SetBaseSkillPropInfo(const IESClass& skillClass, const IESClass& skillObjectClass) { return {}; }

}  // namespace ZoneServerLib::Scripting::BattleFunc
