/*
 * Sends the web requests about guilds and keeps client.FamilyData->Guild in step with the changes
 * that the service accepts. Where the answer and the request say enough, callbacks edit that
 * record in place; after a join they raise OnChangeGuildInfo with a reload type and leave the
 * loading to its listeners. Joining, leaving and a new emblem are also passed to the zone through
 * ReloadInZone. Changes of greetings and grades are first checked against GuildMembers, so that
 * list has to be filled before they can succeed.
 */
#include "client/Web/GuildRequests.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/WebCall.h"
#include "client/World/FieldObject.h"
#include "services/WebGameService/AllRecords.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;
using Events::GuildChangeEventArgs;
using WebGameService::Contracts::Models::FamilyAsset;
using WebGameService::Contracts::Models::GuildJoinMember;
using Grade = GuildMemberInfo::Grade;

namespace {

GuildInfo& OwnGuild(Client& client) { return client.FamilyData->Guild; }

// The first member of that name, or null. Good until the list changes.
const GuildMemberInfo* FindMember(const GuildInfo& guild, const Str& familyName) {
  const auto member = std::ranges::find(guild.GuildMembers, familyName, &GuildMemberInfo::FamilyName);
  return member == guild.GuildMembers.end() ? nullptr : member;
}
// T is deduced from the field alone; type_identity_t keeps the value out of it, so a value that
// converts to the field's type will do. FindMember gives a read-only pointer, so its distance from
// begin() serves as the index for At: the third member is at 2. A name that isn't in the list
// changes nothing.
template <class T>
void SetMember(GuildInfo& guild, const Str& familyName, T GuildMemberInfo::*field, const std::type_identity_t<T>& value) {
  if (const auto* member = FindMember(guild, familyName)) guild.GuildMembers.At(member - guild.GuildMembers.begin()).*field = value;
}

void ReloadInZone(Client& client) { ReqZoneGuildReload(client, PKS_CZ_GUILD_RELOAD::EReloadType::INFO); }
void ShowGuild(Client& client, const Str& name, int32_t emblemId) {
  // There may be no player object, and then there is nothing to show the name and emblem on.
  if (!client.Player) return;
  client.Player->GuildName(name);
  client.Player->GuildEmblemIdx(emblemId);
}

// Shared by leaving and disbanding. The record is emptied before the event is raised, so listeners
// that read it find no guild. An empty name and emblem -1 take the guild off the player.
void LeaveGuild(Client& client) {
  OwnGuild(client) = {};
  ShowGuild(client, "", -1);
  ReloadInZone(client);
  client.OnChangeGuildInfo({GuildChangeEventArgs::EType::Refresh});
}

// For answers that must be a list.
template <class List>
void RequireList(Client&, const List& answer) {
  // A null list is not the same as an empty one: an empty list passes as a valid answer, null is
  // thrown as an error.
  if (answer.IsNull()) throw InvalidCastError("The service has answered with nothing.");
}

}  // namespace

// The guild and its members.

Promise<Seq<GuildInfo>> GuildRequests::WebReqGuildList(Client& client, int32_t page, const Str& findName, int32_t tagId1, int32_t tagId2) {
  return WebCall(client, GetGuildList{page, findName, tagId1, tagId2}, RequireList<Seq<GuildInfo>>);
}

Promise<GetGuildInfoResponse> GuildRequests::WebReqGuildInfo(Client& client, const Str& guild) {
  return WebCall(client, GetGuildInfo{guild}, [](Client& receiver, const GetGuildInfoResponse& answer) {
    ShowGuild(receiver, answer.GuildInfo.Name, answer.GuildInfo.EmblemId);
    auto& asset = receiver.FamilyData->Asset;
    // The family may have no asset record yet, so one is made to hold the symbols.
    // WebReqGuildAttendance makes none and updates symbols only if the record exists.
    if (!asset) asset = Ref<FamilyAsset>::New();
    asset->GuildSymbol = answer.MyGuildSymbol;
    // Replaces the whole record, GuildMembers included, whatever guild name was asked for. Members
    // loaded earlier remain only if this answer carries them.
    OwnGuild(receiver) = answer.GuildInfo;
  });
}

