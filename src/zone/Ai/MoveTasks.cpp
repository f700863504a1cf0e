// Moves to given places, roaming, wandering and warps.
#include <memory>

#include "foundation/Logger/Log.h"
#include "foundation/Util/Clock.h"
#include "zone/Ai/Walks.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

namespace {

// These tasks turn their arguments into a point on the navigation mesh, start a walk there and
// return Running; when resumed, they look at the NPC's movement to decide whether they are
// finished. WalkAroundGenPosition also watches for hits and chase targets, and RoamingAroundTarget
// keeps correcting its destination through the callbacks of its move request. The tasks that warp,
// turn the NPC or compute a random point finish within one call.
constexpr std::string_view kLogger = "BehaviorLibrary";
const Sym kAroundDone{"WalkAroundGenPosDone"}, kHitTimestamp{"WalkAroundGenPosition_RecentHitTimestamp"}, kMoveSpeed{"MoveSpeed"};

ReturnCode Fail(std::string_view task) {
  Logger::Log::Error(kLogger, "{0} ", task);
  return Failure;
}
// Success means only that the NPC no longer moves: a walk that was stopped on the way counts like
// one that arrived.
ReturnCode WhileMoving(FieldObject& npc) { return npc.IsInMove() ? Running : Success; }

ReturnCode MoveTo(FieldObject& npc, Vec2 place, double randomRange) {
  NavigationPoint dest;
  // The place is first snapped to the mesh, and the random point is then searched around the
  // snapped one. A range of 0 skips the search and keeps the snapped point.
  const bool isFound = npc.CurrentMap()->CalcNearNavPoint({place, 0}, dest) &&
                       (randomRange == 0 || npc.CurrentMap()->FindRandomPointAroundCircle(dest, randomRange, dest));
  if (!isFound) {
    Logger::Log::Error(kLogger, "MoveToGivenPos - Invalid GivenPos. {0}", npc.ToString());
    return Failure;
  }
  StartWalk(npc, {.dest = dest});
  return Running;
}

void WanderTo(FieldObject& npc, const NavigationPoint& dest) {
  // Unlike the walk in MoveTo, this one carries a condition that holds once the NPC is in combat.
  StartWalk(npc, {.dest = dest, .unless = [](FieldObject& fc) { return fc.IsInCombat(); }});
}

}  // namespace

NPC_TASK(MoveToGivenPos, ACTION("Reboot"), .Arguments = {{kInt, "PosX"}, {kInt, "PosZ"}, {kReal, "RandomRange"}}) {
  if (args.size() < 3) return Fail("MoveToGivenPos");
  if (resuming) return WhileMoving(npc);
  return MoveTo(npc, {args[0].GetInt() * 1.0, args[1].GetInt() * 1.0}, args[2].Get());
}

NPC_TASK(MoveToTarget, ACTION("Reboot"), .Arguments = {{kInt, "TargetHandle"}, {kReal, "RandomRange"}}) {
  if (args.size() < 2) return Fail("MoveToTarget");
  // The target's position is read only at the start. A resumed task doesn't look the target up
  // again, so the walk neither follows it nor ends when it vanishes.
  if (resuming) return WhileMoving(npc);
  const auto target = FindObject(npc, args[0].GetInt());
  return target ? MoveTo(npc, target->Position(), args[1].Get()) : Failure;
}

// Ends when the NPC is hit or has a chase target.
NPC_TASK(WalkAroundGenPosition, ACTION("움직임"), .Arguments = {{kReal, "MaximumRange"}}) {
  static const WalkAround rule{"WalkAroundGenPosition", "Not found random position. Invalid PolyId - {0}({1})", kAroundDone};
  const double range = args[0].Get(), lastHit = npc.Battle()->RecentHitTimestamp();
  if (resuming) {
    // The stored timestamp is that of the last hit before the walk, so a different one means a new
    // hit. Then, or with a chase target, the task fails, and an NPC that is still alive has its
    // state reset.
    if (lastHit == npc.GetOrDefault(kHitTimestamp) && npc.ChaseTargetHandle() == 0)
      return !IsDone(npc, kAroundDone) && npc.IsInMove() ? Running : Success;
    if (npc.IsAlive()) npc.ResetState();
    return Failure;
  }
  // Has to be stored before the walk starts, because the next resumed call compares against it.
  npc.Set(kHitTimestamp, lastHit);
  const NavigationPoint center = GenPos(npc);
  if (center.HasInvalidPolyId()) {
    Logger::Log::Error("WalkAroundGenPosition", "Not found ({0})generate position. Invalid GenPosPolyId - {1}({2})", npc.ClassName(),
                       npc.CurrentMap()->ClassName(), center.Point2D());
    return Failure;
  }
  return StartWalkAround(npc, center, range, rule) ? Running : Failure;
}

