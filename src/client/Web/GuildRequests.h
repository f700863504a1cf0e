// Web requests about guilds. What the answers change of the player's own guild is in the client's model before the promises resolve; what
// the service refuses changes nothing. Without an access token they throw UnAuthorizedException.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Guild.h"
#include "services/WebGameService/GuildAssets.h"

namespace ClientLib {

namespace Events {
struct GuildChangeEventArgs {
  ENUM(EType, int32_t, Refresh, Reload, Update, MemberReload);
  EType Type{};
};
}  // namespace Events

inline namespace Extensions {
inline namespace GuildRequests {

namespace Contracts = WebGameService::Contracts;
using Contracts::Models::GuildInfo;
using Contracts::Models::GuildMemberInfo;

// Pages count from 0; -1 for a tag that isn't chosen.
Promise<Seq<GuildInfo>> WebReqGuildList(Client& client, int32_t page, const Str& findName, int32_t tagId1, int32_t tagId2);
// The empty text asks for the player's own guild. The answer replaces the client's own guild in any case.
Promise<Contracts::GetGuildInfoResponse> WebReqGuildInfo(Client& client, const Str& guild);
Promise<Seq<GuildMemberInfo>> WebReqGuildMembersInfo(Client& client, const Str& guildName);

// Joining: the family's own requests, and those that its guild has got.
Promise<Seq<Contracts::GuildJoinRequest>> WebReqGuildJoinRequest(Client& client);
Promise<bool> WebReqDeleteGuildJoinRequest(Client& client, const Str& guildName);
Promise<Contracts::GuildJoinResult> WebReqGuildJoin(Client& client, const Str& guildName);
Promise<Seq<Contracts::Models::GuildJoinMember>> WebReqGuildJoinMembers(Client& client);
Promise<Contracts::GuildAcceptJoin::Response> WebReqGuildAcceptJoin(Client& client, const Str& memberName);
Promise<bool> WebReqGuildRejectJoin(Client& client, const Str& memberName);

// Leaving.
Promise<bool> WebReqGuildDismissMember(Client& client, const Str& memberName);
Promise<bool> WebReqGuildLeave(Client& client);
Promise<Contracts::DeleteGuild::Response> WebReqDeleteGuild(Client& client);

// Settings.
Promise<bool> WebReqGuildUpdateInfo(Client& client, const Str& message, bool isPublic, bool isAutoAccept, int32_t emblemId, int32_t tagId1,
                                    int32_t tagId2);
// These three need no token. The first two answer by themselves if the request can't succeed.
Promise<Contracts::ModifyGuildGreetings::Response> WebReqGuildGreetingsSet(Client& client, const Str& greetings);
Promise<Contracts::ModifyGuildGrade::Response> WebReqGuildMemberGradeSet(Client& client, const Str& targetFamilyName,
                                                                         GuildMemberInfo::Grade grade);
Promise<Contracts::ModifyGuildGradeStr::Response> WebReqGuildMemberGradeStrSet(Client& client, GuildMemberInfo::Grade grade,
                                                                               const Str& gradeStr);
Promise<bool> WebReqMasterChange(Client& client, const Str& newMasterName);
// Whether there is a new master.
Promise<bool> WebReqGuildMasterImpeachment(Client& client);

// Level, attendance and shops.
Promise<Contracts::GuildLevelUpResponse> WebReqGuildLevelUp(Client& client);
Promise<Contracts::GuildAttendanceResponse> WebReqGuildAttendance(Client& client);
Promise<Contracts::GuildShopLoadResponse> WebReqGuildMasterShopLoad(Client& client);
Promise<Contracts::GuildShopLoadResponse> WebReqGuildMemberShopLoad(Client& client);
Promise<Contracts::GuildMasterShopBuy::Response> WebReqGuildMasterShopBuy(Client& client, int32_t goodsId);

}  // namespace GuildRequests
}  // namespace Extensions
}  // namespace ClientLib
