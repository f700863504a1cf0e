#include "client/Session/PlayerRequests.h"

#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillInstance.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Request.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "rules/GameCommon/CombatNames.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/World.h"

namespace ClientLib {

using namespace Packet::Message;
using Util::Vec2;

bool RequestSkillUse(Client& client, Ptr<SkillInstance> skill, Vec2 castDir, int32_t targetHandle) {
  if (!skill || !client.Player) return false;
  const Ref<FieldObject> player = client.Player;
  player->LookDir(castDir);
  client.SkillRequests->Direction(castDir);
  if (!GameCommon::IsAimedOn(skill->ActiveCondition)) SkillUsage::ResetAiming();
  client.SkillRequests->Await(skill->Handle);
  client.SkillRequests->HideRange(skill->ClassId());
  if (player->IsInAttack()) skill->ServeLastUsageTime = client.Clock->Now() + skill->LoopInterval();

  client.Targets->EndChase();
  client.Targets->Choose(targetHandle);
  ReqZoneCharacterAttackStart(client, castDir, targetHandle, skill->Handle, skill->Position, player->Position());
  return true;
}

// Requests to the zone.

void ReqZoneCharacterMoveDest(Client& client, const DestRequest& request) {
  const auto& [point, polyId] = request.DestPos;
  SendRequest<PKS_CZ_FIELDOBJECT_MOVEDEST>(client, point.X, point.Y, point.Z, polyId, request.UseRoundabout, request.ReqHandle);
}
void ReqZoneCharacterStopMoveDest(Client& client) { SendRequest<PKS_CZ_FIELDOBJECT_STOP_MOVEDEST>(client); }
void ReqZoneCharacterMoveDirStart(Client& client, Vec2 moveDir, Vec2 position) {
  SendRequest<PKS_CZ_FIELDOBJECT_MOVEDIR_START>(client, moveDir.X, moveDir.Y, position.X, position.Y);
}
void ReqZoneCharacterMoveDir(Client& client, Vec2 moveDir) { SendRequest<PKS_CZ_FIELDOBJECT_MOVEDIR>(client, moveDir.X, moveDir.Y); }
void ReqZoneCharacterLookDir(Client& client, Vec2 lookDir) { SendRequest<PKS_CZ_FIELDOBJECT_LOOKDIR>(client, lookDir.X, lookDir.Y); }

void ReqZoneCharacterAttackStart(Client& client, Vec2 direction, int32_t mainTargetHandle, int32_t skillHandle, Vec2 skillPos,
                                 Vec2 playerPos) {
  if (client.Player) client.Player->LastCancelRequestedSkillHandle = 0;
  SendRequest<PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY>(client, direction.X, direction.Y, mainTargetHandle, skillHandle, skillPos.X,
                                                     skillPos.Y, playerPos.X, playerPos.Y);
}
void ReqZoneCharacterCancelSkill(Client& client, int32_t skillHandle) {
  if (client.Player) client.Player->LastCancelRequestedSkillHandle = skillHandle;
  SendRequest<PKS_CZ_FIELDOBJECT_CANCEL_SKILL>(client, skillHandle);
}
void ReqZoneFieldObjectChaseTargetChanged(Client& client, int32_t targetHandle) {
  SendRequest<PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED>(client, targetHandle);
}

void ReqZoneFieldObjectTrigger(Client& client, int32_t targetHandle) {
  if (targetHandle == client.PlayerHandle) return;
  const int32_t quest = client.Quests->CurrentId();
  const auto step = GetChildProgressChecker(client, client.Quests->CurrentIdspace(), quest);
  SendRequest<PKS_CZ_FIELDOBJECT_TRIGGER>(client, Seq<int32_t>{targetHandle}, step ? step->ClassId() : quest);
}

void ReqZoneCharacterJump(Client& client) { SendRequest<PKS_CZ_FIELDOBJECT_JUMP_REQUEST>(client); }
void ReqZoneFieldObjectTargetCheer(Client& client, int32_t targetHandle, int32_t cheerClassId) {
  SendRequest<PKS_CZ_FIELDOBJECT_CHEER_REQUEST>(client, targetHandle, cheerClassId);
}

void ReqWarpByWarpTable(Client& client, int32_t warpTableClassId, bool useAni) {
  SendRequest<PKS_CZ_POINT_WARP>(client, useAni, warpTableClassId);
}
void ReqWarpByZoneTable(Client& client, int32_t zoneTableClassId, bool useAni, Vec2 position, Vec2 direction) {
  SendRequest<PKS_CZ_WARP>(client, useAni, zoneTableClassId, position.X, position.Y, direction.X, direction.Y);
}
void ReqStatueWarp(Client& client, bool useAni, int32_t statueClassId) { SendRequest<PKS_CZ_STATUE_WARP>(client, useAni, statueClassId); }
void ReqZoneWarpDest(Client& client, float x, float y) {
  const Vec2 look = LookDir(client);
  SendRequest<PKS_CZ_FIELDOBJECT_WARPDEST>(client, x, y, look.X, look.Y);
}

}  // namespace ClientLib
