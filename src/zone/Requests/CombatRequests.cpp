// Requests of players in a fight. The client has shown the action already; here it is checked, and done.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collision.h"
#include "foundation/Util/MATH.h"
#include "rules/GameCommon/CombatNames.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using GameCommon::CasterState;
using GameCommon::ChannelingData;
using GameCommon::UseSkillResult;
using IES::IESTableManager::GetClass;

namespace {

// Slack on top of the skill's range and the target's radius: range 5 and radius 0.5 reach a middle
// 6.5 away.
constexpr double kRangeTolerance = 1;

// From the player to the target's middle.
double ReachOf(SkillInstance& skill, FieldObject& target) { return skill.MaxTargetRange() + kRangeTolerance + target.Radius(); }

// Whether the skill may be used at `aim`. Shapes with a direction begin at the player: `aim` then becomes the player's place.
bool AimAtGround(FieldObject& player, SkillInstance& skill, Vec2& aim) {
  namespace Collision = Util::Collision;
  // `way` keeps its full length, so the offset is a part of the way to `aim`: with the player at
  // (0, 0), `aim` at (4, 0) and an offset of 0.5, the shape begins at (2, 0); with 0 it begins at
  // the player.
  const Vec2 way = aim - player.Position(), source = player.Position() + way * skill.GroundShapeOffset();
  const double min = skill.GroundShapeMin(), max = skill.GroundShapeMax();
  const Str shape = skill.GroundShape();
  // A shape and its form with "dir" get the same test: "fan" and "fandir" both go to IsInFan. A
  // shape of none of these names isn't tested.
  const auto is = [&](std::string_view name) { return shape == name || shape == std::string(name) + "dir"; };
  const bool isInside = is("circle")      ? Collision::IsInCircle(source, min, max, aim, 0)
                        : is("rectangle") ? Collision::IsInSquare(source, aim, 0, min, max, skill.GroundShapeWidth(),
                                                                  Util::MATH::AngleToRadian(Util::MATH::VecToDegree(way)))
                        : is("fan")       ? Collision::IsInFan(source, way, aim, 0, min, max, skill.GroundShapeAngle())
                                          : true;
  // This must follow the test, which needs the place that was asked for.
  if (shape == "circledir" || shape == "rectangledir" || shape == "fandir") aim = source;
  return isInside;
}

// Turns the player and aims the skill, as the skill's row says.
UseSkillResult Aim(FieldObject& player, SkillInstance& skill, Ptr<FieldObject> target,
                   const PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY& request) {
  const Vec2 direction(request.dx, request.dy);
  const Str condition = skill.ActiveCondition();
  if (GameCommon::IsAimedAtGround(condition)) {
    Vec2 aim(request.skillPosX, request.skillPosY);
    // Taken before AimAtGround, which may move `aim` to the start of the shape. With an offset of
    // 0, `way` would then be zero and give no direction.
    const Vec2 way = aim - player.Position();
    if (!AimAtGround(player, skill, aim)) return UseSkillResult::Invalid;
    player.LookDirection(way);
    skill.Position(aim);
    return UseSkillResult::Success;
  }
  if (condition != "lookdir" && condition != "target") return UseSkillResult::Invalid;
  // Both the test of reach below and StartAttack read this position, so it is set before the cases
  // part.
  skill.Position(player.Position());
  if (condition == "lookdir" || !target) {
    // A skill for a target can be used without one, in the client's direction, unless it has
    // movement data.
    if (condition == "target" && skill.MovementData()) return UseSkillResult::NotTargeted;
    player.LookDirection(direction);
    return UseSkillResult::Success;
  }
  if (target->IsAlive()) player.LookDirection(target->Position() - player.Position());
  const bool isInReach = skill.Position().DistanceTo(target->Position()) <= ReachOf(skill, *target);
  return isInReach ? UseSkillResult::Success : UseSkillResult::Invalid;
}

// By its button, if it has one, because another skill may be on that now.
UseSkillResult Use(FieldObject& player, FocSkillInventory& skills, SkillInstance& skill) {
  if (!skill.CheckUseSkill()) return UseSkillResult::Invalid;
  const auto button = skill.ButtonType();
  if (button == GameCommon::ButtonType::None) return skills.UseSkillByHandle(skill.Handle());
  const auto job = player.CurrentJob();
  // The slots must be up to date before the button is looked up. Without a job they are those of
  // level 1.
  skills.UpdateActivatedSkillSlots(job ? job->JobLevel() : 1);
  return skills.FindClassIdByButtonTpye(button) == skill.ClassId() ? skills.UseSkillByButtonType(button) : UseSkillResult::NotSlot;
}

PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT ReplyOf(UseSkillResult result) {
  using enum PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT;
  // Indexed by the number of the result, so the order must be that of UseSkillResult. A new result
  // needs an entry at its own place, or the index runs past the end.
  constexpr PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT kReplies[] = {
      SUCCESS,         INVALID, FAILED_NO_INSTANCE, FAILED_NOT_CANCELABLE, FAILED_REST_COOLDOWN, FAILED_NOT_CHANGEABLE, FAILED_NOT_TARGETED,
      FAILED_NOT_SLOT, FAILURE};
  return kReplies[static_cast<size_t>(result)];
}

}  // namespace

