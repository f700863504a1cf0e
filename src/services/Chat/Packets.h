// The packets of the chat service. Each travels as one line: its wire name, a comma
// and its fields as a JSON object. The two directions have names of their own.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ChatService::Interface {

ENUM(EChannelType, int32_t, World, Zone, Guild, Direct);
ENUM(ESystemType, int32_t, System, Notice);

// To the service.

struct PACKET_CS_PING {
  static constexpr char WireName[] = "RequestPing";
  NO_FIELDS
};

struct PACKET_CS_ENTER {
  static constexpr char WireName[] = "Enter";
  Str FamilyName;
  Str Field;  // class name of the current zone
  Str GuildName;
  FIELDS(FamilyName, Field, GuildName)
};

struct PACKET_CS_CHAT {
  static constexpr char WireName[] = "Chat";
  EChannelType Type{};
  Str Message;
  Str Guid;  // of the caller's choice; may be absent
  FIELDS(Type, Message, Guid)
};

struct PACKET_CS_CHAT_DIRECT {
  static constexpr char WireName[] = "DirectChat";
  Str TargetName;  // the family addressed
  Str Message;
  FIELDS(TargetName, Message)
};

struct PACKET_CS_CHANNEL_LOAD {
  static constexpr char WireName[] = "ChannelLoad";
  NO_FIELDS
};

struct PACKET_CS_CHANGE_CHANNEL_PUBLIC {
  static constexpr char WireName[] = "PublicChannel";
  int32_t Channel{};  // a public channel
  FIELDS(Channel)
};

struct PACKET_CS_CHANGE_CHANNEL {
  static constexpr char WireName[] = "ChangeChannel";
  EChannelType Type{};
  Str ChannelName;  // the zone's class name or the guild's name
  FIELDS(Type, ChannelName)
};

struct PACKET_CS_ROOM_LOAD {
  static constexpr char WireName[] = "RoomLoad";
  int32_t Order = 10, Page{};
  FIELDS(Order, Page)
};

struct PACKET_CS_ROOM_SEARCH {
  static constexpr char WireName[] = "RoomSearch";
  int32_t RoomHandle{};
  FIELDS(RoomHandle)
};

struct PACKET_CS_ROOM_CHAT {
  static constexpr char WireName[] = "RoomChat";
  Str Message;
  FIELDS(Message)
};

struct PACKET_CS_ROOM_CREATE {
  static constexpr char WireName[] = "RoomCreate";
  bool IsPublic{};
  int32_t MaxCount{};  // member limit
  FIELDS(IsPublic, MaxCount)
};

struct PACKET_CS_ROOM_ENTER {
  static constexpr char WireName[] = "RoomEnter";
  int32_t Handle{};
  Str PrivateToken;
  FIELDS(Handle, PrivateToken)
};

struct PACKET_CS_ROOM_LEAVE {
  static constexpr char WireName[] = "RoomLeave";
  NO_FIELDS
};

struct PACKET_CS_ROOM_ENTER_REQUEST {
  static constexpr char WireName[] = "RoomEnterRequest";
  int32_t Handle{};
  FIELDS(Handle)
};

struct PACKET_CS_ROOM_ENTER_RESPONSE {
  static constexpr char WireName[] = "RoomEnterResponse";
  bool Accept{};
  Str RequesterName;
  FIELDS(Accept, RequesterName)
};

struct PACKET_CS_ROOM_INVITE_REQUEST {
  static constexpr char WireName[] = "RoomInviteRequest";
  Str InviterName;  // the family to invite
  FIELDS(InviterName)
};

struct PACKET_CS_ROOM_INVITE_RESPONSE {
  static constexpr char WireName[] = "RoomInviteResponse";
  bool Accept{};
  Str InviterName;
  FIELDS(Accept, InviterName)
};

struct PACKET_CS_ROOM_KICK_OUT {
  static constexpr char WireName[] = "RoomMemberKickout";
  Str Name;  // the member
  FIELDS(Name)
};