Promise<Seq<GuildMemberInfo>> GuildRequests::WebReqGuildMembersInfo(Client& client, const Str& guildName) {
  return WebCall(client, GetGuildMemberList{guildName}, [](Client& receiver, const Seq<GuildMemberInfo>& answer) {
    GuildInfo& guild = OwnGuild(receiver);
    // A null answer empties the list but leaves MemberCount as it was, so the count from the
    // guild's own record isn't overwritten by 0. An answer with 30 members sets the count to 30.
    // The event is raised in both cases.
    guild.GuildMembers = answer.IsNull() ? Seq<GuildMemberInfo>(empty) : answer;
    if (!answer.IsNull()) guild.MemberCount = static_cast<int32_t>(answer.size());
    receiver.OnChangeGuildInfo({GuildChangeEventArgs::EType::Update});
  });
}

// Joining.

Promise<Seq<GuildJoinRequest>> GuildRequests::WebReqGuildJoinRequest(Client& client) {
  return WebCall(client, GetGuildJoinRequest{}, RequireList<Seq<GuildJoinRequest>>);
}
Promise<bool> GuildRequests::WebReqDeleteGuildJoinRequest(Client& client, const Str& guildName) {
  return WebCall(client, DeleteGuildJoinRequest{guildName});
}

Promise<GuildJoinResult> GuildRequests::WebReqGuildJoin(Client& client, const Str& guildName) {
  return WebCall(client, GuildJoin{guildName}, [guildName](Client& receiver, const GuildJoinResult& answer) {
    // Any result other than JOINED, such as a request that still waits, leaves the record alone.
    if (answer.result != GuildJoinResult::Result::JOINED) return;
    // The name is all that is known of the guild at this point. It is set before the Reload event,
    // so listeners can use it to ask for the rest.
    OwnGuild(receiver).Name = guildName;
    receiver.OnChangeGuildInfo({GuildChangeEventArgs::EType::Reload});
    ReloadInZone(receiver);
  });
}

Promise<Seq<GuildJoinMember>> GuildRequests::WebReqGuildJoinMembers(Client& client) {
  return WebCall(client, GetGuildJoinMembers{}, RequireList<Seq<GuildJoinMember>>);
}
Promise<GuildAcceptJoin::Response> GuildRequests::WebReqGuildAcceptJoin(Client& client, const Str& memberName) {
  return WebCall(client, GuildAcceptJoin{memberName}, [](Client& receiver, const GuildAcceptJoin::Response& answer) {
    // The answer isn't used to add the member here; MemberReload tells listeners that the list is
    // out of date.
    if (answer.ErrorCode == GuildAcceptJoin::Response::EErrorCode::Ok)
      receiver.OnChangeGuildInfo({GuildChangeEventArgs::EType::MemberReload});
  });
}
Promise<bool> GuildRequests::WebReqGuildRejectJoin(Client& client, const Str& memberName) {
  return WebCall(client, GuildRejectJoin{memberName});
}

// Leaving.

Promise<bool> GuildRequests::WebReqGuildDismissMember(Client& client, const Str& memberName) {
  return WebCall(client, GuildDismissMember{memberName}, [memberName](Client& receiver, bool isDismissed) {
    GuildInfo& guild = OwnGuild(receiver);
    // Null stands both for a refused dismissal and for a name that isn't in the list. List and
    // count are therefore changed together or not at all. RemoveAt ends the use of this pointer.
    const auto* member = isDismissed ? FindMember(guild, memberName) : nullptr;
    if (!member) return;
    guild.GuildMembers.RemoveAt(member - guild.GuildMembers.begin());
    --guild.MemberCount;
  });
}
Promise<bool> GuildRequests::WebReqGuildLeave(Client& client) {
  return WebCall(client, GuildLeave{}, [](Client& receiver, bool hasLeft) {
    if (hasLeft) LeaveGuild(receiver);
  });
}
Promise<DeleteGuild::Response> GuildRequests::WebReqDeleteGuild(Client& client) {
  return WebCall(client, DeleteGuild{}, [](Client& receiver, const DeleteGuild::Response& answer) {
    if (answer.ErrorCode == DeleteGuild::Response::EErrorCode::Ok) LeaveGuild(receiver);
  });
}