NPC_TASK(Wandering, ACTION("Reboot"), .Arguments = {{kReal, "MaxRange"}}) {
  if (args.empty()) return Failure;
  // An aborted walk is stopped before the resume check, so that WhileMoving sees the NPC after the
  // stop.
  if (ctx.Abort && npc.IsInMove()) npc.StopMove();
  if (resuming) return WhileMoving(npc);
  NavigationPoint dest;
  // The circle lies around the NPC's present position and not its generate position, so repeated
  // calls can take it farther and farther away.
  if (!npc.CurrentMap()->FindRandomPointAroundCircle({npc.Position(), 0}, args[0].Get(), dest)) return Failure;
  WanderTo(npc, dest);
  return Running;
}

NPC_TASK(WanderingTo, ACTION("Reboot"), .Arguments = {{kInt, "PosX"}, {kInt, "PosZ"}}) {
  if (args.size() < 2) return Failure;
  if (ctx.Abort && npc.IsInMove()) npc.StopMove();
  if (resuming) return WhileMoving(npc);
  NavigationPoint dest;
  if (!npc.CurrentMap()->CalcNearNavPoint({Vec2(args[0].GetInt(), args[1].GetInt()), 0}, dest)) {
    Logger::Log::Error(kLogger, "WanderingTo - Invalid GivenPos. {0}", npc.ToString());
    return Failure;
  }
  WanderTo(npc, dest);
  return Running;
}

namespace {

// A place beside the target, at an angle from its look direction.
struct Beside {
  int32_t target;
  double angle, offset;

  // Null once the target is gone or dead.
  Ptr<FieldObject> Target(FieldObject& npc) const {
    const auto fc = FindChar(npc, target);
    return fc && fc->IsAlive() ? fc : nullptr;
  }
  NavigationPoint Find(FieldObject& npc) const {
    const auto fc = Target(npc);
    // Without a target the NPC's own position is the destination, which leaves it where it is.
    if (!fc) return {npc.Position(), 0};
    const Vec2 from = fc->Position(), look = fc->LookDirection() * offset;
    // The angle is applied to both sides of the look direction, and the place nearer to the NPC
    // wins; at equal distances it is the first one.
    Vec2 place = from + look.RotateAngle(angle);
    const Vec2 other = from + look.RotateAngleAntiClockwise(angle);
    if (npc.Position().SqrDistanceTo(other) < npc.Position().SqrDistanceTo(place)) place = other;
    NavigationPoint found;
    const auto map = npc.CurrentMap();
    // If there is no ground at the chosen side, the target's own position is tried, and as a last
    // resort it is returned without a polygon.
    if (!map->CalcNearNavPoint({place, 0}, found, true) && !map->CalcNearNavPoint({from, 0}, found, true)) return {from, 0};
    // 0.06 is a squared distance, about 0.24 units; for so short a way the NPC keeps its own
    // position.
    return found.Point2D().SqrDistanceTo(npc.Position()) <= 0.06 ? NavigationPoint(npc.Position(), 0) : found;
  }
};

}  // namespace

