// One use of a skill, as it is passed to its skill objects.
#pragma once

#include "base/Dict.h"
#include "base/Fields.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Contracts/Tracked.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class SkillUseInfo {
 public:
  Tracked<int32_t> CreateIndex;  // the skill object's number within the use
  Tracked<Vec2> StartPos;
  Tracked<std::optional<Vec2>> GroundPos;
  Tracked<Vec2> StartDir;
  Tracked<std::optional<int32_t>> MainTargetHandle;
  Tracked<int32_t> LevelOfCharge;
  Tracked<Seq<int32_t>> HitExclusionList;  // handles that the use must not hit
  Tracked<GameCommon::CasterState> CasterState;
  FIELDS(CreateIndex, StartPos, GroundPos, StartDir, MainTargetHandle, LevelOfCharge, HitExclusionList, CasterState)

  SkillUseInfo() = default;
  SkillUseInfo(const SkillUseInfo& info) = default;
  // With `ignoreChange` the copied values don't count as changes.
  SkillUseInfo(const SkillUseInfo& info, bool ignoreChange);

  // The names of all members that were ever changed, and whether they still count as changes.
  Dict<Str, bool> ChangedList() const;
  // Takes over the changed members that have a value.
  void Override(const SkillUseInfo& changes);
};

// Skill objects that a skill's script creates in place of those of its row. The last direction, angle
// and distance serve for all objects that follow.
struct CreateSkillObjects {
  Seq<Str> Names;
  Seq<int32_t> Dirs;    // degrees from the user's look direction; absent for straight ahead
  Seq<int32_t> Angles;  // degrees from the aim, of the place; absent, like the distance, for none
  Seq<double> Dists;
};

}  // namespace ZoneServerLib::Contracts