// Settings.

Promise<bool> GuildRequests::WebReqGuildUpdateInfo(Client& client, const Str& message, bool isPublic, bool isAutoAccept, int32_t emblemId,
                                                   int32_t tagId1, int32_t tagId2) {
  // One record serves as the request and, copied into the callback, as the source of the new
  // settings, so what is stored is what was sent.
  const GuildUpdateInfo request{message, isPublic, isAutoAccept, emblemId, tagId1, tagId2};
  return WebCall(client, request, [request](Client& receiver, bool isUpdated) {
    if (!isUpdated) return;
    GuildInfo& guild = OwnGuild(receiver);
    guild.Notice = request.message;
    guild.IsOpened = request.isPublic;
    guild.IsAutoJoin = request.isAutoAccept;
    // std::exchange stores the new emblem and returns the old one, so the zone is told only of a
    // real change: from 5 to 7 it reloads, from 5 to 5 it doesn't.
    if (std::exchange(guild.EmblemId, request.emblemId) != request.emblemId) ReloadInZone(receiver);
    guild.Tags = {request.tagId1, request.tagId2};
  });
}

Promise<ModifyGuildGreetings::Response> GuildRequests::WebReqGuildGreetingsSet(Client& client, const Str& greetings) {
  using Response = ModifyGuildGreetings::Response;
  using enum Response::EError;
  const GuildInfo& guild = OwnGuild(client);
  const Str& self = client.FamilyData->FamilyName;
  // Looks for the player's own entry, and not at all without a guild name. It stays null if the
  // member list isn't loaded, which ends in Fail below.
  const auto* member = guild.Name.empty() ? nullptr : FindMember(guild, self);
  // These checks answer without a request, through a resolved promise, so callers see the same
  // kind of response as from the service. Their order decides the code: empty greetings give Empty
  // even to a player without a guild.
  if (greetings.empty()) return Promise<Response>::Resolved({Empty});
  if (!member) return Promise<Response>::Resolved({Fail});
  if (member->Greetings == greetings) return Promise<Response>::Resolved({Same});
  return WebCallUnchecked(client, ModifyGuildGreetings{greetings}, [greetings](Client& receiver, const Response& answer) {
    if (answer.Error == Ok) SetMember(OwnGuild(receiver), receiver.FamilyData->FamilyName, &GuildMemberInfo::Greetings, greetings);
  });
}

Promise<ModifyGuildGrade::Response> GuildRequests::WebReqGuildMemberGradeSet(Client& client, const Str& targetFamilyName, Grade grade) {
  using Response = ModifyGuildGrade::Response;
  const auto* self = FindMember(OwnGuild(client), client.FamilyData->FamilyName);
  const auto* target = FindMember(OwnGuild(client), targetFamilyName);
  // The target has to rank strictly below the player. The comparison also rules out changing one's
  // own grade, as equal grades are refused. A name missing from the loaded list gets the same
  // InvalidParam, and nothing is sent.
  if (!self || !target || target->MemberGrade >= self->MemberGrade || grade == Grade::None)
    return Promise<Response>::Resolved({Response::EError::InvalidParam});
  return WebCallUnchecked(client, ModifyGuildGrade{static_cast<int16_t>(grade), targetFamilyName},
                          [targetFamilyName, grade](Client& receiver, const Response& answer) {
                            if (answer.Error == Response::EError::Ok)
                              SetMember(OwnGuild(receiver), targetFamilyName, &GuildMemberInfo::MemberGrade, grade);
                          });
}

Promise<ModifyGuildGradeStr::Response> GuildRequests::WebReqGuildMemberGradeStrSet(Client& client, Grade grade, const Str& gradeStr) {
  using Response = ModifyGuildGradeStr::Response;
  // The grade's title is sent and stored under the grade's number, so both sides use the same key.
  return WebCallUnchecked(client, ModifyGuildGradeStr{static_cast<int16_t>(grade), gradeStr},
                          [grade, gradeStr](Client& receiver, const Response& answer) {
                            if (answer.Error == Response::EError::Ok)
                              OwnGuild(receiver).GuildMemberGradeStrs.Set(static_cast<int32_t>(grade), gradeStr);
                          });
}

