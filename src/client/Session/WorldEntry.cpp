#include "client/Session/WorldEntry.h"

#include "base/EnumInfo.h"
#include "base/Numbers.h"
#include "base/Promise.h"
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Chat/ChatOperations.h"
#include "client/Matching/MatchingOperations.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/Subject.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "client/World/SkillObjectManager.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "navigation/PathFinder/NavInfo.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {

using namespace Packet::Message;
using GameCommon::FieldMapType;
using Logger::Log::Error;

namespace {

constexpr int32_t kMaxMovingObjects = 100;

// Test and "keep" zones count as ordinary ones without a word.
FieldMapType ReadMapType(const Str& category) {
  FieldMapType type;
  if (TryParseEnum(category, type)) return type;
  if (category.view().find("test") == std::string_view::npos && category.view().find("keep") == std::string_view::npos)
    Error("Client_Response.Move", "zone class has wrong category - {0}, Not matching with enum FieldMapType", category);
  return FieldMapType::Zone;
}

}  // namespace

void EnterWorld(Client& client, const PKS_ZC_ENTER_WORLD& pks) {
  client.PlayerHandle = pks.id;
  for (const auto& equip : pks.equipSlot->slots) client.Character->Equip(equip.slotId, equip.itemHandle);
  if (Globals::OnEnterWorldHandler) Globals::OnEnterWorldHandler();
}

void EnterZone(Client& client, const PKS_ZC_ENTER_ZONE& pks) {
  const auto zone = IES::IESTableManager::GetClass("Zone", pks.zoneID);
  client.ZoneId(pks.zoneID);
  client.ChannelCode = pks.channelCode;
  const auto parts = Split(client.ChannelCode.view(), '-');
  if (parts.size() < 3) {
    Error("ClientLib.EnterZone", "channel code is wrong : {0}", pks.channelCode);
    return;
  }
  if (!zone) {
    Error("ClientLib.EnterZone", "not found zone : {0}", pks.zoneID);
    return;
  }
  client.CurrentMapType = ReadMapType(zone->Category());
  client.Clock->Set(pks.timestamp);

  client.NavInfo = Ref<PathFinder::NavInfo>::New();
  client.NavInfo->Initialize(Globals::GetDataPath(Format("shared_client_zone/zone_navmesh/{0}.bytes", zone->GetStringOrDefault("Scene"))),
                             kMaxMovingObjects);
  if (client.CurrentFieldMap) client.CurrentFieldMap->OnRemove();
  client.CurrentFieldMap = Ref<FieldMap>::New(zone, client);
  client.ClearFieldObjects();
  client.ClearFollowers();
  client.SkillObjectManager->Clear();
  client.End(Ended::Zone);
  InitCurrQuest(client);
  if (Globals::OnEnterZoneHandler) Globals::OnEnterZoneHandler(client);
}

void LeaveWorld(Client& client, PKS_ZC_LEAVE_WORLD::RESULT result) {
  if (result == PKS_ZC_LEAVE_WORLD::RESULT::FAIL) return;
  const bool toBarrack = result == PKS_ZC_LEAVE_WORLD::RESULT::BARRACK_MOVE;
  client.Reset();
  client.Disconnect(toBarrack ? ServerMode::BARRACK : ServerMode::NONE);
  if (toBarrack) {
    client.Chat->Leave();
    client.Matching->Service().Disconnect();
  }
  client.Quests->Current({});
}

}  // namespace ClientLib
