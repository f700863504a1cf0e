// Guilds: who leads them, their members and applicants. Guilds belong to no account; some exist from the start.
#include <algorithm>

#include "base/Format.h"
#include "base/Json.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Models::FamilyRepresentChar, Models::GuildInfo, Models::GuildJoinMember, Models::GuildMemberInfo, Models::UserEvent;
using Grade = GuildMemberInfo::Grade;

namespace {

// In game money; Pay takes it when a guild is founded.
constexpr int32_t kCost = 1000;
// Guilds on one page of GetGuildList.
constexpr size_t kPage = 10;

// Null if the family isn't a member. Otherwise the result points into the guild's own list, so
// what is written through it changes the stored record.
GuildMemberInfo* FindMember(GuildInfo& guild, const Str& family) { return Find(guild.GuildMembers, family, &GuildMemberInfo::FamilyName); }

// Takes the first entry with that name out of the list and tells whether there was one. The
// distance from the list's beginning is the index which RemoveAt needs: the third entry gives 2.
template <class List>
bool Remove(List& list, const Str& family, Str List::value_type::*name) {
  const auto* found = Find(list, family, name);
  if (found) list.RemoveAt(found - list.begin());
  // Only tested for null here. After RemoveAt the pointer must not be read any more.
  return found;
}

// Updates a member's record with the family's present state.
void Describe(GuildMemberInfo& member, const OtherFamily& family) {
  member.FamilyName = family.Name;
  member.FamilyPoint = family.FamilyPoint;
  member.IsConnected = family.IsConnected;
  member.LastSessionTimeMin = family.LastSessionTimeMin;
  member.RepresentChar = family.RepresentChar;
}
// The same for a player's family, whose data lie in the account. If no hero matches the
// representative's Guid, the member keeps the RepresentChar it had.
void Describe(GuildMemberInfo& member, Account& account) {
  member.FamilyName = account.Family.FamilyName;
  member.FamilyPoint = static_cast<uint64_t>(account.Family.Exp);
  member.IsConnected = true;
  member.AccumulateMoney = account.Membership.Asset.AccumulateDonationMoney;
  for (const Account::PcLoadInfo& hero : account.Characters)
    if (hero.Guid == Representative(account))
      member.RepresentChar = Ref<FamilyRepresentChar>::New(FamilyRepresentChar{hero.Name, hero.Level, hero.JobId});
}

// Adds a family of either kind; the type of the argument picks the right Describe. Neither room
// nor membership elsewhere is checked here, so callers do that first where it matters.
template <class Family>
void Join(StoredGuild& guild, Family& family, Grade grade = Grade::Member3) {
  GuildMemberInfo& member = guild.GuildMembers.Add({});
  member.MemberGrade = grade;
  member.JoinDate = DateTime::Now();
  Describe(member, family);
  // MemberCount repeats the size of the list, and IsFull reads it instead of the list. It has to
  // be set again whenever members come or go.
  guild.MemberCount = static_cast<int32_t>(guild.GuildMembers.size());
}
// Changes the guild's side only. For a player's family, callers also clear the name and emblem in
// the account with ShowGuild.
void Leave(StoredGuild& guild, const Str& family) {
  Remove(guild.GuildMembers, family, &GuildMemberInfo::FamilyName);
  guild.MemberCount = static_cast<int32_t>(guild.GuildMembers.size());
}
// The zone tells others of it.
void ShowGuild(Account& account, const Str& name, int32_t emblem) {
  // A second copy of what the guild's record says. GuildSimpleInfoLoad answers from it alone, so
  // it has to follow each change of membership.
  account.Family.GuildName = name;
  account.Family.GuildEmblemIndex = emblem;
}

// With a MaxMemberCount of 20, a guild of 19 takes one more and a guild of 20 is full. A level
// without a row in "Guild" sets no limit.
bool IsFull(const GameData& data, const StoredGuild& guild) {
  const auto* level = data.Find("Guild", guild.Level);
  return level && guild.MemberCount >= level->Int("MaxMemberCount");
}
// A negative tag stands for no filter and fits every guild.
bool HasTag(const GuildInfo& guild, int32_t tag) { return tag < 0 || std::ranges::find(guild.Tags, tag) != guild.Tags.end(); }

}  // namespace

