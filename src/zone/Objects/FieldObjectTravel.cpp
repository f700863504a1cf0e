#include "zone/Objects/FieldObjectTravel.h"

namespace ZoneServerLib::FieldObjectTravel {

Seq<Promise<>> GetSaveData(FieldObject& player) { return {}; }
Promise<> NotifyLeaveWorldAndSaveData(FieldObject& player) { return {}; }
Promise<> LeaveChannelAndSaveData(FieldObject& player) { return {}; }
Promise<> OnLeaveChannel(FieldObject& player, const Packet::Message::PKS_ZC_LEAVE_CHANNEL& reply, bool save) { return {}; }
void MoveToZone(FieldObject& player, Packet::Message::PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode, bool save) {}
void MoveToDungeon(FieldObject& player, int32_t dungeonId, bool isHost, bool isAdditionalReward,
                   const Seq<WebGameService::Contracts::UserChoice>& userChoices) {}
Promise<> SaveDest(FieldObject& player, int32_t zoneId, Vec2 position, Vec2 lookDir) { return {}; }
Promise<WebGameService::Contracts::CharacterCheckMoveChannel::Response> CheckLeaveChannel(FieldObject& player) { return {}; }

}  // namespace ZoneServerLib::FieldObjectTravel
