#include "client/Control/Acting.h"

#include "client/Control/AutoMode.h"
#include "client/Control/Destination.h"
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

// Makes it the main target. True once the player is there and stands; until then a new way is looked for now and then.
template <class Place>
bool WalkUpTo(Client& client, FieldObject& target, Util::Clock& clock, bool isThere, double deltaTime, Place placeToStand) {
  if (client.CurrentMainTargetHandle != target.Handle) {
    ChangeCurrentMainTarget(client, target.Handle);
    // What can't be a target is walked up to all the same.
    if (client.CurrentMainTargetHandle == target.Handle) RequestStop(client);
  }
  const bool isTick = clock.Update(deltaTime);
  if (isThere) {
    clock.Reset();
    if (client.m_destToRequest || client.InputDir != Vec2::zero) RequestStop(client);
  } else if (isTick && !client.Player->IsInMove()) {
    clock.Reset();
    const std::optional<NavigationPoint> place = placeToStand();
    if (place && !client.Player->IsInAttack()) RequestMoveDest(client, *place, true);
  }
  return isThere;
}

// Whether the object ends the quest's step, or leads to the zone of the next one.
bool EndsStep(Client& client, const Shared::AutoProgressData& step, const FieldObject& touched) {
  if (const auto target = step.GetNearestProgressTarget(client); target && target->ClassName() == touched.ClassName())
    return step.ProgressType != StepType::ActiveNpc;
  if (step.ProgressType != StepType::EnterZone || !step.TargetZoneId || touched.IdSpace() != "StaticNpc" ||
      touched.Category().view().find("Warp") == std::string_view::npos)
    return false;
  const auto zone = GetClass("Zone", *step.TargetZoneId);
  return zone && touched.GetStringOrDefault("DestZone") == zone->ClassName();
}

}  // namespace

void TriggerAfterArrived(Client& client, FieldObject& target) {
  if (const Ref<FieldMap> map = client.CurrentFieldMap) map->TouchObject(target);
  LookAt(*client.Player, target);
  ReqZoneFieldObjectTrigger(client, target.Handle);
  ChangeCurrentMainTarget(client, 0);
  const auto status = client.AutoProgressManager->CurrentAutoProgressStatus();
  if (status && EndsStep(client, *status->ProgressData, target)) StopAutoMode(client);
}

