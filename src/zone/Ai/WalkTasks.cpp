// Tasks for walks around and to places, and questions about them.
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Ai/Walks.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

namespace {

// Both WalkAround tasks share kAroundDone, so an NPC can track only one of these walks at a time.
const Sym kAroundDone{"WalkAroundGenPosDone"}, kGenPosDone{"WalkToGenPosDone"}, kGivenPosDone{"WalkToGivenPosDone"},
    kWalkToPosDest{"WalkToPosDest"}, kSeparateDest{"SeparateDest"};
// StartWalkAround keeps a reference to its rule for as long as the walk lasts, so these must be
// objects with static lifetime and not temporaries.
const WalkAround kAroundGenPos{"WalkAroundGenPos", "Invalid PolyId", kAroundDone}, kToGivenPos{"WalkToGivenPos", kNoGround, kGivenPosDone};

// False for an interrupted walk, too, which is neither under way nor done.
bool IsWalking(FieldObject& npc, Sym done) { return !IsDone(npc, done) && npc.IsInMove(); }

bool KnowsGenPos(FieldObject& npc, const char* logger) {
  if (!GenPos(npc).HasInvalidPolyId()) return true;
  Logger::Log::Error(logger, "Invalid GenPosPolyId");
  return false;
}

// Polygon 0 marks a place without ground. The point itself is kept, and callers that need ground
// must check HasInvalidPolyId.
NavigationPoint FindNear(FieldObject& npc, const NavigationPoint& place) {
  NavigationPoint found;
  return npc.CurrentMap()->CalcNearNavPoint(place, found) ? found : NavigationPoint(place.Point, 0);
}

// Running until the NPC is within 1 of the place in the property `key`.
ReturnCode WalkNear(FieldObject& npc, Sym key, bool resuming) {
  const Vec2 dest = GetVec2(npc, key);
  const bool isThere = npc.Position().SqrDistanceTo(dest) < 1;
  // A request goes out on the first pass, and again when the NPC has stopped before it got there.
  // With the destination at (10, 0), an NPC at (8, 0) has a squared distance of 4 and keeps
  // running; at (9.5, 0) it is 0.25, which is success.
  if (!resuming || (!isThere && !npc.IsInMove())) npc.Mobility()->MoveViaDest(FindNear(npc, {dest, 0}));
  return isThere ? Success : Running;
}

// Writes four properties in the order X, height, Z, polygon, beginning at args[first]. The ground
// position is flat, so its Y goes under the third key, while the height comes from the agent. The
// caller checks that there are enough arguments.
ReturnCode SavePos(FieldObject& npc, FieldObject& of, TaskArguments args, size_t first) {
  npc.Set(args[first].GetString(), of.Position().X);
  npc.Set(args[first + 1].GetString(), of.GetAgentPos().Y);
  npc.Set(args[first + 2].GetString(), of.Position().Y);
  npc.Set(args[first + 3].GetString(), of.GetPolyId());
  return Success;
}

}  // namespace

NPC_TASK(WalkAroundGenPos, ACTION("움직임"), .Arguments = {{kReal, "maximumRange"}}) {
  const double range = args[0].Get();
  // Once started, the task can't fail: a walk that was interrupted ends in Success just like a
  // finished one.
  if (resuming) return IsWalking(npc, kAroundDone) ? Running : Success;
  return KnowsGenPos(npc, "WalkAroundGenPos") && StartWalkAround(npc, GenPos(npc), range, kAroundGenPos) ? Running : Failure;
}

NPC_TASK(WalkAroundTarget, ACTION("움직임"), .Arguments = {{kReal, "maximumRange"}}) {
  const double range = args[1].Get();
  if (resuming) return IsWalking(npc, kAroundDone) ? Running : Success;
  const auto target = FindObject(npc, args[0].GetInt());
  // The target's place is taken once. Later destinations are drawn around that same place, even if
  // the target has moved on.
  return target && StartWalkAround(npc, {target->Position(), 0}, range, kAroundGenPos) ? Running : Failure;
}

NPC_TASK(WalkToGenPos, ACTION("움직임")) {
  if (!resuming) {
    if (!KnowsGenPos(npc, "WalkToGenPos")) return Failure;
    // The spawn place is moved to the nearest ground first; without any, the task fails before a
    // walk begins.
    const NavigationPoint dest = FindNear(npc, GenPos(npc));
    if (dest.HasInvalidPolyId()) {
      Logger::Log::Error("BehaviorLib", "Invalid PolyId");
      return Failure;
    }
    // No reselect is given, so an NPC that stops short is sent to the same destination again.
    StartWalk(npc, {.dest = dest, .done = kGenPosDone});
  }
  if (IsWalking(npc, kGenPosDone)) return Running;
  // Reached after an interrupted walk too, so the NPC then turns to its angle wherever it stands.
  LookAt(npc, npc.Get("GenAngle"));
  return Success;
}

