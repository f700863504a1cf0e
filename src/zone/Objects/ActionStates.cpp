/*
 * Implements the action states as callbacks of a state machine: OnStart prepares a stay, OnUpdate
 * works until it asks for the next state with SetStateTrigger, and OnEnd tidies up. A state object
 * serves again and again, so OnStart resets the members that belong to one stay, while the end of
 * the last flinch is kept on purpose. The walking states share static steps that carry out the
 * requests held by the movement component. The states of the dead do their work once and guard it
 * with a flag.
 */
#include "zone/Objects/ActionStates.h"

#include <algorithm>

#include "data/IES/IESClass.h"
#include "foundation/Logger/Log.h"
#include "navigation/PathFinder/PathAgent.h"
#include "rules/GameCommon/Battle.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/FocResource.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/ICollectingResourceScript.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocPlayWikiChecker.h"

namespace ZoneServerLib {

using enum GameCommon::ACTIONFSMSTATE;

namespace {

// Null if the object is on no map or its map doesn't know the handle, so a partner that has left
// is found missing here.
Ptr<FieldObject> OnSameMap(FieldObject& fo, int32_t handle) {
  const auto map = fo.CurrentMap();
  return map ? map->GetFieldObject(handle) : nullptr;
}

// Removes the dead object from the map, once.
void RemoveBody(FieldObject& fo, bool& isRemoved) {
  // The flag is set before the call, so a request that comes during the removal does nothing.
  // Without a map it stays unset, and a later update can still remove the body.
  if (isRemoved || !fo.CurrentMap()) return;
  isRemoved = true;
  fo.CurrentMap()->RemoveFieldObject(fo, true);
}

}  // namespace

void State_FieldCharBorn::OnStart(FieldObject& fo, const State&) {
  auto caster = fo.SkillCaster();
  // Without a caster or a list of animations the length is 0, and the state ends at the first
  // update with ElapsedTime above 0.
  const auto animations = caster ? caster->AnimList() : nullptr;
  length_born = animations ? animations->GetOrDefault("length_born") : 0;
}

void State_FieldCharBorn::OnUpdate(FieldObject& fo, double) {
  if (ElapsedTime > length_born) fo.SetStateTrigger(IDLE);
}

void StandingState::OnStart(FieldObject& fo, const State&) { fo.StopMove(); }

bool State_FieldCharFlinch::OnCheckChangeStateCondition(FieldObject& fo, const State&) {
  // Counted from the end of the last flinch, not its start: after one that ended at 10.0, a hit at
  // 10.4 causes no flinch and one at 10.6 does.
  return fo.Time_Total() - stateEndTime_ > IGNOREFLINCHDELAY;
}

void State_FieldCharFlinch::OnUpdate(FieldObject& fo, double) {
  // HitDelay is read at every update, so a further hit that raises it also lengthens the present
  // flinch.
  if (fo.HitDelay >= ElapsedTime) return;
  fo.SetStateTrigger(IDLE);
  // Cleared once served, or the next hit's delay would be added to it.
  fo.HitDelay = 0;
}

void State_FieldCharFlinch::OnEnd(FieldObject& fo, const State&) { stateEndTime_ = fo.Time_Total(); }

// The host is looked up at every update, so the object follows its moves and turns. When the host
// has left the map, the object is released into IDLE.
void State_FieldCharAttached::OnUpdate(FieldObject& fo, double) {
  auto battle = fo.Battle();
  const auto host = battle ? OnSameMap(fo, battle->AttachedInfo.AttachCasterHandle) : nullptr;
  if (!host) return fo.SetStateTrigger(IDLE);
  if (auto navigator = fo.Navigator()) navigator->SetPosition({host->Position() + host->LookDirection(), 0});
  if (auto move = fo.Mobility()) move->UpdateMove();
}

// Knock-backs.

void State_FieldCharKnockBack::OnStart(FieldObject& fo, const State&) {
  // Both ends are the present place at first, so without a movement component the way has no
  // length.
  startPos_ = endPos_ = fo.Position();
  duration_ = 0;
  if (auto move = fo.Mobility()) endPos_ = move->InitKnockBack(duration_);
  updateKnockBack_ = true;
}

void State_FieldCharKnockBack::OnUpdate(FieldObject& fo, double step) {
  auto move = fo.Mobility();
  // Until UpdateKnockBack returns true the throw is still under way. A duration of zero or less
  // stops here too, and the state then doesn't ask for IDLE.
  if (!move || !move->UpdateKnockBack(step) || duration_ <= 0) return;
  // Done once, because the buff can hold the state for many updates after the end of the way.
  if (updateKnockBack_) {
    move->StopMove();
    CutAtBorder(fo);
    updateKnockBack_ = false;
  }
  // The throw ends with its buff, or without one at the end of the way.
  if (!fo.HasBuff(fo.CurrentAction() == KNOCKBACK ? "KnockBack" : "QuickMove")) fo.SetStateTrigger(IDLE);
}

void State_FieldCharKnockBack::OnEnd(FieldObject& fo, const State&) {
  if (auto battle = fo.Battle()) battle->KnockbackVel.clear();
  fo.StopMove();
  // Still set if the state was left before the end of the way; the check against the mesh is then
  // made here instead of in OnUpdate.
  if (!updateKnockBack_ || !CutAtBorder(fo)) return;
  updateKnockBack_ = false;
  duration_ = -1;
}

// True if the way left the mesh; the object then stands at its border.
bool State_FieldCharKnockBack::CutAtBorder(FieldObject& fo) {
  auto navigator = fo.Navigator();
  const auto agent = navigator ? navigator->PathAgent() : nullptr;
  // The part of the way that stays on the mesh: 0.4 of a way from (0, 0) to (10, 0) puts the
  // object at (4, 0). Without an agent the way counts as whole.
  const double part = agent ? agent->SafetyDirectMove(startPos_, endPos_) : 1;
  if (part >= 1) return false;
  const Vec2 border = startPos_ + (endPos_ - startPos_) * part;
  fo.Position(border);
  // The navigator can't be null here, since a part below 1 comes only from its agent. Its position
  // is set along with the object's, so that the two agree.
  navigator->SetPosition({border, 0});
  return true;
}

// Walks.

void WalkingState::StartWalk(FieldObject& fo, std::string_view debugMsg) {
  auto move = fo.Mobility();
  auto navigator = fo.Navigator();
  if (!move || !navigator) return;
  // With no request of either kind nothing is started, and the next update decides how to go on.
  if (move->CurrentMovementType() == MovementRequestType::Dir) {
    WalkAhead(fo, debugMsg);
  } else if (move->CurrentMovementType() == MovementRequestType::Dest) {
    move->StartMoveDest(move->LastMoveDestRequest()->Speed, debugMsg);
    move->UpdateMove();
    // Comes after the start of the walk, so that the object faces along the agent's new velocity.
    fo.LookDirection(navigator->AgentVel());
  }
}

void WalkingState::WalkAhead(FieldObject& fo, std::string_view debugMsg, bool look) {
  // The caller must have checked that the object has a movement component and a navigator;
  // WalkToDest and IsComplete rely on the first in the same way.
  auto& move = *fo.Mobility();
  fo.Navigator()->SetMoveVelocity(move.MoveDirection() * fo.MoveSpeed(), debugMsg);
  move.UpdateMove();
  if (look) fo.LookDirection(move.MoveDirection());
}

void WalkingState::WalkToDest(FieldObject& fo, const MoveDestRequest& request, std::string_view debugMsg) {
  auto& move = *fo.Mobility();
  if (request.DestinationReselectionCondition && request.DestinationReselectionCondition(move) && request.DestinationReselector) {
    const auto dest = request.DestinationReselector(move);
    // Copied from the stored request after its functions have run, because they may have replaced
    // it. The caller's `request` keeps its old Dest for the rest of this step.
    MoveDestRequest changed = *move.LastMoveDestRequest();
    changed.Dest = dest;
    move.LastMoveDestRequest(changed);
    move.SetDestination(dest, true);
  }
  const double speed = fo.MoveSpeed();
  // The walk is started anew only for a reason: if the request was made at speed 5 and the object
  // now moves at 6, it restarts at 6.
  if (move.IsDestinationChanged() || speed != request.Speed) {
    move.SetSpeed(speed);
    move.StartMoveDest(speed, debugMsg);
  }
  move.UpdateMove();
  // Called after the step, so it sees the new position.
  if (request.OnMove) request.OnMove(move);
}

bool WalkingState::IsComplete(FieldObject& fo, const MoveDestRequest& request) {
  // A request without a condition never completes; such a walk ends when it is stopped, replaced
  // or the object can't move.
  return request.CompleteCondition && request.CompleteCondition(*fo.Mobility(), request);
}

void State_FieldCharMove::OnStart(FieldObject& fo, const State&) {
  onCompleteInvoked_ = false;
  StartWalk(fo, "FSM.Move.S");
}

void State_FieldCharMove::OnUpdate(FieldObject& fo, double) {
  // Off the map the object stands still but doesn't leave the state.
  if (!fo.CurrentMap()) return fo.StopMove();
  auto move = fo.Mobility();
  if (!move || !fo.Navigator()) return;
  constexpr std::string_view debugMsg = "FSM.Move.U";

  switch (move->CurrentMovementType()) {
    case MovementRequestType::Dir: {
      const bool isAble = fo.IsAbleToMove();
      if (isAble) WalkAhead(fo, debugMsg);
      // A zero direction is a request to stand, so it falls through to the stop and then to IDLE.
      if (isAble && move->MoveDirection() != Vec2::zero) return;
      move->StopMove();
      break;
    }
    case MovementRequestType::Dest: {
      // A copy of the pointer, because the request's functions may replace it.
      const auto request = move->LastMoveDestRequest();
      WalkToDest(fo, *request, debugMsg);
      const bool isAble = fo.IsAbleToMove();
      if (!isAble) move->OnStopMoveDest();
      const bool isComplete = IsComplete(fo, *request);
      // Stopped before OnComplete is called, because that function may request a new walk, which a
      // later stop would end.
      if (isComplete) move->OnStopMoveDest();
      if (isAble && !isComplete) return;
      // An object that arrives just as it becomes unable to move still gets its OnComplete, but at
      // most once in a stay in this state.
      if (isComplete && !std::exchange(onCompleteInvoked_, true) && request->OnComplete) request->OnComplete(*move);
      break;
    }
    case MovementRequestType::None:
      break;
  }
  fo.SetStateTrigger(IDLE);
}

void State_FieldCharJump::OnStart(FieldObject& fo, const State&) {
  fo.LastJumpUseTime = fo.Time_Total();
  StartWalk(fo, "FSM.Jump.S");
}

void State_FieldCharJump::OnUpdate(FieldObject& fo, double) {
  auto move = fo.Mobility();
  if (!move || !fo.Navigator()) return;
  constexpr std::string_view debugMsg = "FSM.Jump.U";

  // Worked out anew at every update but used only after 1.3 seconds: a walk still open at 1.31
  // goes on in MOVE, while one that was completed at 0.9, with no new request, ends in IDLE.
  State next = IDLE;
  switch (move->CurrentMovementType()) {
    case MovementRequestType::Dir:
      if (move->MoveDirection() != Vec2::zero) next = MOVE;
      fo.IsAbleToMove() ? WalkAhead(fo, debugMsg) : move->StopMove();
      break;
    case MovementRequestType::Dest: {
      const auto request = move->LastMoveDestRequest();
      WalkToDest(fo, *request, debugMsg);
      if (!fo.IsAbleToMove()) move->OnStopMoveDest();
      if (!IsComplete(fo, *request)) {
        next = MOVE;
        break;
      }
      move->OnStopMoveDest();
      if (request->OnComplete) request->OnComplete(*move);
      break;
    }
    case MovementRequestType::None:
      break;
  }
  if (ElapsedTime > JumpDuration) fo.SetStateTrigger(next);
}

void State_FieldCharJump::OnEnd(FieldObject& fo, const State&) {
  // DEAD can't begin during a jump, so it is requested at the jump's end.
  if (!fo.IsAlive()) fo.SetStateTrigger(DEAD);
}

// Deaths.

void State_PlayerDead::OnStart(FieldObject& fo, const State& previous) {
  StandingState::OnStart(fo, previous);
  isProcessDead_ = false;
  // Summoned objects go at the start of the death; the rest waits for the first update.
  if (auto references = fo.ReferenceFieldObjects()) references->Remove(true, ReferenceFieldObjectType::SummonFieldObject);
}

void State_PlayerDead::OnUpdate(FieldObject& fo, double) {
  if (isProcessDead_) return;
  // Set first, so the steps below run once for each death, even if one of them throws.
  isProcessDead_ = true;
  if (auto vidarus = fo.VidaruInventory()) vidarus->EquipVidaruEmotion(false);
  auto fellows = fo.FellowInventory();
  if (const auto fellow = fellows ? fellows->EquipFellowFO() : nullptr)
    Scripting::DOTHelper::Suicide(&fo, fellow, GameCommon::EDamageType::None);
  // The script is told last, after the fellow has been dealt with.
  fo.OnReceiveScriptMsg(ScriptMsg::player_dead);
}

void State_NonPlayerCharDead::OnStart(FieldObject& fo, const State& previous) {
  StandingState::OnStart(fo, previous);
  isRemoved_ = false;
  const auto contributions = FieldObjectExtensions::GetContributionOrderByDescending(fo);
  auto battle = fo.Battle();
  const auto killer = battle ? battle->Killer() : nullptr;

  // Holds if there is no NPC script or if OnDead throws.
  delayTime_ = 2;
  if (auto* script = dynamic_cast<Scripting::INpcScript*>(fo.ScriptClass().get())) {
    // The greatest contributor gets the credit if still on the map, otherwise the killer, not the
    // second in the order. Both may be missing, so the script can be given null.
    auto credited = contributions.empty() ? nullptr : OnSameMap(fo, contributions[0].first);
    if (!credited) credited = killer;
    // A failing script must not cost the contributors their rewards, which are given further down.
    try {
      delayTime_ = script->OnDead(credited);
    } catch (const std::exception& error) {
      Logger::Log::Error("State_NonPlayerCharDead", "{0}에 {1}를 수행하다가 예외가 발생했습니다. Exception:{2}. Its script has failed.",
                         fo.ClassName(), "OnDead", error.what());
    }
  }
  Scripting::BattleMsg::NotifyDead(killer, &fo, battle ? battle->KillingBlow() : nullptr);

  const auto map = fo.CurrentMap();
  if (!map) return;
  const Str grade = fo.GetStringOrDefault("MonsterGrade"), race = fo.GetStringOrDefault("Race");
  // The name need only occur in the grade. "Elite" is tested first, so a grade with both names
  // counts as Elite alone.
  const auto isGrade = [&](std::string_view name) { return grade.view().find(name) != std::string_view::npos; };
  NotifyNpcKillMessage kill;
  kill.ClassNameOfTarget = fo.ClassName();
  kill.ZoneName = map->ClassName();
  kill.isLocal = fo.GetEngine()->IsLocal();
  for (const auto& [handle, amount] : contributions) {
    const auto contributor = map->GetFieldObject(handle);
    // Who has left the map gets nothing; those who remain are all credited with one whole kill,
    // whatever their amount.
    if (!contributor) continue;
    contributor->OnReceiveQuestMsg(&fo, QuestMsg::NotifyNpcKill, &kill);
    if (auto wiki = contributor->PlayWiki()) wiki->OnReceiveWikiMsg(PlayWikiMsg::MonsterWiki, fo.ClassName());
    if (auto achievements = contributor->Achievement()) {
      if (isGrade("Elite")) {
        achievements->UpdateKillOfNpcAchievement("Elite", 1);
      } else if (isGrade("Boss")) {
        achievements->UpdateKillOfNpcAchievement("Boss", 1);
      }
      if (!race.empty()) achievements->UpdateKillOfNpcAchievement(race, 1);
    }
    if (auto achievements = contributor->MasterAchievement()) achievements->NpcKillCheck(grade, race, 1);
    if (auto quests = contributor->DailyQuest()) quests->UpdateDailyQuestCount("KillCount", 1);
  }

  NotifyProgressMessage death;
  death.ClassNameOfTarget = fo.ClassName();
  // Drops the listeners that are gone. The loop then runs over a copy, as a listener's reaction
  // may change the list, and looks each handle up again, as it may also remove another listener.
  std::erase_if(fo.ObjToSendDeadMsg, [&](int32_t handle) { return !map->GetFieldObject(handle); });
  for (const int32_t handle : std::vector(fo.ObjToSendDeadMsg))
    if (const auto listener = map->GetFieldObject(handle)) listener->OnReceiveQuestMsg(&fo, QuestMsg::NotifyNpcDead, &death);
}

void State_NonPlayerCharDead::OnUpdate(FieldObject& fo, double) {
  if (ElapsedTime <= delayTime_ || isRemoved_ || !fo.CurrentMap()) return;
  auto* script = dynamic_cast<Scripting::INpcScript*>(fo.ScriptClass().get());
  // Asked once for each death, since both branches set isRemoved_.
  if (script && !script->OnPostDead()) {
    isRemoved_ = true;  // the script has removed it or will do so
  } else {
    RemoveBody(fo, isRemoved_);
  }
}

// Collecting resources.

void State_ResourceHit::OnStart(FieldObject& fo, const State&) {
  auto resource = fo.Resource();
  const auto collector = resource ? OnSameMap(fo, resource->CollectorHandle) : nullptr;
  auto* script = dynamic_cast<Scripting::ICollectingResourceScript*>(fo.ScriptClass().get());
  // The reward is given at the start of the hit, and only to a collector that is still on this
  // map.
  if (collector && script) script->OnReward(collector);
}

// Lasts a single update; a hit that used up the resource leads on to DEAD.
void State_ResourceHit::OnUpdate(FieldObject& fo, double) { fo.SetStateTrigger(fo.IsAlive() ? IDLE : DEAD); }

void State_ResourceDead::OnStart(FieldObject& fo, const State&) {
  isRemoved_ = false;
  auto resource = fo.Resource();
  if (const auto killer = resource ? OnSameMap(fo, resource->KillerHandle) : nullptr) Scripting::BattleMsg::NotifyDead(killer, &fo);
}

void State_ResourceDead::OnUpdate(FieldObject& fo, double) {
  if (ElapsedTime > 2) RemoveBody(fo, isRemoved_);
}

}  // namespace ZoneServerLib