// Whether a master may be impeached for absence. Other families carry the minutes since their last
// session and are never gone while connected; players' families are judged by SeenAt, where the
// default value means that no time is known. A name that belongs to neither isn't gone.
bool WebGameServer::IsLongGone(const Str& family) {
  // Days, hours, minutes, seconds: 14 days are 20160 minutes. Exactly that long isn't enough,
  // since the comparisons ask for more.
  constexpr TimeSpan kLong(14, 0, 0, 0);
  if (const OtherFamily* other = FindOther(family)) return !other->IsConnected && TimeSpan::FromMinutes(other->LastSessionTimeMin) > kLong;
  const Account* account = FindAccount(family);
  return account && account->SeenAt != DateTime() && DateTime::UtcNow() - account->SeenAt > kLong;
}

// Finds the guild by its member list, not by the name stored in the account. The result points
// into state_, so handlers change the guild through it; it is null without a guild.
StoredGuild* WebGameServer::GuildOf(const Str& family) {
  for (StoredGuild& guild : state_.Guilds.Edit()) {
    // An empty name belongs to no guild, even if a record should have one.
    if (family.empty() || !FindMember(guild, family)) continue;
    // Worked out anew at each lookup, because it depends on the time passed.
    // GuildMasterImpeachment relies on having it fresh from here.
    guild.IsImpeachmentPossible = IsLongGone(guild.MasterName);
    return &guild;
  }
  return nullptr;
}

// Adds the guilds described in the options to the state. Guilds whose name is already there are
// left as they are, so a repeated call neither doubles them nor undoes what has happened in them.
void WebGameServer::FoundGuilds() {
  Seq<StoredGuild> guilds{empty};
  Json::Decode(options_.Guilds, guilds);
  for (const StoredGuild& guild : guilds) {
    if (Find(state_.Guilds, guild.Name, &StoredGuild::Name)) continue;
    StoredGuild& founded = state_.Guilds.Add(guild);
    // The Id and the members of the description don't count: each guild gets an Id of its own and
    // starts with an empty list, which the master joins if he is one of the other families.
    founded.Id = NextGuid();
    founded.GuildMembers = empty;
    if (const OtherFamily* master = FindOther(guild.MasterName)) Join(founded, *master, Grade::Master);
  }
}

// Searches by the family's name, whereas the accounts are kept under another key. Accounts whose
// family has no Uid are passed over. Null if no account fits.
Account* WebGameServer::FindAccount(const Str& family) {
  for (auto& [name, account] : state_.Accounts.Edit())
    if (account.Family.Uid && account.Family.FamilyName == family) return &account;
  return nullptr;
}

// Masters of the stand-in's own families take in everybody, as long as there is room.
void WebGameServer::AnswerApplicant(Account& account) {
  const Str& family = account.Family.FamilyName;
  for (StoredGuild& guild : state_.Guilds.Edit()) {
    const auto* request = Find(guild.Applicants, family, &GuildJoinMember::FamilyName);
    // Left for a later call: guilds without a request from this family, guilds whose master is a
    // player, and requests younger than kTimeToAnswer seconds.
    if (!request || !FindOther(guild.MasterName) || DateTime::Now() < request->RequestTime.AddSeconds(kTimeToAnswer)) continue;
    // The request is used up whatever the answer is, or else it would be answered again at the
    // next call.
    Remove(guild.Applicants, family, &GuildJoinMember::FamilyName);
    // A family with requests in several guilds joins the first that takes it. The later ones find
    // it in a guild already and drop their requests without an event.
    if (GuildOf(family)) continue;
    const bool isFull = IsFull(options_.Data, guild);
    account.Events.Add({isFull ? UserEvent::GUILD_JOIN_REJECTED : UserEvent::GUILD_JOIN_ACCEPTED, guild.Name});
    if (isFull) continue;
    Join(guild, account);
    ShowGuild(account, guild.Name, guild.EmblemId);
  }
}

// Each notice gets a higher key. Clients send the key they know, and AccountSessionPooling gives
// them the text as long as the two differ.
void WebGameServer::Announce(std::string_view notice) {
  const std::lock_guard lock(mutex_);
  ++state_.NoticeKey;
  state_.Notice = notice;
}

