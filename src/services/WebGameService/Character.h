// Creating a character, and its way between barrack and zones.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Create a character in a slot of the family.
struct CharacterCreate {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, Ok, NotFoundFamilyIdx, NotFoundCharIdx, ShortageSlot, NotEmptySlot, MaxSlotCountOver, InvalidName,
         InvalidData);
    ErrorCode Error{};
    bool IsCharCreated{};   // the character exists after the call
    int32_t NameChecker{};  // result code of the server's name check
    Ref<Models::Persistency::SimplePcLoadInfo> Info;
    FIELDS(Error, IsCharCreated, NameChecker, Info)
  };
  int32_t Version{};
  Str Name;
  int32_t Slot{};
  int32_t PcId{};  // row of the table "PC"
  int32_t Gender{}, PresetId{}, HairIndex{}, HairColorIndex{}, SkinIndex{}, EyebrowIndex{}, VoiceIndex{};
  FIELDS(Version, Name, Slot, PcId, Gender, PresetId, HairIndex, HairColorIndex, SkinIndex, EyebrowIndex, VoiceIndex)
  WEB_ROUTE(POST, "/character", Response)
};

// Ask whether the character is to re-enter another channel.
struct CharacterCheckMoveChannel {
  struct Response {
    bool Result{};  // the character is to re-enter the channel given
    Str Ip;
    int32_t Port{};
    Str ChannelCode;
    FIELDS(Result, Ip, Port, ChannelCode)
  };
  NO_FIELDS
  ZONE_ROUTE(GET, "/character/check/reenter", Response)
};

// Enter the zone where the character last was.
struct EnterZoneByLastId {
  struct Response {
    ENUM(ErrorCode, int32_t, Default, Ok, PlayerIsNullOrDelete, NotFoundConnectZone);
    Str Ip;
    int32_t Port{}, ZoneId{};
    float PosX{}, PosY{};
    ErrorCode Error{};
    FIELDS(Ip, Port, ZoneId, PosX, PosY, Error)
  };
  NO_FIELDS
  ZONE_ROUTE(POST, "/character/enterzone/id", Response)
};

// Enter a zone channel given by its channel code.
struct EnterZoneByChannelCode {
  struct Response {
    ENUM(ErrorCode, int32_t, Default, Ok, PlayerIsNullOrDelete, NotFoundConnectZone, DiscordDb, PlayerBan);
    bool IsSameServer{};
    Str Ip;
    int32_t Port{}, ZoneId{}, SelectSlot{}, Channel{};
    ErrorCode Error{};
    FIELDS(IsSameServer, Ip, Port, ZoneId, SelectSlot, Channel, Error)
  };
  Str CharName, ChannelCode;
  double LookX{};  // facing direction, x
  double LookY{};  // facing direction, y
  FIELDS(CharName, ChannelCode, LookX, LookY)
  ZONE_ROUTE(POST, "/character/enterzone_ch_code", Response)
};

// Enter the world with a character: ask which zone server to connect to.
struct EnterZoneServer {
  Str CharName;
  bool IsPrivate{};  // into the private field, which runs in process
  FIELDS(CharName, IsPrivate)
  WEB_ROUTE(POST, "/character/enterzoneserver", EnterZoneByChannelCode::Response)
};

// Ask for a replacement zone server after the connection to one was lost.
struct FailoverZoneServer {
  struct Response {
    ENUM(ErrorCode, int32_t, Ok, NotConnectedZoneServer, NotFoundZoneServer);
    Str Ip;
    int32_t Port{};
    ErrorCode Error{};
    FIELDS(Ip, Port, Error)
  };
  float PosX{}, PosY{};
  int32_t ZoneId{};
  FIELDS(PosX, PosY, ZoneId)
  WEB_ROUTE(POST, "/character/failover/zoneserver", Response)
};

// Notice that the character is entering a zone.
struct CharacterNotifyEntering {
  struct Response {
    Str ChannelCode;
    FIELDS(ChannelCode)
  };
  NO_FIELDS
  ZONE_ROUTE(POST, "/character/notify/enter", Response)
};

// Notice that the character is entering an instance dungeon.
struct CharacterNotifyEnteringInstance {
  struct Response {
    Str ChannelCode;
    FIELDS(ChannelCode)
  };
  int32_t DungeonId{};
  FIELDS(DungeonId)
  ZONE_ROUTE(POST, "/character/notify/enter/instance", Response)
};

// Notice that the character has entered a map.
struct CharacterNotifyEnteredMap {
  ENUM(EnterMapType, int32_t, Barrack, ReEnter, Instance, Move, Cheat, Warp, WarpStatue, Direct, Undefine);
  struct Response {
    NO_FIELDS
  };
  Str ActionId;  // the action that caused the entry, for the logs
  Str ChannelCode;
  int32_t ZoneId{};
  float PosX{}, PosY{};
  EnterMapType Type{};
  bool SameDaemon{};
  int32_t DungeonId{};
  FIELDS(ActionId, ChannelCode, ZoneId, PosX, PosY, Type, SameDaemon, DungeonId)
  ZONE_ROUTE(POST, "/character/notify/entered", void)
};

// Notice that the character returned to the barrack.
struct CharacterNotifyExit {
  struct Response {
    NO_FIELDS
  };
  NO_FIELDS
  ZONE_ROUTE(POST, "/character/notify/exit", Response)
};

// Notice that the character left the world.
struct CharacterNotifyLeave {
  struct Response {
    bool Success{};
    Str Error;
    FIELDS(Success, Error)
  };
  int32_t DaemonId{};  // identifier of the server process left
  FIELDS(DaemonId)
  ZONE_ROUTE(POST, "/character/notify/leave", Response)
};

// Notice that the character entered the in-process zone.
struct LocalCharacterNotifyEnter {
  NO_FIELDS
  ZONE_ROUTE(POST, "/local/family/char/notify/enter", CharacterNotifyEntering::Response)
};

// List the channels of a zone.
struct GetChannelListOfZone {
  int32_t ZoneIdToReq{};  // the zone whose channels are listed
  FIELDS(ZoneIdToReq)
  WEB_ROUTE(GET, "/zoneserver/channel_list_of_zone", Seq<ServiceCommon::SimpleChannelInfo>)
};

}  // namespace WebGameService::Contracts