NPC_TASK(RoamingAroundTarget, ACTION("Reboot"),
         .Arguments = {{kInt, "HandleOfTarget"}, {kReal, "OffsetAngle"}, {kReal, "TargetOffset"}, {kReal, "RoamingRange"}}) {
  const auto target = args.size() < 4 ? nullptr : FindChar(npc, args[0].GetInt());
  if (!target) return Failure;
  const auto prey = npc.ChaseTarget();
  // Stands before the resume check, so that a living chase target also ends a walk that is under
  // way.
  if (prey && prey->IsAlive()) {
    npc.StopMove();
    return Success;
  }
  if (resuming) return WhileMoving(npc);

  const double offset = args[2].Get();
  // The radius widens the offset away from zero: with radius 1, an offset of 2 becomes 3 and one
  // of -2 becomes -3, which lies on the opposite side. An offset of 0 counts as negative and
  // becomes -1.
  const Beside beside{target->Handle(), args[1].Get(), offset > 0 ? offset + target->Radius() : offset - target->Radius()};
  MoveDestRequest request;
  request.Speed = npc.Get(kMoveSpeed);
  request.Dest = beside.Find(npc);
  // Copies of the lambda share one clock through the pointer, so its progress isn't lost when the
  // request is copied. It advances by the delta time of the call that started the walk.
  request.DestinationReselectionCondition = [beside, clock = std::make_shared<Util::Clock>(1), step = ctx.DeltaTime](FocFieldCharMove& m) {
    FieldObject& fc = NpcOf(m);
    if (clock->Update(step)) {
      clock->Reset();
      if (const auto other = beside.Target(fc); other && other->IsInMove()) return true;
    }
    return HasStoppedShort(fc);
  };
  request.DestinationReselector = [beside](FocFieldCharMove& m) { return beside.Find(NpcOf(m)); };
  request.NoNeedToMoveCondition = [beside](FocFieldCharMove& m, const auto&) { return !beside.Target(NpcOf(m)); };
  request.OnMove = [](FocFieldCharMove& m) { m.LookWhereYouAreGoing(&m); };
  request.CompleteCondition = [beside](FocFieldCharMove& m, const MoveDestRequest& req) {
    FieldObject& fc = NpcOf(m);
    // The map is tested first, so that an NPC that has left its map ends the walk without a search
    // for the target. The last distance is squared, about 0.03 units.
    return !fc.CurrentMap() || HasStopped(fc) || !beside.Target(fc) || m.Position().SqrDistanceTo(req.Dest.Point2D()) < 0.001;
  };
  StartWalk(npc, request);
  return Running;
}

// Only sets the place on the blackboard.
NPC_TASK(FindRandomPointAroundCircle, ACTION("Reboot"),
         .Arguments = {
             {kInt, "CenterPosX"}, {kInt, "CenterPosZ"}, {kReal, "MaxRange"}, {kReal, "Out_ResultPosX"}, {kReal, "Out_ResultPosZ"}}) {
  if (args.size() < 5) return Fail("FindRandomPointAroundCircle");
  const Vec2 center(args[0].GetInt(), args[1].GetInt());
  NavigationPoint found;
  const bool isFound = npc.CurrentMap()->FindRandomPointAroundCircle({center, 0}, args[2].Get(), found);
  // The outputs are written even on failure and then hold the centre. The Y of a Vec2 is the map's
  // Z.
  const Vec2 result = isFound ? found.Point2D() : center;
  args[3].Set(result.X);
  args[4].Set(result.Y);
  return When(isFound);
}

NPC_TASK(WarpToFieldChar, ACTION("Reboot"), .Arguments = {{kInt, "HandleOfFieldChar"}, {kReal, "MaxRangeFromTarget"}}) {
  if (args.empty()) return Fail("WarpToFieldChar");
  const auto target = FindObject(npc, args[0].GetInt());
  const auto mobility = npc.Mobility();
  if (!target || !mobility) return Failure;
  // With one argument the range is 0, and the NPC lands on the target's own position.
  const double range = args.size() == 2 ? args[1].Get() : 0;
  NavigationPoint dest(target->Position(), 0);
  if (range > 0) npc.CurrentMap()->FindRandomPointAroundCircle(dest, range, dest);
  mobility->WarpToDest(dest.Point2D(), target->LookDirection());
  return Success;
}

NPC_TASK(LookAtFieldObject, ACTION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}}) {
  if (args.empty()) {
    Logger::Log::Error(kLogger, "{0} args 개수 모자람. It lacks an argument.", "LookAtFieldObject");
    return Failure;
  }
  const auto target = FindObject(npc, args[0].GetInt());
  if (!target) return Failure;
  SetLookDirectionToTarget(npc, *target);
  return Success;
}

}  // namespace BehaviorLib::BehaviorLibrary