Promise<bool> GuildRequests::WebReqMasterChange(Client& client, const Str& newMasterName) {
  return WebCall(client, GuildMasterChange{newMasterName}, [newMasterName](Client& receiver, bool isChanged) {
    if (!isChanged) return;
    GuildInfo& guild = OwnGuild(receiver);
    // Has to run while MasterName still holds the old master. The order of the two grades matters
    // too: if the new master is the old one, the entry becomes Member3 and then Master again, and
    // ends right.
    SetMember(guild, guild.MasterName, &GuildMemberInfo::MemberGrade, Grade::Member3);
    SetMember(guild, newMasterName, &GuildMemberInfo::MemberGrade, Grade::Master);
    guild.MasterName = newMasterName;
    receiver.OnChangeGuildInfo({GuildChangeEventArgs::EType::Refresh});
  });
}

Promise<bool> GuildRequests::WebReqGuildMasterImpeachment(Client& client) {
  // An empty NewMaster means that the impeachment changed nothing. The callback works on the full
  // response; Then reduces it to true or false for the caller.
  return WebCall(client, GuildMasterImpeachment{},
                 [](Client& receiver, const GuildMasterImpeachmentResponse& answer) {
                   if (answer.NewMaster.empty()) return;
                   OwnGuild(receiver).MasterName = answer.NewMaster;
                   SetMember(OwnGuild(receiver), answer.NewMaster, &GuildMemberInfo::MemberGrade, Grade::Master);
                 })
      .Then([](const GuildMasterImpeachmentResponse& answer) { return !answer.NewMaster.empty(); });
}

// Level, attendance and shops.

Promise<GuildLevelUpResponse> GuildRequests::WebReqGuildLevelUp(Client& client) {
  return WebCall(client, GuildLevelUp{}, [](Client& receiver, const GuildLevelUpResponse& answer) {
    // Level and money are taken from the answer as current values, not computed here, and a
    // refusal leaves both alone.
    if (answer.Error != GuildLevelUpResponse::ErrorCode::OK) return;
    OwnGuild(receiver).Level = answer.CurrentLevel;
    OwnGuild(receiver).GameMoney = answer.CurrentGuildGameMoney;
  });
}
Promise<GuildAttendanceResponse> GuildRequests::WebReqGuildAttendance(Client& client) {
  return WebCall(client, GuildAttendance{}, [](Client& receiver, const GuildAttendanceResponse& answer) {
    // Symbols are stored only if the asset record already exists; otherwise the new amount reaches
    // the caller through the answer alone.
    if (answer.Error == GuildAttendanceResponse::ErrorCode::OK && receiver.FamilyData->Asset)
      receiver.FamilyData->Asset->GuildSymbol = answer.CurrentFamilyGuildSymbol;
  });
}
Promise<GuildShopLoadResponse> GuildRequests::WebReqGuildMasterShopLoad(Client& client) { return WebCall(client, GuildMasterShopLoad{}); }
Promise<GuildShopLoadResponse> GuildRequests::WebReqGuildMemberShopLoad(Client& client) { return WebCall(client, GuildMemberShopLoad{}); }
Promise<GuildMasterShopBuy::Response> GuildRequests::WebReqGuildMasterShopBuy(Client& client, int32_t goodsId) {
  return WebCall(client, GuildMasterShopBuy{goodsId}, [](Client& receiver, const GuildMasterShopBuy::Response& answer) {
    // Master purchases are paid from the guild's money, so the answer's balance replaces
    // GameMoney, but only after an OK.
    if (answer.resultCode == GuildMasterShopBuy::Response::ErrorCode::OK) OwnGuild(receiver).GameMoney = answer.CurrentGuildMoney;
  });
}

}  // namespace Extensions
}  // namespace ClientLib