// Registers the handlers for founding, finding and joining guilds. They keep nothing between
// requests but what is in state_ and the accounts.
void WebGameServer::AddGuildRules() {
  On<CreateGuild>([this](Account& account, const CreateGuild& request) {
    using enum CreateGuild::Response::ErrorCode;
    const Str& family = account.Family.FamilyName;
    const auto name = CheckName(options_.Data, ServiceCommon::TextChecker::ELengthType::Guild, request.GuildName);
    CreateGuild::Response answer{.InvalidNameMsg = static_cast<int32_t>(name)};
    // The first case that holds decides. Pay has to come last because it takes the money: a
    // refusal for another reason must cost nothing.
    answer.Error = GuildOf(family)                                              ? ALREADY_JOINED
                   : name != ServiceCommon::TextChecker::EErrorCode::Ok         ? INVALID_GUILD_NAME
                   : Find(state_.Guilds, request.GuildName, &StoredGuild::Name) ? DUPLICATE_GUILD_NAME
                   : Pay(account, kCost)                                        ? SUCCESS
                                                                                : FAILED_NOT_ENOUGH_MONEY;
    // Read after Pay, so it shows the reduced sum on success and the unchanged one on refusal.
    answer.ResultGameMoney = account.Family.CurrentGameMoney;
    if (answer.Error != SUCCESS) return answer;
    StoredGuild& guild = state_.Guilds.Add({});
    guild.Id = NextGuid();
    guild.Name = request.GuildName;
    guild.Notice = request.Notice;
    guild.EmblemId = request.EmblemId;
    guild.IsOpened = request.IsPublic;
    guild.IsAutoJoin = request.IsAccept;
    guild.Level = 1;
    guild.CreatedTime = DateTime::Now();
    guild.MasterName = family;
    guild.Tags = {request.TagId1, request.TagId2};
    // The founder has to be a member with the grade Master as well as being MasterName: some
    // handlers check the grade, others the name.
    Join(guild, account, Grade::Master);
    ShowGuild(account, guild.Name, guild.EmblemId);
    // Other families that want a guild turn up at once. With IsAutoJoin they become members;
    // otherwise they wait among the applicants for GuildAcceptJoin, and the founder gets an event
    // for each.
    for (const OtherFamily& other : otherFamilies_) {
      if (!other.AsksToJoin || GuildOf(other.Name)) continue;
      if (guild.IsAutoJoin) {
        Join(guild, other);
      } else {
        guild.Applicants.Add({other.Name, DateTime::Now()});
        account.Events.Add({UserEvent::GUILD_JOIN_REQUETED, other.Name});
      }
    }
    return answer;
  });
  On<DeleteGuild>([this](Account& account, const DeleteGuild&) {
    using enum DeleteGuild::Response::EErrorCode;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    if (!guild) return DeleteGuild::Response{Fail};
    if (guild->MasterName != account.Family.FamilyName) return DeleteGuild::Response{Unauthorize};
    // The master must be the last one left: with two members the answer is RemainMemeber, with one
    // the guild goes.
    if (guild->GuildMembers.size() > 1) return DeleteGuild::Response{RemainMemeber};
    // The distance from the beginning is the guild's index. After this the pointer must not be
    // used; requests to join vanish together with the guild.
    state_.Guilds.RemoveAt(guild - state_.Guilds.begin());
    ShowGuild(account, "", 0);
    return DeleteGuild::Response{Ok};
  });
  On<AccountSessionPooling>([this](Account& account, const AccountSessionPooling& request) {
    // Before the events are collected, so that an acceptance or rejection decided now goes out
    // with this very answer.
    AnswerApplicant(account);
    AnswerFriend(account);
    // Takes the events and leaves an empty list, so that each is delivered once.
    AccountSessionPooling::Response answer{std::exchange(account.Events, empty)};
    const Str key = Format("{0}", state_.NoticeKey);
    // Sent as key and text with a comma between, such as "3,Hello" for key 3. It is repeated with
    // each answer until the request brings the same key.
    if (!state_.Notice.empty() && !(request.NoticeKey == key))
      answer.UserEvents.Add({UserEvent::NOTICE, Format("{0},{1}", key, state_.Notice)});
    // Unlike the notice, news_ is emptied as it is sent, so it goes out with one answer only,
    // whatever key the client has.
    if (!news_.empty()) answer.UserEvents.Add({UserEvent::NOTICE, Format("{0},{1}", key, std::exchange(news_, {}))});
    return answer;
  });

  On<GetGuildList>([this](Account&, const GetGuildList& request) {
    Seq<GuildInfo> page{empty};
    // Counts the guilds that fit, on this page or not.
    size_t found = 0;
    for (const StoredGuild& guild : state_.Guilds) {
      // Only opened guilds are listed. An empty findName is found in every name, so it filters
      // nothing.
      const bool fits = guild.IsOpened && guild.Name.view().find(request.findName.view()) != std::string_view::npos &&
                        HasTag(guild, request.tagId1) && HasTag(guild, request.tagId2);
      // Pages count from 0: the fits numbered 0 to 9 are page 0, those from 10 to 19 page 1. A
      // negative page becomes a huge number in the cast and matches none. The members are emptied
      // in the copy on the page, not in the stored guild.
      if (fits && found++ / kPage == static_cast<size_t>(request.page)) page.Add(guild).GuildMembers = empty;
    }
    return page;
  });
  On<GetGuildInfo>([this](Account& account, const GetGuildInfo& request) {
    // The empty name stays in the answer if there is no such guild. The family's symbols are told
    // in either case.
    GetGuildInfoResponse answer{{.Name = ""}, account.Membership.Asset.GuildSymbol};
    // Without a name, the family's own guild is meant.
    const StoredGuild* guild =
        request.guildName.empty() ? GuildOf(account.Family.FamilyName) : Find(state_.Guilds, request.guildName, &StoredGuild::Name);
    if (guild) answer.GuildInfo = *guild;
    return answer;
  });
  On<GuildSimpleInfoLoad>([](Account& account, const GuildSimpleInfoLoad&) {
    return GuildSimpleInfoLoad::Response{{account.Family.GuildName, account.Family.GuildEmblemIndex}};
  });
  On<GetGuildMemberList>([this](Account& account, const GetGuildMemberList& request) {
    StoredGuild* guild =
        request.guildName.empty() ? GuildOf(account.Family.FamilyName) : Find(state_.Guilds, request.guildName, &StoredGuild::Name);
    if (!guild) return Seq<GuildMemberInfo>(empty);
    // Brings the asking family's own record up to date before the list is copied into the answer.
    // The other records go out as they were last written.
    if (auto* self = FindMember(*guild, account.Family.FamilyName)) Describe(*self, account);
    return guild->GuildMembers;
  });

  // Requests to join.
  On<GuildJoin>([this](Account& account, const GuildJoin& request) {
    using enum GuildJoinResult::Result;
    const Str& family = account.Family.FamilyName;
    StoredGuild* guild = Find(state_.Guilds, request.guildName, &StoredGuild::Name);
    // One guild for each family: whoever is a member somewhere can't ask elsewhere, but may have
    // requests open in several guilds.
    if (!guild || GuildOf(family)) return GuildJoinResult{FAILED};
    if (IsFull(options_.Data, *guild)) return GuildJoinResult{FULL};
    if (Find(guild->Applicants, family, &GuildJoinMember::FamilyName)) return GuildJoinResult{DUPLICATE_REQUEST};
    if (!guild->IsAutoJoin) {
      // The time matters: AnswerApplicant counts the wait for an answer from it.
      guild->Applicants.Add({family, DateTime::Now()});
      return GuildJoinResult{REQUESTED};
    }
    // Requests in other guilds stay. They are dropped when they come up there, in AnswerApplicant
    // or GuildAcceptJoin.
    Join(*guild, account);
    ShowGuild(account, guild->Name, guild->EmblemId);
    return GuildJoinResult{JOINED};
  });
  On<GetGuildJoinRequest>([this](Account& account, const GetGuildJoinRequest&) {
    Seq<GuildJoinRequest> requests{empty};
    // Requests are stored with the guilds, so all guilds have to be searched for the family's own.
    for (StoredGuild& guild : state_.Guilds.Edit())
      if (Find(guild.Applicants, account.Family.FamilyName, &GuildJoinMember::FamilyName))
        requests.Add({guild.Level, guild.Name, guild.MasterName, guild.MemberCount, guild.Tags});
    return requests;
  });
  On<DeleteGuildJoinRequest>([this](Account& account, const DeleteGuildJoinRequest& request) {
    StoredGuild* guild = Find(state_.Guilds, request.guildName, &StoredGuild::Name);
    // False if there is no such guild or no request of the family in it.
    return guild && Remove(guild->Applicants, account.Family.FamilyName, &GuildJoinMember::FamilyName);
  });
  On<GetGuildJoinMembers>([this](Account& account, const GetGuildJoinMembers&) {
    const StoredGuild* guild = GuildOf(account.Family.FamilyName);
    return guild ? guild->Applicants : Seq<GuildJoinMember>(empty);
  });
  On<GuildAcceptJoin>([this](Account& account, const GuildAcceptJoin& request) {
    using enum GuildAcceptJoin::Response::EErrorCode;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    // The applicant may be one of the other families or a player's; the former are looked up
    // first, and at most one of the two pointers is set.
    const OtherFamily* family = FindOther(request.memberName);
    Account* player = family ? nullptr : FindAccount(request.memberName);
    if (!guild || !(family || player)) return GuildAcceptJoin::Response{Fail};
    // FindMember can't give null here, since GuildOf found the guild by this very name.
    // Comparisons of grades rely on higher ranks having higher values.
    if (FindMember(*guild, account.Family.FamilyName)->MemberGrade < Grade::Manager) return GuildAcceptJoin::Response{NotPermission};
    // Before the request is removed, so that in a full guild it stays and can be accepted once
    // there is room.
    if (IsFull(options_.Data, *guild)) return GuildAcceptJoin::Response{OverMemberCount};
    // Also the check that the family has asked at all: nobody is taken in without a request.
    if (!Remove(guild->Applicants, request.memberName, &GuildJoinMember::FamilyName)) return GuildAcceptJoin::Response{Fail};
    // The family may have joined another guild while its request was open. The request is gone by
    // now, so it doesn't stay in the list.
    if (GuildOf(request.memberName)) return GuildAcceptJoin::Response{AlreadyAccept};
    if (player) {
      Join(*guild, *player);
      ShowGuild(*player, guild->Name, guild->EmblemId);
      player->Events.Add({UserEvent::GUILD_JOIN_ACCEPTED, guild->Name});
    } else {
      Join(*guild, *family);
    }
    return GuildAcceptJoin::Response{Ok};
  });
  On<GuildRejectJoin>([this](Account& account, const GuildRejectJoin& request) {
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    if (!guild || !Remove(guild->Applicants, request.memberName, &GuildJoinMember::FamilyName)) return false;
    // Only players' families have an account to get the event; for others, removing the request is
    // all.
    if (Account* player = FindAccount(request.memberName)) player->Events.Add({UserEvent::GUILD_JOIN_REJECTED, guild->Name});
    return true;
  });
}

