/*
 * Decides who is hit by a blow and how fast a hit throws its target. The area test works on a
 * HitInfo, which either comes from the caller or is built from a skill's table row. HitProcess
 * applies that test to each target in turn, while the knock-back is computed on its own.
 */
#include "rules/GameCommon/Battle.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Util/Collision.h"
#include "rules/ServiceCommon/TableNames.h"

namespace GameCommon::Battle {

using Util::Vec2;
using Util::Vec3;

bool IsInAreaOfSkill(const HitInfo& area, Vec2 targetPos, double targetRadius) {
  // With hitPos (10, 0), hitDir (1, 0) and AreaOffset 2 the centre is (12, 0); hitDir must have
  // length 1 for the offset to be in units.
  const Vec2 center = area.hitPos + area.hitDir * area.AreaOffset;
  if (area.areaType == "circle") return Util::Collision::IsInCircle(center, area.AreaMin, area.AreaMax, targetPos, targetRadius);
  if (area.areaType == "fan") {
    return Util::Collision::IsInFan(center, area.hitDir, targetPos, targetRadius, area.AreaMin, area.AreaMax, area.AreaWidthOrAngle);
  }
  if (area.areaType == "rectangle") {
    const double angle = Util::MATH::AngleToRadian(Util::MATH::VecToDegree(area.hitDir));
    return Util::Collision::IsInSquare(center, targetPos, targetRadius, area.AreaMin, area.AreaMax, area.AreaWidthOrAngle, angle);
  }
  // A null or unknown type hits nobody, unlike the empty text.
  return area.areaType == "none" || (area.areaType.empty() && !area.areaType.IsNull());
}

bool IsInAreaOfSkill(Vec2 myPos, Vec2 targetPos, double targetRadius, int32_t attack_id) {
  const auto skill = IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::Skill, attack_id);
  if (!skill) return false;
  HitInfo area{.areaType = skill->GetString("AreaShape"),
               .AreaMin = skill->Get("AreaMin"),
               .AreaMax = skill->Get("AreaMax"),
               .AreaOffset = skill->Get("AreaOffset"),
               .hitDir = (targetPos - myPos).Normalize(),
               .hitPos = myPos};
  // A circle needs neither column, and its width stays 0.
  if (area.areaType == "fan") area.AreaWidthOrAngle = skill->Get("AreaAngle");
  if (area.areaType == "rectangle") area.AreaWidthOrAngle = skill->Get("AreaWidth");
  return IsInAreaOfSkill(area, targetPos, targetRadius);
}

std::vector<int32_t> HitProcess(const HitInfo& hitAreaInfo, const std::vector<HitTargetInfo>& hostileTargets) {
  std::vector<int32_t> hit;
  for (const HitTargetInfo& target : hostileTargets) {
    if (IsInAreaOfSkill(hitAreaInfo, target.pos, target.radius)) hit.push_back(target.handle);
  }
  return hit;
}

Vec3 CalcKnockBackVelocity(Vec3 atker_v, double hiter_m, double duration) {
  if (hiter_m <= 0) return {};
  // A plain square would lose the sign: -3 has to become -9 to keep pushing backwards.
  const auto squared = [](double x) { return x > 0 ? x * x : -x * x; };
  // A push of (10, 0, 0) on mass 5 for 2 seconds gives 100 * (40 / 39.984) / 2, about 50.02 along
  // X. The duration is a divisor and must not be zero.
  return Vec3(squared(atker_v.X), squared(atker_v.Y), squared(atker_v.Z)) * (40 / (hiter_m * 7.9968)) / duration;
}

}  // namespace GameCommon::Battle
