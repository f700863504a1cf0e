// Packets about an object's movement, look and actions.
#include <cmath>

#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/FactionTable.h"
#include "wire/Packet/Message/FieldObject.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocPartner.h"
#include "zone/Combat/FocResource.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using enum GameCommon::ACTIONFSMSTATE;

// Movement and look.

void FocSynchronize::OnLateUpdate(double) {
  FieldObject& fo = *Parent();
  if (!fo.CurrentMap()) return;
  // Comes before the fixed-move branch, so a turn can still be sent while a knockback or quick
  // move holds back the positions.
  SyncLook();

  const auto action = fo.CurrentAction();
  const auto skill = action == ATTACK ? fo.CurrentSkillInstance() : nullptr;
  if (action == KNOCKBACK || action == QUICKMOVE || (skill && skill->MovementData())) {
    // One packet describes the whole move, so no positions are sent while it runs. std::exchange
    // empties fixedMoveInfo_ as it takes the packet, so later updates during the same move
    // broadcast nothing more.
    if (const auto move = std::exchange(fixedMoveInfo_, nullptr)) Broadcast(*move);
    return;
  }
  const double now = Util::Time::GetAppTime();
  // A state change goes out at once, while a mere position change waits until more than
  // MsMoveSyncInterval has passed since the last sync. The factor 1000 brings the gap to the
  // interval's unit: with an interval of 200, a gap of 0.15 gives 150 and waits, and one of 0.25
  // gives 250 and is sent.
  if (IsStateInSync && (IsPosInSync || (now - posSyncTime_) * 1000 <= static_cast<double>(MsMoveSyncInterval))) return;
  SyncMoveInfo();
  // Both flags are set even if SyncMoveInfo found nothing worth broadcasting, or later updates
  // would keep trying.
  IsPosInSync = IsStateInSync = true;
  posSyncTime_ = now;
}

void FocSynchronize::UpdateMovePacketInfo() {
  FieldObject& fo = *Parent();
  // Without an action agent or a map the packet keeps its previous contents.
  if (!packetInfo_ || !fo.ActionAgent() || !fo.CurrentMap()) return;
  auto move = fo.Mobility();
  // A destination is read only for movement of type Dest. Other movement, or none, sends a default
  // Vec2 as dx and dy.
  const bool hasDest = move && move->CurrentMovementType() == MovementRequestType::Dest;
  const Vec2 dest = hasDest ? move->Destination().Point2D() : Vec2();
  auto& info = *packetInfo_->MoveInfo;
  info.moveType = fo.IsInMove();
  info.x = static_cast<float>(fo.Position().X);
  info.y = static_cast<float>(fo.Position().Y);
  info.dx = static_cast<float>(dest.X);
  info.dy = static_cast<float>(dest.Y);
  info.timestamp = Timestamp();
}

void FocSynchronize::SyncMoveInfo() {
  if (!packetInfo_) return;
  // Must run before the packet is filled, since UpdateMovePacketInfo reads the position and
  // destination from the object.
  if (auto move = Parent()->Mobility()) move->UpdateMove();
  UpdateMovePacketInfo();
  const auto& info = *packetInfo_->MoveInfo;
  const auto isFar = [](float a, float b) { return std::abs(a - b) > 0.001f; };
  // Nothing is sent if place and move type match the last broadcast and the timestamps are at most
  // 1 apart. An object standing still is therefore repeated now and then: last sent at 10, it is
  // skipped at 10.6 and sent at 11.5.
  if (!isFar(info.x, lastSyncPos_.x) && !isFar(info.y, lastSyncPos_.y) && info.moveType == lastSyncPos_.moveType &&
      std::abs(info.timestamp - lastSyncPos_.timestamp) <= 1)
    return;
  Broadcast(info);
  // Stored only after a broadcast, so small steps add up against the last place sent. Two steps of
  // 0.0006 make 0.0012, which passes the 0.001 limit on the second.
  lastSyncPos_ = {info.timestamp, info.x, info.y, info.moveType};
}

void FocSynchronize::ResetSyncMoveInfo() {
  if (!packetInfo_) return Logger::Log::Error("ZoneServerLib", "{0}.{1} - moveFsm was null", "FocSynchronize", "ResetSyncMoveInfo");
  // The reset goes out however little has changed. lastSyncPos_ is left alone, so the next
  // SyncMoveInfo still compares with its own last broadcast.
  UpdateMovePacketInfo();
  PKS_ZC_FIELDOBJECT_MOVEFSM_RESET reset;
  reset.MoveInfo = packetInfo_->MoveInfo;
  Broadcast(reset);
}

