// How companions and kupoles follow their owners.
#include <algorithm>
#include <limits>
#include <vector>

#include "client/Control/ClientBehaviorLib.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/Collision.h"
#include "foundation/Util/RAND.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Company.h"

namespace BehaviorLib {

using ClientLib::FindRestPlace;
using ClientLib::FOC_Navigator;
using GameCommon::ACTIONFSMSTATE;
using Util::Vec2;

namespace {

const Sym kWaitEnd{"btWait"}, kWalkTime{"WaitForSeconds"}, kIsWaiting{"IsWaitForSeconds"}, kIsFollowing{"OwnerTracking"},
    kLastMove{"LastMoveDestTime"};

// The pet's owner.
Ptr<FieldObject> Master(const Follower& pet) { return pet.Client().GetFieldObject(pet.OwnerHandle); }

// Behind their owner each has a way of its own: in the middle, then at the sides.
double SideOf(const Follower& pet) {
  constexpr double kBetween = 55;  // degrees
  int32_t before = 0;
  for (const auto& [handle, other] : pet.Client().Followers()) {
    if (handle == pet.Handle) break;
    before += other->OwnerHandle == pet.OwnerHandle;
  }
  return (before % 2 ? 1 : -1) * ((before + 1) / 2) * kBetween;
}

// It neither walks through anybody nor ends up in his way.
bool IsWayFree(const Follower& pet, const GameCommon::Company& company, Vec2 place) {
  constexpr double kRoom = 0.9;
  const Vec2 start = pet.Position();
  const auto isBetween = [&](Vec2 person) {
    return person.DistanceTo(start) > kRoom && Util::Collision::CheckCircleToLineSegment(person, kRoom, start, place);
  };
  return !company.IsInTheWay(place) && !isBetween(company.Leader) &&
         std::ranges::none_of(company.People, [&](const auto& person) { return isBetween(person.Place); });
}

// Where it lets somebody pass who walks towards it.
std::optional<Vec2> AsideOf(const FieldObject& somebody, const Follower& pet, double room) {
  if (!somebody.IsInMove()) return std::nullopt;
  return GameCommon::Company::AsideOf(somebody.Position(), somebody.LookDir().Normalize(), pet.Position(), room);
}

// It would get behind its owner through his legs.
std::optional<Vec2> AsideOfMaster(const FieldObject& master, const Follower& pet) { return AsideOf(master, pet, 2.2); }

// How far it runs to the side of the others who come from behind.
Vec2 RoomForOthers(const FieldObject& master, const Follower& pet) {
  constexpr double kRoom = 1.2;
  for (const auto& [handle, other] : pet.Client().GetFieldObjectList()) {
    if (handle == master.Handle || !other->IsAlive()) continue;
    if (const auto aside = AsideOf(*other, pet, kRoom)) return *aside - pet.Position();
  }
  return {};
}

// Behind a walking owner all trail in lanes. It changes to one that nobody has who goes along beside it; of two pets the later one does.
Vec2 InLaneOfItsOwn(const FieldObject& master, const Follower& pet, Vec2 place) {
  constexpr double kRoom = 1.2, kBeside = 2.5;
  const Vec2 way = master.LookDir().Normalize(), left(-way.Y, way.X), start = pet.Position();
  const auto laneOf = [&](Vec2 at) { return left * (at - master.Position()); };
  std::vector<double> taken;
  const auto add = [&](Vec2 at) {
    if (std::abs(way * (at - start)) < kBeside) taken.push_back(laneOf(at));
  };
  for (const auto& [handle, other] : pet.Client().GetFieldObjectList())
    if (handle != master.Handle && other->IsAlive() && other->IsInMove()) add(other->Position());
  for (const auto& [handle, other] : pet.Client().Followers()) {
    if (handle == pet.Handle) break;
    if (other->Navigator) add(other->Position());
  }
  const double own = laneOf(place), here = laneOf(start);
  const auto& ground = pet.Client().NavInfo;
  double best = own, least = std::numeric_limits<double>::max();
  for (const double lane : {own, 0.0, kRoom, -kRoom, 2 * kRoom, -2 * kRoom}) {
    const bool isFree = std::ranges::none_of(taken, [&](double other) { return std::abs(other - lane) < kRoom * 0.9; });
    const double change = std::abs(lane - own) / 2 + std::abs(lane - here);  // the others' lanes it rather doesn't cross
    if (isFree && change < least && (!ground || ground->IsWalkableAt(place + left * (lane - own)))) best = lane, least = change;
  }
  return place + left * (best - own);
}

// On its way there: beside the first one who stands in it, its owner too.
Vec2 AroundPeople(const Follower& pet, const FieldObject& master, Vec2 place) {
  constexpr double kRoom = 1, kBeside = 1.6;
  const Vec2 start = pet.Position(), way = (place - start).Normalize();
  Vec2 next = place;
  double nearest = start.DistanceTo(place);
  GameCommon::Company company = ClientLib::CompanyOf(master, pet.Handle);
  if (!master.IsInMove()) company.People.push_back({company.Leader, true});
  for (const auto& person : company.People) {
    const double distance = person.Place.DistanceTo(start);
    if (!person.IsHost || distance < kRoom || distance >= nearest) continue;
    if (!Util::Collision::CheckCircleToLineSegment(person.Place, kRoom, start, place)) continue;
    const double side = (way ^ (person.Place - start)) > 0 ? -1 : 1;
    nearest = distance;
    next = person.Place + Vec2(-way.Y, way.X) * (side * kBeside);
  }
  return next;
}

}  // namespace

// It also waits until its last stroll is over.
CLIENT_TASK(Follower, WaitForSeconds_Pet) {
  if (args.empty()) return Failure;
  const auto table = ctx.Table();
  const double now = owner.Client().Clock->Now();
  if (!resuming) {
    table->Set(kWaitEnd, args[0].Get() + table->GetOrDefault(kWalkTime) + now);
    table->Set(kIsWaiting, true);
  }
  if (!table->GetBoolOrDefault(kIsWaiting)) return Failure;
  return now > table->GetOrDefault(kWaitEnd) ? Success : Running;
}
CLIENT_TASK(Follower, CancelWaitForSeconds_Pet) {
  ctx.Table()->Set(kIsWaiting, false);
  return Failure;
}

CLIENT_TASK(Follower, IsInAttack) { return When(!owner.CharActionFSM || owner.IsInAttack()); }

// Also dies and gets up with it.
CLIENT_TASK(Follower, IsPetOwnerDead) {
  const auto master = Master(owner);
  if (!master || !owner.CharActionFSM) return Failure;
  const bool isDead = master->CurrentAction() == ACTIONFSMSTATE::DEAD;
  if (isDead) {
    owner.SetStateTrigger(ACTIONFSMSTATE::DEAD);
  } else if (!owner.IsAlive()) {
    owner.SetStateTrigger(ACTIONFSMSTATE::IDLE);
  }
  return When(isDead);
}

CLIENT_TASK(Follower, IsOwnerMoveAndOwnerTracking) {
  const auto master = Master(owner);
  return When(master && (master->IsInMove() || ctx.Table()->GetBoolOrDefault(kIsFollowing)));
}

CLIENT_TASK(Follower, CheckDistanceAsOwner) {
  const auto master = Master(owner);
  const double distance = args[0].GetInt();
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
  const Vec2 place = master->Position() - master->LookDir().RotateAngle(SideOf(owner)) * (args.empty() ? 0 : args[0].Get());
  if (owner.Position().SqrDistanceTo(place) > kTooFar * kTooFar) {
    navigator.StopMove();
    navigator.SetPosition(FindRestPlace(*master, owner.Handle, place));
    return Failure;
  }
  const double now = owner.Client().Clock->Now();
  if (now - owner.GetOrDefault(kLastMove) < kMovePeriod) return Success;
  owner.Set(kLastMove, now);
  if (const auto aside = AsideOfMaster(*master, owner))
    navigator.SetMoveDest(*aside);
  else if (master->IsInMove())
    navigator.SetMoveDest(AroundPeople(owner, *master, InLaneOfItsOwn(*master, owner, place + RoomForOthers(*master, owner))));
  else
    navigator.SetMoveDest(AroundPeople(owner, *master, FindRestPlace(*master, owner.Handle, place)));
  navigator.SetMoveDestSpeed(0);
  ctx.Table()->Set(kIsFollowing, true);
  return Success;
}

// Leaves at once where it hides or touches somebody, while its owner stands.
CLIENT_TASK(Follower, StepAside) {
  constexpr double kSpeed = 3, kWorthIt = 0.3;
  const auto master = Master(owner);
  if (!master || !owner.Navigator || master->IsInMove()) return Failure;
  const Vec2 place = owner.Navigator->IsDestArrived() ? owner.Position() : owner.MoveDestination();
  if (!ClientLib::CompanyOf(*master, owner.Handle).IsInTheWay(place)) return Failure;
  const Vec2 better = FindRestPlace(*master, owner.Handle, place);
  if (better.DistanceTo(place) < kWorthIt) return Failure;
  owner.Navigator->SetMoveDest(AroundPeople(owner, *master, better));
  owner.Navigator->SetMoveDestSpeed(kSpeed);
  return Success;
}

// Slower, the nearer it comes, unless its owner is about to run into it.
CLIENT_TASK(Follower, SpeedControlAfterCheckTargetDistance) {
  constexpr double kHurry = 6;
  const auto master = Master(owner);
  if (!master || !owner.Navigator) return Failure;
  owner.Navigator->SetMoveDestSpeed(
      std::max(AsideOfMaster(*master, owner) ? kHurry : 1.0, owner.Position().DistanceTo(owner.MoveDestination())));
  return Success;
}

// A stroll around its owner, who isn't disturbed while he talks.
CLIENT_TASK(Follower, SetRandomMoveDest) {
  const auto master = Master(owner);
  if (!master || !owner.Navigator) return Failure;
  if (owner.Client().TaskManager->IsFirstDialogProcess()) return Success;
  const GameCommon::Company company = ClientLib::CompanyOf(*master, owner.Handle);
  PathFinder::NavigationPoint place;
  const auto isFound = [&] {
    return owner.Client().NavInfo->FindRandomPointAroundCircle({master->Position(), 0}, args[0].Get(), place) &&
           IsWayFree(owner, company, place.Point2D());
  };
  int tries = 8;
  while (tries > 0 && !isFound()) --tries;
  if (tries == 0) return Success;
  owner.Navigator->SetMoveDest(place);
  const int32_t speed = Util::RAND::RangeInt(1, std::max(1, master->GetIntOrDefault(ClientLib::PropNames::MoveSpeed)) + 1);
  ctx.Table()->Set(kWalkTime, owner.Position().DistanceTo(place.Point2D()) / speed);
  owner.Navigator->SetMoveDestSpeed(speed);
  return Success;
}

}  // namespace BehaviorLib
