// Helpers of scripts for fights.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::BattleFunc {

// From 0 to 1.
double GetHPRatio(const IMessageTarget& fo);
double GetMPRatio(const IMessageTarget& fo);
double GetDistance(FieldObject& a, FieldObject& b);
double GetDistancePos(Vec2 p1, Vec2 p2);
bool IsCharTagCheck(FieldObject& fo, std::string_view tag);
// A random place within `range` of the center, or between two distances from it.
Vec2 GetRandomPosition(FieldMap& map, Vec2 center, double range);
Vec2 GetRandomPosition(FieldMap& map, Vec2 center, double min, double max);

// None for any other text: case matters, skills don't count as fusion, nor weapons as poisonous.
GameCommon::ESkillAttribute GetSkillAttributeToString(std::string_view text);
GameCommon::EWeaponAttribute GetWeaponAttributeToString(std::string_view text);
GameCommon::EdefenderAttribute GetDefenderAttributeToString(std::string_view text);
GameCommon::EDamageType GetDamageTypeToString(std::string_view text);
// The HitType flag of the damage type, NONE if there is none.
GameCommon::HitType HitTypeOf(GameCommon::EDamageType damageType);
GameCommon::HitType HitTypeOf(GameCommon::ESkillAttribute attribute);
bool CheckFlagHitTypeDamageType(GameCommon::HitType hitType, GameCommon::EDamageType damageType);
bool CheckFlagHitTypeAttribute(GameCommon::HitType hitType, GameCommon::ESkillAttribute attribute);

// The owner's enemies around the target that the skill object has not hit yet.
Seq<Ptr<FieldObject>> GetHostileListOnTargetNotInExclusion(FocFieldSkill& fieldSkill, FieldObject& target, double range,
                                                           std::string_view faction = {});
// For scripts that cast skills themselves: straight ahead from where the user stands, and the row's own numbers.
Ref<SkillUseInfo> SetBaseSkillUseInfo(FieldObject& user);
Ref<SkillPropertyInfo> SetBaseSkillPropInfo(const IESClass& skillClass, const IESClass& skillObjectClass);

}  // namespace ZoneServerLib::Scripting::BattleFunc
