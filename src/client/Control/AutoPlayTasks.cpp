// Automatic play: the next target to fight or to go to, and the skill for it.
#include <algorithm>
#include <cmath>
#include <optional>

#include "client/Control/Acting.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjects.h"
#include "client/World/SkillObjectManager.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/ServiceCommon/GameNames.h"

namespace BehaviorLib {

using ClientLib::Client;
using ClientLib::SkillInstance;
using PathFinder::NavigationPoint;
using Util::Vec2;
using Target = Ptr<FieldObject>;
using StepType = ClientLib::Shared::AutoProgressData::AutoProgressType;
namespace MATH = Util::MATH;

namespace {

const Sym kLastEscortMove{"CheckCoolTime"}, kSafeUntil{"WaitSkillAreaUntil"}, kSafePlace{"AvoidPosVec2"}, kNextSearch{"AutoAvoidCoolTime"},
    kIsHunting{"IsHunting"}, kBiter{"Biter"}, kBiterUntil{"BiterUntil"};

bool IsAlive(Target fo) { return fo && fo->IsAlive(); }
// For the next choice.
void ForgetDeadTarget(Client& client) {
  if (!IsAlive(client.Targets->Main())) client.Targets->Choose(0);
}
ReturnCode Act(Client& client, Target target, Ptr<SkillInstance> skill, double deltaTime) {
  return client.Acting->ActOn(target ? target->Handle : 0, skill ? skill->ClassId() : 0, deltaTime);
}

// Who has just hit the player.
Target Attacker(const Client& client) {
  double damage;
  int32_t handle;
  const auto fo = client.Player->IsBeingAttacked(4, damage, handle) ? client.GetFieldObject(handle) : nullptr;
  return IsAlive(fo) && !fo->IsMyPlayer() ? fo : nullptr;
}

// As long as the player listens to somebody, the hero stays where he is and only defends himself, if need be.
bool IsListening(const Client& client) { return client.TaskManager->IsFirstDialogProcess(); }
ReturnCode Wait(Client& client, double deltaTime) {
  const auto threat = client.Player->HasBuff("Listening") ? nullptr : MostThreatenTarget(client);
  if (threat) {
    Act(client, threat, FindAvailableSkillBySkillSet(client), deltaTime);
  } else if (client.Movement->Destination()) {
    client.Movement->Stop();
  }
  return Running;
}

// Fights around a place.

Target ChooseEnemy(const Client& client) {
  constexpr double kArea = 15;
  const ClientLib::AutoCombatSetting& settings = *client.PlayerAutoCombatSetting;
  if (const auto fo = client.Targets->Main(); IsAlive(fo)) return fo;
  if (const auto fo = MostThreatenTarget(client)) return fo;
  if (const auto fo = NearestFieldItem(client)) return fo;
  if (const auto fo = settings.WeightOnHostileNpc ? NearestCommonEliteHostileNpc(client) : nullptr) return fo;
  if (const auto fo = settings.WeightOnQuestNpc ? NearestQuestNpc(client) : nullptr) return fo;
  const auto fo = GetTargetByAutoTargeting(client);
  return fo && fo->Position().SqrDistanceTo(client.AutoPlay->Center()) < kArea * kArea ? fo : nullptr;
}

// Between two fights: back to whom the player sees home, if somebody like that is in sight.
bool ReturnToEscorted(Client& client) {
  constexpr float kSight = 40;
  const auto quest = First(client.Quests->Attached(), [&client](const ClientLib::ProgressChecker& each) {
    return each.GetTriggerType() == StepType::EscortNpc && IsAlive(GetNearestTarget(client, each.Trigger(), kSight));
  });
  using Result = ClientLib::AutoProgressStatus::AutoProgressResult;
  return quest && !MostThreatenTarget(client) &&
         OnClickProgressChecker(client, quest->IdSpace(), quest->ClassId(), true) == Result::Success;
}

// Choosing anew in each frame is only worth it for a player who stands.
Util::Clock walkingClock{1};

// Whether the player has stood in one place for a moment: he has come to where he was sent aside from a quest, or as near as one gets.
bool HasRested(const FieldObject& player, double deltaTime) {
  static Util::Clock resting{2};
  static Util::Vec2 place;
  if (player.Position().SqrDistanceTo(place) > 0.25) {
    place = player.Position();
    resting.Reset();
  }
  return resting.Update(deltaTime);
}

}  // namespace

CLIENT_TASK(FieldObject, WhenAutoCombatMode) {
  Client& client = owner.Client();
  if (ctx.Abort || !owner.IsAlive() || !client.AutoPlay->IsFighting()) return Failure;
  if (IsListening(client)) return Wait(client, ctx.DeltaTime);
  if (const auto main = client.Targets->Main(); main && NeverFalls(*main)) client.Targets->Choose(0);
  if (!IsAlive(client.Targets->Main()) && ReturnToEscorted(client)) return Success;
  if (client.AutoPlay->IsDefending() && !IsAlive(client.Targets->Main()) && !Attacker(client)) {
    client.AutoPlay->Rest();
    return Success;
  }
  Target target = ChooseEnemy(client);
  const auto skill = FindAvailableSkillBySkillSet(client);
  if (skill && owner.IsInMoveFSM() && skill->ActiveType != GameCommon::CasterState::Walkshot && !walkingClock.Update(ctx.DeltaTime))
    return Failure;
  walkingClock.Reset();
  if (!target && skill) {
    const auto near = GetAliveFieldObjsByRelation(client, owner.Position(), skill->SkillTargetRelation, 10);
    const auto found = std::ranges::find_if_not(near, [](Target fo) { return NeverFalls(*fo); });
    if (found != near.end()) target = *found;
  }
  const bool hasFoe = target && owner.IsEffectiveByRelation(*target, "Enemy");  // some skills are for friends
  if (!hasFoe && client.AutoPlay->IsSentAside() && !client.AutoPlay->StaysInZone &&
      client.AutoProgressManager->CurrentAutoProgressStatus() && HasRested(owner, ctx.DeltaTime)) {
    client.AutoPlay->Mode(ClientLib::PlayerAutoMode::AutoProgress);
    return Success;
  }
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

// The attacker of the escorted NPC, or of the player. Who is far from them isn't worth leaving the NPC alone.
Target ThreatTo(const Client& client, const FieldObject& escorted) {
  constexpr double kGuarded = 12;
  const auto isThreat = [&](Target fo) { return IsAlive(fo) && fo->Position().SqrDistanceTo(escorted.Position()) < kGuarded * kGuarded; };
  double damage;
  int32_t attacker;
  if (escorted.IsBeingAttacked(3, damage, attacker))
    if (const auto fo = client.GetFieldObject(attacker); isThreat(fo)) return fo;
  if (const auto fo = GetFieldObjectHavingAggro(client, escorted.Handle); isThreat(fo)) return fo;
  const auto fo = MostThreatenTarget(client);
  return isThreat(fo) ? fo : nullptr;
}

// Keeps the player in front of the escorted NPC, but out of his way.
void StayNear(Client& client, const FieldObject& player, const FieldObject& escorted, const BehaviorContext& ctx, bool resuming) {
  const double radius = MATH::Clamp(EscortRange(client) - 0.5, 0, 10) - player.Radius();
  const bool isTime = IsTimeFor(ctx, resuming, kLastEscortMove, 2.5, client.Clock->Now());
  if (!isTime && MATH::IsInRadialRange(player.Position(), escorted.Position(), radius)) return;
  const auto step = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (player.IsInMove() || (step && step->MovingToCurrentPoint())) return;
  const double room = std::min(1.2, radius / 2);
  std::optional<NavigationPoint> best;
  double aside = -1;  // how far the best place lies from his way
  for (int tries = 0; tries < 300 && aside < room; ++tries) {
    NavigationPoint place;
    if (!client.NavInfo->FindRandomPointAroundCircle({escorted.Position(), 0}, radius, place)) return;
    const Vec2 way = place.Point2D() - escorted.Position();
    if (!(std::fabs(MATH::AngleWithTwoDirection(way, escorted.LookDir())) < 45)) continue;
    if (const double distance = std::fabs(way ^ escorted.LookDir().Normalize()); distance > aside) best = place, aside = distance;
  }
  if (best) client.Movement->GoTo(*best, true);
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
    if (const auto warp = step.GetNearestLinkedWarp()) {
      const bool isThere = *warp && MATH::IsInRadialRange(player.Position(), (*warp)->Position(), player.Radius() + (*warp)->Radius());
      if (!isThere) return nullptr;
      if (!client.AutoPlay->StaysInZone) return *warp;
    }
  }
  if (step.MovingToCurrentPoint()) return nullptr;
  if (const auto threat = MostThreatenTarget(client)) return threat;  // who waits for the next one defends himself
  if (const auto item = NearestFieldItem(client)) return item;
  return client.PlayerAutoCombatSetting->WeightOnHostileNpc ? NearestCommonEliteHostileNpc(client) : nullptr;
}

// The beast that the hunter is striking comes first, also where another one of its kind steps nearer.
Target PreyInHand(const Client& client, Target nearest) {
  constexpr double kRecently = 3;
  const auto prey = client.Targets->Main();
  const bool isStruck = nearest && IsAlive(prey) && prey->ClassName() == nearest->ClassName() &&
                        prey->Context.LastDamageTakenFromPlayer > 0 &&
                        client.Clock->Now() - prey->Context.TimeOfLastDamageTakenFromPlayer < kRecently;
  return isStruck ? prey : nearest;
}

// Who else has bitten the hunter has his turn once the beast at hand is down, before the next one. One alone, and not for ever: the quest
// goes on.
Target BiterInTurn(const Client& client, const FieldObject& player, Target prey, IES::IESObject& memory) {
  constexpr double kNear = 6, kRecently = 4, kLongest = 20;
  const double now = client.Clock->Now();
  const auto isNear = [&](Target fo) { return IsAlive(fo) && fo->Position().SqrDistanceTo(player.Position()) < kNear * kNear; };
  if (const auto biter = client.GetFieldObject(memory.GetIntOrDefault(kBiter)); isNear(biter) && now < memory.GetOrDefault(kBiterUntil))
    return biter;
  memory.Set(kBiter, 0);
  if (!prey || client.IsDungeon() || !player.IsEffectiveByRelation(*prey, "Enemy")) return nullptr;
  if (IsAlive(client.Targets->Main())) {
    memory.Set(kIsHunting, 1);
    return nullptr;
  }
  if (!memory.GetIntOrDefault(kIsHunting)) return nullptr;
  memory.Set(kIsHunting, 0);
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    const bool hasBitten = fo->Context.LastDamageGivenToPlayer > 0 && now - fo->Context.TimeOfLastDamageGivenToPlayer <= kRecently;
    if (!hasBitten || !isNear(fo) || fo->ClassName() == prey->ClassName() || fo->IgnoreTargeting() ||
        ServiceCommon::IESNames::NpcGrade::IsBoss(fo->GetStringOrDefault("MonsterGrade")))
      continue;
    memory.Set(kBiter, handle);
    memory.Set(kBiterUntil, now + kLongest);
    return fo;
  }
  return nullptr;
}

