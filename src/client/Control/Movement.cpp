/*
 * Keeps what the player wants, a destination with its corners or a direction of the stick, apart
 * from what was last sent to the zone. GoTo, Steer and Stop change only the wish and raise a flag.
 * Synchronise then compares the two, sends at most one movement request and predicts the move
 * locally. Begin or the first Synchronise creates the sent state, without which SentRequest
 * answers 0.
 */
#include "client/Control/Movement.h"

#include "client/Control/PlayerInput.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Constants.h"

namespace ClientLib {

using Util::Vec2;

int32_t DestRequest::NextHandle() {
  static int32_t next = 9999;
  // 0 is left out because SentRequest returns it when the zone knows of no move.
  if (next == 0) next = 1;
  return next++;
}

Movement::Movement(Client& client) : Subject(client), way_(Ref<PathFinder::FindStraightPathParam>::New()) {}

// Wishes.

bool Movement::GoTo(DestRequest request) {
  constexpr double kPeriod = 0.1;  // seconds
  if (client_.Clock->Now() - lastGoTo_ < kPeriod) return false;
  // The time is noted before the other checks, so a request that fails also starts the wait: after
  // a failure at 5.00, a call at 5.05 is refused too.
  lastGoTo_ = client_.Clock->Now();
  if (!client_.Player) return false;
  // This lets go of the stick and raises the flag. If no place on the mesh is found below, the
  // player therefore halts instead of going on as before.
  Stop();
  if (request.DestPos.HasInvalidPolyId()) {
    NavigationPoint onMesh;
    if (!client_.NavInfo || !client_.NavInfo->CalcNearNavPoint(request.DestPos, onMesh)) return false;
    request = DestRequest(onMesh, request.UseRoundabout);
  }
  Destination(request);
  isDestinationAsked_ = true;
  return true;
}

void Movement::Steer(Vec2 direction) {
  if (!client_.Player) return;
  DropDestination();
  stick_ = direction.Normalize();
  isStickAsked_ = true;
}

void Movement::Stop() {
  stick_ = {};
  DropDestination();
  isDestinationAsked_ = true;
}

// The way.

void Movement::Destination(const std::optional<DestRequest>& value) {
  destination_ = value;
  isByHand_ = value && IsPlayerInputMode(client_);
  if (value) FindWay(*value);
}

// No corners mean that the player walks straight to the end.
void Movement::FindWay(const DestRequest& request) {
  // If no start or path is found, the corners stay empty and NextPoint leads straight to the
  // destination.
  corners_.clear();
  if (!request.UseRoundabout) {
    corners_.push_back(request.DestPos);
    return;
  }
  using Meshwalk::Pathfinding::PolyId;
  using PathFinder::Helper::ToVec3, PathFinder::Helper::ToVector3;
  NavigationPoint start;
  if (!client_.Player || !client_.NavInfo || !client_.NavInfo->CalcNearNavPointUnsafe({client_.Player->Position(), 0}, start, true)) return;
  if (!way_->Find(*client_.NavInfo->navMeshQuery, {PolyId(start.PolyId), ToVector3(start.Point)},
                  {PolyId(request.DestPos.PolyId), ToVector3(request.DestPos.Point)}))
    return;
  for (size_t i = 0; i < static_cast<size_t>(way_->numOfVerts); ++i)
    corners_.emplace_back(ToVec3(way_->pathVerts[i]), way_->pathRefs[i].Id);
}

// Reports of the player's movement to the zone.

void Movement::Begin(const FieldObject& player) {
  // A player that arrives moving differs from the cleared stick, so the next Synchronise tells the
  // zone of the zero direction.
  sent_ = Sent{player.LookDir(), player.MoveDir(), {}};
  stick_ = {};
}

// Where the player goes now: to the next corner of its path, or straight to the end.
NavigationPoint Movement::NextPoint() const { return corners_.size() < 2 ? destination_->DestPos : corners_.front(); }

// Goes on to the next corner, or ends at the last. Whether a move that the zone knows of is to be stopped.
bool Movement::Advance(FieldObject& player) {
  // The wish is gone but the zone was sent a destination, so it still needs a stop.
  if (!destination_) return sent_->destination.has_value();
  if (!player.IsAbleToMove()) {
    CallOff();
    return true;
  }
  // The distance is squared, so a corner counts as reached within 0.1: at 0.08 the value is
  // 0.0064. At the last corner CallOff clears the sent destination too, and no stop is sent.
  if (NextPoint().Point2D().SqrDistanceTo(player.Position()) >= 0.01) return false;
  if (corners_.size() < 2) {
    CallOff();
  } else {
    corners_.erase(corners_.begin());
    // Only the local prediction turns here; the zone got the final destination when the walk
    // began.
    player.PredictMoveDest(corners_.front());
  }
  return false;
}

void Movement::Synchronise() {
  if (!client_.Player || client_.LastSyncZoneIdOfPlayer != client_.ZoneId()) return;
  const Ref<FieldObject> player = client_.Player;
  if (!sent_) sent_.emplace();
  isByHand_ = destination_ && IsPlayerInputMode(client_);

  const bool isLookNew = player->LookDir() != sent_->look, isStickNew = stick_ != sent_->stick;
  const bool isDestOver = Advance(*player);
  if (!isLookNew && !isStickNew && !isDestOver && !isDestinationAsked_ && !isStickAsked_) return;

  // This must be read before sent_ is overwritten. From (1, 0) to (0, 1) is a turn, while starting
  // from zero or letting go also sends the position.
  const bool isTurning = sent_->stick != Vec2::zero && stick_ != Vec2::zero;
  sent_ = Sent{player->LookDir(), stick_, destination_};
  // A destination goes before the stick. If both changed, the stick's flag stays raised and its
  // direction goes out at the next call.
  if (isDestOver || isDestinationAsked_) {
    isDestinationAsked_ = false;
    if (destination_) {
      ReqZoneCharacterMoveDest(client_, *destination_);
      player->PredictMoveDest(NextPoint());
    } else {
      ReqZoneCharacterStopMoveDest(client_);
      player->PredictMoveDestStop();
    }
  } else if (isStickNew || isStickAsked_) {
    isStickAsked_ = false;
    if (isTurning) {
      ReqZoneCharacterMoveDir(client_, stick_);
    } else {
      ReqZoneCharacterMoveDirStart(client_, stick_, player->Position());
    }
    player->PredictMoveDir(stick_);
  }
}

void Movement::CallOff() {
  DropDestination();
  if (sent_) sent_->destination.reset();
}

int32_t Movement::SentRequest() const {
  if (!sent_) return 0;
  return sent_->destination ? sent_->destination->ReqHandle : -9999;
}

// Jumps.

void Movement::NoteJump() {
  lastJump_ = client_.Clock->Shown();
  // The cooldown is fixed at the jump, so a later change of IsBattle doesn't alter it.
  nextJump_ = lastJump_ + GameCommon::JumpCooldown(client_.IsBattle);
}

void Movement::Forget(Ended) {
  destination_.reset();
  corners_.clear();
  stick_ = {};
  isByHand_ = isDestinationAsked_ = isStickAsked_ = false;
  lastGoTo_ = lastJump_ = nextJump_ = 0;
  sent_.reset();
}

}  // namespace ClientLib
