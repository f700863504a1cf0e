// An area on the ground that a skill is about to hit.
#pragma once

#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Fwd.h"

namespace ZoneServerLib::Contracts {

struct SkillArea {
  Str skillObjKey;
  int32_t skillOwnerHandle = 0;
  double offset = 0, areaMin = 0, areaMax = 0;
  GameCommon::AreaShape areaShape{};
  double width = 0, angle = 0;  // of a rectangle, of a fan
  Util::Vec2 areaPos;
  double totalHitTime = 0;  // seconds
};

}  // namespace ZoneServerLib::Contracts