void FocSynchronize::UpdateLookPacket(float lookX, float lookY) {
  // Set before the packet check, so the flag is raised even when there is no packet to fill.
  IsDirPksUpdated = true;
  if (!packetInfo_) return;
  auto& look = *packetInfo_->lookInfo;
  look.lookX = lookX;
  look.lookY = lookY;
  look.timestamp = Timestamp();
}

void FocSynchronize::SyncLook() {
  FieldObject& fo = *Parent();
  if (!packetInfo_ || fo.IsInMove()) return;
  // Cast before comparing, because the packet was filled from floats. The double 0.1 differs from
  // 0.1f, so uncast values would look changed on each call.
  const auto x = static_cast<float>(fo.LookDirection().X), y = static_cast<float>(fo.LookDirection().Y);
  // The comparison is exact. Clearing IsDirInSync forces a send even if the direction is the same.
  if (IsDirInSync && x == packetInfo_->lookInfo->lookX && y == packetInfo_->lookInfo->lookY) return;
  UpdateLookPacket(x, y);
  Broadcast(*packetInfo_->lookInfo);
  IsDirInSync = true;
}

void FocSynchronize::UpdateFixedMoveInfo(Vec3 dist, float duration, Util::EasingType type, Util::EasingFlag flag) {
  FieldObject& fo = *Parent();
  // Only stores the packet; OnLateUpdate broadcasts it. A second call before that replaces the
  // first. Start position and look direction are those at the time of the call.
  fixedMoveInfo_ = Ref<PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO>::New();
  auto& move = *fixedMoveInfo_;
  move.Handle = fo.Handle();
  move.StartX = static_cast<float>(fo.Position().X);
  move.StartY = static_cast<float>(fo.Position().Y);
  move.LookdirX = static_cast<float>(fo.LookDirection().X);
  move.LookdirY = static_cast<float>(fo.LookDirection().Y);
  move.DistX = static_cast<float>(dist.X);
  move.DistY = static_cast<float>(dist.Y);
  move.DistZ = static_cast<float>(dist.Z);
  move.Duration = duration;
  move.EasingType = static_cast<int32_t>(type);
  move.EasingFlag = static_cast<int32_t>(flag);
}

// Actions.

static void Tell(FieldObject& fo, PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK& attack) {
  // The caster and the skill inventory are used unchecked, so the caller has to make sure that
  // both exist.
  const auto state = fo.SkillCaster()->CasterState();
  const auto battle = fo.Battle();
  const auto skill = fo.SkillInventory()->CurrentSkillInstance();
  attack.LookDirX = static_cast<float>(fo.LookDirection().X);
  attack.LookDirY = static_cast<float>(fo.LookDirection().Y);
  attack.casterState = static_cast<int32_t>(state);
  attack.targetHandle = battle ? battle->ChaseTargetHandle : 0;
  attack.isCurrSkillNull = !skill;
  attack.skillAnimId = skill ? skill->CasterStateAnimIndex() : 0;
  attack.skillLength = skill ? static_cast<float>(skill->GetAnimEvent(state).SkillLength) : 0;
  // Without a current skill, the id, position and target below keep what they held, for instance
  // from UpdateAttackStart, and isCurrSkillNull marks the case.
  if (!skill) return;
  attack.skillId = skill->ClassId();
  attack.skillPosX = static_cast<float>(skill->Position().X);
  attack.skillPosY = static_cast<float>(skill->Position().Y);
  attack.skillTargetHandle = skill->TargetHandle();
}

void FocSynchronize::UpdateActionPacketInfo() {
  FieldObject& fo = *Parent();
  if (!packetInfo_ || !fo.ActionAgent()) return;
  auto& info = *packetInfo_->action;
  auto battle = fo.Battle();
  const auto action = fo.CurrentAction();
  info.action = static_cast<int32_t>(action);
  info.timestamp = Timestamp();

  // The action decides which of the two detail packets is attached; the other is cleared so that
  // no details of an earlier action go along.
  switch (action) {
    case DEAD:
      // A resource keeps its killer in its own component, other objects in the battle component.
      // Either way 0 stands for no known killer, and a handle set earlier by UpdateKillerInfo is
      // overwritten.
      if (fo.HasTag(EFOTag::Resource)) {
        auto resource = fo.Resource();
        info.killerHandle = resource ? resource->KillerHandle : 0;
      } else {
        const auto killer = battle ? battle->Killer() : nullptr;
        info.killerHandle = killer ? killer->Handle() : 0;
      }
      [[fallthrough]];
    case JUMP:
    case MOVE:
    case IDLE:
      info.attack_info = nullptr;
      info.attached_info = nullptr;
      break;
    case ATTACHED:
      info.attack_info = nullptr;
      info.attached_info = Ref<PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACHED>::New();
      // Without a battle component the new packet goes out with its default values.
      if (battle) {
        info.attached_info->AttachCasterHandle = battle->AttachedInfo.AttachCasterHandle;
        info.attached_info->AttachedBuffClassId = battle->AttachedInfo.AttachedBuffClassId;
        info.attached_info->AttachedDummyOrder = battle->AttachedInfo.AttachedDummyOrder;
      }
      break;
    case ATTACK:
      if (!fo.SkillCaster() || !fo.SkillInventory()) return;
      // An existing packet is reused, so that what UpdateAttackStart put there survives until Tell
      // has a current skill to replace it with.
      if (!info.attack_info) info.attack_info = Ref<PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK>::New();
      Tell(fo, *info.attack_info);
      info.attached_info = nullptr;
      break;
    // Remaining actions, such as KNOCKBACK and QUICKMOVE, keep whatever details are attached.
    default:
      break;
  }
}

