// Automatic play: the next target to fight or to go to, and the skill for it.
#include <cmath>

#include "client/Control/Acting.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjects.h"
#include "client/World/SkillObjectManager.h"
#include "data/IES/IESObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "navigation/PathFinder/NavInfo.h"

namespace BehaviorLib {

using ClientLib::Client;
using ClientLib::SkillInstance;
using PathFinder::NavigationPoint;
using Util::Vec2;
using Target = Ptr<FieldObject>;
using StepType = ClientLib::Shared::AutoProgressData::AutoProgressType;
namespace MATH = Util::MATH;

namespace {

const Sym kLastEscortMove{"CheckCoolTime"}, kSafeUntil{"WaitSkillAreaUntil"}, kSafePlace{"AvoidPosVec2"}, kNextSearch{"AutoAvoidCoolTime"};

bool IsAlive(Target fo) { return fo && fo->IsAlive(); }
// For the next choice.
void ForgetDeadTarget(Client& client) {
  if (!IsAlive(client.Targets->Main())) client.Targets->Choose(0);
}
ReturnCode Act(Client& client, Target target, Ptr<SkillInstance> skill, double deltaTime) {
  return client.Acting->ActOn(target ? target->Handle : 0, skill ? skill->ClassId() : 0, deltaTime);
}

// Fights around a place.

Target ChooseEnemy(const Client& client) {
  constexpr double kArea = 15;
  const ClientLib::AutoCombatSetting& settings = *client.PlayerAutoCombatSetting;
  if (const auto fo = client.Targets->Main(); IsAlive(fo)) return fo;
  // Poison still bites when whoever gave it is out of reach.
  if (const auto fo = MostThreatenTarget(client); fo && fo->Position().SqrDistanceTo(client.Player->Position()) < kArea * kArea) return fo;
  if (const auto fo = NearestFieldItem(client)) return fo;
  if (const auto fo = settings.WeightOnHostileNpc ? NearestCommonEliteHostileNpc(client) : nullptr) return fo;
  if (const auto fo = settings.WeightOnQuestNpc ? NearestQuestNpc(client) : nullptr) return fo;
  const auto fo = GetTargetByAutoTargeting(client);
  return fo && fo->Position().SqrDistanceTo(client.AutoPlay->Center()) < kArea * kArea ? fo : nullptr;
}

// Choosing anew in each frame is only worth it for a player who stands.
Util::Clock walkingClock{1};

}  // namespace

CLIENT_TASK(FieldObject, WhenAutoCombatMode) {
  Client& client = owner.Client();
  if (ctx.Abort || !owner.IsAlive() || !client.AutoPlay->IsFighting()) return Failure;
  Target target = ChooseEnemy(client);
  const auto skill = FindAvailableSkillBySkillSet(client);
  if (skill && owner.IsInMoveFSM() && skill->ActiveType != GameCommon::CasterState::Walkshot && !walkingClock.Update(ctx.DeltaTime))
    return Failure;
  walkingClock.Reset();
  if (!target && skill) target = GetAliveFieldObjByRelation(client, owner.Position(), skill->SkillTargetRelation, 10);
  if (!target && !owner.IsInMove() && owner.Position().SqrDistanceTo(client.AutoPlay->Center()) > 1) {
    client.Movement->GoTo({client.AutoPlay->Center(), 0}, true);
    return Failure;
  }
  const ReturnCode result = Act(client, target, skill, ctx.DeltaTime);
  if (result == Success) ForgetDeadTarget(client);
  return result != Failure || (owner.IsAlive() && client.AutoPlay->IsFighting()) ? Running : Failure;
}

// Follows a quest.

namespace {

// False until that time has passed since it was last true.
bool IsTimeFor(const BehaviorContext& ctx, bool resuming, Sym key, double seconds, double now) {
  const auto table = ctx.Table();
  if (resuming && table->ContainsKey(key) && now <= table->GetOrDefault(key) + seconds) return false;
  table->Set(key, now);
  return true;
}

// The attacker of the escorted NPC, or of the player.
Target ThreatTo(const Client& client, const FieldObject& escorted) {
  double damage;
  int32_t attacker;
  if (escorted.IsBeingAttacked(3, damage, attacker))
    if (const auto fo = client.GetFieldObject(attacker); IsAlive(fo)) return fo;
  if (const auto fo = GetFieldObjectHavingAggro(client, escorted.Handle); IsAlive(fo)) return fo;
  return MostThreatenTarget(client);
}

// Keeps the player in front of the escorted NPC.
void StayNear(Client& client, const FieldObject& player, const FieldObject& escorted, const BehaviorContext& ctx, bool resuming) {
  const double radius = MATH::Clamp(EscortRange(client) - 0.5, 0, 10) - player.Radius();
  const bool isTime = IsTimeFor(ctx, resuming, kLastEscortMove, 2.5, client.Clock->Now());
  if (!isTime && MATH::IsInRadialRange(player.Position(), escorted.Position(), radius)) return;
  const auto step = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (player.IsInMove() || (step && step->MovingToCurrentPoint())) return;
  for (int tries = 0; tries < 10; ++tries) {
    NavigationPoint place;
    if (!client.NavInfo->FindRandomPointAroundCircle({escorted.Position(), 0}, radius, place)) continue;
    if (!(std::fabs(MATH::AngleWithTwoDirection(place.Point2D() - escorted.Position(), escorted.LookDir())) < 45)) continue;
    client.Movement->GoTo(place, true);
    return;
  }
}

void WalkOn(Client& client, const FieldObject& player, ClientLib::AutoProgressStatus& step) {
  client.Targets->Choose(0);
  step.UpdateCurrentPoint();
  const bool isToGo = step.IsCurrentPointValid() && !step.ArrivedAtCurrentPoint() && !step.MovingToCurrentPoint();
  if (!step.CurrentPoint || (!isToGo && player.IsInMove())) return;
  const NavigationPoint point = step.CurrentPoint->second;
  client.Movement->GoTo(point, true);
  if (const Ref<ClientLib::FieldMap> map = client.CurrentFieldMap) map->PathFinderAction(point.Point2D());
}

// On the way to the step's next place, whose warp may lead to the next zone.
Target FindOnTheWay(Client& client, const FieldObject& player, ClientLib::AutoProgressStatus& step) {
  if (!step.IsDone && step.NeedToCrossZone(client.ZoneId())) {
    if (const auto warp = step.GetNearestLinkedWarp())
      return *warp && MATH::IsInRadialRange(player.Position(), (*warp)->Position(), player.Radius() + (*warp)->Radius()) ? *warp : nullptr;
  }
  if (step.MovingToCurrentPoint()) return nullptr;
  if (const auto item = NearestFieldItem(client)) return item;
  return client.PlayerAutoCombatSetting->WeightOnHostileNpc ? NearestCommonEliteHostileNpc(client) : nullptr;
}

ReturnCode EndWhenDone(Client& client) {
  const auto step = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (!step || !step->IsDone || NeedToContinueAuto(client)) return Running;
  client.Targets->Choose(0);
  client.AutoPlay->Stop();
  return Success;
}

}  // namespace

CLIENT_TASK(FieldObject, WhenAutoProgressMode) {
  Client& client = owner.Client();
  const Ref<ClientLib::AutoProgressStatus> step = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (ctx.Abort || !owner.IsAlive() || !step || !client.AutoPlay->IsFollowing()) return Failure;
  Target target;
  if (const auto escorted = EscortNpc(client); IsAlive(escorted)) {
    target = ThreatTo(client, *escorted);
    if (!target) {
      StayNear(client, owner, *escorted, ctx, resuming);
      return Running;
    }
  } else {
    target = step->ProgressData->GetNearestProgressTarget(client);
    if (!target && !(step->ProgressData->ProgressType == StepType::CollectStack && owner.IsInMove())) {
      WalkOn(client, owner, *step);
      target = FindOnTheWay(client, owner, *step);
    }
  }
  if (!target) return EndWhenDone(client);
  const ReturnCode result = Act(client, target, FindAvailableSkillBySkillSet(client), ctx.DeltaTime);
  if (result == Success) {
    ForgetDeadTarget(client);
    return EndWhenDone(client);
  }
  return result != Failure || (owner.IsAlive() && client.AutoPlay->IsFollowing()) ? Running : Failure;
}

// Steps out of the areas that the target is about to hit, and stays out of them until it has.
CLIENT_TASK(FieldObject, AvoidSkillArea) {
  constexpr double kPause = 10;  // seconds
  Client& client = owner.Client();
  const auto table = ctx.Table();
  if (ctx.Abort || !owner.IsAlive()) return Failure;
  if (table->GetOrDefault(kSafeUntil) > client.Clock->Now()) {
    const Vec2 safe = IES::GetVec2(*table, kSafePlace);
    if (owner.Position().SqrDistanceTo(safe) > 0.25) client.Movement->GoTo({safe, 0}, true);
    return Success;
  }
  const auto enemy = client.Targets->Main();
  if (!enemy || table->GetOrDefault(kNextSearch) > client.Clock->Now()) return Failure;

  const Vec2 look = enemy->LookDir();
  NavigationPoint place(owner.Position(), 0);
  double hitTime = 0;
  for (int i = 0; i < 10; ++i) {
    const auto area = client.SkillObjectManager->IsTargetOnTheSkillArea(enemy->Handle, look, place.Point2D(), owner.Radius());
    if (!area) {
      if (place.Point2D() == owner.Position()) return Failure;
      table->Set(kSafeUntil, hitTime);
      table->Set(kSafePlace, place.Point2D());
      table->Set(kNextSearch, client.Clock->Now() + kPause);
      return Success;
    }
    hitTime = area->TotalHitTime();
    const Vec2 center = area->AreaPos + look * area->AreaOffset;
    if (!client.NavInfo->FindRandomPointAroundCircle({center, 0}, area->AreaMax + MATH::Clamp(i, 2, 5), place) &&
        !client.NavInfo->CalcNearNavPoint({owner.Position(), 0}, place))
      Logger::Log::Warn("BT - AvoidSkillArea", "Set 'safety position = player position'");
  }
  Logger::Log::Warn("BT - AvoidSkillArea", "Can't find safety position");
  table->Set(kNextSearch, client.Clock->Now() + kPause);
  return Failure;
}

// While the player holds the button of a skill whose target is out of reach.
CLIENT_TASK(FieldObject, DuringSkillChase) {
  Client& client = owner.Client();
  if (ctx.Abort || !owner.IsAlive()) return Failure;
  const int32_t skill = client.Targets->ChaseSkillId();
  if (!IsAlive(client.Targets->Chased()) || skill == 0) {
    client.Targets->EndChase();
    return When(resuming);
  }
  if (client.SkillRequests->IsHeld(skill)) return client.Acting->ActOn(client.Targets->ChasedHandle(), skill, ctx.DeltaTime);
  client.Targets->EndChase();
  return Success;
}

CLIENT_TASK(FieldObject, DoInteractionWithTouchedFo) {
  Client& client = owner.Client();
  if (ctx.Abort || !owner.IsAlive() || !client.Targets->Touched()) return Failure;
  const auto& reserved = client.SkillManager->ReservedSkill;
  const int32_t skill = reserved ? reserved->ClassId() : client.SkillManager->GetNormalAttackId();
  const ReturnCode result = client.Acting->ActOn(client.Targets->TouchedHandle(), skill, ctx.DeltaTime);
  if (result != Success) return result;
  client.Targets->Touch(0);
  ForgetDeadTarget(client);
  return Success;
}

}  // namespace BehaviorLib
