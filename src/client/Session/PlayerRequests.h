// Requests for the player's actions in the zone: walk, look, jump, fight, touch, warp.
#pragma once

#include "client/Session/Client.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

struct DestRequest;

// The player uses a skill. False without a player or a skill.
bool RequestSkillUse(Client& client, Ptr<SkillInstance> skill, Util::Vec2 castDir, int32_t targetHandle);

// Requests to the zone.

void ReqZoneCharacterMoveDest(Client& client, const DestRequest& request);
void ReqZoneCharacterStopMoveDest(Client& client);
// Starts a move by direction, or ends it with a zero one; ReqZoneCharacterMoveDir turns it.
void ReqZoneCharacterMoveDirStart(Client& client, Util::Vec2 moveDir, Util::Vec2 position);
void ReqZoneCharacterMoveDir(Client& client, Util::Vec2 moveDir);
void ReqZoneCharacterLookDir(Client& client, Util::Vec2 lookDir);
void ReqZoneCharacterAttackStart(Client& client, Util::Vec2 direction, int32_t mainTargetHandle, int32_t skillHandle, Util::Vec2 skillPos,
                                 Util::Vec2 playerPos);
void ReqZoneCharacterCancelSkill(Client& client, int32_t skillHandle);
void ReqZoneFieldObjectChaseTargetChanged(Client& client, int32_t targetHandle);
// The player has come to an object to deal with it.
void ReqZoneFieldObjectTrigger(Client& client, int32_t targetHandle);
void ReqZoneCharacterJump(Client& client);
void ReqZoneFieldObjectTargetCheer(Client& client, int32_t targetHandle, int32_t cheerClassId);
void ReqWarpByWarpTable(Client& client, int32_t warpTableClassId, bool useAni);
void ReqWarpByZoneTable(Client& client, int32_t zoneTableClassId, bool useAni, Util::Vec2 position, Util::Vec2 direction);
void ReqStatueWarp(Client& client, bool useAni, int32_t statueClassId);
void ReqZoneWarpDest(Client& client, float x, float y);

}  // namespace ClientLib