namespace {

ReturnCode ArriveToTarget(Client& client, FieldObject& target, double deltaTime) {
  if (!target.IsAlive()) {
    ChangeCurrentMainTarget(client, 0);
    client.arriveDelayClock.Reset();
    return Failure;
  }
  const bool isThere =
      WalkUpTo(client, target, client.arriveDelayClock, Arrived(client, target), deltaTime, [&] { return CalcArrivePos(client, target); });
  if (!isThere || client.TaskManager->IsFirstProcess()) return Running;
  if (!client.OnCheckTriggerTarget || client.OnCheckTriggerTarget(target)) TriggerAfterArrived(client, target);
  return Success;
}

ReturnCode CollectTarget(Client& client, FieldObject& target, double deltaTime) {
  const auto skill = [&]() -> Ref<SkillInstance> {
    for (const auto& each : client.SkillManager->SkillInven)
      if (each->GetStringOrDefault("CollectCategory") == target.Category()) return each;
    return nullptr;
  }();
  if (!skill) {
    Error("InnerDoActionWithTarget", "Collecting Skill Not Found");
    return Failure;
  }
  if (!target.IsAlive()) {
    ChangeCurrentMainTarget(client, 0);
    client.collectDelayClock.Reset();
    return Success;
  }
  FieldObject& player = *client.Player;
  const double reach = CollectArriveRange(skill->MaxTargetRange());
  const bool isThere = MATH::IsInRadialRange(player.Position(), target.Position(), reach);
  if (WalkUpTo(client, target, client.collectDelayClock, isThere, deltaTime, [&] { return PlaceAround(client, target, reach); })) {
    LookAt(player, target);
    client.SkillManager->UseSkillByClassID(skill->ClassId());
  }
  return Running;
}

// Fighting.

// How the player fights with a skill.
enum class Fight {
  Single,    // one use after the other
  Repeat,    // a channelled skill that goes on by itself
  Aimed,     // a channelled skill that is aimed again and again
  Strolling  // on the move
};

Fight KindOf(const SkillInstance& skill) {
  if (skill.ActiveType == CasterState::Walkshot) return Fight::Strolling;
  if (!skill.ChannelingData) return Fight::Single;
  if (skill.ChannelingData->ChannelingType == ChannelingData::EChannelingType::moving) return Fight::Strolling;
  if (skill.ActiveCondition == "groundwait") return Fight::Aimed;
  return skill.ChannelingData->ChannelingActiveType == ChannelingData::EChannelingActiveType::repeat ? Fight::Repeat : Fight::Single;
}

// Where a fight on the move turns to.
Ptr<FieldObject> NextInCrowd(const Client& client) {
  for (const auto fo : GetAliveFieldObjsByRelation(client, client.Player->Position(), "Enemy", 10))
    if (!fo->IsAttached()) return fo;
  return nullptr;
}

ReturnCode KillTarget(Client& client, Ptr<FieldObject> target, SkillInstance& skill, double deltaTime) {
  FieldObject& player = *client.Player;
  const Fight kind = KindOf(skill);
  const bool isPlayerInput = IsPlayerInputMode(client);
  const bool isAimedByHand = isPlayerInput && (skill.ActiveCondition == "ground" || skill.ActiveCondition == "groundwait");
  if (isAimedByHand || (kind == Fight::Single && player.IsInAttack())) return Failure;

  if (kind == Fight::Strolling && skill.ChannelingData) target = NextInCrowd(client);
  if (!target || !target->IsAlive()) {
    ChangeCurrentMainTarget(client, 0);
    client._moveReqDelayClock.Reset();
    client._chasePos.reset();
    if (kind == Fight::Repeat || kind == Fight::Aimed)
      client.VirtualPlayerInput->SetButtonPressed(skill.ButtonType, false, InputMode::AIMode);
    return Success;
  }
  const Vec2 position = player.Position(), targetPos = target->Position();
  if (target->Handle != client.CurrentMainTargetHandle) {
    client._moveReqDelayClock.Reset();
    client._chasePos.reset();
    ChangeCurrentMainTarget(client, target);
  } else if (targetPos.SqrDistanceTo(client.TargetSelectedCenterPos) > client.AutoBattleAreaRange * client.AutoBattleAreaRange) {
    client.TargetSelectedCenterPos = position;
  }
  double sinceLastTick;
  const bool isTick = client._moveReqDelayClock.Update(deltaTime, sinceLastTick);
  if (isPlayerInput && !client.SkillTargetTracking) return Running;

  const double radius = target->Radius();
  if (kind == Fight::Strolling) {
    if (MATH::IsInRadialRange(position, targetPos, skill.AutoUseTargetRange.max + radius)) {
      BindBtnAndUseSkill(client, player, skill, false);
      if (!player.IsInAttack()) {
        player.PredictMoveDestStop();
        return Running;
      }
    }
  } else if (kind != Fight::Aimed && isTick && !player.IsAbleToMove_ToUseSkill()) {
    return Running;
  }
  client._chasePos = CalcProperPos(client, position, targetPos, radius, skill, client.TargetSelectedCenterPos, client.AutoBattleAreaRange);
  if (client._chasePos && NeedToMove(position, targetPos, radius, skill.AutoUseTargetRange)) {
    const Client::DestRequest request(*client._chasePos, false);
    if (RequestMoveDest(client, request)) ShowSkillRange(client, request.ReqHandle, skill.ClassId());
    client._moveReqDelayClock.Reset();
  } else if (kind != Fight::Strolling && NeedToAttack(position, targetPos, radius, skill.AutoUseTargetRange)) {
    BindBtnAndUseSkill(client, player, skill, kind == Fight::Aimed);
  }
  return Running;
}

}  // namespace

ReturnCode DoActionWithTarget(Client& client, int32_t targetHandle, int32_t skillClassId, double deltaTime) {
  const Ref<FieldObject> player = client.Player, target = client.GetFieldObject(targetHandle);
  if (!player || !player->IsAlive() || !target) return Failure;
  if (!player->IsEffectiveByRelation(*target, "Enemy")) {
    if (target == player) return Success;
    if (target->IdSpace() == "PC" || (target->IdSpace() == "Npc" && target->GetStringOrDefault("NpcType") == "Fellow")) {
      if (!IsInAutoMode(client)) ChangeCurrentMainTarget(client, targetHandle);
      return Success;
    }
    return target->IdSpace() == "CollectingResource" ? CollectTarget(client, *target, deltaTime)
                                                     : ArriveToTarget(client, *target, deltaTime);
  }
  if (IsInAutoProgressMode(client)) client.AutoCombatByQuest = client.LastAutoQuestId;
  const Ref<SkillInstance> skill =
      client.SkillManager->FindSkillByClassID(player->CurrentAttackInstance ? player->CurrentAttackInstance->ClassId() : skillClassId);
  return skill ? KillTarget(client, target, *skill, deltaTime) : Failure;
}

