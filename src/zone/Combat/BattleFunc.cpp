/*
 * Helper functions for battle scripts: they read ratios and distances, turn names from data into
 * enum values and hit flags, find hostile characters and prepare the records for using a skill.
 * They keep no state of their own; each works on the objects it is given. The SetBase functions
 * return fresh records with starting values, one taken from the user's present state and the other
 * from the rows of the skill.
 */
#include "zone/Combat/BattleFunc.h"

#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::BattleFunc {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;

// A fraction, not a percentage: 250 of 1000 gives 0.25. AbilityInstance's conditions, in contrast,
// work in whole percent.
double GetHPRatio(const IMessageTarget& fo) { return fo.Get(PropNames::HP) / fo.Get(PropNames::MaxHP); }
double GetMPRatio(const IMessageTarget& fo) { return fo.Get(PropNames::MP) / fo.Get(PropNames::MaxMP); }
double GetDistance(FieldObject& a, FieldObject& b) { return GetDistancePos(a.Position(), b.Position()); }
double GetDistancePos(Vec2 p1, Vec2 p2) { return p1.DistanceTo(p2); }
bool IsCharTagCheck(FieldObject& fo, std::string_view tag) { return fo.HasTag(tag); }

Vec2 GetRandomPosition(FieldMap& map, Vec2 center, double range) {
  PathFinder::NavigationPoint found;
  map.FindRandomPointAroundCircle({center, 0}, range, found);
  return found.Point2D();
}
Vec2 GetRandomPosition(FieldMap& map, Vec2 center, double min, double max) { return map.GetRandomPointAroundCircle(center, min, max); }

template <class E>
static E Named(std::string_view text, E except) {
  const auto* member = EnumInfoOf<E>().Find(text);
  const E value = member ? static_cast<E>(member->Value) : E::None;
  return value == except ? E::None : value;
}
// The text "Fusion" gives None here, although the enum has that member.
ESkillAttribute GetSkillAttributeToString(std::string_view text) { return Named(text, ESkillAttribute::Fusion); }
EWeaponAttribute GetWeaponAttributeToString(std::string_view text) { return Named(text, EWeaponAttribute::Poison); }
EdefenderAttribute GetDefenderAttributeToString(std::string_view text) { return Named(text, EdefenderAttribute::None); }
EDamageType GetDamageTypeToString(std::string_view text) { return Named(text, EDamageType::None); }

HitType HitTypeOf(EDamageType damageType) {
  switch (damageType) {
    case EDamageType::Melee:
      return HitType::MELEE;
    case EDamageType::Shoot:
      return HitType::SHOOT;
    case EDamageType::Magic:
      return HitType::MAGIC;
    default:
      // Damage types without a case of their own have no hit flag.
      return HitType::NONE;
  }
}
HitType HitTypeOf(ESkillAttribute attribute) {
  switch (attribute) {
    case ESkillAttribute::Fire:
      return HitType::FIRE;
    case ESkillAttribute::Ice:
      return HitType::ICE;
    case ESkillAttribute::Electro:
      return HitType::ELECTRO;
    case ESkillAttribute::Earth:
      return HitType::EARTH;
    case ESkillAttribute::Poison:
      return HitType::POISON;
    case ESkillAttribute::Holy:
      return HitType::HOLY;
    case ESkillAttribute::Dark:
      return HitType::DARK;
    default:
      // Attributes without a flag, such as Fusion, end here. A new attribute needs its own case
      // above, or the flag checks below will treat it as NONE.
      return HitType::NONE;
  }
}
// The damage type is first turned into its hit flag, as the two enums are different types; then
// that flag is looked for in the mask.
bool CheckFlagHitTypeDamageType(HitType hitType, EDamageType damageType) { return HitMaskUtil::HasFlag(hitType, HitTypeOf(damageType)); }
bool CheckFlagHitTypeAttribute(HitType hitType, ESkillAttribute attribute) { return HitMaskUtil::HasFlag(hitType, HitTypeOf(attribute)); }

// Searches around the target, not around the caster, and the last argument has no effect. The
// target itself gets no special treatment: it is judged like the others.
Seq<Ptr<FieldObject>> GetHostileListOnTargetNotInExclusion(FocFieldSkill& fieldSkill, FieldObject& target, double range, std::string_view) {
  Seq<Ptr<FieldObject>> hostile{empty};
  // Holds the handles of characters to leave out. It is fetched once, before the search, and
  // compared by handle.
  const auto hit = fieldSkill.GetHitTargetExclusionList();
  for (const auto fc : fieldSkill.Self()->CurrentMap()->EnumerateFC(target.Position(), range))
    if (fieldSkill.Owner()->IsEffectiveByRelation(fc, "Enemy") && !hit.Contains(fc->Handle())) hostile.Add(fc);
  return hostile;
}

// Start and ground position are both the user's own place, and no main target is set. A skill
// aimed elsewhere needs its caller to fill these in.
Ref<SkillUseInfo> SetBaseSkillUseInfo(FieldObject& user) {
  SkillUseInfo info;
  info.StartPos = user.Position();
  info.GroundPos = user.Position();
  info.StartDir = user.LookDirection();
  info.MainTargetHandle = 0;
  // A new, empty list for each use, so that hits noted for one use don't carry over to another.
  info.HitExclusionList = Seq<int32_t>(empty);
  info.CasterState = user.CasterState();
  return Ref<SkillUseInfo>::New(info, true);
}

Ref<SkillPropertyInfo> SetBaseSkillPropInfo(const IESClass& skillClass, const IESClass& skillObjectClass) {
  SkillPropertyInfo info;
  // The row holds these factors in percent: 150 becomes 1.5. BuffRate further down is taken over
  // without such scaling.
  info.MulAttackPower = skillClass.GetOrDefault("BaseMulAttackPower") * 0.01;
  info.MulHealPower = skillClass.GetOrDefault("BaseMulHealPower") * 0.01;
  info.MulHateValue = skillClass.GetOrDefault("BaseMulHateValue") * 0.01;
  info.EnhanceDebuffRatio = 1;
  info.GreatHitRate = 0;
  info.SplashCount = skillClass.GetIntOrDefault("BaseSplashCount");
  info.ConsumeMP = skillClass.GetIntOrDefault("BaseConsumeMP");
  info.MaxTargetRange = skillClass.GetOrDefault("BaseMaxTargetRange");
  info.AutoUseTargetRange = GetDoubleRange(skillClass, "AutoUseTargetRange");
  // The area values come from the row of the skill object; the other values read from data come
  // from the skill's own row.
  info.AddAreaMax = skillObjectClass.GetOrDefault("AddAreaMax");
  info.AddAreaMin = skillObjectClass.GetOrDefault("AddAreaMin");
  info.AddAreaOffset = skillObjectClass.GetOrDefault("AddAreaOffset");
  info.BuffName = skillClass.GetStringOrDefault("BuffName");
  info.BuffType = skillClass.GetStringOrDefault("BuffType");
  info.BuffLevel = skillClass.GetIntOrDefault("BuffLevel");
  info.BuffRate = skillClass.GetIntOrDefault("BuffRate");
  info.HealPower = 0;
  return Ref<SkillPropertyInfo>::New(info, true);
}

}  // namespace ZoneServerLib::Scripting::BattleFunc
