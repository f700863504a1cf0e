/*
 * Turns a wish to use a skill into a request, a chase of the target or a refusal, and works the
 * buttons for automatic play. OnChangeSkillKv7 checks the player and the skill, settles target and
 * direction, then casts or notes a chase in Targets. The automation picks a skill from the job's
 * set, presses its button as AIMode input, and leaves charged and channelled skills pressed until
 * the AutoCancel functions release them. SkillRequests keeps what outlasts a single call: the last
 * attack, unanswered requests, held buttons and the range shown on the ground.
 */
#include "client/Control/SkillRequests.h"

#include <algorithm>

#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Destination.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillCondChecker.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "rules/GameCommon/CombatNames.h"
#include "wire/Packet/Message/Combat.h"

namespace ClientLib {

using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::SkillUsageMessageType;
using Util::Vec2;
using InputMode = VirtualInput::InputMode;

namespace {

// A skill without a UsableStance fits every stance.
bool FitsStance(const FieldObject& player, const SkillInstance& skill) {
  return skill.UsableStance.IsNull() || skill.UsableStance.Contains(player.StanceName());
}

// Skills of the category "Skill_PC_System" pass without their button being asked.
bool IsEnabled(const Client& client, const SkillInstance& skill, ButtonType button) {
  return skill.Category() == "Skill_PC_System" || client.SkillManager->IsSkillEnable(button).first == SkillUsageMessageType::Success;
}

// Whether the player's caster state can be broken off for another skill.
bool IsFreeToCast(const FieldObject& player) {
  switch (player.CasterState()) {
    case CasterState::Cast:
    case CasterState::Casting:
    case CasterState::Charge:
      return false;
    // A channelled skill gives way only if it is of the repeatwait type; without channeling data
    // it counts as busy.
    case CasterState::Channeling: {
      const auto& running = player.CurrentAttackInstance;
      return running && running->ChannelingData &&
             running->ChannelingData->ChannelingActiveType == GameCommon::ChannelingData::EChannelingActiveType::repeatwait;
    }
    default:
      return !player.IsInJump();
  }
}

// The main target; if it has fallen, somebody within the skill's reach.
Ptr<FieldObject> TargetFor(const Client& client, FieldObject& player, const SkillInstance& skill) {
  const auto main = client.PlayerAutoCombatSetting->EnableAutoTargeting ? client.Targets->Main() : nullptr;
  // The main target is kept, though fallen, in AIMode and for skills whose relation doesn't fit
  // it. Only otherwise is a substitute looked for, in the direction the player faces.
  if (!main || main->IsAlive() || client.VirtualPlayerInput->CurrentInputMode() == InputMode::AIMode ||
      !player.IsEffectiveByRelation(*main, skill.SkillTargetRelation))
    return main;
  const auto other = player.GetSkillTarget(skill, player.LookDir());
  return other ? other : main;
}

// A zero vector has no direction, so the old one is kept, as when the player stands exactly on the
// aimed point.
void Aim(Vec2& direction, Vec2 way) {
  if (way != Vec2::zero) direction = way.Normalize();
}

}  // namespace

// Casting.

bool OnChangeSkillKv7(Client& client, Ptr<SkillInstance> skill) {
  if (!client.Player || !skill) return false;
  FieldObject& player = *client.Player;
  // IsDuplicate also records the request, so it comes after the checks of state and stance: a
  // skill refused by those can be asked for again at once.
  if (!IsFreeToCast(player) || !FitsStance(player, *skill) || client.SkillRequests->IsDuplicate(skill->ClassId(), skill->Handle) ||
      !IsEnabled(client, *skill, skill->ButtonType))
    return false;

  const AutoCombatSetting& settings = *client.PlayerAutoCombatSetting;
  auto target = TargetFor(client, player, *skill);
  bool mayChase = true;
  // A target of the wrong relation is dropped rather than refused: the skill goes out with handle
  // 0, and there is nobody to walk to.
  if (target && !player.IsEffectiveByRelation(*target, skill->SkillTargetRelation)) {
    target = nullptr;
    mayChase = false;
  }
  Vec2 direction = LookDir(client);
  // Captures by reference, so each call sends the direction and target as they are by then,
  // including what Aim changes further down.
  const auto cast = [&] { return RequestSkillUse(client, skill, direction, target ? target->Handle : 0); };

  const Vec2 position = player.Position();
  const Str& aim = skill->ActiveCondition;
  if (aim == "lookdir") {
    skill->Position = position;
    return cast();
  }
  if (GameCommon::IsAimedOn(aim)) {
    // Only a looping skill asked for in the middle of an attack is held back, until its
    // ServeLastUsageTime is reached.
    const bool isTooSoon = player.IsInAttack() && skill->LoopInterval() > 0 && client.Clock->Now() < skill->ServeLastUsageTime;
    return !isTooSoon && cast();
  }
  if (aim == "ground") {
    if (client.VirtualPlayerInput->CurrentInputMode() == InputMode::TouchMode && !settings.EnableGroundSkillAutoMode) {
      mayChase = false;  // the player has aimed it
    } else {
      // With automatic aim the skill lands on the target, or at the player's own feet if there is
      // none.
      skill->Position = target ? target->Position() : position;
    }
    Aim(direction, skill->Position - position);
  } else {
    skill->Position = position;
    // For an attached target the look direction stays as it is.
    if (target && !target->IsAttached()) Aim(direction, target->Position() - position);
  }
  if (!mayChase) return cast();

  const double range = skill->MaxTargetRange(), chaseSight = skill->GetOrDefault("ChaseSight");
  // With automatic targeting on, the fixed target range from the settings replaces the skill's own
  // ChaseSight as the distance for a chase.
  switch (player.GetCurrentSkillAction(range, settings.EnableAutoTargeting ? settings.FixedTargetRange : chaseSight, target)) {
    case FieldObject::SkillAction::Miss:
      return cast();
    case FieldObject::SkillAction::Cast:
      return player.ValidSkillTarget(range, chaseSight, skill->SkillTargetRelation, target) && cast();
    case FieldObject::SkillAction::Chase:
      break;
  }
  // The chase is noted before the distance is examined, so it stands even if the cast below goes
  // out at once. The cast needs both CalcProperPos and NeedToMove to return false; otherwise the
  // function returns false and the chase remains.
  client.Targets->Chase(target->Handle, skill->ClassId());
  return !CalcProperPos(client, position, target->Position(), target->Radius(), *skill) &&
         !NeedToMove(position, target->Position(), target->Radius(), skill->AutoUseTargetRange) && cast();
}

// The automation's presses.

namespace {

// Callers rely on this before they read the last entry of StartTimesByLevelOfCharge, which must
// not be empty then.
bool HasChargeLevels(const SkillInstance& skill) { return skill.ChargeData && !skill.ChargeData->StartTimesByLevelOfCharge.empty(); }

// The job's set of skills for automatic combat.
Seq<GameCommon::SkillCond> SkillSetOf(const Client& client) {
  const auto job = client.Player ? client.Player->JobClass : nullptr;
  const Str name = job ? job->GetStringOrDefault("BT_SkillSet") : Str();
  return name.empty() ? Seq<GameCommon::SkillCond>() : GameCommon::SkillCondUtil::GetSkillSet(name);
}

// The skill that the player is using, unless its end was asked for.
Ptr<SkillInstance> RunningSkill(const Client& client) {
  if (!client.Player || !client.Player->IsAlive() || !client.Player->IsInAttack()) return nullptr;
  const auto& skill = client.Player->CurrentAttackInstance;
  // Once a cancel was requested for this handle, the skill counts as ended, so the AutoCancel
  // functions don't release its button in every frame until it really stops.
  return skill && skill->Handle != client.Player->LastCancelRequestedSkillHandle ? Ptr<SkillInstance>(skill) : nullptr;
}

}  // namespace

void BindBtnAndUseSkill(Client& client, FieldObject& player, SkillInstance& skill, bool forceToUse) {
  const auto slot = client.SkillManager->FindSkillSlotActivateInfo(skill.ClassId());
  if (!slot || (player.CurrentAttackInstance && !forceToUse)) return;
  const ButtonType button = slot->KeyBinding;
  // Remembered even if the press is then refused below, because the button is None or the player
  // can't attack.
  client.SkillRequests->LastButton(button);
  if (button == ButtonType::None || (button == ButtonType::Attack && !player.IsAbleToToAttack())) return;
  client.VirtualPlayerInput->SetButtonPressed(button, true, InputMode::AIMode);
  // An ordinary skill gets a full click, down and up. Charged and channelled ones stay down:
  // AutoCancelChargeSkill, LetGoOfChargeSkills or AutoCancelChannelingSkill lets go of them later.
  if (!HasChargeLevels(skill) && !skill.ChannelingData) {
    client.VirtualPlayerInput->SetButtonPressed(button, false, InputMode::AIMode);
  } else if (const auto target = client.Targets->Main(); target && skill.ChannelingData && GameCommon::IsAimedOn(skill.ActiveCondition)) {
    // A channelled skill that is aimed on a target is also requested directly, with the main
    // target's position and handle.
    skill.Position = target->Position();
    RequestSkillUse(client, &skill, (skill.Position - player.Position()).Normalize(), target->Handle);
  }
}

ButtonType GetChargeSkillBindingButton(const Client& client, Ptr<SkillInstance> skill) {
  if (!skill || !HasChargeLevels(*skill)) return ButtonType::None;
  const auto slot = client.SkillManager->FindSkillSlotActivateInfo(skill->ClassId());
  return slot ? slot->KeyBinding : ButtonType::None;
}

Ptr<SkillInstance> FindAvailableSkillBySkillSet(const Client& client) {
  const SkillManager& skills = *client.SkillManager;
  // A reserved skill goes first and skips CheckAvailableSkill and the conditions of the set. If
  // the manager no longer finds it by name, the set decides.
  if (skills.ReservedSkill)
    if (const auto reserved = skills.FindSkillByClassName(skills.ReservedSkill->ClassName())) return reserved;
  // The order of the set is its priority: the first skill that passes both checks wins, whatever
  // comes later.
  for (const auto& cond : SkillSetOf(client)) {
    const auto skill = skills.FindSkillByClassName(cond.SkillName);
    if (CheckAvailableSkill(client, skill) && SkillCondChecker::SkillUseCondition(client, cond)) return skill;
  }
  return nullptr;
}

bool CheckAvailableSkill(const Client& client, Ptr<SkillInstance> skill) {
  if (!client.Player || !skill) return false;
  const FieldObject& player = *client.Player;
  const CasterState state = player.CasterState();
  // Unlike IsFreeToCast, this refuses every channelled skill, repeatwait or not, and lets the
  // state Cast pass.
  if (state == CasterState::Casting || state == CasterState::Charge || state == CasterState::Channeling) return false;
  const auto slot = client.SkillManager->FindSkillSlotActivateInfo(skill->ClassId());
  if (!slot || !FitsStance(player, *skill) || !player.CheckMP(*skill) || skill->GetRestCooldown(client.Clock->Now()) > 0) return false;
  // Normal attacks and active skills are blocked by different buffs, so each kind asks its own
  // question.
  const bool isForbidden = skill->SkillType == GameCommon::ESkillType::NormalAttack ? player.UnableToAttackByBuff(skill)
                                                                                    : player.UnableToActiveSkillByBuff(skill);
  // A skill that its button refuses would be chosen again and again.
  return !isForbidden && IsEnabled(client, *skill, slot->KeyBinding);
}

void AutoCancelChargeSkill(Client& client) {
  const auto skill = RunningSkill(client);
  const ButtonType button = GetChargeSkillBindingButton(client, skill);
  // The button is None for a null skill and for one without charge levels, so past this line both
  // the skill and its levels exist.
  if (button == ButtonType::None || !client.AutoPlay->IsOn()) return;
  const auto& levels = skill->ChargeData->StartTimesByLevelOfCharge;
  // Released once the last level has been passed. With level starts of 0, 0.5 and 1.2 the button
  // goes up when the elapsed time exceeds 1.2.
  if (client.Player->StateElapsedTime() > levels[levels.size() - 1])
    client.VirtualPlayerInput->SetButtonPressed(button, false, InputMode::AIMode);
}

void LetGoOfChargeSkills(Client& client) {
  for (const auto& skill : client.SkillManager->SkillInven) {
    const auto button = client.VirtualPlayerInput->GetButtonInput(GetChargeSkillBindingButton(client, skill));
    // Only presses made in AIMode are released; a charge that the player holds by hand goes on.
    if (button && button->IsPressed && button->InputMode == InputMode::AIMode) button->SetPressed(false, InputMode::AIMode);
  }
}

void AutoCancelChannelingSkill(Client& client) {
  const auto skill = RunningSkill(client);
  if (!skill || skill->ActiveType != CasterState::Channeling) return;
  const auto letGo = [&](InputMode mode) { client.VirtualPlayerInput->SetButtonPressed(skill->ButtonType, false, mode); };
  if (!client.AutoPlay->IsOn()) {
    // With automatic play off, a channel is ended only if the player isn't steering and no ground
    // skill is being aimed.
    if (!IsPlayerInputMode(client) && !SkillUsage::IsAimingAtGroundSkill) letGo(client.VirtualPlayerInput->CurrentInputMode());
    return;
  }
  const FieldObject& player = *client.Player;
  const auto skillSet = SkillSetOf(client);
  if (skillSet.IsNull()) return;
  // The skill may have several entries in the set; one whose cancel condition holds is enough. A
  // skill without an entry goes on to the distance check.
  for (const auto& cond : skillSet)
    if (cond.SkillName == skill->ClassName() && SkillCondChecker::ChannelingCancel(client, cond)) return letGo(InputMode::AIMode);
  const auto enemy = NearestHostileFo(client);
  // Without an enemy, or with the nearest one out of reach, the channel ends. With a range of 5
  // and an enemy radius of 1 that begins at a distance of exactly 6.
  if (!enemy || player.Position().DistanceTo(enemy->Position()) >= skill->MaxTargetRange() + enemy->Radius()) letGo(InputMode::AIMode);
}

// Recent requests, so that they aren't repeated.

bool SkillRequests::IsDuplicate(int32_t attackId, int32_t attackHandle) {
  constexpr double kPause = 0.1;  // seconds
  // A refused request doesn't renew the time, so a steady press gets through again: asked at
  // 10.00, refused at 10.05, accepted at 10.12. Only the latest attack id is compared.
  if (attackId == lastAttack_ && client_.Clock->Now() - lastAttackTime_ < kPause) return true;
  if (IsWaitingFor(attackHandle)) return true;
  lastAttack_ = attackId;
  lastAttackTime_ = client_.Clock->Now();
  return false;
}

bool SkillRequests::IsWaitingFor(int32_t skillHandle) const { return std::ranges::find(waiting_, skillHandle) != waiting_.end(); }

void SkillRequests::EndWait(int32_t skillHandle) {
  // Removes a single entry. Await doesn't look for duplicates, so a handle that was added twice
  // needs two calls.
  if (const auto found = std::ranges::find(waiting_, skillHandle); found != waiting_.end()) waiting_.erase(found);
}

bool SkillRequests::IsHeld(int32_t skillClassId) const {
  // A skill that was never pressed has no entry and counts as not held.
  const bool* isHeld = held_.Find(skillClassId);
  return isHeld && *isHeld;
}

void SkillRequests::ShowRange(int32_t reqHandle, int32_t skillClassId) {
  // Stored before the packet is handed to the client itself, so that HideRangeOf can later match
  // the request to the skill.
  rangeRequest_ = reqHandle;
  rangeSkill_ = skillClassId;
  Packet::Message::PKS_CC_SKILL_RANGE_SHOW packet;
  packet.SkillClassId = skillClassId;
  client_.ReceiveVirtualPacket(packet);
}

void SkillRequests::HideRange(int32_t skillClassId) {
  rangeRequest_ = rangeSkill_ = 0;
  Packet::Message::PKS_CC_SKILL_RANGE_HIDE packet;
  packet.SkillClassId = skillClassId;
  client_.ReceiveVirtualPacket(packet);
}

void SkillRequests::HideRangeOf(int32_t reqHandle) {
  // A request that a newer ShowRange has replaced no longer matches, so its end leaves the newer
  // range visible. The id is passed by value and survives the reset in HideRange.
  if (reqHandle == rangeRequest_) HideRange(rangeSkill_);
}

// Everything is dropped whatever has ended, and no packet is sent to hide a range.
void SkillRequests::Forget(Ended) {
  waiting_.clear();
  lastAttack_ = 0;
  lastAttackTime_ = 0;
  held_.clear();
  lastButton_ = {};
  direction_ = {};
  rangeRequest_ = rangeSkill_ = 0;
}

}  // namespace ClientLib
