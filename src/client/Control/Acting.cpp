/*
 * Carries out what the player does to a target, in small steps that are repeated from frame to
 * frame. ActOn sorts the target by relation and kind and hands it to Fight, Collect or Visit,
 * which return Running until the matter is settled; the latter two share WalkUpTo for the way
 * there. The action button takes another path: PressButton picks an object and calls Kill, which
 * either uses the skill or starts a walk and remembers it, so that OnArrived can call Kill again.
 * Both paths steer the same Targets, Movement and virtual input, and Update watches over a charge
 * that Kill has left held.
 */
#include "client/Control/Acting.h"

#include "client/Control/AutoMode.h"
#include "client/Control/Destination.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjects.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "rules/GameCommon/CombatNames.h"

namespace ClientLib {

using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::ChannelingData;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using Util::Vec2;
using enum BehaviorTree::ReturnCode;
using InputMode = VirtualInput::InputMode;
using StepType = Shared::AutoProgressData::AutoProgressType;
namespace MATH = Util::MATH;

// Walking up to something.

namespace {

void LookAt(FieldObject& player, const FieldObject& target) { player.LookDir(target.Position() - player.Position()); }

// Whether the object ends the quest's step, or leads to the zone of the next one.
bool EndsStep(Client& client, const Shared::AutoProgressData& step, const FieldObject& touched) {
  // Compared by class name, so another object of the same class ends the step as well. A step of
  // the type ActiveNpc isn't ended by touching its target.
  if (const auto target = step.GetNearestProgressTarget(client); target && target->ClassName() == touched.ClassName())
    return step.ProgressType != StepType::ActiveNpc;
  // Otherwise only a warp can end the step, and only if the step is to enter a zone that it names.
  if (step.ProgressType != StepType::EnterZone || !step.TargetZoneId || touched.IdSpace() != "StaticNpc" ||
      touched.Category().view().find("Warp") == std::string_view::npos)
    return false;
  // The step knows the zone by id and the warp by class name, so the row of the zone links the
  // two.
  const auto zone = GetClass("Zone", *step.TargetZoneId);
  return zone && touched.GetStringOrDefault("DestZone") == zone->ClassName();
}

}  // namespace

// Makes it the main target. True once the player is there and stands; until then a new way is looked for now and then.
template <class Place>
bool Acting::WalkUpTo(FieldObject& target, bool isThere, double deltaTime, Place placeToStand) {
  // The player stops only if the choice took effect. An object that can't be the main target
  // differs from it in every step, and stopping each time would break off the walk that was just
  // begun.
  if (client_.Targets->MainHandle() != target.Handle) {
    client_.Targets->Choose(target.Handle);
    // Objects that can't be targets are walked up to all the same.
    if (client_.Targets->MainHandle() == target.Handle) client_.Movement->Stop();
  }
  const bool isTick = walkClock_.Update(deltaTime);
  // Stops only if something still moves the player, so standing at the target doesn't give a new
  // stop in every step.
  if (isThere) {
    walkClock_.Reset();
    if (client_.Movement->Destination() || client_.Movement->Stick() != Vec2::zero) client_.Movement->Stop();
  } else if (isTick && !client_.Player->IsInMove()) {
    walkClock_.Reset();
    // Without a place, or during an attack, no walk begins now; a later tick tries again.
    const std::optional<NavigationPoint> place = placeToStand();
    if (place && !client_.Player->IsInAttack()) client_.Movement->GoTo(*place, true);
  }
  return isThere;
}

// Also called from outside once the player has arrived, so it doesn't check the distance itself.
// The target is let go after the request is sent, and auto play stops if this touch ended the
// quest's step.
void Acting::Trigger(FieldObject& target) {
  if (const Ref<FieldMap> map = client_.CurrentFieldMap) map->TouchObject(target);
  LookAt(*client_.Player, target);
  ReqZoneFieldObjectTrigger(client_, target.Handle);
  client_.Targets->Choose(0);
  const auto status = client_.AutoProgressManager->CurrentAutoProgressStatus();
  if (status && EndsStep(client_, *status->ProgressData, target)) client_.AutoPlay->Stop();
}

ReturnCode Acting::Visit(FieldObject& target, double deltaTime) {
  // A target that is gone can't be visited, hence Failure; for Collect the same state means that
  // the work is done.
  if (!target.IsAlive()) {
    client_.Targets->Choose(0);
    walkClock_.Reset();
    return Failure;
  }
  const bool isThere = WalkUpTo(target, Arrived(client_, target), deltaTime, [&] { return CalcArrivePos(client_, target); });
  // While a task such as a dialogue is in progress, the visit waits, so that the object isn't
  // triggered a second time behind it.
  if (!isThere || client_.TaskManager->IsFirstProcess()) return Running;
  // The check is optional. If it refuses, nothing is triggered, yet the visit still counts as a
  // success, since the player did arrive.
  const auto& mayTrigger = client_.Targets->OnCheckTriggerTarget;
  if (!mayTrigger || mayTrigger(target)) Trigger(target);
  return Success;
}

ReturnCode Acting::Collect(FieldObject& target, double deltaTime) {
  // The first skill whose CollectCategory equals the category of the object is used, and its range
  // sets how near the player must come.
  const auto skill = [&]() -> Ref<SkillInstance> {
    for (const auto& each : client_.SkillManager->SkillInven)
      if (each->GetStringOrDefault("CollectCategory") == target.Category()) return each;
    return nullptr;
  }();
  if (!skill) {
    Error("InnerDoActionWithTarget", "Collecting Skill Not Found");
    return Failure;
  }
  if (!target.IsAlive()) {
    client_.Targets->Choose(0);
    walkClock_.Reset();
    return Success;
  }
  FieldObject& player = *client_.Player;
  const double reach = CollectArriveRange(skill->MaxTargetRange());
  const bool isThere = MATH::IsInRadialRange(player.Position(), target.Position(), reach);
  // Within reach, the skill is asked for in each step, and the result stays Running until the
  // object is no longer alive.
  if (WalkUpTo(target, isThere, deltaTime, [&] { return PlaceAround(client_, target, reach); })) {
    LookAt(player, target);
    client_.SkillManager->UseSkillByClassID(skill->ClassId());
  }
  return Running;
}

// Fighting.

namespace {

// How the player fights with a skill.
enum class Style {
  Single,    // one use after the other
  Repeat,    // a channelled skill that goes on by itself
  Aimed,     // a channelled skill that is aimed again and again
  Strolling  // on the move
};

// The order of the tests decides. Walkshot comes before the test for channelling data because such
// a skill strolls even without any. Aiming comes before repeating, so a channelled skill that is
// both is Aimed, and its aim is renewed.
Style StyleOf(const SkillInstance& skill) {
  if (skill.ActiveType == CasterState::Walkshot) return Style::Strolling;
  if (!skill.ChannelingData) return Style::Single;
  if (skill.ChannelingData->ChannelingType == ChannelingData::EChannelingType::moving) return Style::Strolling;
  if (GameCommon::IsAimedOn(skill.ActiveCondition)) return Style::Aimed;
  return skill.ChannelingData->ChannelingActiveType == ChannelingData::EChannelingActiveType::repeat ? Style::Repeat : Style::Single;
}

// Where a fight on the move turns to.
Ptr<FieldObject> NextInCrowd(const Client& client) {
  for (const auto fo : GetAliveFieldObjsByRelation(client, client.Player->Position(), "Enemy", 10))
    if (!fo->IsAttached()) return fo;
  return nullptr;
}

}  // namespace

// One step of a fight: settle the target, then walk if the place is wrong, or else attack. Running
// means that the fight goes on; Success means that no living target is left.
ReturnCode Acting::Fight(Ptr<FieldObject> target, SkillInstance& skill, double deltaTime) {
  FieldObject& player = *client_.Player;
  const Style style = StyleOf(skill);
  const bool isPlayerInput = IsPlayerInputMode(client_);
  const bool isAimedByHand = isPlayerInput && GameCommon::IsAimedAtGround(skill.ActiveCondition);
  // A skill aimed at the ground is left to the player in the mode of player input. A Single skill
  // has to finish before it is used again, while the other styles go on during the attack.
  if (isAimedByHand || (style == Style::Single && player.IsInAttack())) return Failure;

  // A channelled skill on the move ignores the given target and takes the next enemy in the crowd,
  // which may be none. A Walkshot without channelling data keeps the given one.
  if (style == Style::Strolling && skill.ChannelingData) target = NextInCrowd(client_);
  if (!target || !target->IsAlive()) {
    client_.Targets->Choose(0);
    fightClock_.Reset();
    // The channelled styles that aren't on the move get their button released here, so that the
    // skill doesn't go on without a target.
    if (style == Style::Repeat || style == Style::Aimed)
      client_.VirtualPlayerInput->SetButtonPressed(skill.ButtonType, false, InputMode::AIMode);
    return Success;
  }
  const Vec2 position = player.Position(), targetPos = target->Position();
  if (target->Handle != client_.Targets->MainHandle()) {
    fightClock_.Reset();
    client_.Targets->Choose(target);
  } else if (targetPos.SqrDistanceTo(client_.Targets->Center()) > Targets::kArea * Targets::kArea) {
    client_.Targets->Center(position);
  }
  double sinceLastTick;
  const bool isTick = fightClock_.Update(deltaTime, sinceLastTick);
  // With player input, the target is chosen but the player is neither moved nor made to attack
  // unless a chase was begun for a skill.
  if (isPlayerInput && !client_.Targets->ChaseSkillId()) return Running;

  const double radius = target->Radius();
  if (style == Style::Strolling) {
    // The radius of the target is added because the range is measured to its centre: with a range
    // of 8 and a radius of 1, the skill is used up to 9.
    if (MATH::IsInRadialRange(position, targetPos, skill.AutoUseTargetRange.max + radius)) {
      BindBtnAndUseSkill(client_, player, skill, false);
      // If the attack hasn't begun, the player stands still and waits for it. Once it runs, the
      // step goes on to the walking below.
      if (!player.IsInAttack()) {
        player.PredictMoveDestStop();
        return Running;
      }
    }
  } else if (style != Style::Aimed && isTick && !player.IsAbleToMove_ToUseSkill()) {
    return Running;
  }
  const auto place = CalcProperPos(client_, position, targetPos, radius, skill);
  // The range is shown only for a walk that was accepted, and under its handle. If no place was
  // found, the attack is still considered.
  if (place && NeedToMove(position, targetPos, radius, skill.AutoUseTargetRange)) {
    const DestRequest request(*place, false);
    if (client_.Movement->GoTo(request)) client_.SkillRequests->ShowRange(request.ReqHandle, skill.ClassId());
    // Strolling is left out because its skill was already used above.
    fightClock_.Reset();
  } else if (style != Style::Strolling && NeedToAttack(position, targetPos, radius, skill.AutoUseTargetRange)) {
    BindBtnAndUseSkill(client_, player, skill, style == Style::Aimed);
  }
  return Running;
}

ReturnCode Acting::ActOn(int32_t targetHandle, int32_t skillClassId, double deltaTime) {
  const Ref<FieldObject> player = client_.Player, target = client_.GetFieldObject(targetHandle);
  if (!player || !player->IsAlive() || !target) return Failure;
  // Whoever isn't an enemy is never fought. The player itself needs nothing, and other players and
  // fellows are merely chosen, though not during auto play, which keeps its own target.
  if (!player->IsEffectiveByRelation(*target, "Enemy")) {
    if (target == player) return Success;
    if (target->IdSpace() == "PC" || (target->IdSpace() == "Npc" && target->GetStringOrDefault("NpcType") == "Fellow")) {
      if (!client_.AutoPlay->IsOn()) client_.Targets->Choose(targetHandle);
      return Success;
    }
    return target->IdSpace() == "CollectingResource" ? Collect(*target, deltaTime) : Visit(*target, deltaTime);
  }
  client_.AutoPlay->NoteFight();
  // Each step finds the skill anew. Preferring the one in use keeps the style of a running attack,
  // even if the caller has meanwhile passed another id.
  const Ref<SkillInstance> skill =
      client_.SkillManager->FindSkillByClassID(player->CurrentAttackInstance ? player->CurrentAttackInstance->ClassId() : skillClassId);
  return skill ? Fight(target, *skill, deltaTime) : Failure;
}

// The action button.

namespace {

// False if nothing is shown.
bool CheckDialogWindow(Client& client) {
  if (!client.TaskManager->IsFirstProcess()) return false;
  const Ref<ITaskData> task = client.TaskManager->First();
  // A task that isn't a dialogue is left as a movie. A dialogue with choices is answered with the
  // first one, and one without is cancelled.
  if (task->type != TaskType::Dialog) {
    client.TaskManager->ExitMovie(task->handle, task->name);
  } else if (const auto row = GetClass("DIALOG", task->name); row && row->ContainsKey("SelectDialog1")) {
    ReqZoneDialogChoice(client, "1", task->handle);
  } else {
    ReqZoneDialogCancel(client, task->handle);
  }
  return true;
}

// The first find wins, so the order is the priority: threats and whatever has its aggro on the
// player, then friends close by, then enemies, then friends farther off. With no threat or aggro,
// a friend at 2 goes before an enemy, but at 5 only if there is no enemy.
Ptr<FieldObject> ObjectToActOn(const Client& client) {
  const FieldObject& player = *client.Player;
  const auto friendWithin = [&](double range) {
    return GetNearestNotHostileFieldObj(client, player.Handle, player.Position(), player.Faction(), range);
  };
  if (const auto fo = MostThreatenTarget(client)) return fo;
  if (const auto fo = GetFieldObjectHavingAggro(client, player.Handle); fo && fo->IsAlive()) return fo;
  if (const auto fo = friendWithin(3)) return fo;
  if (const auto fo = NearestCommonEliteHostileNpc(client)) return fo;
  if (const auto fo = NearestHostileFo(client)) return fo;
  return friendWithin(7);
}

}  // namespace

void Acting::PressButton() {
  // A press that closes something shown is used up by it and doesn't act on an object as well.
  if (!client_.Player || CheckDialogWindow(client_)) return;
  const auto target = ObjectToActOn(client_);
  if (!target) return;
  LookAt(*client_.Player, *target);
  ReqZoneCharacterLookDir(client_, LookDir(client_));
  if (!client_.Player->IsEffectiveByRelation(*target, "Enemy")) {
    ClickOnTarget(client_, target);
    return;
  }
  client_.Targets->Choose(target);
  // Without an available skill, the enemy stays chosen and nothing more happens.
  if (const auto skill = FindAvailableSkillBySkillSet(client_)) Kill(target->Handle, skill->ClassId());
}

// Runs once on the press and again after a walk, so everything is looked up by handle and id anew:
// the target or the player may have died on the way.
void Acting::Kill(int32_t targetHandle, int32_t skillClassId) {
  const auto target = client_.GetFieldObject(targetHandle);
  const Ref<SkillInstance> skill = client_.SkillManager->FindSkillByClassID(skillClassId);
  if (!target || !target->IsAlive() || !skill || !client_.Player || !client_.Player->IsAlive()) return;
  const FieldObject& player = *client_.Player;
  const auto relation = GetClass("RelationGroup", skill->SkillTargetRelation);
  if (!relation) {
    Error("KillTargetByActionBtn", "Invalid Data - Skill:{0}, SkillRelation:{1}", skill->ClassName(), skill->SkillTargetRelation);
    return;
  }
  // Skills that may be used on oneself need no approach. For the others the range starts at 0.
  if (!relation->GetBoolOrDefault("Self") &&
      NeedToMove(player.Position(), target->Position(), target->Radius(), {0, skill->MaxTargetRange()})) {
    const auto place = CalcProperPos(client_, player.Position(), target->Position(), target->Radius(), *skill);
    if (!place) return;
    const DestRequest request(*place, false);
    if (!client_.Movement->GoTo(request)) return;
    // Remembered only after the walk was accepted. A later walk replaces it, so the arrival of an
    // older one does nothing.
    onArrival_ = {request.ReqHandle, targetHandle, skillClassId};
    client_.SkillRequests->ShowRange(request.ReqHandle, skillClassId);
    return;
  }
  const auto slot = client_.SkillManager->FindSkillSlotActivateInfo(skillClassId);
  // The skill is used through its button, so it needs a slot with a key, and a running attack
  // isn't interrupted.
  if (player.CurrentAttackInstance || !slot || slot->KeyBinding == ButtonType::None) return;
  // Update must know this button, or it would take the held charge for another action and cancel
  // it.
  client_.SkillRequests->LastButton(slot->KeyBinding);
  client_.VirtualPlayerInput->SetButtonPressed(slot->KeyBinding, true, InputMode::AIMode);
  // A charge skill stays pressed until CancelCharge lets go. For other skills, press and release
  // follow at once and make a single use.
  isCharging_ = GetChargeSkillBindingButton(client_, skill) != ButtonType::None;
  if (!isCharging_) client_.VirtualPlayerInput->SetButtonPressed(slot->KeyBinding, false, InputMode::AIMode);
}

void Acting::OnArrived(int32_t reqHandle) {
  const OnArrival next = onArrival_;
  // Kill measures the distance again, so if the target has moved away meanwhile, the player is
  // sent after it.
  if (reqHandle == next.reqHandle) Kill(next.targetHandle, next.skillClassId);
}

void Acting::Update(double elapsedTime) {
  constexpr double kPeriod = 0.1;  // seconds
  // Time adds up until the period is reached, and the rest is dropped. Frames of 0.04 give 0.04,
  // 0.08 and 0.12, so the third one checks and counting restarts at 0. Without a player no time is
  // added.
  if (!client_.Player || (sinceUpdate_ += elapsedTime) < kPeriod) return;
  sinceUpdate_ = 0;
  // Moving the stick or pressing another button ends the charge; the button that holds it and Jump
  // don't.
  if (isCharging_ && (client_.Movement->Stick() != Vec2::zero ||
                      client_.VirtualPlayerInput->AnyButtonTriggeredWithout({client_.SkillRequests->LastButton(), ButtonType::Jump})))
    CancelCharge();
}

void Acting::CancelCharge() {
  // With no charge held, there may still be a chase to end, so the call does that instead.
  if (!isCharging_) return client_.Targets->EndChase();
  isCharging_ = false;
  // The button is found from the attack in progress. If the attack is over or isn't a charge,
  // there is none to release.
  const ButtonType button = client_.Player ? GetChargeSkillBindingButton(client_, client_.Player->CurrentAttackInstance) : ButtonType::None;
  if (button != ButtonType::None) client_.VirtualPlayerInput->SetButtonPressed(button, false, InputMode::AIMode);
}

// Whatever has ended, the remembered walk goes too, since its handles mean nothing for what comes
// next.
void Acting::Forget(Ended) {
  walkClock_.Reset();
  fightClock_.Reset();
  onArrival_ = {};
  isCharging_ = false;
  sinceUpdate_ = 0;
}

}  // namespace ClientLib
