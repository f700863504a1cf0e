// The steps by which automatic play reaches an objective, with their places.
#pragma once

#include <optional>
#include <vector>

#include "base/Enum.h"
#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib::Shared {

// The kinds are in ProgressTypes.h. The code that makes a step fills it in; it doesn't change afterwards.
struct AutoProgressData : Counted {
  virtual ~AutoProgressData() = default;

  ENUM(AutoProgressType, int32_t, TriggerNpc, KillAny, KillNpc, KillGroup, KillZone, GatherStack, GatherItem, CollectStack, DungeonClear,
       EnterZone, Craft, CraftGroup, LevelUp, JobChange, EnterRegion, EscortNpc, QuestClear, WarpRegion, Annihilation, ActiveNpc, MoveDest);

  AutoProgressType ProgressType{};
  std::optional<int32_t> TargetZoneId;     // none: any zone
  std::pair<Str, int32_t> ProgressInfo;    // idspace and class id of the checker: the step's identity
  std::vector<Util::Vec2> EventPositions;  // to be visited first, in this order
  std::optional<int32_t> Goal;             // how many it takes, or the level to reach

  // Where the step's objects are found. The list is made once.
  const std::vector<Util::Vec2>& GetCheckPoints() const {
    if (!checkPoints_) checkPoints_ = FindCheckPoints();
    return *checkPoints_;
  }
  // The object to act on now, or null.
  virtual Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const { return {}; }

 private:
  virtual std::vector<Util::Vec2> FindCheckPoints() const { return {}; }

  mutable std::optional<std::vector<Util::Vec2>> checkPoints_;
};

}  // namespace ClientLib::Shared
