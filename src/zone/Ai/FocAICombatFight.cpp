// FocAICombat: fights until the target is dead, and fights around a place.
#include <memory>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Clock.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Ai/Walks.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::AI::Component {

using namespace ServiceCommon::IESNames;
using BehaviorTree::ReturnCode;
using GameCommon::ButtonType;
using PathFinder::NavigationPoint;
namespace Walks = BehaviorLib::BehaviorLibrary;

namespace {

// The cast is unchecked: it relies on AICombat() holding a FocAICombat. The walk's callbacks
// receive only the mobility, so this is how they get back to the component's private state.
FocAICombat& MindOf(FocFieldCharMove& mobility) { return static_cast<FocAICombat&>(*Walks::NpcOf(mobility).AICombat()); }

// The "RelationGroup" row that says who can be hit by the skill; null, and a log line, if there is none.
Ptr<IESClass> RelationOf(SkillInstance& skill) {
  const Str relation = skill.SkillTargetRelation();
  const auto row = IES::IESTableManager::GetClass("RelationGroup", relation);
  if (!row) Logger::Log::Error("FightWithChaseTargetUntilDead", "Invalid Data - Skill:{0}, Relation:{1}", skill.ClassName(), relation);
  return row;
}

FocAICombat::Reach ReachOf(SkillInstance& skill, FieldObject& npc) {
  // A minimum of -1 means that the skill sets no range of its own. With a MaxTargetRange of 5, an
  // NPC of radius 3 then gets 0.5 to 6, and one of radius 0.4 gets 0.5 to 5.4.
  const FocAICombat::Reach own = skill.AutoUseTargetRange();
  // A skill can't be used from farther off than 1 beyond its range, however large the NPC is.
  return own.min != -1 ? own : FocAICombat::Reach(0.5, skill.MaxTargetRange() + std::min(npc.Radius(), 1.0));
}

// Compares squares, which spares a root. Only the target's radius widens the range: with radius 1
// and range 4, a squared distance of 25 still counts as in range.
bool IsInSkillRange(FieldObject& npc, FieldObject& target, double range) {
  const double reach = target.Radius() + range;
  return npc.Position().SqrDistanceTo(target.Position()) <= reach * reach;
}

}  // namespace

// True when the target is in reach, so that the skill can be used from here; NeedToMove negates
// it. With a reach of 2 to 6 and a target radius of 1, distances from 3 to 7 pass, both ends
// included. A minimum of 0 drops the lower limit, so an NPC standing inside the target's radius
// passes too.
bool FocAICombat::NeedToAttack(Vec2 npcPos, Vec2 targetPos, double targetRadius, Reach reach) {
  const double distance = npcPos.DistanceTo(targetPos);
  return (distance >= reach.min + targetRadius || reach.min == 0) && distance <= reach.max + targetRadius;
}

// Leaves walkTargetHandle_ alone, because a walk may still be under way and IsWalkingTo must go on
// recognising it.
void FocAICombat::ClearChaseData() {
  chasePos_.reset();
  chaseTargetHandle_ = 0;
  chosenSkillSlotType_ = ButtonType::None;
}
void FocAICombat::EndFight() {
  Parent()->ClearTarget();
  ClearChaseData();
}

void FocAICombat::Use(SkillInstance& skill, FieldObject& target, bool isForSelf) {
  Parent()->LookDirection(target.Position() - Parent()->Position());
  // A skill for the NPC itself keeps its position and target handle untouched; the NPC still turns
  // to the target.
  if (!isForSelf) {
    skill.Position(target.Position());
    skill.TargetHandle(target.Handle());
  }
  Parent()->SkillInventory()->UseSkillByHandle(skill.Handle());
}

bool FocAICombat::IsWalkingTo(FieldObject& target) const {
  // The last request is read only once the NPC is known to be moving. Its UserData tells a walk
  // begun by WalkTo from one that something else ordered.
  return walkTargetHandle_ == target.Handle() && Parent()->IsInMove() && Parent()->Mobility()->LastMoveDestRequest()->UserData == this;
}

// Completes a request whose destination and conditions the caller has set. The handle and UserData
// stored here are what IsWalkingTo compares in later passes.
ReturnCode FocAICombat::WalkTo(FieldObject& target, MoveDestRequest& request) {
  walkTargetHandle_ = target.Handle();
  request.Speed = Parent()->Get(PropNames::MoveSpeed);
  request.OnMove = [](FocFieldCharMove& m) { m.LookWhereYouAreGoing(&m); };
  request.UserData = this;
  Parent()->Mobility()->MoveViaDest(request);
  return ReturnCode::Running;
}

// Fights until the target is dead.

