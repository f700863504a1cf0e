// What screens and reactions to packets have to know of the land that the player is in.
#pragma once

#include "base/Enum.h"
#include "base/Str.h"
#include "frontend/session/SessionState.h"

namespace UI {

ENUM(FieldGoal, int32_t, FindStatue, MainQuest, SubQuest, FindNpc, FindMonster, FindCollectingResource, FindDistrictObj, MapFog,
     FindFieldBoss);

// Goes on in the next session.
struct LastingMapState {
  FieldGoal OpenZoneMapTabType = FieldGoal::FindNpc;
};

struct MapState : LastingMapState {
  using Lasting = LastingMapState;
  Str zoneName = "";  // to be shown
  bool hasToUpdateFieldAchievement = false;
};
inline MapState& mapState() { return OfSession<MapState>(); }

}  // namespace UI