void FocSynchronize::SyncActionFsm() {
  // Refreshing first means that callers needn't update the packet themselves.
  UpdateActionPacketInfo();
  if (packetInfo_) Broadcast(*packetInfo_->action);
}

void FocSynchronize::UpdateAttackStart(int32_t skillId, float skillPosX, float skillPosY, int32_t targetHandle) {
  if (!packetInfo_) return;
  // A fresh packet drops the fields of the previous attack. Nothing is broadcast here, and the
  // action itself stays as it is until UpdateActionPacketInfo runs.
  packetInfo_->action->attack_info = Ref<PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK>::New();
  auto& attack = *packetInfo_->action->attack_info;
  attack.skillId = skillId;
  attack.skillPosX = skillPosX;
  attack.skillPosY = skillPosY;
  attack.skillTargetHandle = targetHandle;
}

void FocSynchronize::UpdateKillerInfo(int32_t killerHandle) {
  if (packetInfo_) packetInfo_->action->killerHandle = killerHandle;
}

// Stance, faction, partner.

void FocSynchronize::UpdateStancePacketInfo() {
  FieldObject& fo = *Parent();
  auto stances = fo.StanceManager();
  const auto stance = stances ? stances->CurrentStance() : nullptr;
  const auto job = fo.CurrentJob();
  const int32_t stanceId = stance ? stance->ClassId() : 0;
  // If there is no current stance, the job's last one is used: with stance id 0 and a
  // JobLastStanceClassId of 12, the packet gets 12. Without a job too, both ids are 0.
  UpdateStancePacketInfo(job ? job->ClassId() : 0, stanceId == 0 && job ? job->JobLastStanceClassId() : stanceId);
}

void FocSynchronize::UpdateStancePacketInfo(int32_t jobClassId, int32_t stanceClassId) {
  if (!packetInfo_) return;
  packetInfo_->stanceInfo->jobId = jobClassId;
  packetInfo_->stanceInfo->stanceId = stanceClassId;
}

void FocSynchronize::SyncStanceInfo() {
  // Recomputes both ids from the object, so values set directly through the two-argument overload
  // are replaced before the broadcast.
  UpdateStancePacketInfo();
  if (packetInfo_) Broadcast(*packetInfo_->stanceInfo);
}

// False if the table has no such faction.
bool FocSynchronize::TryUpdateFaction() {
  const Str name = Parent()->Faction();
  const int32_t id = GameCommon::FactionTable::GetFactionID(name);
  // For an unknown name the packet keeps its previous id. The result depends on the name alone, so
  // it is true even when there is no packet to write to.
  if (id == -1) {
    Logger::Log::Error(Parent()->ClassName(), "{0} is not a valid faction name", name);
  } else if (packetInfo_) {
    packetInfo_->factionInfo->factionId = id;
  }
  return id != -1;
}

// Drops the result: an unknown name is logged, and the caller isn't told.
void FocSynchronize::UpdateFactionPacketInfo() { TryUpdateFaction(); }

void FocSynchronize::SyncFaction() {
  // An unknown name has been logged by now, and broadcasting would only repeat the old faction.
  if (!TryUpdateFaction()) return;
  if (packetInfo_) return Broadcast(*packetInfo_->factionInfo);
  Logger::Log::Error(Parent()->ClassName(), "PacketInfo does not hold an instance of factionInfo(PKS_ZC_FIELDOBJECT_FACTION)");
}

void FocSynchronize::UpdatePartnerPacketInfo() {
  auto partner = Parent()->Partner();
  // 0 tells clients that the object has no partner component.
  if (packetInfo_) packetInfo_->PartnerInfo->PartnerID = partner ? partner->PartnerID() : 0;
}

void FocSynchronize::SyncPartnerID() {
  UpdatePartnerPacketInfo();
  if (packetInfo_) Broadcast(*packetInfo_->PartnerInfo);
}

}  // namespace ZoneServerLib::Components::Basic
