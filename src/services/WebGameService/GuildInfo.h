// A guild and its members.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"

namespace WebGameService::Contracts {

namespace Models {

// The family's representative character.
struct FamilyRepresentChar {
  Str Name;
  int32_t Level{}, JobId{};
  FIELDS(Name, Level, JobId)
};

// One member of a guild.
struct GuildMemberInfo {
  ENUM(Grade, int32_t, Member3, Member2, Member1, Manager = 8, Master, None);
  Str FamilyName, Greetings;
  uint64_t FamilyPoint{};
  Grade MemberGrade{};
  DateTime JoinDate;
  bool IsConnected{};
  double LastSessionTimeMin{};  // minutes since the member was last online
  Ref<FamilyRepresentChar> RepresentChar = Ref<FamilyRepresentChar>::New();
  int64_t AccumulateMoney{};  // money donated in total
  FIELDS(FamilyName, Greetings, FamilyPoint, MemberGrade, JoinDate, IsConnected, LastSessionTimeMin, RepresentChar, AccumulateMoney)
};

// A guild's public and member data.
struct GuildInfo {
  uint64_t Id{};
  Str Name, Notice;
  int32_t EmblemId{};
  bool IsOpened{};  // the guild is public
  bool IsAutoJoin{};
  int32_t Level{}, Exp{};
  DateTime CreatedTime;
  int32_t GameMoney{};  // guild funds
  uint64_t MasterId{};
  Str MasterName;
  bool IsImpeachmentPossible{};
  int32_t MemberCount{};
  Seq<GuildMemberInfo> GuildMembers;
  Dict<int32_t, Str> GuildMemberGradeStrs;  // grade number to the grade title the guild chose
  Seq<int32_t> Tags;
  FIELDS(Id, Name, Notice, EmblemId, IsOpened, IsAutoJoin, Level, Exp, CreatedTime, GameMoney, MasterId, MasterName, IsImpeachmentPossible,
         MemberCount, GuildMembers, GuildMemberGradeStrs, Tags)
};

// A guild's name and emblem.
struct GuildSimpleInfo {
  Str Name;
  int32_t EmblemId{};
  FIELDS(Name, EmblemId)
};

}  // namespace Models

}  // namespace WebGameService::Contracts
