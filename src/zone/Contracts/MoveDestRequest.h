// A move to a place on the map. The movement component keeps the last request and
// asks its functions at each update; those that are empty are passed over.
#pragma once

#include "base/Func.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

struct MoveDestRequest {
  int32_t reqHandle = 0;  // the handle of the client's request
  double Speed = 0;
  Func<double()> SpeedSelector;  // replaces Speed
  PathFinder::NavigationPoint Dest;
  // Whether another destination is needed, and which.
  Func<bool(FocFieldCharMove&)> DestinationReselectionCondition;
  Func<PathFinder::NavigationPoint(FocFieldCharMove&)> DestinationReselector;
  Func<bool(FocFieldCharMove&, const MoveDestRequest&)> NoNeedToMoveCondition;
  Func<void(FocFieldCharMove&)> OnMove;
  Func<bool(FocFieldCharMove&, const MoveDestRequest&)> CompleteCondition;
  Func<void(FocFieldCharMove&)> OnComplete;
  // The next corner of the way, and its end.
  Func<PathFinder::NavigationPoint(FocFieldCharMove&)> NextPoint, LastDestPoint;
  void* UserData = nullptr;
};

// A move that ends standing still.
struct StandBreakRequest {
  double Speed = 0;
  PathFinder::NavigationPoint Dest;
  Func<bool(FocFieldCharMove&)> DestinationReselectionCondition;
  Func<PathFinder::NavigationPoint(FocFieldCharMove&)> DestinationReselector;
};

}  // namespace ZoneServerLib::Contracts
