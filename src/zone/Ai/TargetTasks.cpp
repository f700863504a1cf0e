// Tasks that choose the targets that an NPC notices, hates, chases and flees from.
#include <algorithm>
#include <cfloat>
#include <cmath>
#include <vector>

#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/Sector.h"
#include "zone/Objects/FieldObject.h"

namespace BehaviorLib::BehaviorLibrary {

using GameCommon::ACTIONFSMSTATE;
using GameCommon::HandleWithCost;
using ZoneServerLib::Sector;

namespace {

// Leads an NPC from noticing others to fighting or fleeing from them. The collecting tasks fill
// the aggro table's candidate list, UpdateAggroWhenHostile turns candidates into aggro, and the
// choosing tasks make one object the chase target, which most fight and flight tasks then read.
// The tasks share no state of their own: everything passes through the aggro table, the chase
// target and properties set on the objects. Fights last for several passes, in which `resuming`
// tells a later pass from the first.
constexpr char kLogger[] = "BehaviorLibrary";
// The pressure is kept on the target, the flee point on the NPC that flees.
const Sym kPressure{"_Pressure"}, kFleePointX{"FleePointX"}, kFleePointY{"FleePointY"};

// Asks from the NPC's side only; how the other sees the NPC is not tested.
bool IsEnemy(FieldObject& npc, FieldObject& other) { return npc.IsEffectiveByRelation(&other, "Enemy"); }

// Keeps the nearest of the found objects as the NPC's candidates, the nearest first.
ReturnCode SetCandidates(FieldObject& npc, std::vector<HandleWithCost>& found, size_t count) {
  // The sort has to come before the cut, or nearer objects could be dropped in favour of farther
  // ones.
  std::ranges::sort(found, GameCommon::HandleWithCostComparer());
  if (found.size() > count) found.resize(count);
  // An empty result is stored as well, so old candidates do not outlive a search that found
  // nothing.
  npc.AggroTable()->CandidatesForNextAggroTargets(Seq<HandleWithCost>(found));
  return When(!found.empty());
}

void AddIfNear(FieldObject& npc, FieldObject& fo, int32_t range, std::vector<HandleWithCost>& found) {
  // The cost is the squared distance, so it is compared with the squared range: a range of 100
  // admits costs up to 10000. That product is formed in int32_t, which holds it for ranges up to
  // 46340.
  const double cost = npc.Position().SqrDistanceTo(fo.Position());
  if (cost <= range * range) found.push_back({fo.Handle(), cost});
}

// Searches once in each cycle: `look` gets the NPC's sector and whether the range reaches beyond it.
ReturnCode Probe(FieldObject& npc, TaskArguments args, const Func<void(Sector& own, bool reachesOut, int32_t range)>& look,
                 std::vector<HandleWithCost>& found) {
  const auto map = npc.CurrentMap();
  const int32_t range = args[0].GetInt();
  // A search covers at most the NPC's own sector and those around it, so a range longer than one
  // sector could not be covered.
  if (range > map->SectorSize()) {
    Logger::Log::Error(kLogger, "SearchNearestPCAroundNeighborSectorsSearchRange({0}) is Bigger Than SectorSize({1})", range,
                       map->SectorSize());
    return Failure;
  }
  const Sym cycle{args[1].GetString()};
  // Between searches the task fails and leaves the candidates as they are. With a cycle of 0.5
  // seconds, a search at 12 allows the next one at 12.5. Tasks that give the same cycle name share
  // this timer.
  if (npc.ContainsKey(cycle) && npc.Time_Total() < npc.Get(cycle)) return Failure;
  // Set before the search, so one that finds nothing also waits out the full cycle.
  npc.Set(cycle, npc.Time_Total() + args[2].Get());

  const auto own = npc.Sector();
  const Vec2 reach(range, range);
  int32_t left = 0, bottom = 0, right = 0, top = 0;
  // Takes the sectors of two opposite corners of the square around the NPC. If both are the NPC's
  // own sector, the whole square lies inside it.
  map->GetSectorCoordinate(npc.Position() - reach, left, bottom);
  map->GetSectorCoordinate(npc.Position() + reach, right, top);
  // Without a sector nothing is searched, and the empty result then clears the candidates.
  if (own) look(*own, left != own->X() || right != own->X() || bottom != own->Y() || top != own->Y(), range);
  return SetCandidates(npc, found, static_cast<size_t>(npc.AggroTable()->MaxAggroCount()));
}

// A missing or dead target fails and leaves the present chase target alone.
ReturnCode Chase(FieldObject& npc, Ptr<FieldObject> target) {
  if (!target || !target->IsAlive()) return Failure;
  npc.ChaseTarget(target);
  return Success;
}
ReturnCode ChaseNearest(FieldObject& npc, TaskArguments args, bool notInCombatOnly) {
  if (args.empty() || !npc.CurrentMap()) return Failure;
  return Chase(npc, npc.FindNearestAliveFieldCharByRelation(args[0].Get(), "Enemy", notInCombatOnly));
}
Ptr<FieldObject> ChaseTargetChar(FieldObject& npc) { return npc.ChaseTarget() ? FindChar(npc, npc.ChaseTargetHandle()) : nullptr; }

// Changes the number of NPCs that chase the target.
void AddPressure(FieldObject& target, int32_t change) { target.Set(kPressure, target.GetOrDefault(kPressure) + change); }
double MaxTargetRange(FieldObject& npc) { return npc.GetOrDefault("MaxTargetRange"); }

}  // namespace

// Noticing.

NPC_TASK(CollectPCsByProbingNeighborSectors, ACTION("파악.타겟"),
         .Arguments = {{kInt, "SearchRange"}, {kText, "updateCycleName"}, {kReal, "updateCycleInSec"}}) {
  if (args.size() < 3 || !npc.CurrentMap() || npc.HasBuff("ReturnToMonGenPos_Buff")) return Failure;
  std::vector<HandleWithCost> found;
  const bool isBoss = npc.GetBoolOrDefault("IsBoss");
  const auto look = [&](Sector& own, bool reachesOut, int32_t range) {
    const auto search = [&](Sector& sector) {
      for (FieldObject* player : sector.Players()) {
        // A boss also notices players that cannot be targeted at the moment.
        if (player->IsAlive() && IsEnemy(npc, *player) && (isBoss || player->IsAbleToTargeting())) AddIfNear(npc, *player, range, found);
      }
    };
    // The neighbours are searched only if the NPC's own sector has no client; with one there,
    // players across the border are not collected.
    if (own.HasClient()) {
      search(own);
    } else if (reachesOut) {
      for (const auto neighbor : own.Around()) search(*neighbor);
    }
  };
  return Probe(npc, args, look, found);
}

NPC_TASK(CollectEnemyByProbingNeighborSectors, ACTION("파악.타겟"),
         .Arguments = {{kInt, "SearchRange"}, {kText, "updateCycleName"}, {kReal, "updateCycleInSec"}}) {
  if (args.size() < 3 || !npc.CurrentMap()) return Failure;
  std::vector<HandleWithCost> found;
  const auto look = [&](Sector& own, bool reachesOut, int32_t range) {
    const auto search = [&](Sector& sector) {
      for (const auto fo : sector.GetObjects())
        if (const auto fc = FindChar(npc, fo->Handle()); fc && fc->IsAlive() && IsEnemy(npc, *fc)) AddIfNear(npc, *fc, range, found);
    };
    // The own sector is searched in each case, and the neighbours are added to it rather than
    // taken in its place.
    search(own);
    if (!reachesOut) return;
    for (const auto neighbor : own.Around()) search(*neighbor);
  };
  return Probe(npc, args, look, found);
}

NPC_TASK(CollectEnemyFromFieldObjectName, ACTION("파악.타겟")) {
  if (args.empty() || !npc.CurrentMap()) return Failure;
  const Str name = args[0].GetString();
  std::vector<HandleWithCost> found;
  // Goes through the whole map by class name, with no limit on range and no test of life or
  // relation.
  for (const auto fo : npc.CurrentMap()->GetFieldObjects([&](FieldObject& each) { return each.ClassName() == name; }))
    found.push_back({fo->Handle(), npc.Position().SqrDistanceTo(fo->Position())});
  if (SetCandidates(npc, found, 1) == Failure) return Failure;
  // `found` was sorted in place and is not empty here, so its front is the nearest object. It gets
  // its aggro at once, without UpdateAggroWhenHostile.
  npc.AggroTable()->AddAggro(found.front().Handle, 1);
  return Success;
}

// Hate.

NPC_TASK(UpdateAggroWhenHostile, ACTION("타겟"), .Arguments = {{kInt, "SearchRange"}}) {
  if (args.empty() || !npc.CurrentMap()) return Failure;
  const double weight = npc.ContainsKey("AggroWeight") ? npc.Get("AggroWeight") : 1;
  // The aggro grows with the squared distance and stops at 1: with weight 0.01, a cost of 25 adds
  // 0.25 and a cost of 400 adds 1. A cost of 0, on the same spot, adds 1 instead of nothing.
  for (const auto& [handle, cost] : npc.AggroTable()->CandidatesForNextAggroTargets())
    npc.AggroTable()->AddAggro(handle, cost > 0 ? std::min(weight * cost, 1.) : 1);
  return Success;
}

NPC_TASK(FindChaseTargetAndAddAggro, CONDITION("Reboot"), .Arguments = {{kInt, "HandleOfFo"}}) {
  // With no argument, the NPC looks at its own chase target.
  const auto subject = !npc.CurrentMap() ? nullptr : args.empty() ? Ptr<FieldObject>(&npc) : FindChar(npc, args[0].GetInt());
  if (!subject || subject->IsWatchingMovie()) return Failure;
  // The target is the subject's, but the relation and the aggro table are the NPC's. The task
  // succeeds even if nothing is added.
  if (const auto target = ChaseTargetChar(*subject); target && IsEnemy(npc, *target)) npc.AggroTable()->AddAggro(target->Handle(), 1);
  return Success;
}

NPC_TASK(DropHandleFromAggroTable, ACTION("전투"), .Arguments = {{kInt, "HandleToDropFromAggroTable"}}) {
  if (args.empty()) return Failure;
  npc.AggroTable()->RemoveAggro(args[0].GetInt());
  return Success;
}

NPC_TASK(GetIntolerableObjectTo, ACTION("전투"), .Arguments = {{kInt, "target"}}) {
  const auto target = npc.AggroTable() ? FindObject(npc, npc.AggroTable()->GetMaxAggroHandle()) : nullptr;
  const bool isFound = target && target->IsAlive();
  // Writes 0 if no living target is found, so the tree does not go on with an old handle.
  if (npc.AggroTable()) args[0].Set(isFound ? target->Handle() : 0);
  return When(isFound);
}

// Choice of the chase target.

NPC_TASK(TargetNearestHostileFieldChar, ACTION("Reboot"), .Arguments = {{kReal, "RangeToSearch"}}) {
  return ChaseNearest(npc, args, false);
}
NPC_TASK(TargetNearestHostileFieldCharAndNotInCombat, ACTION("Reboot"), .Arguments = {{kReal, "RangeToSearch"}}) {
  return ChaseNearest(npc, args, true);
}
NPC_TASK(TargetHighestAggro, ACTION("Reboot")) {
  return npc.CurrentMap() && npc.AggroTable() ? Chase(npc, npc.AggroTable()->GetHighestAggroTarget()) : Failure;
}
NPC_TASK(SetChaseTargetWithHighestAggro, ACTION("전투"), .Arguments = {{kInt, "target"}}) {
  return npc.AggroTable() ? Chase(npc, FindObject(npc, npc.AggroTable()->GetMaxAggroHandle())) : Failure;
}
NPC_TASK(SetGivenHandleToChaseTargetHandle, ACTION("전투"), .Arguments = {{kInt, "HandleToSet"}}) {
  const auto target = FindObject(npc, args[0].GetInt());
  if (!target) return Failure;
  // Unlike Chase, this accepts a target that is dead.
  npc.ChaseTarget(target);
  return Success;
}
NPC_TASK(ClearChaseTarget, ACTION("전투")) {
  npc.ClearTarget();
  // If the aggro stayed, TargetHighestAggro could pick the same target again.
  if (npc.AggroTable()) npc.AggroTable()->ClearAggro();
  if (npc.AICombat()) npc.AICombat()->ClearChaseData();
  return Success;
}
// Unlike ClearChaseTarget, this leaves the chase data of AICombat as it is.
NPC_TASK(GiveUpFight, ACTION("전투")) {
  if (npc.AggroTable()) npc.AggroTable()->ClearAggro();
  npc.ClearTarget();
  return Success;
}

NPC_TASK(SetLookDirectionTowardsChaseTarget, ACTION("전투")) {
  const auto target = npc.ChaseTarget();
  if (!target) return Failure;
  // A dead NPC is not turned, yet the task succeeds.
  if (npc.IsAlive()) SetLookDirectionToTarget(npc, *target);
  return Success;
}
NPC_TASK(SetLookDirectionTowardsTarget, ACTION("전투"), .Arguments = {{kInt, "HandleOfTarget"}}) {
  const auto target = args.size() == 1 ? FindObject(npc, args[0].GetInt()) : nullptr;
  if (!target) return Failure;
  SetLookDirectionToTarget(npc, *target);
  return Success;
}
NPC_TASK(TryToChaseTowardsTarget, ACTION("전투")) {
  const auto target = npc.ChaseTarget();
  if (!target || !npc.ChosenSkillClassId() || !npc.FindSkill(npc.ChosenSkillClassId())) return Failure;
  npc.SetTarget(target->Handle());
  return Success;
}

// Fights.

NPC_TASK(ChaseAttack, ACTION("전투"), .Arguments = {{kInt, "lhs"}}) {
  // Later passes look only at the NPC's action. Once it neither moves nor attacks, the task
  // succeeds, whether or not the target has died.
  if (resuming) {
    if (npc.CurrentAction() == ACTIONFSMSTATE::MOVE || npc.CurrentAction() == ACTIONFSMSTATE::ATTACK) return Running;
    npc.ClearTarget();
    return Success;
  }
  const auto target = FindObject(npc, args[0].GetInt());
  if (!target || !target->IsAlive()) return Failure;
  npc.SetTarget(target->Handle(), MaxTargetRange(npc));
  return Running;
}

NPC_TASK(Kill, ACTION("전투"), .Arguments = {{kInt, "Target Handle"}}) {
  // An abort takes back the 1 that the first pass added to the pressure; without this, the target
  // would go on counting a chaser that has left.
  if (ctx.Abort) {
    if (const auto target = FindObject(npc, args[0].GetInt())) {
      AddPressure(*target, -1);
      npc.ClearTarget();
    } else {
      Logger::Log::Debug(kLogger, "Kill task aborted. Target was not found by handle {0}", args[0].Content());
    }
    return Failure;
  }
  // The first pass takes the target from the argument, later ones from the NPC's chase target.
  const auto target = resuming ? npc.ChaseTarget() : FindObject(npc, args[0].GetInt());
  if (!target || (!resuming && !target->IsAlive())) return Failure;
  // Only a resumed pass gets here with a dead target, so the 1 taken off was added before.
  if (!target->IsAlive()) {
    AddPressure(*target, -1);
    return Success;
  }
  if (!resuming) AddPressure(*target, 1);
  // The order is given at the start and again whenever the NPC falls idle, but not during a move
  // or an attack that is under way.
  if (!resuming || npc.CurrentAction() == ACTIONFSMSTATE::IDLE) npc.SetTarget(target->Handle(), MaxTargetRange(npc));
  return Running;
}

NPC_TASK(TryAttack, .Display = {.Category = "전투", .Color = "#aaffaa"}, .Arguments = {{kInt, "Target Handle"}}) {
  const auto target = FindObject(npc, args[0].GetInt());
  if (ctx.Abort) {
    if (target) {
      npc.ClearTarget();
    } else {
      Logger::Log::Warn(kLogger, "TryAttack task aborted. Target was not found by handle {0}", args[0].Content());
    }
    return Failure;
  }
  // Waits for the attack to end and does not look at the target again.
  if (resuming) return npc.IsCurrentAttackHolding() ? Running : Success;
  // An exception from the attack ends as a logged Failure, so it does not leave the task.
  try {
    return target && target->IsAlive() && npc.TryAttackTarget(target->Handle()) ? Running : Failure;
  } catch (const std::exception& error) {
    Logger::Log::Error(kLogger, "{0} - Exception Occured in {1}. StackTrace: {2}", "TryAttack", "TryAttackTarget", error.what());
    return Failure;
  }
}

// Fights against the same enemy as the peer.
NPC_TASK(Crossfire, ACTION("Reboot"), .Arguments = {{kInt, "HandleOfPeer"}}) {
  constexpr double kRadius = 10;
  // An NPC on the move cannot start this task, but a resumed pass may find it moving, since the
  // fight itself can move it.
  if (args.empty() || !npc.CurrentMap() || !npc.AICombat() || (!resuming && npc.IsInMove())) return Failure;
  const auto peer = FindChar(npc, args[0].GetInt());
  if (!peer) return Failure;
  // Checked in each pass: the peer may turn on the NPC itself.
  const auto enemy = ChaseTargetChar(*peer);
  // With no fitting enemy left, a resumed pass counts as a finished fight and succeeds, while a
  // first pass fails.
  if (!enemy || !enemy->IsAlive() || enemy->Handle() == npc.Handle() || enemy->Handle() == peer->Handle() || !IsEnemy(npc, *enemy))
    return When(resuming);
  // Set in each pass, so the NPC follows when the peer turns to another enemy.
  npc.ChaseTarget(enemy);
  return npc.AICombat()->FightWithChaseTargetUntilDead(ctx.DeltaTime, peer->Position().X, peer->Position().Y, kRadius);
}

NPC_TASK(KillChaseTarget, ACTION("Reboot")) {
  if (!npc.CurrentMap() || !npc.AICombat()) return Failure;
  const auto target = ChaseTargetChar(npc);
  if (!target || !target->IsAlive()) return When(resuming);
  // The fight is held around the employer's present position, so it cannot go on without one.
  const auto employer = FindObject(npc, npc.GetIntOrDefault("HandleOfEmployer"));
  if (!employer) return Failure;
  return npc.AICombat()->FightWithChaseTargetUntilDead(ctx.DeltaTime, employer->Position().X, employer->Position().Y,
                                                       npc.GetIntOrDefault("SummonerChaseRangeWhenCombat", 10));
}

NPC_TASK(KillChaseTargetAroundGenPos, ACTION("Reboot")) {
  if (args.empty() || !npc.CurrentMap() || !npc.AICombat()) return Failure;
  const auto target = npc.ChaseTarget();
  // Tests whether the target can be targeted, not whether it is alive.
  if (!target || !target->IsAbleToTargeting()) return When(resuming);
  static const Sym x{"GenPos3dX"}, z{"GenPos3dZ"};
  // Without a stored position the task fails, rather than fighting around a default one.
  if (!npc.ContainsKey(x) || !npc.ContainsKey(z)) return Failure;
  return npc.AICombat()->FightWithChaseTargetAroundPos(ctx.DeltaTime, npc.Get(x), npc.Get(z), args[0].Get());
}

// Flight.

NPC_TASK(SetFleePoint, ACTION("전투")) {
  const double range = npc.GetOrDefault("FleeRange");
  const auto target = npc.ChaseTarget();
  const auto map = npc.CurrentMap();
  if (std::abs(range) < DBL_MIN || !target || !map) return Failure;
  // The range is measured from the target, along the line to the NPC: with the target at (0, 0),
  // the NPC at (3, 4) and a range of 10, the point is (6, 8).
  Vec2 point = target->Position() + (npc.Position() - target->Position()).Normalize() * range;
  // A point that cannot be walked on is moved to a near navigation point. If there is none, the
  // task fails and the flee point stored before stays.
  if (!map->IsWalkableAt(point)) {
    NavigationPoint near;
    if (!map->CalcNearNavPoint({point, 0}, near)) return Failure;
    point = near.Point2D();
  }
  npc.Set(kFleePointX, point.X);
  npc.Set(kFleePointY, point.Y);
  return Success;
}

NPC_TASK(IsNearbyFleePoint, CONDITION("전투")) {
  NavigationPoint near;
  if (!npc.CurrentMap() ||
      !npc.CurrentMap()->CalcNearNavPoint({Vec2(npc.GetOrDefault(kFleePointX), npc.GetOrDefault(kFleePointY)), 0}, near))
    return Failure;
  // Both sides are squared, so the NPC must be within about 1.41 of the point: an offset of (1, 1)
  // passes, one of (1.5, 0) does not.
  return When(npc.Position().SqrDistanceTo(near.Point2D()) <= 2);
}

}  // namespace BehaviorLib::BehaviorLibrary
