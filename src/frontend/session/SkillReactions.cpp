// What skills put into the field, and where they will strike.
#include "client/Session/Client.h"
#include "client/World/SkillObjectManager.h"
#include "frontend/effects/AreaIndicatorLoader.h"
#include "frontend/effects/ZelkorSkillObjectManager.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "wire/Packet/Message/Combat.h"

using namespace Packet::Message;

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_SKILLOBJECT_SPAWNED& packet) {
  ZelkorSkillObjectManager::SpawnedSkillObject({packet.sx, 0, packet.sy}, {packet.gx.value_or(0), 0, packet.gy.value_or(0)}, packet.handle);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_SKILLOBJECT_DESPAWNED& packet) {
  ZelkorSkillObjectManager::RemoveByHandle(packet.handle);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_CC_SKILL_AREA_SHOW& packet) {
  if (const auto area = client_.SkillObjectManager->TryGetSkillArea(packet.SkillObjKey)) AreaIndicatorLoader::Show(*area);
}
