// Founding, joining and running a guild.
#pragma once

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/GuildInfo.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// List guilds, a page at a time.
struct GetGuildList {
  int32_t page{};
  Str findName;
  int32_t tagId1{}, tagId2{};
  FIELDS(page, findName, tagId1, tagId2)
  WEB_ROUTE(GET, "/guilds", Seq<Models::GuildInfo>)
};

struct GetGuildInfoResponse {
  Models::GuildInfo GuildInfo;
  int32_t MyGuildSymbol{};  // the family's guild symbol currency
  FIELDS(GuildInfo, MyGuildSymbol)
};

// Load a guild's data.
struct GetGuildInfo {
  Str guildName;
  FIELDS(guildName)
  WEB_ROUTE(GET, "/guild", GetGuildInfoResponse)
};

// Load the guild's name and emblem.
struct GuildSimpleInfoLoad {
  struct Response {
    Models::GuildSimpleInfo Info;
    FIELDS(Info)
  };
  NO_FIELDS
  ZONE_ROUTE(GET, "/guild/simple/info/load", Response)
};

// Found a guild.
struct CreateGuild {
  struct Response {
    ENUM(ErrorCode, int32_t, SUCCESS, FAILED, FAILED_INIT, ALREADY_JOINED, TRY_COOLTIME, FAILED_NOT_ENOUGH_MONEY, INVALID_GUILD_NAME,
         DUPLICATE_GUILD_NAME);
    ErrorCode Error{};
    int32_t InvalidNameMsg{};  // name-check result code
    int32_t ResultGameMoney{};
    FIELDS(Error, InvalidNameMsg, ResultGameMoney)
  };
  Str GuildName, Notice;
  bool IsPublic{};  // open to all
  bool IsAccept{};
  int32_t EmblemId{}, TagId1{}, TagId2{};
  FIELDS(GuildName, Notice, IsPublic, IsAccept, EmblemId, TagId1, TagId2)
  ZONE_ROUTE(POST, "/guild/create", Response)
};

// Dissolve the guild.
struct DeleteGuild {
  struct Response {
    ENUM(EErrorCode, int32_t, Fail, Ok, RemainMemeber, Unauthorize);
    EErrorCode ErrorCode{};
    FIELDS(ErrorCode)
  };
  NO_FIELDS
  WEB_ROUTE(POST, "/guild/delete", Response)
};

// Change the guild's settings.
struct GuildUpdateInfo {
  Str message;
  bool isPublic{};  // open to all
  bool isAutoAccept{};
  int32_t emblemId{}, tagId1{}, tagId2{};
  FIELDS(message, isPublic, isAutoAccept, emblemId, tagId1, tagId2)
  WEB_ROUTE(POST, "/guild/update", bool)
};

// Answer to the join request.
struct GuildJoinResult {
  ENUM(Result, int32_t, REQUESTED, DUPLICATE_REQUEST, JOINED, FAILED, REMAIN_COOLTIME, FULL);
  Result result{};
  FIELDS(result)
};

// Ask to join a guild.
struct GuildJoin {
  Str guildName;
  FIELDS(guildName)
  WEB_ROUTE(POST, "/guild/join", GuildJoinResult)
};

// Leave the guild.
struct GuildLeave {
  NO_FIELDS
  WEB_ROUTE(POST, "/guild/leave", bool)
};

// One open join request of the family.
struct GuildJoinRequest {
  int32_t GuildLevel{};
  Str GuildName, MasterName;
  int32_t MemberCount{};
  Seq<int32_t> Tags{empty};
  FIELDS(GuildLevel, GuildName, MasterName, MemberCount, Tags)
};

// List the join requests the family has open.
struct GetGuildJoinRequest {
  NO_FIELDS
  WEB_ROUTE(GET, "/guild/join_request", Seq<GuildJoinRequest>)
};

// Withdraw a join request.
struct DeleteGuildJoinRequest {
  Str guildName;
  FIELDS(guildName)
  WEB_ROUTE(DELETE, "/guild/join_request", bool)
};

namespace Models {

// One family asking to join.
struct GuildJoinMember {
  Str FamilyName;
  DateTime RequestTime;
  FIELDS(FamilyName, RequestTime)
};

}  // namespace Models

// List the families asking to join the family's guild.
struct GetGuildJoinMembers {
  NO_FIELDS
  WEB_ROUTE(GET, "/guild/join_member", Seq<Models::GuildJoinMember>)
};

// Accept a join request.
struct GuildAcceptJoin {
  struct Response {
    ENUM(EErrorCode, int32_t, Fail, Ok, OverMemberCount, AlreadyAccept, NotPermission);
    EErrorCode ErrorCode{};
    FIELDS(ErrorCode)
  };
  Str memberName;
  FIELDS(memberName)
  WEB_ROUTE(POST, "/guild/accept", Response)
};

// Refuse a join request.
struct GuildRejectJoin {
  Str memberName;
  FIELDS(memberName)
  WEB_ROUTE(POST, "/guild/reject", bool)
};

// List a guild's members.
struct GetGuildMemberList {
  Str guildName;
  FIELDS(guildName)
  WEB_ROUTE(GET, "/guild/member", Seq<Models::GuildMemberInfo>)
};

// Expel a member.
struct GuildDismissMember {
  Str memberName;
  FIELDS(memberName)
  WEB_ROUTE(POST, "/guild/dismiss", bool)
};

// Change a member's grade.
struct ModifyGuildGrade {
  struct Response {
    ENUM(EError, int32_t, Fail, Ok, NotFoundTarget, NoPermission, InvalidParam);
    EError Error{};
    FIELDS(Error)
  };
  int16_t Grade{};  // a GuildMemberInfo::Grade
  Str TargetFamilyName;
  FIELDS(Grade, TargetFamilyName)
  WEB_ROUTE(PUT, "/guild/member/grade", Response)
};

// Rename a grade.
struct ModifyGuildGradeStr {
  struct Response {
    ENUM(EError, int32_t, Fail, Ok, OverLength, InvalidParam, NoPermission, Slang);
    EError Error{};
    FIELDS(Error)
  };
  int16_t Grade{};  // a GuildMemberInfo::Grade
  Str GradeStr;
  FIELDS(Grade, GradeStr)
  WEB_ROUTE(PUT, "/guild/member/grade/str", Response)
};

// Change the family's guild greeting.
struct ModifyGuildGreetings {
  struct Response {
    ENUM(EError, int32_t, Fail, Ok, OverLength, Empty, Same, Slang);
    EError Error{};
    FIELDS(Error)
  };
  Str Greetings;
  FIELDS(Greetings)
  WEB_ROUTE(PUT, "/guild/member/greetings", Response)
};

// Hand the guild master role to a member.
struct GuildMasterChange {
  Str NewMasterName;
  FIELDS(NewMasterName)
  WEB_ROUTE(POST, "/guild/master/change", bool)
};

struct GuildMasterImpeachmentResponse {
  Str NewMaster;  // the new master's family name
  FIELDS(NewMaster)
};

// Take over the master role from an absent master.
struct GuildMasterImpeachment {
  NO_FIELDS
  WEB_ROUTE(PUT, "guild/master/impeachment", GuildMasterImpeachmentResponse)
};

}  // namespace WebGameService::Contracts