NPC_TASK(WalkToGivenPos, ACTION("움직임"),
         .Arguments = {{kReal, "PosX"}, {kReal, "PosY"}, {kReal, "PosZ"}, {kInt, "PolyId"}, {kReal, "random"}}) {
  if (args.size() < 5) return Failure;
  // Old values of the property don't count on the first pass, since a former walk may have left it
  // at 1. If a resumed walk is neither done nor moving, the code below starts it again, unlike in
  // WalkToGenPos.
  if (resuming && IsDone(npc, kGivenPosDone)) return Success;
  if (resuming && npc.IsInMove()) return Running;
  NavigationPoint place({args[0].GetInt() * 1.0, args[1].GetInt() * 1.0, args[2].GetInt() * 1.0}, args[3].GetInt());
  // A valid polygon from the arguments is used as it is; only an invalid one is replaced by the
  // nearest ground.
  if (place.HasInvalidPolyId()) place = FindNear(npc, place);
  return StartWalkAround(npc, place, args[4].Get(), kToGivenPos) ? Running : Failure;
}

NPC_TASK(WalkToPos, ACTION("움직임"), .Arguments = {{kPlace, "position"}, {BehaviorTree::ArgumentType::Float, "random"}}) {
  if (!resuming) {
    const Vec2 position = args[0].GetVec2();
    NavigationPoint dest;
    // Without the second argument the radius is 0. If no point is drawn, the nearest ground serves
    // as the destination.
    if (npc.CurrentMap()->FindRandomPointAroundCircle({position, 0}, args.size() > 1 ? args[1].GetFloat() : 0, dest)) {
      npc.StopMove();
    } else if (dest = FindNear(npc, {position, 0}); dest.HasInvalidPolyId()) {
      // With no ground at all there is nowhere to walk, so the task succeeds only for an NPC that
      // is already within 1 of the position.
      return When(npc.Position().SqrDistanceTo(position) < 1);
    }
    // Kept in a property because later passes skip this block and WalkNear reads the destination
    // from there.
    npc.Set(kWalkToPosDest, dest.Point2D());
  }
  return WalkNear(npc, kWalkToPosDest, resuming);
}

// Walks out of the bodies of others.
NPC_TASK(Separate, ACTION("움직임")) {
  if (!resuming) {
    Vec2 dest = npc.Position();
    for (const auto other : npc.CurrentMap()->EnumerateFC(npc.Position(), npc.Radius() * 2)) {
      const Vec2 way = npc.Position() - other->Position();
      // Each overlapping body pushes the destination away by the vector between the two. With
      // radii of 5, an NPC at (0, 0) and another at (3, 0) are 3 apart, less than 10, so the
      // destination moves to (-3, 0). The NPC itself would add a zero vector, and equal pushes
      // from opposite sides cancel out.
      if (way.magnitude() < npc.Radius() + other->Radius()) dest = dest + way;
    }
    npc.Set(kSeparateDest, dest);
  }
  const ReturnCode walk = WalkNear(npc, kSeparateDest, resuming);
  return resuming ? walk : Running;  // at first always, else the next task may end its walk at once
}

NPC_TASK(StopMove, ACTION("움직임")) {
  npc.StopMove();
  return Success;
}

NPC_TASK(LookAt, ACTION("움직임")) {
  if (args.empty()) return Failure;
  LookAt(npc, args[0].Get());
  return Success;
}

NPC_TASK(IsInMove, CONDITION("파악")) { return When(npc.IsInMove()); }

NPC_TASK(IsFieldCharInMove, CONDITION("파악"), .Arguments = {{kInt, "HandleOfFieldChar"}}) {
  // Any number of arguments other than one makes the condition fail, as does a character that
  // isn't found.
  const auto fc = args.size() == 1 ? FindChar(npc, args[0].GetInt()) : nullptr;
  return When(fc && fc->IsInMove());
}

NPC_TASK(SaveCurrentPos, ACTION("움직임"),
         .Arguments = {{kText, "KeyOfPosX"}, {kText, "KeyOfPosY"}, {kText, "KeyOfPosZ"}, {kText, "KeyOfPolyId"}}) {
  return args.size() < 4 ? Failure : SavePos(npc, npc, args, 0);
}

NPC_TASK(SaveTargetPos, ACTION("움직임"),
         .Arguments = {{kText, "TargetHandle"}, {kText, "KeyOfPosX"}, {kText, "KeyOfPosY"}, {kText, "KeyOfPosZ"}, {kText, "KeyOfPolyId"}}) {
  const auto target = args.size() < 5 ? nullptr : FindChar(npc, args[0].GetInt());
  // The keys start at index 1, behind the target's handle.
  return target ? SavePos(npc, *target, args, 1) : Failure;
}

}  // namespace BehaviorLib::BehaviorLibrary
