#include "client/Session/ZoneRequests.h"

#include "client/Session/Request.h"
#include "client/World/TaskManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Ping.h"
#include "services/WebGameService/Dungeon.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

using namespace Packet::Message;

namespace {

// Unless one of its kind went out a moment ago.
template <class Packet>
bool MaySend(const Client& client) {
  return client.QueryAbleToSendPacket<Packet>(0.5);
}
template <class Packet, class... Values>
bool SendThrottled(Client& client, const Values&... values) {
  if (!MaySend<Packet>(client)) return false;
  SendRequest<Packet>(client, values...);
  return true;
}

}  // namespace

void ReqZonePing(Client& client) {
  client.Ping->Generate();
  SendRequest<PKS_CZ_PING>(client);
}
void ReqZoneEnterServer(Client& client, int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, bool fromBarrack) {
  client.Mode(ServerMode::ZONE_ENTERING);
  SendRequest<PKS_CZ_ENTER_WORLD>(client, client.AccessToken(), lookX, lookY, channelId, fromBarrack);
}
void ReqZoneLoadFinish(Client& client, int32_t zoneClassId) { SendRequest<PKS_CZ_ONLOAD_ZONE>(client, zoneClassId); }
void ReqZoneLeaveWorld(Client& client, PKS_CZ_LEAVE_WORLD::REASON reason) { SendRequest<PKS_CZ_LEAVE_WORLD>(client, reason); }
void ReqZoneLeaveChannel(Client& client, PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode) {
  SendRequest<PKS_CZ_LEAVE_CHANNEL>(client, moveType, channelCode);
}

bool ReqZoneResurrectChoice(Client& client, const Str& id, bool isTown) {
  if (!MaySend<PKS_CZ_RESURRECT_CHOICE>(client)) return false;
  int32_t handle = 0;
  if (const auto offer = isTown ? client.TaskManager->GetTask(TaskType::Resurrect) : nullptr) {
    if (offer->state == TaskState::Process) Logger::Log::Error("ReqZoneResurrectChoice", "dup req, resurrect task already process");
    offer->Process();
    handle = offer->handle;
  }
  SendRequest<PKS_CZ_RESURRECT_CHOICE>(client, id, handle);
  return true;
}

void ReqZoneNotifyMoveDungeon(Client& client, int32_t dungeonId, bool isHost, const Seq<WebGameService::Contracts::UserChoice>& choices) {
  Seq<PKS_CZ_MOVE_DUNGEON::UserChoice> members;
  for (const auto& [familyName, characterName, isMemberHost, isAdditionalReward, reEnter] : choices)
    members.Add({familyName, characterName, isMemberHost, isAdditionalReward, reEnter});
  SendRequest<PKS_CZ_MOVE_DUNGEON>(client, dungeonId, isHost, false, members);
}
void ReqZoneEnterDungeon(Client& client, const Str& channelCode, bool sameDaemon) {
  client.Mode(ServerMode::ZONE_ENTERING);
  SendRequest<PKS_CZ_ENTER_DUNGEON>(client, channelCode, client.AccessToken(), sameDaemon);
}

bool ReqZoneItemUse(Client& client, int32_t itemHandle) { return SendThrottled<PKS_CZ_ITEM_USE>(client, itemHandle); }
bool ReqZoneItemUseAll(Client& client, int32_t itemHandle) { return SendThrottled<PKS_CZ_ITEM_USE_ALL>(client, itemHandle); }
void ReqZoneItemBoxUse(Client& client, int32_t itemHandle, const Seq<int32_t>& choices) {
  SendRequest<PKS_CZ_ITEMBOX_USE>(client, itemHandle, choices);
}
void ReqZoneItemBoxUseAll(Client& client, int32_t itemHandle) { SendRequest<PKS_CZ_ITEMBOX_USE_ALL>(client, itemHandle); }
void ReqZoneItemEquip(Client& client, int32_t itemHandle, int32_t equipSlotId) {
  SendRequest<PKS_CZ_ITEM_EQUIP>(client, itemHandle, equipSlotId);
}

void ReqZoneDialogChoice(Client& client, const Str& id, int32_t handle) {
  SendRequest<PKS_CZ_DIALOG_CHOICE>(client, id, handle);
  client.TaskManager->ExitDialog(handle, "ExitByChoice");
}
void ReqZoneDialogCancel(Client& client, int32_t handle) { SendRequest<PKS_CZ_DIALOG_CANCEL>(client, handle); }
void ReqDialogEnd(Client& client, int32_t handle) { SendRequest<PKS_CZ_DIALOG_END>(client, handle); }
void ReqMovieEnd(Client& client, int32_t handle) { SendRequest<PKS_CZ_MOVIE_END>(client, handle); }
void ReqVideoEnd(Client& client, int32_t handle) { SendRequest<PKS_CZ_VIDEO_END>(client, handle); }

void ReqZoneRecvMails(Client& client, const Seq<uint64_t>& mailGuids) { SendRequest<PKS_CZ_RECEIVE_CHAR_MAILS>(client, mailGuids); }
void ReqZoneRecvFamilyMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids, bool anyCharacterScope) {
  SendRequest<PKS_CZ_RECEIVE_FAMILY_MAILS>(client, mailGuids, playerGuid, anyCharacterScope);
}

void ReqZoneGuildReload(Client& client, PKS_CZ_GUILD_RELOAD::EReloadType reloadType) {
  SendRequest<PKS_CZ_GUILD_RELOAD>(client, reloadType);
}

}  // namespace ClientLib
