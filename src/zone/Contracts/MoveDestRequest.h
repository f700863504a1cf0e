// A move to a place on the map. The movement component keeps the last request and
// asks its functions at each update; those that are empty are passed over.
#pragma once

#include "base/Func.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

struct MoveDestRequest {
  int32_t reqHandle = 0;  // who asked for it
  double Speed = 0;
  Func<double()> SpeedSelector;  // in place of Speed
  PathFinder::NavigationPoint Dest;
  // Whether another destination is needed, and which.
  Func<bool(IMobility&)> DestinationReselectionCondition;
  Func<PathFinder::NavigationPoint(IMobility&)> DestinationReselector;
  Func<bool(IMobility&, const MoveDestRequest&)> NoNeedToMoveCondition;
  Func<void(IMobility&)> OnMove;
  Func<bool(IMobility&, const MoveDestRequest&)> CompleteCondition;
  Func<void(IMobility&)> OnComplete;
  // The next corner of the way, and its end.
  Func<PathFinder::NavigationPoint(IMobility&)> NextPoint, LastDestPoint;
  void* UserData = nullptr;
};

// A move that ends standing still.
struct StandBreakRequest {
  double Speed = 0;
  PathFinder::NavigationPoint Dest;
  Func<bool(IMobility&)> DestinationReselectionCondition;
  Func<PathFinder::NavigationPoint(IMobility&)> DestinationReselector;
};

}  // namespace ZoneServerLib::Contracts
