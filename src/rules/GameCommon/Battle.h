// The targets of a hit, and the strength of its knock-back: the client predicts both, the zone decides.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Vec3.h"

namespace GameCommon {

namespace Battle {

// The area of a blow: a "circle", "fan" or "rectangle" from AreaMin to AreaMax around or
// ahead of a centre that lies AreaOffset ahead of hitPos. "none" or the empty text is everywhere.
struct HitInfo {
  Str areaType;
  double AreaMin = 0, AreaMax = 0;
  double AreaWidthOrAngle = 0;  // of a rectangle, or of a fan in degrees
  double AreaOffset = 0;
  Util::Vec2 hitDir, hitPos;
  Seq<double> hitTimes = {}, hitDelays = {};  // still to come, in seconds
};

struct HitTargetInfo {
  int32_t handle = 0;
  Util::Vec2 pos;
  double radius = 0;
};

struct KnockBackVelPair {
  double duration = 0;
  Util::Vec3 velocity;
};

// The caster to which a character is attached, the buff that does it, and the attachment point.
struct AttachedInfo {
  int32_t AttachCasterHandle = 0, AttachedBuffClassId = 0, AttachedDummyOrder = 0;
};

// Whether the target's circle touches the area.
bool IsInAreaOfSkill(const HitInfo& area, Util::Vec2 targetPos, double targetRadius);
// For a row of the table "Skill" that is aimed from myPos straight at the target; false if there is no such row.
bool IsInAreaOfSkill(Util::Vec2 myPos, Util::Vec2 targetPos, double targetRadius, int32_t attack_id);
// The handles of the targets that are hit, in the given order.
std::vector<int32_t> HitProcess(const HitInfo& hitAreaInfo, const std::vector<HitTargetInfo>& hostileTargets);

// The velocity of a mass that is pushed by `atker_v` for the duration; zero without a mass.
Util::Vec3 CalcKnockBackVelocity(Util::Vec3 atker_v, double hiter_m, double duration);

}  // namespace Battle

// An object and what it costs to choose it: a distance or a score.
struct HandleWithCost {
  int32_t Handle = -1;
  double Cost = 0;
};

// The cheapest first, NaN last.
struct HandleWithCostComparer {
  bool operator()(const HandleWithCost& a, const HandleWithCost& b) const {
    return a.Cost < b.Cost || (a.Cost == a.Cost && b.Cost != b.Cost);
  }
};

}  // namespace GameCommon
