// Entering and leaving the world, zones and channels; warps; keeping the connection alive.
#pragma once

#include <optional>

#include "base/Enum.h"
#include "base/Fields.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// The player stands in the zone; follows each PKS_CZ_ONLOAD_ZONE.
struct PKS_ZC_ZONE_READY : PKS_BASE {
  NO_FIELDS
};

// The first request on a new connection. ChannelId 0 leaves the choice to the zone server; without a look direction
// the saved one holds. FromBarrack: from the character select, not from another channel or server.
struct PKS_CZ_ENTER_WORLD : PKS_BASE {
  Str AccessToken;
  std::optional<float> lookX, lookY;
  int32_t ChannelId{};
  bool FromBarrack{};
  FIELDS(AccessToken, lookX, lookY, ChannelId, FromBarrack)
};

// For developers: enters or resets the test zone, without a character.
struct PKS_CZ_ENTER_TESTMODE : PKS_BASE {
  NO_FIELDS
};

struct PKS_CZ_LEAVE_WORLD : PKS_BASE {
  ENUM(REASON, int32_t, END_GAME, BARRACK_MOVE);
  REASON reason{};
  FIELDS(reason)
};

// ChannelCode is read with ToPublic only; without one the player goes to the last public zone.
struct PKS_CZ_LEAVE_CHANNEL : PKS_BASE {
  ENUM(EMoveType, int32_t, ToPublic, ToLocal, ToMultiDungeon, ToSingleDungeon);
  EMoveType MoveType{};
  Str ChannelCode;
  FIELDS(MoveType, ChannelCode)
};

// The client has loaded the scene of the zone that PKS_ZC_ENTER_ZONE named. Until then the zone takes no movement.
struct PKS_CZ_ONLOAD_ZONE : PKS_BASE {
  int32_t zone_id{};
  FIELDS(zone_id)
};

// Keeps the connection alive and the clocks together.
struct PKS_CZ_PING : PKS_BASE {
  NO_FIELDS
};

// To a warp statue that the player has found.
struct PKS_CZ_STATUE_WARP : PKS_BASE {
  bool UseAni{};
  int32_t StatueClassId{};
  FIELDS(UseAni, StatueClassId)
};

// To a row of the table "Warp".
struct PKS_CZ_POINT_WARP : PKS_BASE {
  bool UseAni{};
  int32_t WarpTableClassId{};
  FIELDS(UseAni, WarpTableClassId)
};

struct PKS_CZ_WARP : PKS_BASE {
  bool UseAni{};
  int32_t ZoneTableClassId{};
  float PosX{}, PosY{}, DirX{}, DirY{};
  FIELDS(UseAni, ZoneTableClassId, PosX, PosY, DirX, DirY)
};

// id: the handle of the player's own field object.
struct PKS_ZC_ENTER_WORLD : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAIL_NO_CHARACTER, FAIL_NO_ZONE);
  int32_t id{};
  Ref<PKS_ZC_INVENTORY_EQUIP> equipSlot;
  int32_t zoneId{};
  RESULT result{};
  FIELDS(id, equipSlot, zoneId, result)
};

struct PKS_ZC_LEAVE_WORLD : PKS_BASE {
  ENUM(RESULT, int32_t, FAIL, BARRACK_MOVE, EXIT);
  RESULT result{};
  FIELDS(result)
};

// How the client is to move, if ReadyToMove; else the move was refused. Ip and Port count with ToZone and
// ToDungeon_OtherDaemon, DungeonName with dungeons, the look direction with ToZone.
struct PKS_ZC_LEAVE_CHANNEL : PKS_BASE {
  ENUM(EType, int32_t, ToZone, ToLocal, ToDungeon_OtherDaemon, ToDungeon_SameDaemon, ToDungeon_Local, ToMultiDungeon, ToSameDaemon);
  EType MoveType{};
  bool ReadyToMove{};
  Str Ip;
  int32_t Port{};
  Str ChannelCode, DungeonName;
  std::optional<float> LookX, LookY;
  FIELDS(MoveType, ReadyToMove, Ip, Port, ChannelCode, DungeonName, LookX, LookY)
};

// Load this zone, then answer PKS_CZ_ONLOAD_ZONE. timestamp becomes the client's clock.
struct PKS_ZC_ENTER_ZONE : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAIL_NO_ZONE);
  RESULT result{};
  int32_t zoneID{};
  Str channelCode;
  double timestamp{};
  Reserved Gap;
  float LookX{}, LookY{};
  FIELDS(result, zoneID, channelCode, timestamp, Gap, LookX, LookY)
  Str ToString() const override;
};

// Return from the public channel to the zone server in this process.
struct PKS_ZC_BACK_LOCAL_SERVER : PKS_BASE {
  NO_FIELDS
};

// The entry into a dungeon failed: return to the zone server before it.
struct PKS_ZC_BACK_LAST_SERVER : PKS_BASE {
  NO_FIELDS
};

// timestamp becomes the client's clock.
struct PKS_ZC_PING : PKS_BASE {
  double timestamp{};
  FIELDS(timestamp)
};

// The quest's next step can only be played in the private channel.
struct PKS_ZC_PRIVATE_CHANNEL_ONLY : PKS_BASE {
  NO_FIELDS
};

// Outcome of the three warp requests.
struct PKS_ZC_FIELDOBJECT_WARP : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, SUCCESS_STOP_AUTO, FAIL_INTERRUPTED, FAIL_NOT_ENOUGH_BONUS_TP, FAIL_INACCESSIBLE_ZONE);
  RESULT result{};
  int32_t destZone{};
  FIELDS(result, destZone)
};

// In seconds.
struct PKS_ZC_FADE_IN_OUT : PKS_BASE {
  float inDuration{}, outDuration{}, waitTime{};
  FIELDS(inDuration, outDuration, waitTime)
};

// reason is for the log.
struct PKS_ZC_SERVER_EXIT : PKS_BASE {
  Str reason;
  FIELDS(reason)
};

struct PKS_ZC_KICKOUT : PKS_BASE {
  ENUM(REASON, int32_t, Unknown, DoubleLogin, GMBan, MaintenancePreparation);
  REASON reasonCode{};
  FIELDS(reasonCode)
};

}  // namespace Packet::Message
