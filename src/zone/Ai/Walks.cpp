/*
 * Builds the move requests that carry an NPC's walk and chooses the places they lead to. StartWalk
 * turns a Walk into a request whose functions are called later by the move state: they report a
 * stop short of the destination, supply the next destination and mark the end in a property that
 * tasks poll through IsDone. StartWalkAround puts random destinations on top of that, and
 * GetMoveRequestCommon prepares a separate kind of request that its caller starts. What these
 * functions capture must stay valid until the walk is over.
 */
#include "zone/Ai/Walks.h"

#include <memory>

#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "navigation/PathFinder/PathAgent.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace BehaviorLib::BehaviorLibrary {

using PathFinder::PathAgent;
using ZoneServerLib::FocFieldCharMove;

// Null for an object without a navigator. The functions below have to handle that, and they do so
// differently.
static Ptr<PathAgent> AgentOf(FieldObject& fo) {
  const auto navigator = fo.Navigator();
  return navigator ? navigator->PathAgent() : nullptr;
}

FieldObject& NpcOf(FocFieldCharMove& mobility) { return *mobility.Parent(); }

bool HasStopped(FieldObject& npc) {
  const auto agent = AgentOf(npc);
  // An object without an agent counts as stopped, so its walk can complete instead of waiting
  // forever. HasStoppedShort says false in that case, so no new destination is sought.
  return !agent || agent->IsStop();
}
bool HasStoppedShort(FieldObject& npc) {
  const auto agent = AgentOf(npc);
  // The limit applies to the squared distance, so a gap up to about 0.03 still counts as arrived.
  return agent && agent->IsStop() && agent->AgentDest().XZ().SqrDistanceTo(agent->AgentPos()) > 0.001f;
}
bool IsArrived(FieldObject& obj, Vec2 destination, double range) {
  const auto agent = AgentOf(obj);
  // Both sides are squared: a range of 3 accepts squared distances up to 9.
  return agent && destination.SqrDistanceTo(agent->AgentPos()) <= range * range;
}

void StartWalk(FieldObject& npc, const MoveDestRequest& request) { npc.Mobility()->MoveViaDest(request); }
double GetSqrDistanceToDestination(FieldObject& npc) { return npc.Position().SqrDistanceTo(npc.Mobility()->Destination().Point2D()); }

void StartWalk(FieldObject& npc, const Walk& walk) {
  FocFieldCharMove& mobility = *npc.Mobility();
  MoveDestRequest request = mobility.MakeDefaultMoveDestRequest(walk.dest);
  request.Speed = npc.Get(ServiceCommon::IESNames::PropNames::MoveSpeed);
  request.DestinationReselectionCondition = [](FocFieldCharMove& m) { return HasStoppedShort(NpcOf(m)); };
  // mayEndShort wins over reselect: with it, a reselect function in the same Walk is ignored.
  if (walk.mayEndShort) {
    request.DestinationReselector = nullptr;
  } else if (walk.reselect) {
    // Captures a copy of the function, because the caller's Walk is often a temporary that is gone
    // when the move state calls this.
    request.DestinationReselector = [reselect = walk.reselect](FocFieldCharMove& m) { return reselect(NpcOf(m)); };
  } else {
    request.DestinationReselector = [dest = walk.dest](FocFieldCharMove&) { return dest; };
  }
  if (walk.unless) request.NoNeedToMoveCondition = [unless = walk.unless](FocFieldCharMove& m, const auto&) { return unless(NpcOf(m)); };
  // Asks only whether the agent stands, not where. A stop short of the destination therefore meets
  // this condition and the one for reselection alike.
  request.CompleteCondition = [](FocFieldCharMove& m, const auto&) { return HasStopped(NpcOf(m)); };
  if (walk.done || walk.onComplete) {
    request.OnComplete = [done = walk.done, onComplete = walk.onComplete](FocFieldCharMove& m) {
      // Set before onComplete runs. The callback already sees the walk as done, and if it starts a
      // new walk with the same property, the 0 from that start isn't overwritten.
      if (done) NpcOf(m).Set(done, 1);
      if (onComplete) onComplete(NpcOf(m));
    };
  }
  // Before the request, because the NPC may arrive during that call.
  if (walk.done) npc.Set(walk.done, 0);
  mobility.MoveViaDest(request);
}

bool IsDone(FieldObject& npc, Sym done) { return npc.GetIntOrDefault(done) == 1; }

