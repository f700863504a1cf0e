/*
 * Turns the events of the virtual input into calls for movement, targets and skills. InitInput
 * binds the handlers. The stick steers the player unless a channelled skill takes its direction,
 * and the buttons find their skill through SkillManager and record each accepted press or release
 * with SkillRequests. Aiming at the ground spans a press and a release, with its state shared in
 * SkillUsage. The functions at the end tell whether the player or the automation has control,
 * judged by the time of the last input.
 */
#include "client/Control/PlayerInput.h"

#include <cmath>

#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldObject.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/Time.h"
#include "rules/GameCommon/CombatNames.h"

namespace ClientLib {

using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::ChannelingData;
using Util::Vec2;
namespace MATH = Util::MATH;

// The stick.

namespace {

// To the nearest one beside the current target, on the side that the stick points to.
void SwitchTarget(Client& client, const FieldObject& player, const SkillInstance& skill, Vec2 stick) {
  // Nearness is measured from the current target, or from the player if there is none, but the
  // angle is measured from the player along the direction of the skill.
  if (!client.Targets->MaySwitch()) return;
  const auto current = client.Targets->Main();
  const Vec2 center = (current ? *current : player).Position(), look = LookDir(client);
  // The limit is the whole width of the cone, so the default of 45 allows 22.5 to either side.
  const double halfAngle = std::fabs(skill.GetOrDefault("AutoAlignLimitAngle", 45)) * 0.5;
  Ptr<FieldObject> nearest;
  double best = HUGE_VAL;
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    const double distance = fo->Position().SqrDistanceTo(center);
    if (distance > best || &*fo == &player || fo == current) continue;
    // The negated comparison also drops an angle that is not a number, which a plain > would let
    // through. The test of the side below works the same way.
    if (!(std::fabs(MATH::AngleWithTwoDirection(client.SkillRequests->Direction(), fo->Position() - player.Position())) <= halfAngle))
      continue;
    const double side = MATH::AngleWithTwoDirection(fo->Position() - center, look);
    // A stick without a sideways part counts as the negative side.
    if (stick.X > 0 ? !(side >= 0) : !(side < 0)) continue;
    if (!player.IsEffectiveByRelation(*fo, skill.SkillTargetRelation)) continue;
    nearest = fo;
    best = distance;
  }
  if (!nearest) return;
  client.Targets->Choose(nearest);
  client.Movement->Steer(nearest->Position() - player.Position());
}

void OnInputHandler(Client& client, Vec2 prevDir, Vec2 currentDir) {
  if (!IsPlaying(client) || !IsInputActive(client)) return;
  const Ref<FieldObject> player = client.Player;
  const Ref<SkillInstance> skill = player->CurrentAttackInstance;
  const CasterState state = player->CasterState();
  // Under automatic play, a channelled or charged skill that forbids moving has its button
  // released first, even when the stick is only let go. The input mode stays as it is.
  if (client.AutoPlay->IsOn() && skill && !skill->AllowMoveOnCast && (state == CasterState::Channeling || state == CasterState::Charge))
    client.VirtualPlayerInput->SetButtonPressed(skill->ButtonType, false, client.VirtualPlayerInput->CurrentInputMode());

  if (currentDir == Vec2::zero) {
    // Only letting go stops the player. A stick that was at rest already must not end a walk to a
    // place.
    if (prevDir == Vec2::zero) return;
    return client.Movement->Stop();
  }
  // From here the player steers by hand, so the touched target, the chase and the reserved skill
  // are given up before they can lead the player elsewhere.
  client.Targets->Touch(0);
  client.Targets->EndChase();
  client.SkillManager->ReservedSkill = nullptr;
  // While such a skill is channelled, the stick chooses a target or turns the player. Other
  // channelling types fall through to steering.
  if (skill && skill->ChannelingData && player->IsInAttack() && state == CasterState::Channeling) {
    using enum ChannelingData::EChannelingType;
    if (skill->ChannelingData->ChannelingType == autotarget) return SwitchTarget(client, *player, *skill, currentDir);
    if (skill->ChannelingData->ChannelingType == direction) return ReqZoneCharacterLookDir(client, currentDir);
  }
  client.Movement->Steer(currentDir);
}

// The buttons.

// The skill on a button of a player who can use one.
Ref<SkillInstance> SkillOn(const Client& client, ButtonType button) {
  // The handlers get null for a dead player or an empty button and then do nothing.
  return IsPlaying(client) && client.Player->IsAlive() ? client.SkillManager->FindSkillByInputButton(button) : nullptr;
}

void AttackBindFunc(Client& client, ButtonType button, bool pressed) {
  const auto skill = SkillOn(client, button);
  if (!skill) return;
  // Releases are recorded too, but only a press uses the skill.
  client.SkillRequests->Press(skill->ClassId(), pressed);
  if (!pressed) return;
  // This starts the time in which IsPlayerInputMode holds, so the automation keeps out after the
  // attack.
  client.VirtualPlayerInput->SetPlayerInputTimestamp(client.Clock->Now());
  client.SkillManager->UseSkillByClassID(skill->ClassId());
}

// The player aims some skills at the ground: the press begins that, and the release uses the skill. It lands where he presses and lets go.
void BeginToAim(const Client& client, SkillInstance& skill) {
  const bool canBeUsed = client.SkillManager->SkillInven.CanBeUseCurrentSkill(&skill) == GameCommon::UseSkillResult::Success;
  // Aiming begins at the player's own position. If it can't begin, a player in an attack loses any
  // aim under way, so the release won't use the skill; otherwise that aim stays.
  if (!SkillUsage::IsAimingAtGroundSkill && canBeUsed) {
    SkillUsage::IsAimingAtGroundSkill = true;
    skill.Position = client.Player->Position();
  } else if (client.Player->IsInAttack()) {
    SkillUsage::IsAimingAtGroundSkill = false;
  }
}

void SkillBindFunc(Client& client, ButtonType button, bool pressed) {
  const auto skill = SkillOn(client, button);
  // During automatic play, a press soon after the player's own input is ignored. Releases still
  // pass, so a skill recorded as pressed doesn't stay so.
  if (!skill || (pressed && client.AutoPlay->IsOn() && IsPlayerInputMode(client))) return;
  const auto use = [&] { client.SkillManager->UseSkillByClassID(skill->ClassId()); };

  const bool isWaiting = GameCommon::IsAimedOn(skill->ActiveCondition), isGround = skill->ActiveCondition == "ground";
  // A ground skill is aimed by hand only while its automatic mode is off. With it on, and unless
  // IsAimedOn holds, the press uses the skill at once and the release is merely recorded.
  const bool isAimed = isWaiting || (isGround && !client.PlayerAutoCombatSetting->EnableGroundSkillAutoMode);
  if (pressed) {
    isAimed ? BeginToAim(client, *skill) : use();
  } else if (isWaiting && skill->ChannelingData &&
             skill->ChannelingData->ChannelingActiveType == ChannelingData::EChannelingActiveType::repeatwait) {
    // The next press ends it.
    if (client.Player->IsInAttack()) {
      ReqZoneCharacterCancelSkill(client, skill->Handle);
    } else {
      use();
    }
  } else if (isAimed) {
    // The flag is missing if the press couldn't begin to aim or the aim was dropped since; then
    // the release uses nothing.
    if (SkillUsage::IsAimingAtGroundSkill) use();
    if (isGround) SkillUsage::ResetAiming();  // also if it can't be used
  } else if (!isGround && SkillUsage::IsSkillCancelable(skill)) {
    ReqZoneCharacterCancelSkill(client, skill->Handle);
  }
  client.SkillRequests->Press(skill->ClassId(), pressed);
}

}  // namespace

