// Walks of NPCs: a task starts a walk and returns Running. The NPC's move state carries it
// out, and the functions of the request steer it between the passes of the tree.
#pragma once

#include "base/Func.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Contracts/MoveDestRequest.h"

namespace BehaviorLib::BehaviorLibrary {

using ZoneServerLib::FocFieldCharMove;
using ZoneServerLib::Contracts::MoveDestRequest;

// The NPC that this movement component belongs to.
FieldObject& NpcOf(FocFieldCharMove& mobility);
// Whether the agent stands still or is missing; HasStoppedShort: only if that is short of its destination.
bool HasStopped(FieldObject& npc);
bool HasStoppedShort(FieldObject& npc);
// Whether the object's agent is within the range of the place.
bool IsArrived(FieldObject& obj, Vec2 destination, double range);
double GetSqrDistanceToDestination(FieldObject& npc);

void StartWalk(FieldObject& npc, const MoveDestRequest& request);

struct Walk {
  NavigationPoint dest;
  // The next destination if the way has ended short of the last one. Without it, the same again.
  Func<NavigationPoint(FieldObject& npc)> reselect = {};
  // A property that is 0 until the NPC has arrived, then 1.
  Sym done = {};
  Func<void(FieldObject& npc)> onComplete = {};
  // The walk doesn't start, or ends, when this holds.
  Func<bool(FieldObject& npc)> unless = {};
  // Whether the walk also ends where the way ends short of the destination.
  bool mayEndShort = false;
};
void StartWalk(FieldObject& npc, const Walk& walk);
bool IsDone(FieldObject& npc, Sym done);
// The log line for a place without ground: {0} is the map, {1} the place.
inline constexpr char kNoGround[] = "Not found near position. Invalid PolyId - {0}({1})";
// The ground within the radius, else the nearest. If there is none, the logger says so, and the result has no polygon.
NavigationPoint FindGround(FieldObject& npc, const NavigationPoint& center, double radius, const char* logger);

// Walks to places that are drawn around a centre. `message` is the log line for a centre without ground: {0} is the map, {1} the centre.
struct WalkAround {
  const char *logger, *message;
  Sym done;
};
// False if there is no ground.
bool StartWalkAround(FieldObject& npc, const NavigationPoint& center, double radius, const WalkAround& rule);

// The request for the walks of bosses, which draws each new destination around the last one.
MoveDestRequest GetMoveRequestCommon(FieldObject& npc, const NavigationPoint& resultPos, double reselectRandomPos_Radius);
// Finds a place at that distance from the target, on the NPC's side. False, with the NPC's own place, if there is none.
bool TryGetNavPointAwayFromTarget(FieldObject& target, FieldObject& npc, double rangeMin, double rangeMax, NavigationPoint& resultPos);

}  // namespace BehaviorLib::BehaviorLibrary