ReturnCode EndWhenDone(Client& client) {
  const auto step = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (!step || !step->IsDone || NeedToContinueAuto(client)) return Running;
  client.Targets->Choose(0);
  client.AutoPlay->EndQuest();
  return Success;
}

}  // namespace

CLIENT_TASK(FieldObject, WhenAutoProgressMode) {
  Client& client = owner.Client();
  const Ref<ClientLib::AutoProgressStatus> step = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (ctx.Abort || !owner.IsAlive() || !step || !client.AutoPlay->IsFollowing()) return Failure;
  if (IsListening(client)) return Wait(client, ctx.DeltaTime);
  Target target;
  if (const auto escorted = EscortNpc(client); IsAlive(escorted)) {
    target = ThreatTo(client, *escorted);
    if (!target) {
      StayNear(client, owner, *escorted, ctx, resuming);
      return Running;
    }
  } else {
    const bool isCollecting = step->ProgressData->ProgressType == StepType::CollectStack;
    if (isCollecting) target = Attacker(client);  // nobody holds still for a comb while he is bitten
    if (!target) {
      target = PreyInHand(client, step->ProgressData->GetNearestProgressTarget(client));
      if (const auto biter = BiterInTurn(client, owner, target, *ctx.Table())) target = biter;
    }
    if (!target && !(isCollecting && owner.IsInMove())) {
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