void InitInput(Client& client) {
  // The handlers below hold the client by reference, so it must outlive their subscriptions. Old
  // ones are cleared first, since a second handler would act twice on the same input.
  VirtualInput& input = *client.VirtualPlayerInput;
  input.Clear();
  input.OnPlayerInput.Clear();
  input.GetDirectionInput().OnSet.SubscribeForever([&client](Vec2 old, Vec2 now) { OnInputHandler(client, old, now); });
  input.GetButtonInput(ButtonType::Attack)->OnPressed.SubscribeForever([&client](ButtonType button, bool, bool pressed) {
    AttackBindFunc(client, button, pressed);
  });
  using enum ButtonType;
  for (const ButtonType skillButton : {Skill1, Skill2, Skill3, Skill4, Skill5})
    input.GetButtonInput(skillButton)->OnPressed.SubscribeForever([&client](ButtonType button, bool, bool pressed) {
      SkillBindFunc(client, button, pressed);
    });
}

// The player and the automation.

bool IsPlaying(const Client& client) { return client.Mode() == ServerMode::ZONE && client.State() == NetState::CONNECTED && client.Player; }

// How long the player's input keeps the automation out, in seconds.
constexpr double kInputTime = 0.5;

bool IsPlayerInputMode(const Client& client) {
  const VirtualInput& input = *client.VirtualPlayerInput;
  // Input in AIMode doesn't count as the player's. The limit itself is outside: at exactly 0.5
  // seconds the mode is over, which EndPlayerInputMode relies on when it sets the time back by
  // that much.
  return input.CurrentInputMode() != VirtualInput::InputMode::AIMode && input.PlayerInputElapsedTime() < kInputTime;
}

void EndPlayerInputMode(Client& client) { client.VirtualPlayerInput->SetPlayerInputTimestamp(client.Clock->Now() - kInputTime); }

bool IsInputActive(const Client& client) {
  using enum Models::DungeonPopUpType;
  const auto type = client.DungeonRun->Phase();
  // Outside a dungeon the phase is ignored, so a result left over from one doesn't block the
  // input.
  return !client.IsDungeon() || (type != EndInfo && type != QuestClear);
}

void StopInputMoving(Client& client) {
  // This ends only a walk to a place; a direction held on the stick stays.
  client.Movement->DropDestination();
  client.Targets->Clear();
  client.AutoPlay->Stop();
}

Vec2 LookDir(const Client& client) { return client.Player ? client.Player->LookDir() : Vec2(); }
void LookDir(Client& client, Vec2 value) {
  if (client.Player) client.Player->LookDir(value);
}

}  // namespace ClientLib