struct PACKET_CS_ROOM_MASTER_CHANGE {
  static constexpr char WireName[] = "RoomMasterChange";
  Str Name;  // the new master
  FIELDS(Name)
};

// From the service.

struct PACKET_SC_PING {
  static constexpr char WireName[] = "ResponsePing";
  NO_FIELDS
};

struct PACKET_SC_CHANNEL_LOAD {
  static constexpr char WireName[] = "ChannelLoad";
  Seq<int32_t> Channels{empty};  // the open public channels
  FIELDS(Channels)
};

struct PACKET_SC_CHANNEL_CHANGE {
  static constexpr char WireName[] = "ChannelChange";
  int32_t CurrentChannel{};  // the player's public channel
  FIELDS(CurrentChannel)
};

struct PACKET_SC_CHANNEL_ADD {
  static constexpr char WireName[] = "ChannelAdd";
  int32_t AddedChannel{};  // a newly opened public channel
  FIELDS(AddedChannel)
};

struct PACKET_SC_CHAT {
  static constexpr char WireName[] = "Chat";
  EChannelType Type{};
  Str Sender;
  Str Message, Guid;
  FIELDS(Type, Sender, Message, Guid)
};

struct PACKET_SC_SYSTEM_CHAT {
  static constexpr char WireName[] = "SystemChat";
  ESystemType Type{};
  Str Message;  // a message key or a text
  FIELDS(Type, Message)
};

struct PACKET_SC_DIRECT_CHAT {
  static constexpr char WireName[] = "DirectChat";
  bool IsOk{};  // delivered
  Str Target;   // the addressee
  Str Sender;
  Str Message;  // the message, or a message key when IsOk is false
  FIELDS(IsOk, Target, Sender, Message)
};

struct PACKET_SC_ROOM_CHAT {
  static constexpr char WireName[] = "RoomChat";
  Str Message, Sender;
  FIELDS(Message, Sender)
};

struct PACKET_SC_ERROR {
  static constexpr char WireName[] = "Error";
  Str ErrorMessage;
  FIELDS(ErrorMessage)
};

struct PACKET_SC_ROOM_LOAD {
  static constexpr char WireName[] = "RoomLoad";
  struct Room {
    int32_t Handle{};
    Str MasterName;
    Seq<Str> MemberNames{empty};
    int32_t MaxCount = 10;
    bool Public = true;
    FIELDS(Handle, MasterName, MemberNames, MaxCount, Public)
  };
  Seq<Room> Rooms{empty};
  FIELDS(Rooms)
};

struct PACKET_SC_ROOM_RESPONSE {
  static constexpr char WireName[] = "RoomResponse";
  ENUM(EType, int32_t, Create, Enter, Leave);
  EType Type{};
  int32_t RoomHandle{}, MaxCount{};
  bool Public{};
  FIELDS(Type, RoomHandle, MaxCount, Public)
};

struct PACKET_SC_ROOM_UPDATE {
  static constexpr char WireName[] = "RoomUpdate";
  ENUM(EUpdateType, int32_t, Enter, Leave, MasterChange);
  EUpdateType Type{};
  Str Name;  // the member concerned
  FIELDS(Type, Name)
};

struct PACKET_SC_ROOM_REQUEST {
  static constexpr char WireName[] = "RoomRequest";
  ENUM(EType, int32_t, EnterAccept, Invite);
  EType Type{};
  Str RequesterName;
  FIELDS(Type, RequesterName)
};

struct PACKET_SC_STATUS_CODE {
  static constexpr char WireName[] = "StatusCode";
  ENUM(EStatusCode, int32_t, Fail, NotFoundRoom, NotFoundMaster, Requested, Rejected, OnlyMaster, NotFoundMember, Kick, Block, InviteFail,
       ChannelChangeFail, AlreadyFull, InvalidRequest);
  EStatusCode StatusCode{};
  FIELDS(StatusCode)
};

}  // namespace ChatService::Interface
