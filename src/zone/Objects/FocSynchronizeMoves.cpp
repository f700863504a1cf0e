#include "foundation/Util/Vec3.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

void FocSynchronize::UpdateMovePacketInfo() {}
void FocSynchronize::SyncMoveInfo() {}
void FocSynchronize::SyncDestMoveInfo() {}
void FocSynchronize::ResetSyncMoveInfo() {}
void FocSynchronize::UpdateMoveTimestamp(double timestamp) {}
void FocSynchronize::UpdateLookPacket(float lookX, float lookY) {}
void FocSynchronize::SyncLook() {}
void FocSynchronize::UpdateFixedMoveInfo(Vec3 dist, float duration, Util::EasingType type, Util::EasingFlag flag) {}
void FocSynchronize::UpdateActionPacketInfo() {}
void FocSynchronize::SyncActionFsm() {}
void FocSynchronize::UpdateAttackStart(int32_t skillId, float skillPosX, float skillPosY, int32_t targetHandle) {}
void FocSynchronize::UpdateKillerInfo(int32_t killerHandle) {}
void FocSynchronize::UpdateStancePacketInfo() {}
void FocSynchronize::UpdateStancePacketInfo(int32_t jobClassId, int32_t stanceClassId) {}
void FocSynchronize::SyncStanceInfo() {}
void FocSynchronize::UpdateFactionPacketInfo() {}
void FocSynchronize::SyncFaction() {}
void FocSynchronize::UpdatePartnerPacketInfo() {}
void FocSynchronize::SyncPartnerID() {}

}  // namespace ZoneServerLib::Components::Basic
