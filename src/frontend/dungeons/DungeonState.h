// What screens and reactions to packets have to know of the dungeon that the player queues for or is in.
#pragma once

#include "base/Str.h"
#include "engine/Scene.h"
#include "frontend/session/SessionState.h"

namespace UI {

// Goes on in the next session.
struct LastingDungeonState {
  bool isQueueing = false;
  Str MatchingKeyword;
  bool InfiniteDungeonAllCleared = false;
  int32_t CurInfiniteDungeonFloorClassId = 0;  // the tower's next floor
};

struct DungeonState : LastingDungeonState {
  using Lasting = LastingDungeonState;
  bool isDungeonPlaying = false, IsDungeonHost = true, UseDungeonAdditionalReward = false, OpenDungeonResurrectUI = false;
  engine::Live<engine::GameObject> dungeonPopupObject;
  bool DungeonPopUpTimeStop = false;
};
inline DungeonState& dungeonState() { return OfSession<DungeonState>(); }

}  // namespace UI
