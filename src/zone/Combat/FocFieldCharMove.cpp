/*
 * Carries out move requests and keeps the object's position, its navigator and the players' view
 * of it in step. MoveViaDest checks and stores a request, sets the destination and triggers the
 * MOVE state; StartMoveDest hands that destination to the navigator, and UpdateMove copies the
 * agent's position back to the object. StopMove settles the position and sends the cancel. Places
 * pass through PutOnMesh before they are used, because callers often know only x and z. Warps stop
 * the current move first and then set the position.
 */
#include "zone/Combat/FocFieldCharMove.h"

#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"
#include "wire/Packet/Message/Movement.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Console/FocTraceLogCollector.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using GameCommon::ACTIONFSMSTATE;
using GameCommon::CasterState;
using PathFinder::NavigationPoint;

Vec2 FocFieldCharMove::Position() { return Parent()->Position(); }
MovementRequestType FocFieldCharMove::CurrentMovementType() { return currentMovementType_; }
NavigationPoint FocFieldCharMove::Destination() { return destination_; }
Vec2 FocFieldCharMove::MoveDirection() { return targetMoveDir_; }
void FocFieldCharMove::MoveDirection(Vec2 value) { targetMoveDir_ = value.Normalize(); }

void FocFieldCharMove::SetSpeed(double speed) {
  // Changes a copy, so that a request somebody still holds, as MoveViaDest does with the previous
  // one, keeps its speed. A last request must exist.
  MoveDestRequest request = *lastMoveDestRequest_;
  request.Speed = speed;
  LastMoveDestRequest(request);
}

// The next late update tells the players who see the character.
void FocFieldCharMove::MarkStateChanged() {
  if (auto sync = Parent()->Synchronize()) sync->IsStateInSync = false;
}

// Some skills continue while their user walks.
void FocFieldCharMove::TriggerMove() {
  FieldObject& fo = *Parent();
  // During a jump the request stays stored, but the state is left alone.
  if (fo.IsInJump()) return;
  const auto skill = fo.CurrentSkillInstance();
  if (skill && skill->AllowMoveOnCast()) {
    const CasterState type = skill->ActiveType();
    // For these phases the MOVE state is not triggered, as it would replace the attack that goes
    // on while walking.
    if (type == CasterState::Charge || type == CasterState::Channeling || type == CasterState::Walkshot) return;
  }
  fo.SetStateTrigger(ACTIONFSMSTATE::MOVE);
}

// Moves to a place.

void FocFieldCharMove::MoveViaDest(Vec2 dest) {
  Trace(Parent(), "[FCM] MoveViaDest(V) POS:{0:F2},{1:F2} ", {dest.X, dest.Y});
  MoveViaDest(NavigationPoint(dest, 0));
}

void FocFieldCharMove::MoveViaDest(const NavigationPoint& dest) {
  Trace(Parent(), "[FCM] MoveViaDest(N) POS:{0:F2},{1:F2} POLY:{2}", {dest.Point.X, dest.Point.Z, dest.PolyId});
  MoveDestRequest request = MakeDefaultMoveDestRequest(dest);
  request.Speed = Parent()->MoveSpeed();
  MoveViaDest(request);
}

void FocFieldCharMove::MoveViaDest(const MoveDestRequest& req) {
  Trace(Parent(), "[FCM] MoveViaDest(R) H:{0}, S:{1}, POS:{2:F2},{3:F2} POLY:{4}",
        {req.reqHandle, req.Speed, req.Dest.Point.X, req.Dest.Point.Z, req.Dest.PolyId});
  if (!Parent()->IsAlive()) return;
  // Kept so that a destination off the mesh can be undone: the earlier request is put back and
  // only the new handle is cancelled.
  const auto previous = lastMoveDestRequest_;
  LastMoveDestRequest(req);
  const auto request = lastMoveDestRequest_;
  if (request->NoNeedToMoveCondition && request->NoNeedToMoveCondition(*this, *request)) {
    // Already there: the request counts as completed at once, without a state change or a cancel
    // message. It remains the last request.
    if (request->OnComplete) request->OnComplete(*this);
    return;
  }
  if (!SetDestination(request->Dest, false)) {
    lastMoveDestRequest_ = previous;
    return MoveDestCancel(request->reqHandle);
  }
  MarkStateChanged();
  // The old handle must be cancelled before it is overwritten. If move 4 is running and request 5
  // arrives, the cancel names 4, and only then does 5 become the current handle.
  if (currentMovementType_ == MovementRequestType::Dest) MoveDestCancel(destHandle_);
  currentMovementType_ = MovementRequestType::Dest;
  destHandle_ = request->reqHandle;
  TriggerMove();
}