// Registers the handlers for what members do within their guild: leaving, dismissing, grades,
// settings and the change of master.
void WebGameServer::AddGuildMemberRules() {
  // The guild, if the family's grade allows as much there.
  const auto allowed = [this](const Account& account, Grade least) -> StoredGuild* {
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    // Null both without a guild and with too low a grade, so callers can't tell the two apart. The
    // member is there whenever GuildOf finds the guild.
    return guild && FindMember(*guild, account.Family.FamilyName)->MemberGrade >= least ? guild : nullptr;
  };

  On<GuildLeave>([this](Account& account, const GuildLeave&) {
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    // The master can't simply leave, or MasterName would point to nobody in the list. He hands the
    // guild over or, when alone, deletes it.
    if (!guild || guild->MasterName == account.Family.FamilyName) return false;
    Leave(*guild, account.Family.FamilyName);
    ShowGuild(account, "", 0);
    return true;
  });
  On<GuildDismissMember>([this, allowed](Account& account, const GuildDismissMember& request) {
    StoredGuild* guild = allowed(account, Grade::Manager);
    const auto* member = guild ? FindMember(*guild, request.memberName) : nullptr;
    // Only those of a lower grade can be dismissed. A manager can remove neither another manager
    // nor the master, and nobody can remove himself, since equal grades are refused.
    if (!member || member->MemberGrade >= FindMember(*guild, account.Family.FamilyName)->MemberGrade) return false;
    Leave(*guild, request.memberName);
    if (Account* player = FindAccount(request.memberName)) {
      ShowGuild(*player, "", 0);
      player->Events.Add({UserEvent::GUILD_MEMBER_DISMISSED, guild->Name});
    }
    return true;
  });
  On<GuildUpdateInfo>([allowed](Account& account, const GuildUpdateInfo& request) {
    StoredGuild* guild = allowed(account, Grade::Master);
    if (!guild) return false;
    guild->Notice = request.message;
    guild->IsOpened = request.isPublic;
    guild->IsAutoJoin = request.isAutoAccept;
    guild->EmblemId = request.emblemId;
    guild->Tags = {request.tagId1, request.tagId2};
    ShowGuild(account, guild->Name, guild->EmblemId);
    return true;
  });
  On<ModifyGuildGreetings>([this](Account& account, const ModifyGuildGreetings& request) {
    using enum ModifyGuildGreetings::Response::EError;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    if (!guild) return ModifyGuildGreetings::Response{Fail};
    // The list has the family for certain, since GuildOf searched by the same name.
    FindMember(*guild, account.Family.FamilyName)->Greetings = request.Greetings;
    return ModifyGuildGreetings::Response{Ok};
  });
  On<ModifyGuildGrade>([this, allowed](Account& account, const ModifyGuildGrade& request) {
    using enum ModifyGuildGrade::Response::EError;
    StoredGuild* guild = allowed(account, Grade::Manager);
    if (!guild) return ModifyGuildGrade::Response{NoPermission};
    auto* member = FindMember(*guild, request.TargetFamilyName);
    if (!member) return ModifyGuildGrade::Response{NotFoundTarget};
    const Grade own = FindMember(*guild, account.Family.FamilyName)->MemberGrade, grade = static_cast<Grade>(request.Grade);
    // Both the member's present grade and the new one must be below one's own. A manager who wants
    // to make somebody a manager is refused, as the grades are equal; the master can do it. A
    // second master can't arise this way.
    if (member->MemberGrade >= own || grade >= own) return ModifyGuildGrade::Response{NoPermission};
    member->MemberGrade = grade;
    if (Account* player = FindAccount(request.TargetFamilyName)) player->Events.Add({UserEvent::GUILD_MEMBER_CHANGE, guild->Name});
    return ModifyGuildGrade::Response{Ok};
  });
  On<ModifyGuildGradeStr>([allowed](Account& account, const ModifyGuildGradeStr& request) {
    using enum ModifyGuildGradeStr::Response::EError;
    StoredGuild* guild = allowed(account, Grade::Master);
    if (!guild) return ModifyGuildGradeStr::Response{NoPermission};
    // The map may still be null, and has to exist before a name is set in it.
    if (guild->GuildMemberGradeStrs.IsNull()) guild->GuildMemberGradeStrs = empty;
    guild->GuildMemberGradeStrs.Set(request.Grade, request.GradeStr);
    return ModifyGuildGradeStr::Response{Ok};
  });
  On<GuildMasterChange>([allowed](Account& account, const GuildMasterChange& request) {
    StoredGuild* guild = allowed(account, Grade::Master);
    auto* next = guild ? FindMember(*guild, request.NewMasterName) : nullptr;
    // Refuses handing the guild to the one who is its master already, who would otherwise be
    // demoted and promoted in turn.
    if (!next || next->MemberGrade == Grade::Master) return false;
    // Grades and MasterName have to change together: allowed goes by the grade, while leaving,
    // deleting and the guild's purchases go by the name.
    FindMember(*guild, account.Family.FamilyName)->MemberGrade = Grade::Member3;
    next->MemberGrade = Grade::Master;
    guild->MasterName = request.NewMasterName;
    return true;
  });
  // The first member who sends GuildMasterImpeachment becomes the guild's master.
  On<GuildMasterImpeachment>([this](Account& account, const GuildMasterImpeachment&) {
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    // GuildOf has just worked out whether it is possible. An empty name in the answer means that
    // nothing has changed.
    if (!guild || !guild->IsImpeachmentPossible) return GuildMasterImpeachmentResponse{""};
    // The old master is demoted before the new one is promoted, so that even a sender who is the
    // master himself ends up as Master. The old one may be missing from the list.
    if (auto* master = FindMember(*guild, guild->MasterName)) master->MemberGrade = Grade::Member3;
    FindMember(*guild, account.Family.FamilyName)->MemberGrade = Grade::Master;
    guild->MasterName = account.Family.FamilyName;
    return GuildMasterImpeachmentResponse{guild->MasterName};
  });
}

}  // namespace LocalServices