// A player from here has a map, and StartAttack relies on that when it looks up the target.
Ptr<FieldObject> ClientPacketDispatcher::FightingPlayer() const {
  const auto player = Player();
  return player && player->IsAlive() && player->CurrentMap() && !player->CurrentMap()->IsAutoField ? player : nullptr;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY& request) {
  PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL reply;
  reply.skillHandle = request.skillHandle;
  // Refusals are answered too. SkillClassId is filled through the reference, and only once the
  // skill is found, so an earlier refusal leaves it as it was.
  reply.result = ReplyOf(StartAttack(request, reply.SkillClassId));
  SendPacket(reply);
}

// Checks go from the player's place to the skill, the target and the aim, and the first that fails
// gives the result. Only then is the skill used and the attack passed on.
UseSkillResult ClientPacketDispatcher::StartAttack(const PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY& request, int32_t& skillClassId) {
  const auto player = FightingPlayer();
  auto move = player ? player->Mobility() : nullptr;
  if (!move) return UseSkillResult::Invalid;
  const Vec2 position(request.PlayerPosX, request.PlayerPosY);
  // Measured before SetPosition, which would hide it. A difference of 2 passes and 2.5 is refused.
  const double difference = move->Position().DistanceTo(position);
  move->SetPosition({position, 0});
  if (difference > kMaxPositionDifference) {
    Logger::Log::Warn("PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY", "pos diff is {0}. this request is skipped.", difference);
    return UseSkillResult::Invalid;
  }
  const auto skills = player->SkillInventory();
  if (!skills) return UseSkillResult::Invalid;
  const auto skill = skills->FindSkillByHandle(request.skillHandle);
  if (!skill) return UseSkillResult::NoInstance;
  skillClassId = skill->ClassId();
  const auto target = player->CurrentMap()->GetFieldObject(request.mainTargetHandle);
  if (target && target->IgnoreTargeting()) return UseSkillResult::NotTargeted;
  if (const auto aimed = Aim(*player, *skill, target, request); aimed != UseSkillResult::Success) return aimed;

  // A channelled skill may wait for its next use.
  if (const auto channeling = skill->ChannelingData();
      skill->ActiveType() == CasterState::Channeling && channeling &&
      channeling->ChannelingActiveType == ChannelingData::EChannelingActiveType::repeatwait && player->CasterState() != CasterState::None) {
    // The caster is busy here. Unless it is channelling, the player has to wait.
    if (player->CasterState() != CasterState::Channeling) return UseSkillResult::RestCooldown;
    // The running channel is told of the use instead of starting the skill anew, so this branch
    // returns without Use and UpdateAttackStart.
    if (auto caster = player->SkillCaster()) caster->WaitSkillUsed = true;
    const bool isInReach = !target || skill->Position().DistanceTo(position) <= ReachOf(*skill, *target);
    return isInReach ? UseSkillResult::Success : UseSkillResult::Invalid;
  }

  const UseSkillResult result = Use(*player, *skills, *skill);
  // A skill that wasn't used must not be announced as an attack or change the target to chase.
  if (result != UseSkillResult::Success) return result;
  const Vec2 aim = skill->Position();
  if (auto sync = player->Synchronize())
    sync->UpdateAttackStart(skillClassId, static_cast<float>(aim.X), static_cast<float>(aim.Y), request.mainTargetHandle);
  if (auto battle = player->Battle()) battle->ChaseTarget(target);
  return result;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_CANCEL_SKILL& request) {
  const auto player = FightingPlayer();
  const auto skills = player ? player->SkillInventory() : nullptr;
  const auto current = skills ? skills->CurrentSkillInstance() : nullptr;
  // The skill may have ended, or another begun, since the client asked; the handle keeps the
  // request from cancelling the wrong one.
  if (!current || current->Handle() != request.handleOfSkillToCancel) return;
  if (auto caster = player->SkillCaster()) caster->Canceled(true);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_STANCE_CHNAGE& request) {
  if (auto stances = Player() ? Player()->StanceManager() : nullptr) stances->ChangeStance(request.stanceClassID);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED& request) {
  const auto player = Player();
  auto battle = player && player->CurrentMap() ? player->Battle() : nullptr;
  if (!battle) return;
  // During an attack the target stays as it is, unless a channelled skill with autotarget is
  // running; then the target may change in mid-use.
  if (player->CurrentAction() == GameCommon::ACTIONFSMSTATE::ATTACK) {
    const auto skills = player->SkillInventory();
    const auto current = skills ? skills->CurrentSkillInstance() : nullptr;
    const auto channeling = current ? current->ChannelingData() : nullptr;
    if (player->CasterState() != CasterState::Channeling || !channeling ||
        channeling->ChannelingType != ChannelingData::EChannelingType::autotarget)
      return;
  }
  const auto target = player->CurrentMap()->GetFieldObject(request.handleOfChaseTarget);
  // An unknown handle, or an object that ignores targeting, is passed on as null rather than
  // dropped.
  battle->ChaseTarget(target && !target->IgnoreTargeting() ? target : nullptr);
}

