// Tasks with which summons, companions and fellows follow their summoner.
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <numbers>

#include "base/Enum.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Ai/Walks.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

// The formation of a summoner's followers: beside it, or behind it to both sides.
ENUM(MoveFormationType, int32_t, line = 0, triangle = 1);

namespace {

// Two behaviour tasks walk an NPC towards the object whose handle it keeps under OwnerHandle:
// FollowOwner to a slot in a formation, WalkToOwner to a random place around it. A task looks for
// a navigable destination, fills a move request with lambdas that choose a new destination as the
// owner moves on, starts the walk and returns Running. When the walk completes, a callback sets
// kDone, which the resumed task reports as Success. Both tasks share that key, so each clears it
// before it starts a walk.
const Sym kDone{"WalkToOwnerDone"}, kOwnerHandle{"OwnerHandle"}, kIsMoveForAttack{"IsMoveForAttack"}, kMoveForAttack{"MoveForAttack"};

// Null if the summoner isn't on this map, or if either of them has no navigator.
Ptr<FieldObject> FindOwner(FieldObject& npc) {
  const auto owner = FindChar(npc, npc.GetInt(kOwnerHandle));
  return owner && owner->Navigator() && npc.Navigator() ? owner : nullptr;
}

// The move request's lambdas copy this, so it holds the owner's handle and not a pointer: the
// owner may be gone while the walk still runs.
struct Slot {
  int32_t owner;
  double side, distance;
  MoveFormationType formation;

  Vec2 Of(FieldObject& fc) const {
    const Vec2 look = fc.LookDirection();
    // Not exactly half and quarter turns, but the rows of summons are made for these angles.
    const double angle = (formation == MoveFormationType::line ? 1.5708 : 0.785398) * std::numbers::pi;
    // Side 0 turns by the positive angle, other values by the mirrored one, so sides 0 and 1 at
    // the same distance are symmetrical. The triangle then moves the place back by one more look
    // vector.
    const Vec2 place = fc.Position() + look.Rotate(side == 0 ? angle : -angle) * distance;
    return formation == MoveFormationType::line ? place : place - look;
  }
  // The place that a skill demands of the NPC, else its slot in the formation.
  Vec2 Goal(FieldObject& npc, FieldObject& fc) const {
    // Both values are read again at each call, so a change on the blackboard takes effect at the
    // next choice of destination.
    return npc.GetBoolOrDefault(kIsMoveForAttack) ? GetVec2(npc, kMoveForAttack) : Of(fc);
  }
};

NavigationPoint FindBeside(FieldObject& npc, FieldObject& owner, double radius) {
  const NavigationPoint center(owner.GetAgentPos(), owner.GetPolyId());
  const auto map = npc.CurrentMap();
  NavigationPoint found;
  // The centre itself is tried only if it has no valid polygon. A failure is logged but still
  // returned, so callers have to check the polygon.
  if (!map->FindRandomPointAroundCircle(center, radius, found) && center.HasInvalidPolyId()) map->CalcNearNavPoint(center, found);
  if (found.HasInvalidPolyId()) Logger::Log::Error("WalkToOwner", kNoGround, map->ClassName(), center.Point2D());
  return found;
}

}  // namespace

