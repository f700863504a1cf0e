// Requests to the zone. Those that return whether they were sent are refused within half a second of the last one of their kind.
#pragma once

#include <optional>

#include "client/Fwd.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"

namespace ClientLib {

using Packet::Message::PKS_CZ_GUILD_RELOAD;
using Packet::Message::PKS_CZ_LEAVE_CHANNEL;
using Packet::Message::PKS_CZ_LEAVE_WORLD;

// The session.
void ReqZonePing(Client& client);
void ReqZoneEnterServer(Client& client, int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, bool fromBarrack);
// The front end shows the zone: from now on the zone takes moves.
void ReqZoneLoadFinish(Client& client, int32_t zoneClassId);
void ReqZoneLeaveWorld(Client& client, PKS_CZ_LEAVE_WORLD::REASON reason);
void ReqZoneLeaveChannel(Client& client, PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode);

// After a death: "1" here, for a crystal, "2" where the map begins, "3" here, after a while. In a field or town the offer is under way
// until the zone has answered.
bool ReqZoneResurrectChoice(Client& client, const Str& id, bool isTown);

// Dungeons.
void ReqZoneNotifyMoveDungeon(Client& client, int32_t dungeonId, bool isHost, const Seq<WebGameService::Contracts::UserChoice>& choices);
void ReqZoneEnterDungeon(Client& client, const Str& channelCode, bool sameDaemon);

// Items. Those that use all of them use up the whole stack.
bool ReqZoneItemUse(Client& client, int32_t itemHandle);
bool ReqZoneItemUseAll(Client& client, int32_t itemHandle);
void ReqZoneItemBoxUse(Client& client, int32_t itemHandle, const Seq<int32_t>& choices);
void ReqZoneItemBoxUseAll(Client& client, int32_t itemHandle);
void ReqZoneItemEquip(Client& client, int32_t itemHandle, int32_t equipSlotId);

// Dialogues, movies and videos.
void ReqZoneDialogChoice(Client& client, const Str& id, int32_t handle);
void ReqZoneDialogCancel(Client& client, int32_t handle);
void ReqDialogEnd(Client& client, int32_t handle);
void ReqMovieEnd(Client& client, int32_t handle);
void ReqVideoEnd(Client& client, int32_t handle);

// Mail.
void ReqZoneRecvMails(Client& client, const Seq<uint64_t>& mailGuids);
// For that character, if the mails carry something for one.
void ReqZoneRecvFamilyMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids, bool anyCharacterScope);

// Guild.
void ReqZoneGuildReload(Client& client, PKS_CZ_GUILD_RELOAD::EReloadType reloadType);

}  // namespace ClientLib