std::optional<NavigationPoint> FocAICombat::CalcProperPos(FieldObject& target, Reach reach, Vec2 center, double radius) {
  // The margin must stay larger than the walk's arrival tolerance, a squared distance of 0.1 or
  // about 0.32, or the NPC could stop just outside its reach.
  constexpr double kInside = 0.5;
  FieldObject& npc = *Parent();
  const Vec2 between = npc.Position() - target.Position();
  const double distance = between.magnitude(), nearest = reach.min + target.Radius(), farthest = reach.max + target.Radius();
  if (distance >= nearest && distance <= farthest) return {};
  // With a reach of 2 to 6 and a target radius of 1, the limits are 3 and 7: an NPC at distance 10
  // heads for 6.5, and one at distance 1 backs off to 3.5.
  const double wanted = distance < nearest ? nearest + kInside : farthest - kInside;
  // Points from the target to the NPC, so the NPC stays on its own side. If both stand on the same
  // spot there is no direction to normalize, and the way it looks serves instead.
  const Vec2 way = between == Vec2::zero ? npc.LookDirection() : between.Normalize();

  NavigationPoint place;
  FieldMap& map = *npc.CurrentMap();
  // The point must also lie within the radius around the centre; if either test fails, a random
  // point near the target is tried.
  if (map.CalcNearNavPoint({target.Position() + way * wanted, 0}, place, true) && place.Point2D().SqrDistanceTo(center) <= radius * radius)
    return place;
  if (map.FindRandomPointAroundCircle({target.Position(), 0}, reach.max, place)) return place;
  return {};
}

NavigationPoint FocAICombat::ChasePos(FieldObject& target, Reach reach, Vec2 center, double radius) {
  // A place is kept for one target until the walk completes or the chase data is cleared. An empty
  // result isn't kept, so the next call calculates again, and meanwhile the NPC's own position is
  // returned.
  if (!chasePos_ || chaseTargetHandle_ != target.Handle()) {
    chasePos_ = CalcProperPos(target, reach, center, radius);
    chaseTargetHandle_ = target.Handle();
  }
  return chasePos_.value_or(NavigationPoint(Parent()->Position(), 0));
}

bool FocAICombat::NeedToMove(FieldObject& target, Reach reach) {
  const Vec2 position = Parent()->Position();
  // With a place kept, the question is whether the NPC has got there, to within about 0.45 (0.2
  // squared); without one, whether the target is in reach.
  if (chasePos_) return position.SqrDistanceTo(chasePos_->Point2D()) >= 0.2;
  return !NeedToAttack(position, target.Position(), target.Radius(), reach);
}

ReturnCode FocAICombat::FightWithChaseTargetUntilDead(double dt, double centerX, double centerY, double radius) {
  FieldObject& npc = *Parent();
  const auto target = Target();
  if (!target || !target->IsAbleToTargeting()) {
    EndFight();
    return ReturnCode::Success;
  }
  if (npc.IsInAction()) return ReturnCode::Running;
  const auto skill = ChosenSkill();
  const auto relation = skill ? RelationOf(*skill) : nullptr;
  // The target is kept here, so a later pass can try again with another skill.
  if (!relation) return ReturnCode::Failure;

  const Reach reach = ReachOf(*skill, npc);
  const bool isForSelf = relation->GetBoolOrDefault("Self");
  if (isForSelf || NeedToAttack(npc.Position(), target->Position(), target->Radius(), reach)) {
    // The kept place and the chosen slot belong to the skill now being used; the next choice must
    // start afresh.
    ClearChaseData();
    Use(*skill, *target, isForSelf);
    // A Walkshot skill lets the NPC move while using it, so the same pass goes on to the walk.
    if (skill->ActiveType() != GameCommon::CasterState::Walkshot) return ReturnCode::Running;
  }

  if (IsWalkingTo(*target)) return ReturnCode::Running;

  const Vec2 center(centerX, centerY);
  // The callbacks run in later passes, so they capture the handle and look the target up each time
  // instead of holding on to the object.
  const int32_t handle = target->Handle();
  // A target that has left the map counts as dead.
  const auto find = [handle](FocFieldCharMove& m) -> Ptr<FieldObject> {
    const auto fc = Walks::FindChar(Walks::NpcOf(m), handle);
    return fc && fc->IsAlive() ? fc : nullptr;
  };
  MoveDestRequest request;
  request.Dest = ChasePos(*target, reach, center, radius);
  request.DestinationReselectionCondition = [find, reach, dt, clock = std::make_shared<Util::Clock>(2)](FocFieldCharMove& m) {
    // The clock is reached only when the NPC stands still, so time spent walking doesn't count
    // towards the 2 seconds.
    if (Walks::NpcOf(m).IsInMove() || !clock->Update(dt)) return false;
    clock->Reset();
    const auto fc = find(m);
    if (!fc || !fc->IsInMove() || !MindOf(m).NeedToMove(*fc, reach)) return false;
    clock->AddTempDelay(0.2);
    return true;
  };
  request.DestinationReselector = [find, reach, center, radius](FocFieldCharMove& m) {
    const auto fc = find(m);
    return fc ? MindOf(m).ChasePos(*fc, reach, center, radius) : NavigationPoint(m.Position(), 0);
  };
  request.NoNeedToMoveCondition = [find](FocFieldCharMove& m, const auto&) { return !find(m); };
  request.CompleteCondition = [find](FocFieldCharMove& m, const MoveDestRequest& req) {
    FieldObject& fc = Walks::NpcOf(m);
    return !fc.CurrentMap() || Walks::HasStopped(fc) || !find(m) || m.Position().SqrDistanceTo(req.Dest.Point2D()) <= 0.1;
  };
  // Also after a walk that couldn't reach the place.
  request.OnComplete = [](FocFieldCharMove& m) { MindOf(m).chasePos_.reset(); };
  return WalkTo(*target, request);
}