NPC_TASK(FollowOwner, ACTION("Reboot")) {
  if (resuming && IsDone(npc, kDone)) return Success;
  // A resumed task that is neither done, moving nor attacking goes on below and starts a new walk.
  if (resuming && (npc.IsInMove() || npc.IsInAttack())) return Running;
  const auto owner = FindOwner(npc);
  if (!owner) return Failure;
  npc.Set(kDone, 0);
  const bool isForAttack = npc.GetBoolOrDefault(kIsMoveForAttack);
  if (!isForAttack && npc.IsInAttack()) return Failure;
  const Slot slot{owner->Handle(), npc.GetOrDefault("Horizontal"), npc.GetOrDefault("Vertical"),
                  owner->GetEnumOrDefault("MoveFormationType", MoveFormationType::triangle)};
  NavigationPoint dest;
  if (!npc.CurrentMap()->CalcNearNavPoint({slot.Goal(npc, *owner), 0}, dest, true) || dest.HasInvalidPolyId()) return Failure;
  // The distance is squared, so the NPC stays where it is within 0.01 units of its goal.
  if (!isForAttack && npc.Position().SqrDistanceTo(dest.Point2D()) < 0.0001) return Success;

  MoveDestRequest request = npc.Mobility()->MakeDefaultMoveDestRequest(dest);
  request.Speed = owner->Get("MoveSpeed");
  // The farther the NPC is behind, the faster it moves.
  request.DestinationReselectionCondition = [owner = slot.owner, speed = request.Speed](FocFieldCharMove& m) {
    FieldObject& fc = NpcOf(m);
    const double sqrDistance = GetSqrDistanceToDestination(fc);
    if (sqrDistance < DBL_MIN || !FindChar(fc, owner)) return false;
    // At 8 units (64 squared) the speed is 8; from 5 units down it is the owner's speed as read at
    // the start. The destination is chosen anew beyond 4 units, or once the NPC has stopped more
    // than 0.01 units short.
    SetMoveSpeedTo(fc, sqrDistance > 25 ? std::sqrt(sqrDistance) : speed);
    return sqrDistance > 16 || (sqrDistance > 0.0001f && HasStopped(fc));
  };
  request.DestinationReselector = [slot](FocFieldCharMove& m) {
    FieldObject& fc = NpcOf(m);
    const auto leader = FindChar(fc, slot.owner);
    if (!leader || (fc.IsInAttack() && !fc.GetBoolOrDefault(kIsMoveForAttack))) return m.Destination();
    const NavigationPoint goal(slot.Goal(fc, *leader), 0);
    NavigationPoint found;
    if (fc.CurrentMap()->CalcNearNavPoint(goal, found, true)) return found;
    Logger::Log::Error("FollowOwner", kNoGround, fc.CurrentMap()->ClassName(), goal.Point2D());
    return goal;
  };
  request.CompleteCondition = [](FocFieldCharMove& m, const auto&) { return HasStopped(NpcOf(m)); };
  request.OnComplete = [](FocFieldCharMove& m) { NpcOf(m).Set(kDone, 1); };
  StartWalk(npc, request);
  return Running;
}

NPC_TASK(WalkToOwner, ACTION("움직임"), .Arguments = {{kReal, "random"}}) {
  if (args.empty()) return Failure;
  if (resuming && IsDone(npc, kDone)) return Success;
  if (resuming && npc.IsInMove()) return Running;
  const auto owner = FindOwner(npc);
  if (!owner) return Failure;
  npc.Set(kDone, 0);
  const double radius = args[0].Get();
  const NavigationPoint dest = FindBeside(npc, *owner, radius);
  if (dest.HasInvalidPolyId()) return Failure;

  MoveDestRequest request = npc.Mobility()->MakeDefaultMoveDestRequest(dest);
  request.Speed = npc.Get("MoveSpeed");
  // When the summoner has moved on, any place within the radius around it will do.
  request.DestinationReselectionCondition = [handle = owner->Handle(), limit = std::max(2., radius * radius)](FocFieldCharMove& m) {
    FieldObject& fc = NpcOf(m);
    const auto leader = FindChar(fc, handle);
    return HasStoppedShort(fc) || (leader && m.Destination().Point2D().SqrDistanceTo(leader->Position()) > limit);
  };
  request.DestinationReselector = [handle = owner->Handle(), radius](FocFieldCharMove& m) {
    FieldObject& fc = NpcOf(m);
    const auto leader = FindChar(fc, handle);
    if (!leader) return m.Destination();
    const NavigationPoint found = FindBeside(fc, *leader, radius);
    return found.HasInvalidPolyId() ? NavigationPoint(leader->GetAgentPos(), leader->GetPolyId()) : found;
  };
  request.CompleteCondition = [](FocFieldCharMove& m, const auto&) { return HasStopped(NpcOf(m)); };
  request.OnComplete = [](FocFieldCharMove& m) { NpcOf(m).Set(kDone, 1); };
  StartWalk(npc, request);
  return Running;
}

}  // namespace BehaviorLib::BehaviorLibrary