MoveDestRequest FocFieldCharMove::MakeDefaultMoveDestRequest(const NavigationPoint& dest) {
  MoveDestRequest request;
  request.Speed = 1;
  request.Dest = dest;
  request.NoNeedToMoveCondition = [](FocFieldCharMove& m, const MoveDestRequest& req) {
    // Squared as well, so a move is skipped when the goal is closer than about 0.03 units.
    return m.Position().SqrDistanceTo(req.Dest.Point2D()) < 0.001;
  };
  request.OnMove = [](FocFieldCharMove& m) { m.LookWhereYouAreGoing(&m); };
  request.CompleteCondition = [](FocFieldCharMove& m, const MoveDestRequest&) {
    auto* move = dynamic_cast<FocFieldCharMove*>(&m);
    return move && move->HasStopped();
  };
  return request;
}

bool FocFieldCharMove::HasStopped() const {
  auto navigator = Parent()->Navigator();
  // Without a navigator or agent the answer is false, so a default request does not complete; the
  // chase in SetTarget treats a missing agent the other way round.
  return navigator && navigator->PathAgent() && navigator->PathAgent()->IsStop();
}

void FocFieldCharMove::LookWhereYouAreGoing(Ptr<FocFieldCharMove> m) {
  auto* move = dynamic_cast<FocFieldCharMove*>(m.get());
  auto navigator = move ? move->Parent()->Navigator() : nullptr;
  // Below a speed of 0.01 the object keeps its look direction, since the direction of so small a
  // velocity means little.
  if (navigator && navigator->AgentVel().sqrMagnitude() > 0.0001) move->Parent()->LookDirection(navigator->AgentVel());
}

// The ground right above or below the point. A point on an axis stays as it is: (0, 0) stands for no destination.
bool FocFieldCharMove::PutOnMesh(NavigationPoint& point) {
  if (!point.HasInvalidPolyId() || point.Point.X == 0 || point.Point.Z == 0) return true;
  const auto map = Parent()->CurrentMap();
  const auto query = map ? map->NavInfo()->navMeshQuery : nullptr;
  if (!query) return false;
  // The search box has no width, only 5000 units of height in both directions from height 0, so x
  // and z cannot slide to a neighbouring polygon.
  const auto nearest = query->FindNearestPoly({point.Point.X, 0, point.Point.Z}, {0, 5000, 0});
  // The point is overwritten even if no polygon was found. Callers therefore pass a copy and drop
  // it on failure.
  point = {PathFinder::Helper::ToVec3(nearest.Position), nearest.Polygon.Id};
  return !point.HasInvalidPolyId();
}

bool FocFieldCharMove::SetDestination(const NavigationPoint& targetDest, bool syncCheck) {
  FieldObject& fo = *Parent();
  NavigationPoint dest = targetDest;
  if (!PutOnMesh(dest)) {
    Logger::Log::Error("SetDestination", "Invalid NavigationPoint({0}/{1} - {2}/{3}", dest.Point, dest.PolyId, fo.ToString(),
                       fo.Client() ? fo.Client()->FamilyName() : Str());
    // The old destination and its flag are untouched on failure.
    return false;
  }
  // The product is the cosine of the turn if the look direction has length 1. Straight ahead gives
  // 1 and needs no update; 0.985 is about 10 degrees, so a turn of 20 degrees, with 0.94, marks
  // the state as changed.
  if (syncCheck && (dest.Point2D() - fo.Position()).Normalize() * fo.LookDirection() < 0.985) MarkStateChanged();
  destinationChanged_ = true;
  destination_ = dest;
  return true;
}

void FocFieldCharMove::StartMoveDest(double speed, std::string_view debugMsg) {
  Trace(Parent(), "[FCM] StartMoveDest S:{0}, MSG:{1}", {speed, debugMsg});
  // Cleared before the early returns, so that one change of destination is handled once.
  destinationChanged_ = false;
  const auto request = lastMoveDestRequest_;
  if (request->NoNeedToMoveCondition && request->NoNeedToMoveCondition(*this, *request)) return StopMove();
  auto navigator = Parent()->Navigator();
  if (!navigator) return;
  navigator->SetMaxSpeed(static_cast<float>(speed));
  // The navigator may answer with another point than the one asked for; that point becomes the
  // destination.
  destination_ = navigator->RequestMoveTarget(destination_, debugMsg);
  // A move that is already of this type has been announced, so a mere change of path marks
  // nothing.
  if (currentMovementType_ == MovementRequestType::Dest) return;
  currentMovementType_ = MovementRequestType::Dest;
  MarkStateChanged();
}