// Fights around a place.

ReturnCode FocAICombat::FightWithChaseTargetAroundPos(double dt, double centerX, double centerY, double radius) {
  FieldObject& npc = *Parent();
  const auto target = Target();
  if (!target || !target->IsAlive() || npc.IgnoreTargeting()) {
    EndFight();
    return ReturnCode::Success;
  }
  // Measured from the NPC and not from the target, so a target outside the circle is still chased
  // until the NPC itself steps out.
  if (npc.Position().SqrDistanceTo({centerX, centerY}) > radius * radius) {
    EndFight();
    if (auto aggro = npc.AggroTable()) aggro->ClearAggro();
    return ReturnCode::Failure;
  }
  if (npc.IsInAction()) return ReturnCode::Running;
  const auto skill = ChosenSkill();
  const auto relation = skill ? RelationOf(*skill) : nullptr;
  if (!relation) return ReturnCode::Failure;

  const bool isForSelf = relation->GetBoolOrDefault("Self");
  const double range = skill->GetOrDefault(PropNames::MaxTargetRange);
  if (isForSelf || IsInSkillRange(npc, *target, range)) {
    Use(*skill, *target, isForSelf);
    npc.StopMove();
    npc.ResetState();
    // Only the slot needs clearing, since this fight stores no chase place.
    chosenSkillSlotType_ = ButtonType::None;
    return ReturnCode::Running;
  }
  if (IsWalkingTo(*target)) return ReturnCode::Running;

  const int32_t handle = target->Handle();
  const auto find = [handle](FocFieldCharMove& m) -> Ptr<FieldObject> {
    const auto fc = Walks::FindChar(Walks::NpcOf(m), handle);
    return fc && fc->IsAlive() ? fc : nullptr;
  };
  // Goes where the target is in reach, or else to the target itself, but never on a way that leads away from it.
  const auto select = [find, range](FocFieldCharMove& m) {
    FieldObject& fc = Walks::NpcOf(m);
    const NavigationPoint here(fc.Position(), 0);
    const auto prey = find(m);
    if (!prey) return here;
    const Vec2 way = (prey->Position() - fc.Position()).Normalize();
    NavigationPoint place;
    // With the NPC at 0, the target at 10 and a range of 4, the first try is 6 and the second is
    // 10.
    for (const double distance : {range, 0.0}) {
      const bool isFound = fc.CurrentMap()->CalcNearNavPoint({prey->Position() - way * distance, 0}, place, distance > 0);
      // The dot product refuses a place more than 90 degrees off the way to the target. If the
      // target has come within 3 and the range is 4, the first try lies 1 behind the NPC and is
      // refused, so the NPC heads for the target itself.
      if (isFound && way * (place.Point2D() - fc.Position()).Normalize() >= 0) return place;
    }
    return here;
  };
  MoveDestRequest request;
  request.Dest = select(*npc.Mobility());
  request.DestinationReselectionCondition = [find, range, dt, clock = std::make_shared<Util::Clock>(2)](FocFieldCharMove& m) {
    FieldObject& fc = Walks::NpcOf(m);
    // Here the clock also advances while the NPC walks, so a moving target out of range is
    // followed anew about every 2 seconds. A walk that stopped short asks for a new destination
    // without waiting for the clock.
    if (clock->Update(dt)) {
      clock->Reset();
      const auto prey = find(m);
      if (prey && prey->IsInMove() && !IsInSkillRange(fc, *prey, range)) return true;
    }
    return Walks::HasStoppedShort(fc);
  };
  request.DestinationReselector = select;
  request.NoNeedToMoveCondition = [find](FocFieldCharMove& m, const auto&) { return !find(m); };
  request.CompleteCondition = [find](FocFieldCharMove& m, const MoveDestRequest& req) {
    FieldObject& fc = Walks::NpcOf(m);
    // A much tighter arrival than in the other fight: about 0.03 from the place.
    return !fc.CurrentMap() || Walks::HasStopped(fc) || !find(m) || m.Position().SqrDistanceTo(req.Dest.Point2D()) < 0.001;
  };
  return WalkTo(*target, request);
}

}  // namespace ZoneServerLib::AI::Component
