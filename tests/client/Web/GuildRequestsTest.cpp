/*
 * Checks what the guild requests change in the family's guild, which changes they tell, and what
 * they send to the zone. The fixture fills a guild and records its change events in told; a test
 * sets the service's answer with Answers, waits for the request and compares. Where the client can
 * decide by itself, the promise comes back settled and takes no place in the queue.
 */
#include "client/Session/Exceptions.h"
#include "client/Web/GuildRequests.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Web/Online.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib {
namespace {

using namespace WebGameService::Contracts;
using LocalServices::Account;
using Packet::Message::PKS_CZ_GUILD_RELOAD;
using Grade = GuildMemberInfo::Grade;

// A guild of the player's family, which is a manager, with its master "Boss" and "New".
struct GuildRequestsTest : Tests::Online {
  GuildInfo& guild = family.Guild;
  std::string told;  // changes of the guild, as they are told

  GuildRequestsTest() {
    guild.Name = "Old";
    guild.MasterName = "Boss";
    // Tests go by these places: 0 is the master, 1 the player's own entry, 2 a plain member. The
    // count is set apart from the list and doesn't follow it.
    guild.GuildMembers = {{.FamilyName = "Boss", .MemberGrade = Grade::Master},
                          {.FamilyName = "Us", .Greetings = "hi", .MemberGrade = Grade::Manager},
                          {.FamilyName = "New", .MemberGrade = Grade::Member3}};
    guild.MemberCount = 3;
    client.OnChangeGuildInfo.SubscribeForever(
        [this](const Events::GuildChangeEventArgs& args) { told += std::string(EnumName(args.Type)) + ' '; });
  }
  template <class Request, class Answer>
  void Answers(const Answer& answer) {
    // Kept as JSON, so each request decodes an answer of its own and shares no lists with an
    // earlier one.
    server.On<Request>([text = Json::Encode(answer)](Account&, const Request&) {
      Answer copy;
      Json::Decode(text, copy);
      return copy;
    });
  }
  std::string Told() { return std::exchange(told, ""); }
};

TEST_F(GuildRequestsTest, LeavingClearsTheGuild) {
  Answers<GuildLeave>(false);
  EXPECT_FALSE(Wait(WebReqGuildLeave(client)));
  EXPECT_EQ(guild.Name, "Old");
  Answers<GuildLeave>(true);
  EXPECT_TRUE(Wait(WebReqGuildLeave(client)));
  EXPECT_TRUE(guild.Name.empty());
  EXPECT_TRUE(guild.GuildMembers.empty());
  // A single word: the leave that was refused has told nothing.
  EXPECT_EQ(Told(), "Refresh ");
  EXPECT_EQ(zone.LastRequest<PKS_CZ_GUILD_RELOAD>().ReloadType, PKS_CZ_GUILD_RELOAD::EReloadType::INFO);
}

TEST_F(GuildRequestsTest, OnlyAJoinedGuildIsTheFamilys) {
  using Result = GuildJoinResult::Result;
  Answers<GuildJoin>(GuildJoinResult{Result::REQUESTED});
  EXPECT_EQ(Wait(WebReqGuildJoin(client, "Next")).result, Result::REQUESTED);
  EXPECT_EQ(guild.Name, "Old");
  Answers<GuildJoin>(GuildJoinResult{Result::JOINED});
  Wait(WebReqGuildJoin(client, "Next"));
  EXPECT_EQ(guild.Name, "Next");
  EXPECT_EQ(Told(), "Reload ");
}

TEST_F(GuildRequestsTest, ListsThatAreMissing) {
  // The caller gets null, while the guild gets an empty list that isn't null. MemberCount isn't
  // derived from the list and stays 3.
  Answers<GetGuildMemberList>(Seq<GuildMemberInfo>());
  EXPECT_TRUE(Wait(WebReqGuildMembersInfo(client, "")).IsNull());
  EXPECT_FALSE(guild.GuildMembers.IsNull());
  EXPECT_TRUE(guild.GuildMembers.empty());
  EXPECT_EQ(guild.MemberCount, 3);
  EXPECT_EQ(Told(), "Update ");
  Answers<GetGuildList>(Seq<GuildInfo>());
  EXPECT_EQ(ErrorOf(WebReqGuildList(client, 0, "", -1, -1)), "The service has answered with nothing.");
}

TEST_F(GuildRequestsTest, WhatCantSucceedIsntAsked) {
  using Greetings = ModifyGuildGreetings::Response::EError;
  using Grades = ModifyGuildGrade::Response::EError;
  // Without a token, leaving throws in the call itself. Value() needs no Wait below because those
  // results are decided before anything is queued.
  client.SetAccessToken("");
  EXPECT_THROW(WebReqGuildLeave(client), Exceptions::UnAuthorizedException);
  EXPECT_EQ(WebReqGuildGreetingsSet(client, "").Value().Error, Greetings::Empty);
  EXPECT_EQ(WebReqGuildGreetingsSet(client, "hi").Value().Error, Greetings::Same);
  // In turn: the master, the player's own entry, a name that is no member, and a grade that is
  // none.
  for (const auto& [name, grade] :
       {std::pair{"Boss", Grade::Member1}, {"Us", Grade::Member1}, {"Who", Grade::Member1}, {"New", Grade::None}})
    EXPECT_EQ(WebReqGuildMemberGradeSet(client, name, grade).Value().Error, Grades::InvalidParam) << name;
  // With no members the player's greeting can't be found, so even a new text fails.
  guild.GuildMembers = nullptr;
  EXPECT_EQ(WebReqGuildGreetingsSet(client, "ho").Value().Error, Greetings::Fail);
  EXPECT_EQ(client.WebRequestQueueCount(), 0);
  // This one is queued even without a token; no frame runs, so it stays there.
  EXPECT_TRUE(WebReqGuildMemberGradeStrSet(client, Grade::Member1, "Friend").IsPending());
  EXPECT_EQ(client.WebRequestQueueCount(), 1);
}

TEST_F(GuildRequestsTest, GradesFollowTheMaster) {
  const auto grade = [&](int member) { return guild.GuildMembers[member].MemberGrade; };
  Answers<ModifyGuildGrade>(ModifyGuildGrade::Response{ModifyGuildGrade::Response::EError::Ok});
  Wait(WebReqGuildMemberGradeSet(client, "New", Grade::Member1));
  EXPECT_EQ(grade(2), Grade::Member1);
  Answers<GuildMasterChange>(true);
  Wait(WebReqMasterChange(client, "New"));
  EXPECT_EQ(guild.MasterName, "New");
  EXPECT_EQ(grade(0), Grade::Member3);
  EXPECT_EQ(grade(2), Grade::Master);
  EXPECT_EQ(Told(), "Refresh ");
  // After an impeachment the former master's grade stays as it is.
  Answers<GuildMasterImpeachment>(GuildMasterImpeachmentResponse{"Us"});
  EXPECT_TRUE(Wait(WebReqGuildMasterImpeachment(client)));
  EXPECT_EQ(grade(1), Grade::Master);
  EXPECT_EQ(grade(2), Grade::Master);
  Answers<GuildMasterImpeachment>(GuildMasterImpeachmentResponse{});
  EXPECT_FALSE(Wait(WebReqGuildMasterImpeachment(client)));
  EXPECT_EQ(guild.MasterName, "Us");
}

TEST_F(GuildRequestsTest, ANewEmblemIsShownInTheZone) {
  Answers<GuildUpdateInfo>(true);
  // Throws away the packets sent so far, so that the next Take shows those of the update alone.
  zone.Take();
  Wait(WebReqGuildUpdateInfo(client, "all welcome", true, false, 0, 5, -1));
  EXPECT_EQ(zone.Take(), "");
  EXPECT_EQ(guild.Notice, "all welcome");
  EXPECT_EQ(guild.Tags, (Seq<int32_t>{5, -1}));
  // The emblem becomes 7, which makes the zone reload; the update before, with 0, sent no packet
  // although it changed the notice and tags.
  Wait(WebReqGuildUpdateInfo(client, "", true, false, 7, 5, -1));
  EXPECT_EQ(zone.Take(), "PKS_CZ_GUILD_RELOAD ");
  EXPECT_EQ(guild.EmblemId, 7);
}

}  // namespace
}  // namespace ClientLib