void FocFieldCharMove::UpdateMove() {
  auto navigator = Parent()->Navigator();
  // Without an agent there is nothing to copy, and the object keeps its own position.
  if (navigator && navigator->PathAgent()) Parent()->Position(navigator->AgentPos().XZ());
}

// The end of a move.

void FocFieldCharMove::StopMove() {
  auto navigator = Parent()->Navigator();
  if (navigator && navigator->PathAgent()) {
    navigator->ResetMove("FCM.StopMove");
    // On a bridge the polygon matters: a search by position would find the ground below.
    const NavigationPoint place = navigator->CurrentNavigationPoint();
    // The agent's point is used only if it agrees exactly with the object's position. Otherwise
    // the object's position wins, and polygon 0 makes PutOnMesh search for the ground.
    SetPosition(place.Point2D() == Position() ? place : NavigationPoint(Position(), 0));
  }
  // The navigator is reset even when no move is recorded, but then nobody needs a message.
  if (currentMovementType_ == MovementRequestType::None) return;
  MarkStateChanged();
  // Sent after the position was settled, because the cancel carries it, and before the type is
  // cleared, because the type decides whether it is sent.
  if (currentMovementType_ == MovementRequestType::Dest) MoveDestCancel(destHandle_);
  currentMovementType_ = MovementRequestType::None;
}

void FocFieldCharMove::OnStopMoveDest() {
  Trace(Parent(), "[FCM] OnStopMoveDest");
  const auto map = Parent()->CurrentMap();
  if (!map || map->IsAutoField) return;
  StopMove();
  // The empty point lies on the axes, so PutOnMesh accepts it without a search, even where no mesh
  // is loaded.
  SetDestination({}, false);
  subDests_.clear();
}

void FocFieldCharMove::MoveDestCancel(int32_t reqHandle) {
  // Only informs the players; the movement type and the request are the caller's to change.
  Packet::Message::PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL cancel;
  cancel.reqHandle = reqHandle;
  cancel.x = static_cast<float>(Position().X);
  cancel.y = static_cast<float>(Position().Y);
  Parent()->SendPacket(cancel);
}

void FocFieldCharMove::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // Only objects with a client stop here; others keep their request when they leave the map.
  if (msgId == ServerMsg::leavingmap && Parent()->Client()) OnStopMoveDest();
}

// Warps.

void FocFieldCharMove::SetPosition(const NavigationPoint& posToSet) {
  NavigationPoint place = posToSet;
  if (!PutOnMesh(place)) return Logger::Log::Error("SetPosition", "Invalid NavigationPoint({0})", place);
  // The navigator may correct the place, and the object takes the corrected one, so both stand on
  // the same spot. A failed search above leaves both where they were.
  if (auto navigator = Parent()->Navigator()) place = navigator->SetPosition(place);
  Parent()->Position(place.Point2D());
}

void FocFieldCharMove::WarpToDest(Vec2 dest, Vec2 lookDir) {
  FieldObject& fo = *Parent();
  if (fo.CurrentAction() == ACTIONFSMSTATE::KNOCKBACK) return;
  // Has to come first: StopMove itself sets the position to the old place and would undo the warp
  // if called later.
  StopMove();
  SetPosition({dest, 0});
  fo.LookDirection(lookDir);
  if (auto sync = fo.Synchronize()) sync->ResetSyncMoveInfo();
}

void FocFieldCharMove::SetWarp(double range, Vec2 targetPosition, Vec2 warpDest, Vec2 lookDir) {
  const auto request = lastMoveDestRequest_;
  // The larger of both distances counts, squared. With range 3 and a warp that ends 5 units from
  // the target, points within 5 units of the target are passed over.
  const double sqrRange = std::max(range * range, targetPosition.SqrDistanceTo(warpDest));
  if (currentMovementType_ == MovementRequestType::Dest && subDests_.size() >= 2 && request->NextPoint) {
    for (size_t i = 0; i < subDests_.size(); ++i) {
      const NavigationPoint next = request->NextPoint(*this);
      // Points this close to the target are behind the warp already. The loop asks for at most as
      // many points as there are sub-destinations.
      if (next.Point2D().SqrDistanceTo(targetPosition) <= sqrRange) continue;
      // Warps, and walks the rest of the way from there.
      WarpToDest(warpDest, lookDir);
      // WarpToDest has stopped the move and set the type to None, so it is set to Dest again for
      // the rest of the way.
      if (SetDestination(next, false)) currentMovementType_ = MovementRequestType::Dest;
      return;
    }
  }
  // No point lies far enough away, or there was no route to continue: the old destination and its
  // sub-destinations are dropped before the warp.
  OnStopMoveDest();
  WarpToDest(warpDest, lookDir);
}

}  // namespace ZoneServerLib::Components::Basic