static PKS_ZC_FIELDOBJECT_CHEER_RESULT::ResultCode Cheer(FieldObject& player, const PKS_CZ_FIELDOBJECT_CHEER_REQUEST& request) {
  using enum PKS_ZC_FIELDOBJECT_CHEER_RESULT::ResultCode;
  const auto map = player.CurrentMap();
  const auto target = map ? map->GetFieldObject(request.TargetHandle) : nullptr;
  if (!target) return Invalid_Target;
  const auto fail = [](const char* why) {
    Logger::Log::Error("PKS_CZ_FIELDOBJECT_CHEER_REQUEST", "{0}", why);
    return Failed;
  };
  const auto cheer = GetClass("Cheer", request.CheerClassId);
  if (!cheer) return fail("AddBuff Invalid Cheer Data");
  // The request gives only the id of a row of Cheer, and that row names the row of Buff.
  const auto buff = GetClass("Buff", cheer->GetStringOrDefault("TargetBuffName"));
  if (!buff) return fail("AddBuff Invalid Buff Data");

  AddBuffMessage message;
  Scripting::BuffHelper::ReadRow(message, *buff);
  // These come after ReadRow so that values from the row can't replace them. Both levels are 1,
  // whatever the player's own level is.
  message.applyChance = 100;
  message.buffLevel = message.casterLevel = 1;
  message.applyType = "Force";
  message.casterHandle = player.Handle();
  Scripting::BuffHelper::Add(&player, target, message);
  // The first notice carries the target's name and the second the player's, so each side reads of
  // the other.
  map->BroadcastNotice(player.Handle(), cheer->GetStringOrDefault("PlayerMsg"), {target->Name()});
  map->BroadcastNotice(target->Handle(), cheer->GetStringOrDefault("TargetMsg"), {player.Name()});
  return Success;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_CHEER_REQUEST& request) {
  if (!Player()) return;
  PKS_ZC_FIELDOBJECT_CHEER_RESULT reply;
  reply.Result = Cheer(*Player(), request);
  SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RESURRECT_CHOICE& request) {
  // The choice only signals the player's tasks; what follows is up to them, and no reply is sent
  // here.
  if (auto tasks = Player() ? Player()->Tasks() : nullptr) tasks->Signal(request.id, request.handle);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
