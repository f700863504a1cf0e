// How companions and kupoles follow their owners.
#include <algorithm>

#include "client/Control/ClientBehaviorLib.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/RAND.h"
#include "navigation/PathFinder/NavInfo.h"

namespace BehaviorLib {

using ClientLib::FOC_Navigator;
using GameCommon::ACTIONFSMSTATE;
using Util::Vec2;

namespace {

// These live on the behaviour's table, except the time of the last move, which OwnerTracking keeps
// on the pet itself.
const Sym kWaitEnd{"btWait"}, kWalkTime{"WaitForSeconds"}, kIsWaiting{"IsWaitForSeconds"}, kIsFollowing{"OwnerTracking"},
    kLastMove{"LastMoveDestTime"};

// The pet's owner.
Ptr<FieldObject> Master(const Follower& pet) { return pet.Client().GetFieldObject(pet.OwnerHandle); }

}  // namespace

// It also waits until its last stroll is over.
CLIENT_TASK(Follower, WaitForSeconds_Pet) {
  if (args.empty()) return Failure;
  const auto table = ctx.Table();
  const double now = owner.Client().Clock->Now();
  if (!resuming) {
    // The end is fixed on the first run and kept while the task resumes. With an argument of 2, a
    // stroll of 3 seconds and the clock at 10, the wait ends after 15.
    table->Set(kWaitEnd, args[0].Get() + table->GetOrDefault(kWalkTime) + now);
    table->Set(kIsWaiting, true);
  }
  if (!table->GetBoolOrDefault(kIsWaiting)) return Failure;
  return now > table->GetOrDefault(kWaitEnd) ? Success : Running;
}
CLIENT_TASK(Follower, CancelWaitForSeconds_Pet) {
  // A wait that resumes after this finds the flag cleared and fails; one that starts anew sets it
  // again.
  ctx.Table()->Set(kIsWaiting, false);
  return Failure;
}

// A pet without an action state machine counts as attacking.
CLIENT_TASK(Follower, IsInAttack) { return When(!owner.CharActionFSM || owner.IsInAttack()); }

// Also dies and gets up with it.
CLIENT_TASK(Follower, IsPetOwnerDead) {
  const auto master = Master(owner);
  if (!master || !owner.CharActionFSM) return Failure;
  const bool isDead = master->CurrentAction() == ACTIONFSMSTATE::DEAD;
  if (isDead) {
    // The check also changes the pet: it dies while its owner is dead, and goes back to idle only
    // if it isn't alive itself.
    owner.SetStateTrigger(ACTIONFSMSTATE::DEAD);
  } else if (!owner.IsAlive()) {
    owner.SetStateTrigger(ACTIONFSMSTATE::IDLE);
  }
  return When(isDead);
}

CLIENT_TASK(Follower, IsOwnerMoveAndOwnerTracking) {
  const auto master = Master(owner);
  // The flag keeps this true after the owner has stopped, so the pet can finish its way.
  // CheckDestArrival lowers it on arrival.
  return When(master && (master->IsInMove() || ctx.Table()->GetBoolOrDefault(kIsFollowing)));
}

CLIENT_TASK(Follower, CheckDistanceAsOwner) {
  const auto master = Master(owner);
  const double distance = args[0].GetInt();
  // Both sides are squared to compare without a root: for a distance of 3, a pet 3.5 away gives
  // 12.25 against 9 and succeeds.
  return When(master && owner.Position().SqrDistanceTo(master->Position()) > distance * distance);
}

CLIENT_TASK(Follower, CheckDestArrival) {
  if (!owner.Navigator || !owner.Navigator->IsArrived(args[0].Get())) return Failure;
  if (ctx.Table()->GetBoolOrDefault(kIsFollowing)) ctx.Table()->Set(kIsFollowing, false);
  return Success;
}

CLIENT_TASK(Follower, ResetDest) {
  if (owner.Navigator) owner.Navigator->StopMove();
  return Success;
}

// To a place behind it.
CLIENT_TASK(Follower, OwnerTracking) {
  constexpr double kTooFar = 15, kMovePeriod = 0.2;
  const auto master = Master(owner);
  if (!master || !owner.Navigator) return Failure;
  FOC_Navigator& navigator = *owner.Navigator;
  // An owner at (10, 10) who looks along (0, 1) gives (10, 8) for an argument of 2. Without an
  // argument it is the owner's own position.
  const Vec2 place = master->Position() - master->LookDir() * (args.empty() ? 0 : args[0].Get());
  // Beyond 15 the pet is put at the place at once. The old move is stopped first, and the task
  // fails because no walk begins.
  if (owner.Position().SqrDistanceTo(place) > kTooFar * kTooFar) {
    navigator.StopMove();
    navigator.SetPosition(place);
    return Failure;
  }
  const double now = owner.Client().Clock->Now();
  // A new destination is set at most every 0.2 seconds. In between the task succeeds and the
  // earlier walk goes on.
  if (now - owner.GetOrDefault(kLastMove) < kMovePeriod) return Success;
  owner.Set(kLastMove, now);
  navigator.SetMoveDest(place);
  navigator.SetMoveDestSpeed(0);
  ctx.Table()->Set(kIsFollowing, true);
  return Success;
}

// Slower, the nearer it comes.
CLIENT_TASK(Follower, SpeedControlAfterCheckTargetDistance) {
  if (!Master(owner) || !owner.Navigator) return Failure;
  // The speed equals the distance left, so 4 away gives 4 and 1 away gives 1.
  owner.Navigator->SetMoveDestSpeed(owner.Position().DistanceTo(owner.MoveDestination()));
  return Success;
}

// A stroll around its owner.
CLIENT_TASK(Follower, SetRandomMoveDest) {
  const auto master = Master(owner);
  if (!master || !owner.Navigator) return Failure;
  PathFinder::NavigationPoint place;
  // Finding no place also succeeds, and the destination and walking time stay as they were.
  if (!owner.Client().NavInfo->FindRandomPointAroundCircle({master->Position(), 0}, args[0].Get(), place)) return Success;
  owner.Navigator->SetMoveDest(place);
  // The lower bound of 1 keeps the range valid for an owner without speed and the division below
  // away from zero. A stroll of 6 at speed 3 stores 2 seconds, which WaitForSeconds_Pet adds to
  // its wait.
  const int32_t speed = Util::RAND::RangeInt(1, std::max(1, master->GetIntOrDefault(ClientLib::PropNames::MoveSpeed)) + 1);
  ctx.Table()->Set(kWalkTime, owner.Position().DistanceTo(place.Point2D()) / speed);
  owner.Navigator->SetMoveDestSpeed(speed);
  return Success;
}

}  // namespace BehaviorLib