// The action button.

namespace {

// False if nothing is shown.
bool CheckDialogWindow(Client& client) {
  if (!client.TaskManager->IsFirstProcess()) return false;
  const Ref<ITaskData> task = client.TaskManager->First();
  if (task->type != TaskType::Dialog) {
    client.TaskManager->ExitMovie(task->handle, task->name);
  } else if (const auto row = GetClass("DIALOG", task->name); row && row->ContainsKey("SelectDialog1")) {
    ReqZoneDialogChoice(client, "1", task->handle);
  } else {
    ReqZoneDialogCancel(client, task->handle);
  }
  return true;
}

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

void ActionWithNearestObject(Client& client) {
  if (!client.Player || CheckDialogWindow(client)) return;
  const auto target = ObjectToActOn(client);
  if (!target) return;
  LookAt(*client.Player, *target);
  ReqZoneCharacterLookDir(client, LookDir(client));
  if (!client.Player->IsEffectiveByRelation(*target, "Enemy")) {
    ClickOnTarget(client, target);
    return;
  }
  ChangeCurrentMainTarget(client, target);
  if (const auto skill = FindAvailableSkillBySkillSet(client)) KillTargetByActionBtn(client, target->Handle, skill->ClassId());
}

void KillTargetByActionBtn(Client& client, int32_t targetHandle, int32_t skillClassId) {
  const auto target = client.GetFieldObject(targetHandle);
  const Ref<SkillInstance> skill = client.SkillManager->FindSkillByClassID(skillClassId);
  if (!target || !target->IsAlive() || !skill || !client.Player || !client.Player->IsAlive()) return;
  const FieldObject& player = *client.Player;
  const auto relation = GetClass("RelationGroup", skill->SkillTargetRelation);
  if (!relation) {
    Error("KillTargetByActionBtn", "Invalid Data - Skill:{0}, SkillRelation:{1}", skill->ClassName(), skill->SkillTargetRelation);
    return;
  }
  if (!relation->GetBoolOrDefault("Self") &&
      NeedToMove(player.Position(), target->Position(), target->Radius(), {0, skill->MaxTargetRange()})) {
    const auto place = CalcProperPos(client, player.Position(), target->Position(), target->Radius(), *skill,
                                     client.TargetSelectedCenterPos, client.AutoBattleAreaRange);
    if (!place) return;
    const Client::DestRequest request(*place, false);
    if (!RequestMoveDest(client, request)) return;
    client.OnArrive_Skill = {request.ReqHandle, targetHandle, skillClassId};
    ShowSkillRange(client, request.ReqHandle, skillClassId);
    return;
  }
  const auto slot = client.SkillManager->FindSkillSlotActivateInfo(skillClassId);
  if (player.CurrentAttackInstance || !slot || slot->KeyBinding == ButtonType::None) return;
  client.BindingBtn = slot->KeyBinding;
  client.VirtualPlayerInput->SetButtonPressed(slot->KeyBinding, true, InputMode::AIMode);
  client.AutoSkillChargeByActionBtn = GetChargeSkillBindingButton(client, skill) != ButtonType::None;
  if (!client.AutoSkillChargeByActionBtn) client.VirtualPlayerInput->SetButtonPressed(slot->KeyBinding, false, InputMode::AIMode);
}

void UpdateActionBtn(Client& client, double elapsedTime) {
  constexpr double kPeriod = 0.1;  // seconds
  if (!client.Player || (client._time += elapsedTime) < kPeriod) return;
  client._time = 0;
  if (client.AutoSkillChargeByActionBtn &&
      (client.InputDir != Vec2::zero || client.VirtualPlayerInput->AnyButtonTriggeredWithout({client.BindingBtn, ButtonType::Jump})))
    CancelActionBtnSkillCharging(client);
}

void CancelActionBtnSkillCharging(Client& client) {
  if (!client.AutoSkillChargeByActionBtn) {
    if (client._chasePos) EndSkillChase(client);
    return;
  }
  client.AutoSkillChargeByActionBtn = false;
  const ButtonType button = client.Player ? GetChargeSkillBindingButton(client, client.Player->CurrentAttackInstance) : ButtonType::None;
  if (button != ButtonType::None) client.VirtualPlayerInput->SetButtonPressed(button, false, InputMode::AIMode);
}

}  // namespace ClientLib
