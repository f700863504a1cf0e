// A player's moves to another channel, into a dungeon, or out of the world: its components are
// saved first. Requests that come while one runs are dropped.
//
// Expensive to include: for .cpp files only.
#pragma once

#include "base/Promise.h"
#include "services/WebGameService/Character.h"
#include "wire/Packet/Message/World.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::FieldObjectTravel {

// Starts the saves of all components. Settles when all have, and rejects with the first failure.
Promise<> SaveAll(FieldObject& player);
// Before the last save, whatever way he goes: out of a dungeon, and with a service that listens.
void PrepareToLeave(FieldObject& player);
// Called when the connection ends.
Promise<> NotifyLeaveWorldAndSaveData(FieldObject& player);
// Tells the service, which may refuse. From then on, its errors don't end the session.
Promise<> LeaveWorld(IPersistencyClient& service, int32_t daemonId);
Promise<> LeaveChannelAndSaveData(FieldObject& player);
// Sends the reply, with `save` after the save; a failed save doesn't stop it.
Promise<> OnLeaveChannel(FieldObject& player, const Packet::Message::PKS_ZC_LEAVE_CHANNEL& reply, bool save);
void MoveToZone(FieldObject& player, Packet::Message::PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode, bool save);
void MoveToDungeon(FieldObject& player, int32_t dungeonId, bool isHost, bool isAdditionalReward,
                   const Seq<WebGameService::Contracts::UserChoice>& userChoices);
Promise<> SaveDest(FieldObject& player, int32_t zoneId, Vec2 position, Vec2 lookDir);
// The player stays, so its own position is saved again.
void ForgetDest(FieldObject& player);
Promise<WebGameService::Contracts::CharacterCheckMoveChannel::Response> CheckLeaveChannel(FieldObject& player);

}  // namespace ZoneServerLib::FieldObjectTravel