NavigationPoint FindGround(FieldObject& npc, const NavigationPoint& center, double radius, const char* logger) {
  const auto map = npc.CurrentMap();
  NavigationPoint found;
  // A radius of 0 or less skips the random draw and goes straight to the nearest ground. The same
  // happens if the draw finds nothing.
  const bool isFound = (radius > 0 && map->FindRandomPointAroundCircle(center, radius, found)) || map->CalcNearNavPoint(center, found);
  if (isFound && !found.HasInvalidPolyId()) return found;
  Logger::Log::Error(logger, kNoGround, map->ClassName(), center.Point2D());
  return {center.Point, 0};
}

// Without ground the result has no polygon.
static NavigationPoint FindAround(FieldObject& npc, const NavigationPoint& center, double radius, const WalkAround& rule) {
  NavigationPoint found;
  const auto map = npc.CurrentMap();
  map->FindRandomPointAroundCircle(center, radius, found);
  if (found.HasInvalidPolyId()) Logger::Log::Error(rule.logger, rule.message, map->ClassName(), center.Point2D());
  return found;
}

bool StartWalkAround(FieldObject& npc, const NavigationPoint& center, double radius, const WalkAround& rule) {
  const NavigationPoint dest = FindAround(npc, center, radius, rule);
  // Returns before anything is changed: the present walk and the `done` property stay as they
  // were.
  if (dest.HasInvalidPolyId()) return false;
  // Centre and radius are copied, but the rule is held by reference and must outlive the walk. If
  // a later draw finds no ground, the NPC heads for the centre itself.
  const auto reselect = [center, radius, &rule](FieldObject& fc) {
    const NavigationPoint next = FindAround(fc, center, radius, rule);
    return next.HasInvalidPolyId() ? center : next;
  };
  StartWalk(npc, {.dest = dest, .reselect = reselect, .done = rule.done});
  return true;
}

MoveDestRequest GetMoveRequestCommon(FieldObject& npc, const NavigationPoint& resultPos, double reselectRandomPos_Radius) {
  MoveDestRequest request;
  request.Speed = npc.Get(ServiceCommon::IESNames::PropNames::MoveSpeed);
  request.Dest = resultPos;
  request.DestinationReselectionCondition = [](FocFieldCharMove& m) { return HasStoppedShort(NpcOf(m)); };
  // The last destination is shared, so copies of this function go on from the same place. Each
  // draw starts from the one before: with a radius of 2, the second new place can be up to 4 away
  // from resultPos.
  request.DestinationReselector = [last = std::make_shared<NavigationPoint>(resultPos), reselectRandomPos_Radius](FocFieldCharMove& m) {
    static const WalkAround rule{"BehaviorLibrary_Reboot", "BossAI_RandomPosAwayFromTarget(ReSelector) - Invalid PolyId", {}};
    return *last = FindAround(NpcOf(m), *last, reselectRandomPos_Radius, rule);
  };
  request.OnMove = [](FocFieldCharMove& m) { m.LookWhereYouAreGoing(&m); };
  request.CompleteCondition = [](FocFieldCharMove& m, const MoveDestRequest& req) {
    FieldObject& fc = NpcOf(m);
    // The map is checked first, so that the walk of an NPC that has left its map ends without a
    // look at its agent or position.
    return !fc.CurrentMap() || HasStopped(fc) || m.Position().SqrDistanceTo(req.Dest.Point2D()) < 0.001;
  };
  return request;
}

bool TryGetNavPointAwayFromTarget(FieldObject& target, FieldObject& npc, double rangeMin, double rangeMax, NavigationPoint& resultPos) {
  const auto map = npc.CurrentMap();
  const Vec2 center = target.Position(), side = npc.Position() - center;
  // Found once for all tries.
  NavigationPoint ground;
  if (map->CalcNearNavPoint({center, 0}, ground)) {
    for (int i = 0; i < 100; ++i) {
      if (!map->FindRandomPointAroundCircle(ground, Util::RAND::Range(rangeMin, rangeMax), resultPos)) continue;
      const Vec2 way = resultPos.Point2D() - center;
      // The draw may land nearer than the radius asked for, so the minimum is checked again. The
      // positive product keeps the NPC's side: with the target at (0, 0), the NPC at (5, 0) and a
      // minimum of 3, (4, 1) passes with 17 > 9 and 20 > 0, while (-4, 1) gives -20 and is
      // dropped. An NPC exactly on the target always gets 0, so all tries fail.
      if (way.sqrMagnitude() > rangeMin * rangeMin && side * way > 0) return true;
    }
  }
  // Overwrites what a rejected try has left in resultPos. The polygon is 0 here, so callers must
  // heed the return value.
  resultPos = {npc.Position(), 0};
  return false;
}

}  // namespace BehaviorLib::BehaviorLibrary
