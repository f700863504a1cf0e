/*
 * Starts the local game server inside the test process and talks to it over HTTP, with the request
 * and JSON code of the client. Player holds the HTTP client and the token that Login puts there;
 * Ask sends one request to its route, and Run sends a command in a batch to persistency/commands.
 * A player logs in, creates a family and then a character, and later requests build on these. To
 * look behind the answers or prepare a state, server.With reaches into the account, and HeldClock
 * moves the time. Tests about saving close one server and start a second on its file.
 */
#include <gtest/gtest.h>

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/write.hpp>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ProjectDir.h"
#include "services/LocalServices/WebGameServer.h"
#include "services/WebGameService/AllRecords.h"
#include "services/WebGameService/Routes.h"
#include "services/WebRequestHelper/RequestHelper.h"
#include "tests/support/LogLines.h"

namespace {

using namespace WebGameService::Contracts;
using LocalServices::Account;
using LocalServices::WebGameServer;
using WebRequestHelper::RequestHelper::GetRequest;

// Asks as the client does.
struct Player {
  explicit Player(const WebGameServer& server) : http(server.Url()) {}

  // The request type names the type of its answer. If the exchange fails, Read reports it and the
  // answer comes back as it was made, while the test goes on.
  template <class Request>
  typename Request::Answer Ask(const Request& request) {
    typename Request::Answer answer;
    Read(http.Execute(GetRequest(request)), answer);
    return answer;
  }
  template <class Command>
  typename Command::Response Run(const Command& command) {
    // A logout request serves as the mould: its address and body are replaced and the rest is
    // kept.
    auto request = GetRequest(AccountLogout());
    request.Resource = "persistency/commands";
    // QueryAFK goes along so that the batch holds more than one command; the answers are expected
    // in the order of the commands. Both are decoded as Command::Response, so of the second only
    // Success is looked at.
    request.Body = Json::Encode(Seq<CommandWrapper>{CommandWrapper(Ref<Command>::New(command)), CommandWrapper(Ref<QueryAFK>::New())});
    Seq<typename Command::Response> answers;
    Read(http.Execute(request), answers);
    EXPECT_EQ(answers.size(), 2u);
    EXPECT_TRUE(answers[1].Success);
    return answers[0];
  }
  // Returns nothing because ASSERT_EQ leaves a function with a plain return. A failure therefore
  // ends Read alone, not the test that called it.
  template <class Answer>
  static void Read(const WebRequestHelper::HttpResponse& response, Answer& answer) {
    ASSERT_EQ(response.StatusCode, WebRequestHelper::HttpStatusCode::OK) << response.ErrorMessage;
    Json::Decode(response.Content, answer);
  }
  void Login(const char* name) {
    AccountLogin login;
    login.AccountName = name;
    const auto answer = Ask(login);
    EXPECT_EQ(answer.Error, AccountLoginResponse::ErrorCode::None);
    EXPECT_FALSE(answer.MarketUrl.empty());
    // Each Player has its own client and token, so two of them can act side by side. Login has to
    // come before requests about the player's own account.
    http.Authenticator.AccessToken = answer.AccessToken;
  }

  WebRequestHelper::HttpClient http;
};

// The first server is told everything and closed; the second starts from the file. What the second
// half finds has therefore been saved and read back.
TEST(WebGameServer, KeepsWhatAPlayerDidForTheNextLogin) {
  // The process id keeps test runs that go on at once off each other's file, and one left over
  // under the same name is removed first.
  const std::string file = testing::TempDir() + Format("accounts{0}.json", getpid());
  std::filesystem::remove(file);
  // A new character takes its start from the entry whose ClassId is its PcId: PcId 3 gives JobId
  // 7, ZoneId 12 and ability 5 at level 1. The channel code "0-12-0" has that zone in the middle.
  const WebGameServer::Options options{.File = file,
                                       .Characters = R"([{"ClassId":3,"JobId":7,"ZoneId":12,"Abilities":{"5":{"ClassId":5,"Level":1}}}])"};
  uint64_t sword = 0;
  {
    WebGameServer server(options);
    Player player(server), other(server);
    player.Login("me");
    EXPECT_FALSE(player.Ask(FamilyLogin()).IsHad);
    EXPECT_EQ(player.Ask(FamilyCreate{"Wolf"}).Error, FamilyCreateResponse::ErrorCode::Ok);
    EXPECT_EQ(player.Ask(FamilyCreate{"Wolf"}).Error, FamilyCreateResponse::ErrorCode::AlreadyFamily);
    other.Login("you");
    EXPECT_EQ(other.Ask(FamilyCreate{"Wolf"}).Error, FamilyCreateResponse::ErrorCode::DuplicateName);

    CharacterCreate hero{.Name = "Hero", .Slot = 2, .PcId = 3};
    EXPECT_EQ(player.Ask(hero).Info->JobId, 7);
    EXPECT_FALSE(player.Ask(hero).IsCharCreated);
    const auto zone = player.Ask(EnterZoneServer{"Hero", true});
    EXPECT_EQ(zone.ZoneId, 12);
    EXPECT_EQ(player.Ask(LocalCharacterNotifyEnter()).ChannelCode, "0-12-0");
    const auto loaded = player.Ask(FamilyLoadToZone()).Info->Player;
    EXPECT_EQ(loaded->Abilities[5].Level, 1);
    EXPECT_GT(loaded->HpMp->Hp, 0);
    EXPECT_GT(loaded->LocalRewards->StartTime, 0);

    EXPECT_EQ(player.Run(QueryUpdateCharacterExp{1, 2, 130, 130}).CurExp, 130);
    EXPECT_EQ(player.Run(QueryUpdateFamilyGameMoney{20, 20}).AddedMoney, 20);
    const auto item = Ref<Models::Persistency::DbIESObject>::New();
    item->ClassId = 44;
    sword = player.Run(QueryCreateCharacterItem{false, item}).Guid;
    // The item starts as a stack of one, so two more make the 3 that the next login finds.
    player.Run(QueryAddCharacterItemCount{.ItemGuid = sword, .AddCount = 2});
    player.Run(QueryEquipCharacterItem{.ItemGuid = sword, .SlotIndex = 6});
    EXPECT_FALSE(player.Run(QueryFindDistrictObj()).FamilyItems.IsNull());
    EXPECT_EQ(server.With("me", [](Account& account) { return account.Family.CurrentGameMoney; }), 20);
    // Room 2 is set twice and the second setting replaces the first, which leaves the 2 entries
    // counted below, not 3.
    for (const int32_t room : {1, 2, 2}) player.Ask(BarrackPartnerBatchSet{room, {{BarrackPartnerBatch::EType::Fellow, room, room + 10}}});
    other.Ask(BarrackWallboardWrite{"Wolf", "Nice fire"});
  }
  // The block above has ended the first server, so the two don't share the file at the same time.
  WebGameServer server(options);
  Player player(server);
  player.Login("me");
  const auto family = player.Ask(FamilyLogin());
  ASSERT_EQ(family.Info->Characters.size(), 1u);
  EXPECT_EQ(family.Info->Characters[0].EquippedItemInventory[0].EquipPos, 6);
  EXPECT_EQ(family.Info->BarrackPartnerBatch.size(), 2u);
  EXPECT_EQ(player.Ask(BarrackWallboardLoad{"Wolf"}).Memos[0].Text, "Nice fire");
  const auto zone = player.Ask(FamilyLoadToZone()).Info;
  EXPECT_EQ(zone->CurrentGameMoney, 20);
  EXPECT_EQ(zone->Player->Exp, 130);
  EXPECT_EQ(zone->Player->Items[0].Guid, sword);
  EXPECT_EQ(zone->Player->Items[0].StackCount(), 3);
  std::filesystem::remove(file);
}

// An attachment starts with its kind. 1:50:100 is a hundred of item 50, which fill stacks of 99
// and 1, hence two items; 2:70 is 70 money. Kind 5 of the Wax mail can't be handed out, so that
// mail stays in the box.
TEST(WebGameServer, AMailIsTakenOnce) {
  WebGameServer server({.Mails = R"([{"Title":"Hello","attach":"1:50:100,2:70"}, {"Title":"Wax","attach":"5:1"}])"});
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero"});
  player.Ask(CharacterCreate{.Name = "Other", .Slot = 1});
  const auto mails = player.Ask(LoadMail()).FamilyMailList;
  ASSERT_EQ(mails.size(), 2u);
  EXPECT_EQ(mails[0].AttachList[0].Value2, 100);
  EXPECT_TRUE(mails[0].AnyCharacterScope);
  EXPECT_GT(mails[0].RemainTimeSec, 3600);

  const uint64_t mail = mails[0].MailGuid, wax = mails[1].MailGuid;
  // The second character is the one named, so its bag must fill and that of the first stay empty.
  const uint64_t other = server.With("me", [](Account& account) { return account.Characters[1].Guid; });
  // A good mail, one that can't be handed out and a Guid that belongs to no mail, in one request:
  // each gets its own result, and the failures don't hold up the good one.
  const FamilyMailRecv request{other, {mail, wax, 1}};
  using Codes = Dict<uint64_t, FamilyMailRecv::Response::ResultCode>;
  using enum FamilyMailRecv::Response::ResultCode;
  const auto taken = player.Ask(request);
  EXPECT_EQ(taken.MailGuidList, (Codes{{mail, Ok}, {wax, FailRecvMail}, {1, FailRecvMail}}));
  EXPECT_EQ(taken.RecvItems.size(), 2u) << "a stack holds 99";
  EXPECT_EQ(taken.AddedGameMoney, 70);
  EXPECT_EQ(taken.CurrentGameMoney, 70);
  // The same request once more is refused for the mail already taken, and the money stays at 70
  // instead of becoming 140.
  const auto again = player.Ask(request);
  EXPECT_EQ(again.MailGuidList[mail], FailRecvMail);
  EXPECT_EQ(again.CurrentGameMoney, 70);
  server.With("me", [](Account& account) {
    EXPECT_EQ(account.Characters[0].Items.size(), 0u);
    EXPECT_EQ(account.Characters[1].Items.size(), 2u);
  });

  EXPECT_EQ(player.Ask(FamilyMailGet()).MailList.size(), 1u);
  // Only the Wax mail is left in the list; once its time is up it is no longer shown.
  server.With("me", [](Account& account) { account.Mails.Edit().begin()->expireTime = DateTime::Now(); });
  EXPECT_TRUE(player.Ask(FamilyMailGet()).MailList.empty());

  // Mails come once a day, by MailedAt. Another login on the same day brings none, and setting
  // MailedAt back a day brings both again, even the one that was taken.
  player.Ask(FamilyLogin());
  EXPECT_TRUE(player.Ask(FamilyMailGet()).MailList.empty());
  server.With("me", [](Account& account) { account.MailedAt = account.MailedAt.AddDays(-1); });
  player.Ask(FamilyLogin());
  EXPECT_EQ(player.Ask(FamilyMailGet()).MailList.size(), 2u) << "those of the next day";

  // A mail with a CharGuid belongs to that character, so it is read and taken through the
  // character's own requests. Once taken it is gone from the list.
  server.With("me", [&server](Account& account) {
    LocalServices::StoredMail own;
    own.CharGuid = account.Characters[0].Guid;
    own.attach = "1:50";
    server.SendMail(account, own);
  });
  const auto ofHero = player.Ask(CharacterMailGet()).MailList;
  ASSERT_EQ(ofHero.size(), 1u);
  EXPECT_EQ(player.Ask(CharacterMailRecv{{ofHero[0].MailGuid}}).RecvItems[0].ClassId, 50);
  EXPECT_TRUE(player.Ask(LoadMail()).CharacterMailList.empty());
}

// Sends each route as little as it can: no values, and an empty object where a body belongs. A
// route may refuse that with BadRequest but may not fail otherwise, and its answer must have the
// shape that its reader expects.
TEST(WebGameServer, AnswersEveryRouteSoThatItsReaderUnderstands) {
  WebGameServer server;
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero"});
  for (const RouteInfo& route : Routes()) {
    // Names the route when a check fails, since the loop would otherwise not tell which one it
    // was.
    SCOPED_TRACE(std::string(route.Route->Method) + " " + route.Route->Url);
    WebRequestHelper::HttpRequest request;
    request.Method = static_cast<WebRequestHelper::Method>(EnumInfoOf<WebRequestHelper::Method>().Find(route.Route->Method)->Value);
    request.Resource = route.Route->Url;
    if (WebRequestHelper::RequestHelper::HasRequestBody(request.Method)) request.Body = "{}", request.ContentType = "application/json";
    const auto answer = player.http.Execute(request);
    if (answer.StatusCode == WebRequestHelper::HttpStatusCode::BadRequest) continue;  // it asks for no pieces of something
    ASSERT_EQ(answer.StatusCode, WebRequestHelper::HttpStatusCode::OK);
    // A route without an answer type leaves nothing to check beyond its status.
    if (!route.Answer) continue;
    // Room for any answer: a record is never larger than this.
    const bool isPlain = route.Answer->Kind != Kind::Record && route.Answer->Kind != Kind::List;
    // Records and lists are JSON and must start with a brace or bracket; an answer of another kind
    // must not.
    EXPECT_EQ(answer.Content.find_first_of("{[") == 0, !isPlain) << answer.Content;
  }
}

// Follows a chain of quests from the content folder, where finishing one starts the next. quests()
// writes ClassId, Status and Value of each: here status 0 is new, 2 under way, 7 done and 4
// cancelled.
TEST(WebGameServer, KeepsQuests) {
  using Complete = QueryCompleteProgress::Response;
  using Models::Persistency::DbIESObject;
  WebGameServer server(WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str()));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero", .PcId = 1});
  const auto quests = [&] {
    const auto loaded = player.Ask(FamilyLoadToZone());
    std::string text;
    for (const auto& quest : loaded.Info->Player->QuestProgressCheckers)
      text += Format("{0}:{1}:{2} ", quest.ClassId, quest.GetOrDefault("Status", -1), quest.GetOrDefault("Value", -1));
    return text;
  };

  constexpr int32_t kGreeting = 10001, kSlimes = 10002, kJelly = 10003, kCure = 10004, kSide = 70;
  // A new quest is shown as one only once.
  EXPECT_EQ(player.Run(QueryRestoreMainQuest()).Quests[0].GetOrDefault("Status", -1), 0);
  EXPECT_EQ(player.Run(QueryRestoreMainQuest()).Quests[0].GetOrDefault("Status", -1), 2);
  // This quest hasn't been started yet; finishing the greeting is what starts it.
  EXPECT_EQ(player.Run(QueryCompleteProgress{kSlimes}).Result, Complete::ResultCode::Failed);
  const auto greeting = player.Run(QueryCompleteProgress{kGreeting});
  EXPECT_EQ(greeting.StartedQuests, Seq<int32_t>{kSlimes});
  EXPECT_EQ(player.Run(QueryCompleteProgress{kGreeting}).Result, Complete::ResultCode::Failed);
  EXPECT_TRUE(player.Run(QueryUpdateProgressCount{kSlimes, 3}).Success);
  EXPECT_EQ(quests(), "10001:7:0 10002:2:3 ");

  // Counts that the zone sent before it heard of the reward don't undo the reward.
  const auto slimes = player.Run(QueryCompleteProgress{kSlimes});
  EXPECT_EQ(slimes.CurrentCharExp, 30);
  EXPECT_EQ(*slimes.CurrentGameMoney, *greeting.CurrentGameMoney + 50);
  // The reward gave 30 and this command reports 20 more, so the sum is 50. Taking over a total
  // that the zone counted without the reward would lose those 30.
  EXPECT_EQ(player.Run(QueryUpdateCharacterExp{0, 1, 20, 30}).CurExp, 50);

  // Items are taken or the quest isn't done.
  DbIESObject jelly{.ClassId = 10041, .Idspace = "Item", .Props = {{"StackCount", 1}}};
  const uint64_t first = player.Run(QueryCreateCharacterItem{.Item = Ref<DbIESObject>::New(jelly)}).Guid;
  // One piece is too few. The refusal must leave it in the bag, as the next completion expects to
  // take this very stack.
  EXPECT_EQ(player.Run(QueryCompleteProgress{kJelly}).Result, Complete::ResultCode::FailedRemove);
  jelly.Props.Set("StackCount", 5);
  const uint64_t second = player.Run(QueryCreateCharacterItem{.Item = Ref<DbIESObject>::New(jelly)}).Guid;
  // Two pieces are due: the stack of one goes whole, and the stack of five gives one more and
  // keeps 4.
  const auto taken = player.Run(QueryCompleteProgress{kJelly});
  EXPECT_EQ(taken.RemovedItems, Seq<uint64_t>{first});
  EXPECT_EQ(taken.UpdatedItems, (Dict<uint64_t, int32_t>{{second, 4}}));
  const auto cure = player.Run(QueryCompleteProgress{kCure});
  EXPECT_EQ(cure.CreatedItems.size(), 2u);
  EXPECT_LE(cure.StartedQuests.size(), 1u);  // the story may go on
  EXPECT_TRUE(quests().starts_with("10001:7:0 10002:7:0 10003:7:0 10004:7:0 ")) << quests();

  // The cure is done, so it comes back in FailQuests, while the side quest of the same request is
  // accepted. Accepted isn't started: progress is refused until QuerySubQuestStart.
  EXPECT_EQ(player.Run(QuerySubQuestAdd{{kCure, kSide}}).FailQuests, Seq<int32_t>{kCure});
  EXPECT_FALSE(player.Run(QueryUpdateProgressCount{kSide, 1}).Success);
  player.Run(QuerySubQuestStart{kSide});
  EXPECT_TRUE(player.Run(QueryUpdateProgressCount{kSide, 1}).Success);
  EXPECT_TRUE(quests().ends_with(" 70:2:1 "));
  player.Run(QueryCancelProgress{kSide});
  EXPECT_TRUE(quests().ends_with(" 70:4:0 "));

  // Some are paid in what a house needs.
  constexpr int32_t kHouse = 22025;
  player.Run(QuerySubQuestStart{kHouse});
  const auto house = player.Run(QueryCompleteProgress{kHouse});
  EXPECT_EQ(house.CurrentCash->BonusTP, 100 + 40);
  EXPECT_EQ(house.UpdateFamilyItems[0].StackCount, 6 + 12);

  // Nobody is paid twice, but for what the board offers again and again.
  constexpr int32_t kBoard = 22205;
  EXPECT_FALSE(player.Run(QuerySubQuestStart{kHouse}).Success);
  EXPECT_EQ(player.Run(QueryCompleteProgress{kHouse}).Result, Complete::ResultCode::Failed);
  // Both the start and the payment have to work a second time, which is just what the house quest
  // above is refused.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(player.Run(QuerySubQuestStart{kBoard}).Success);
    EXPECT_EQ(player.Run(QueryCompleteProgress{kBoard}).Result, Complete::ResultCode::Success);
  }
}

// Two pieces of Charcoal come one after the other. The first teaches a craft category and the
// second finds it known, so the count rises by one and not by two.
TEST(WebGameServer, WhatAnItemHasTaughtIsKnownForEver) {
  WebGameServer server(WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str()));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero", .PcId = 1});
  const auto known = [&] { return player.Ask(FamilyLoadToZone()).Info->CraftCategories.size(); };
  const size_t before = known();
  // The GameData made here lives until the end of the statement, so the number is copied out of
  // its row and no pointer is kept.
  const int32_t coal = LocalServices::GameData(Format("{0}/content", ProjectDir).c_str()).Find("Item", "Charcoal")->ClassId;
  const Models::Persistency::DbIESObject item{.ClassId = coal, .Idspace = "Item", .Props = {{"StackCount", 1}}};
  for (int i = 0; i < 2; ++i) player.Run(QueryCreateCharacterItem{true, Ref<Models::Persistency::DbIESObject>::New(item)});
  EXPECT_EQ(known(), before + 1);
}

TEST(GameData, HasTheRowsOfTheTables) {
  const LocalServices::GameData data(Format("{0}/content", ProjectDir).c_str());
  EXPECT_EQ(data.Find("Item", "ShortSword")->Text("Group"), "Weapon") << "which a Sword has from its own parent";
  const auto* sword = data.Find("Item", "Sword");
  ASSERT_TRUE(sword);
  // Compares pointers: looking by number and by name must lead to the same row, not to an equal
  // one.
  EXPECT_EQ(data.Find("Item", sword->ClassId), sword);
  EXPECT_EQ(sword->Int("BaseAttackPower"), 15);
  EXPECT_EQ(sword->Text("ItemType"), "Equip") << "from the row that it extends";
  // The sword has no BaseDefense, neither of its own nor from a row it extends, so the second
  // argument comes back.
  EXPECT_EQ(sword->Int("BaseDefense", 7), 7);
  EXPECT_FALSE(data.OfCategory("Zone", "Dungeon").empty());
  EXPECT_FALSE(data.Find("Item", "Nothing"));
}

TEST(WebGameServer, AFellowsLevelFollowsItsExperience) {
  WebGameServer server(WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str()));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  const int32_t fellow = player.Ask(FamilyLogin()).Info->Fellows[0].ClassId;
  // 99 and 100 lie on either side of the step to level 2. The largest int32_t checks that a huge
  // value ends at level 98 instead of overflowing.
  for (const auto& [exp, level] : {std::pair{99, 1}, {100, 2}, {300, 3}, {INT32_MAX, 98}}) {
    player.Ask(UpdateFellowExp{.FellowId = fellow, .Exp = exp});
    EXPECT_EQ(player.Ask(FamilyLogin()).Info->Fellows[0].Level, level) << exp;
  }
}

// A dungeon has to be entered through DungeonCreateStart before its end is paid, and one entry
// pays once. The day allows 20 entries here; a reset then opens the dungeon again.
TEST(WebGameServer, ADungeonPaysWhoEnteredItWhileTheDayHasEntries) {
  constexpr int32_t kDen = 2, kAdventures = 2;
  WebGameServer server(WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str()));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero", .PcId = 1});
  using enum RegularlyDungeonEnd::Response::ResultCode;
  const RegularlyDungeonEnd end{.DungeonClassId = kDen, .RewardRank = 3};
  EXPECT_EQ(player.Ask(end).Result, NotFoundDungeon);
  int32_t clears = 0;
  while (player.Ask(DungeonEntranceCheck{kDen}).Error == DungeonEntranceCheck::Response::ErrorCode::Ok) {
    EXPECT_EQ(player.Ask(DungeonCreateStart{kDen}).ChannelCode, "0-2002-0");
    const auto answer = player.Ask(end);
    EXPECT_EQ(answer.FirstClear, clears == 0);
    // The fee used must equal the runs so far. FirstClear is compared before this line because
    // ++clears changes what it is compared with. ASSERT also keeps the loop from running on: if
    // the fee stopped rising, the entrance might stay open for ever.
    ASSERT_EQ(answer.UsedFee, ++clears);
    EXPECT_EQ(player.Ask(end).Result, NotFoundDungeon) << "it was paid for";
  }
  EXPECT_EQ(clears, 20);
  EXPECT_EQ(player.Ask(DungeonCreateStart{kDen}).Error, DungeonCreateStart::Response::ErrorCode::NotEnoughFee);

  // Gives the family TP to pay for a reset. The second reset is refused for the number of resets,
  // and the entry below works because of the first.
  server.With("me", [](Account& account) { account.Family.CurrentCash->TP = 100; });
  EXPECT_EQ(player.Ask(DungeonFeeReset{kAdventures}).Result, DungeonFeeReset::Response::ResultCode::Ok);
  EXPECT_EQ(player.Ask(DungeonFeeReset{kAdventures}).Result, DungeonFeeReset::Response::ResultCode::OverResetCount);
  EXPECT_EQ(player.Ask(DungeonCreateStart{kDen}).Error, DungeonCreateStart::Response::ErrorCode::Ok);
}

// The same runs feed two scores, a total and a best single run. The stronger run comes first, 300
// and then 200, so a best score that merely held the latest run would show 200 and fail.
TEST(WebGameServer, TheGreatHuntAddsUpItsRuns) {
  constexpr int32_t kHunt = 301, kRanking = 101;
  WebGameServer server(WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str()));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero", .PcId = 1});
  using enum RankingDungeonEnd::Response::ResultCode;
  EXPECT_EQ(player.Ask(RankingDungeonEnd{.DungeonClassId = kHunt, .BossPoint = 9}).Result, NotFoundDungeon);
  player.Ask(SetRankDungeonCharacter());
  int32_t total = 0;
  for (const int32_t damage : {300, 200}) {
    player.Ask(DungeonCreateStart{kHunt});
    const auto answer = player.Ask(RankingDungeonEnd{.DungeonClassId = kHunt, .RewardRank = 1, .BossPoint = damage});
    ASSERT_EQ(answer.Result, Success);
    // Reads total before the next line adds the damage to it, so these two checks can't change
    // places.
    EXPECT_EQ(answer.FirstClear, total == 0);
    EXPECT_EQ(answer.TotalPoint, total += damage);
    EXPECT_EQ(answer.HighScorePoint, 300);
  }
  EXPECT_EQ(player.Ask(GetRaidBossPoint{kHunt}), 500u);
  // The ranking of the period holds the sum, 300 and 200, while the one for high scores holds the
  // best run alone.
  EXPECT_EQ(player.Ask(GetMyPeriodRankData{.ContentsId = kRanking}).RankingInfo->Point, 500);
  EXPECT_EQ(player.Ask(GetMyHighScoreRankData{.ContentsId = kRanking}).RankingInfo->Point, 300);
}

TEST(WebGameServer, KeepsWhatTheZoneCounts) {
  WebGameServer server;
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero"});
  player.Run(QueryUpdateMasterAchievement{4, {{1, 8}}});
  ASSERT_EQ(player.Ask(MasterAchievementGetListRequest{4}).Models.size(), 1u);
  EXPECT_EQ(player.Ask(MasterAchievementGetListRequest{4}).Models[0].Count, 8);
  EXPECT_TRUE(player.Ask(MasterAchievementGetListRequest{5}).Models.empty()) << "another season";

  // The first report of a day comes back in SuccessRefreshList, the second doesn't. The counts add
  // up all the same: 2 and 3 make the 5 that the zone is given.
  EXPECT_EQ(player.Run(QueryUpdateDailyQuest{{{1, 2}}}).SuccessRefreshList[1], 2) << "a new day";
  EXPECT_TRUE(player.Run(QueryUpdateDailyQuest{{{1, 3}}}).SuccessRefreshList.empty());
  EXPECT_EQ(player.Ask(FamilyLoadToZone()).Info->DailyQuestList[0].Count, 5);
  // Turns today's counts into yesterday's, so the next load has to leave them out.
  server.With("me", [](Account& account) { account.Progress.Day = account.Progress.Day.AddDays(-1); });
  EXPECT_TRUE(player.Ask(FamilyLoadToZone()).Info->DailyQuestList.empty());

  // The two reports share the id 2, so {1, 2} and {2, 3} make three ids, not four. They are kept
  // by zone, which is why zone 8 has none.
  player.Run(QueryUpdateMapfog{.ZoneId = 7, .UpdateData = {1, 2}});
  player.Run(QueryUpdateMapfog{.ZoneId = 7, .UpdateData = {2, 3}, .ToBeCompleted = true});
  const auto fog = player.Ask(GetFamilyMapFog{7});
  EXPECT_EQ(fog.IdList.size(), 3u);
  EXPECT_TRUE(fog.IsComplete);
  EXPECT_TRUE(player.Ask(GetFamilyMapFog{8}).IdList.empty());
}

TEST(WebGameServer, TakesRulesOfItsUser) {
  WebGameServer server;
  Player player(server);
  // A function given to On answers the requests of its type from then on, with the account and the
  // decoded request at hand.
  server.On<BarrackExpand>([](Account&, const BarrackExpand&) { return BarrackExpand::Response{.CurrentBarrackSlot = 9}; });
  server.On<BarrackVisit>([](Account&, const BarrackVisit& request) { return BarrackVisit::Response{.FamilyName = request.FamilyName}; });
  EXPECT_EQ(player.Ask(BarrackExpand()).CurrentBarrackSlot, 9);
  // Hangul, spaces and an ampersand have to survive the way there and back unchanged.
  EXPECT_EQ(player.Ask(BarrackVisit{"한 & x"}).FamilyName, "한 & x");
}

// Money adds up over the cases, so their order matters. Refused and RequestLost leave it at 0, as
// the command isn't carried out. With AnswerLost it is: the family has 1 although the client gets
// no status. Late and None add one more each, which makes 2 and 3.
TEST(WebGameServer, FailsAsItIsTold) {
  const HeldClock clock(DateTime(2026, 1, 1));  // while it stands still, late answers are not delayed
  WebGameServer server;
  Player player(server);
  player.Login("me");
  // A batch shares the fault of one of its commands.
  const auto earn = [&player] {
    // Sends the batch itself, not through Run, because Run reports a status other than OK as a
    // failed test.
    auto request = GetRequest(AccountLogout());
    request.Resource = "persistency/commands";
    request.Body =
        Json::Encode(Seq<CommandWrapper>{CommandWrapper(Ref<QueryAFK>::New()),
                                         CommandWrapper(Ref<QueryUpdateFamilyGameMoney>::New(QueryUpdateFamilyGameMoney{.AddMoney = 1}))});
    return player.http.Execute(request).StatusCode;
  };
  using LocalServices::Fault;
  using enum WebRequestHelper::HttpStatusCode;
  constexpr struct {
    Fault fault;
    // An empty status stands for an exchange that brought no answer.
    WebRequestHelper::HttpStatusCode status;
    int32_t money;  // of what was earned so far, what is there
  } kCases[] = {{Fault::Refused, InternalServerError, 0},
                {Fault::RequestLost, {}, 0},
                {Fault::AnswerLost, {}, 1},
                {Fault::Late, OK, 2},
                {Fault::None, OK, 3}};
  for (const auto& [fault, status, money] : kCases) {
    // The fault is tied to the name of the money command, the second in the batch. QueryAFK has
    // none of its own, yet its answer shares the fate of the whole request.
    server.SetFaults([fault](std::string_view name) { return name == "QueryUpdateFamilyGameMoney" ? fault : Fault::None; });
    EXPECT_EQ(earn(), status);
    EXPECT_EQ(server.With("me", [](Account& account) { return account.Family.CurrentGameMoney; }), money);
  }
}

// Lateness is measured by the game's clock, not the machine's. The loop plays frames of 10 ms, so
// it takes at least 100 of them to reach the full second that the last check asks for.
TEST(WebGameServer, IsLateByTheClockOfTheGame) {
  HeldClock clock(DateTime(2026, 1, 1));
  WebGameServer server;
  server.SetFaults([](std::string_view) { return LocalServices::Fault::Late; });
  const WebRequestHelper::HttpClient http(server.Url());
  const auto exchange = http.Send(GetRequest(FamilyLogin()));
  for (int32_t frames = 0; !exchange.Done(); ++frames) {
    // Gives up after 100 seconds of game time, so an answer that doesn't come fails the test
    // instead of hanging it.
    ASSERT_LT(frames, 10'000);
    clock.Advance(TimeSpan::FromSeconds(0.01));
    // Leaves real time for the exchange to move on; without it the loop could use up its frames
    // before the server had a chance to answer.
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
  EXPECT_GE(DateTime::UtcNow(), DateTime(2026, 1, 1).AddSeconds(1));
}

// At the next start an account whose name begins with a space is found under the plain name, if no
// family was made there. Wolf is found under "ann" in this way. Otter stays with " ben", because
// "ben" has Bear and one of the two families would be lost otherwise.
TEST(WebGameServer, ASpaceBeforeANameHidesNothing) {
  const std::string file = testing::TempDir() + Format("spaces{0}.json", getpid());
  std::filesystem::remove(file);
  const WebGameServer::Options options{.File = file};
  {
    WebGameServer server(options);
    const auto found = [&](const char* name, const char* family) {
      Player player(server);
      player.Login(name);
      if (*family) player.Ask(FamilyCreate{family});
    };
    found(" ann", "Wolf");
    found("ann", "");  // who looked for her heroes there
    found(" ben", "Otter");
    found("ben", "Bear");
  }
  WebGameServer server(options);
  for (const auto& [name, family] : {std::pair{"ann", "Wolf"}, {"ben", "Bear"}, {" ben", "Otter"}})
    EXPECT_EQ(server.With(name, [](Account& account) { return account.Family.FamilyName; }), family) << name;
  std::filesystem::remove(file);
}

// One field gets the wrong type, an object in place of the JobId number. Family and character must
// still load, the damaged text must be kept beside the file, and the player must hear of it.
TEST(WebGameServer, ADamagedFileCostsOnlyWhatIsDamaged) {
  LogLines log;
  const std::string file = testing::TempDir() + Format("damaged{0}.json", getpid()), copy = file + ".bad";
  const WebGameServer::Options options{.File = file, .Characters = R"([{"ClassId":3,"JobId":7}])"};
  {
    WebGameServer server(options);
    Player player(server);
    player.Login("me");
    player.Ask(FamilyCreate{"Wolf"});
    player.Ask(CharacterCreate{.Name = "Hero", .PcId = 3});
  }
  std::string saved = ReadFile(file);
  const std::string_view job = "\"JobId\":7";
  ASSERT_NE(saved.find(job), std::string::npos);
  saved.replace(saved.find(job), job.size(), "\"JobId\":{}");
  WriteFile(file, saved);
  WebGameServer server(options);
  // The copy is there as soon as the server has started and holds the damaged text unchanged,
  // including the part that couldn't be loaded.
  EXPECT_EQ(ReadFile(copy), saved);
  Player player(server);
  player.Login("me");
  const auto family = player.Ask(FamilyLogin());
  ASSERT_TRUE(family.IsHad);
  ASSERT_EQ(family.Info->Characters.size(), 1u);
  EXPECT_EQ(family.Info->Characters[0].Name, "Hero");

  // The notice names the copy, so the player can find it. It is handed out once: the second poll
  // is empty.
  const auto told = player.Ask(AccountSessionPooling()).UserEvents;
  ASSERT_EQ(told.size(), 1u);
  EXPECT_NE(told[0].ExtraData.view().find(copy), std::string_view::npos);
  EXPECT_TRUE(player.Ask(AccountSessionPooling()).UserEvents.empty());
  std::filesystem::remove(file);
  std::filesystem::remove(copy);
}

// /dev/full is a Linux device that refuses writes for lack of space. The game must go on in memory
// meanwhile, and saving must be tried again later.
TEST(WebGameServer, GoesOnWhileTheDiskIsFull) {
  LogLines log;
  const std::string file = testing::TempDir() + Format("full{0}.json", getpid()).c_str();
  const WebGameServer::Options options{.File = file};
  const auto saved = [&file] { return ReadFile(file).find("Wolf") != std::string::npos; };
  {
    WebGameServer server(options);
    Player player(server);
    player.Login("me");
    const auto news = [&] {
      std::string text;
      for (const auto& [event, extra] : player.Ask(AccountSessionPooling()).UserEvents) text += extra.view();
      return text;
    };
    // Each attempt to save writes a new file first: this one has no room.
    const auto fill = [&] { std::filesystem::create_symlink("/dev/full", file + ".new"); };
    // Each link serves for one failed attempt and is gone after it, as create_symlink would throw
    // if the name still existed. So every step that is meant to fail needs its own fill.
    fill();
    EXPECT_EQ(player.Ask(FamilyCreate{"Wolf"}).Error, FamilyCreateResponse::ErrorCode::Ok);
    EXPECT_FALSE(saved());
    fill();
    // CheckSaved makes an attempt of its own and throws because that one fails too.
    EXPECT_THROW(server.CheckSaved(), Error);
    fill();
    // This poll tells of the failure and uses up the third link with another attempt to save.
    EXPECT_NE(news().find("No space left on device"), std::string::npos);
    // No link is in the way now, so the save that comes with this poll works. Its answer has no
    // word of that yet; the good news comes with the poll after it.
    EXPECT_EQ(news(), "");
    EXPECT_TRUE(saved());
    EXPECT_NO_THROW(server.CheckSaved());
    EXPECT_EQ(news(), "0,The game is saved again.");
  }
  std::filesystem::remove(file);
}

// Whoever played with the clock a year ahead mustn't wait a year once it is set right. Mails, a
// task and a field all get their times in that future, and each must work again soon after the
// clock goes back.
TEST(WebGameServer, ForgivesAClockThatWasAhead) {
  constexpr int32_t kBoard = 52, kField = 41;
  auto options = WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str());
  HeldClock clock(DateTime::UtcNow().AddDays(365));
  WebGameServer server(std::move(options));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  player.Ask(CharacterCreate{.Name = "Hero", .PcId = 1});
  server.With("me", [](Account& account) {
    for (const int32_t furniture : {kBoard, kField}) {
      BarrackFurniture& piece = account.Progress.Furniture.Add({});
      // Guid and ClassId are the same number, so the requests below can name a piece by its
      // constant.
      piece.Guid = static_cast<uint64_t>(furniture), piece.ClassId = furniture, piece.Location = "barrack";
      // Far more seconds than the two hours that pass below, so the harvest can't be Ok if the
      // server insists on waiting for this time.
      piece.ProductFlowTimeSec = 300'000'000;
    }
  });
  EXPECT_EQ(player.Ask(StartTask{.FurnitureGuid = kBoard, .ClassId = 1, .FellowIds = {10101}}).Error, StartTask::Response::EErrorCode::OK);
  const size_t mails = player.Ask(FamilyMailGet()).MailList.size();

  clock.Advance(TimeSpan::FromDays(-365));
  player.Ask(FamilyLogin());
  // The day's mails come again although the last were sent on a later date, and those from before
  // are kept, which makes twice as many.
  EXPECT_EQ(player.Ask(FamilyMailGet()).MailList.size(), 2 * mails);
  clock.Advance(TimeSpan::FromHours(2));
  EXPECT_EQ(player.Ask(ProductComplete{.FurnitureGuid = kField}).Error, ProductComplete::Response::ErrorCode::Ok);
  // The task's Guid is the key of its entry in FurnitureUpgrades, where it stands first.
  const uint64_t task = server.With("me", [](Account& account) { return account.Progress.FurnitureUpgrades.begin()->first; });
  EXPECT_EQ(player.Ask(CompleteTask{.TaskGuid = task}).Error, CompleteTask::Response::EErrorCode::Ok);
}

// An hour of growing is needed between harvests, and time spent under improvement doesn't count
// towards it.
TEST(WebGameServer, AFieldGrowsNothingWhileItIsImproved) {
  constexpr int32_t kField = 41;
  auto options = WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str());
  HeldClock clock(DateTime::UtcNow());
  WebGameServer server(std::move(options));
  Player player(server);
  player.Login("me");
  player.Ask(FamilyCreate{"Wolf"});
  server.With("me", [](Account& account) {
    BarrackFurniture& piece = account.Progress.Furniture.Add({});
    piece.Guid = piece.ClassId = kField, piece.Location = "barrack";
  });
  const auto harvest = [&] { return player.Ask(ProductComplete{.FurnitureGuid = kField}).Error; };
  using enum ProductComplete::Response::ErrorCode;
  // A field that was just placed can be harvested at once.
  EXPECT_EQ(harvest(), Ok);
  player.Ask(BarrackInteriorUpgrade{.objectGuid = kField});
  clock.Advance(TimeSpan::FromHours(1));
  EXPECT_EQ(harvest(), BeOnLevelUp);
  // An hour has passed since the harvest, but growth begins only when the improvement is complete:
  // NotYetTime now, Ok an hour later.
  player.Ask(BarrackInteriorUpgradeComplete{.objectGuid = kField});
  EXPECT_EQ(harvest(), NotYetTime);
  clock.Advance(TimeSpan::FromHours(1));
  EXPECT_EQ(harvest(), Ok);
}

// The file can be unusable in three ways: its folder is missing, its text breaks off, or it is a
// link to nowhere. In the first two cases the server starts and names the file in the log; in the
// third the constructor throws.
TEST(WebGameServer, NamesAFileThatItCantUse) {
  LogLines log;
  const std::string folder = testing::TempDir() + Format("accounts{0}", getpid()).c_str(), file = folder + "/accounts.json";
  {
    WebGameServer server({.File = file});
    EXPECT_NE(log.Take().find(file), std::string::npos);
    Player player(server);
    player.Login("me");
    EXPECT_NE(player.Ask(AccountSessionPooling()).UserEvents.At(0).ExtraData.view().find(file), std::string_view::npos);
  }
  std::filesystem::create_directories(folder);
  // The stream is a temporary that closes at the end of the statement, so the broken text is in
  // the file before the server reads it.
  std::ofstream(file) << "{\"LastGuid\":";
  const WebGameServer server({.File = file});
  EXPECT_NE(log.Take().find(file), std::string::npos);
  EXPECT_TRUE(std::filesystem::exists(file + ".bad"));
  std::filesystem::create_symlink(folder + "/away", folder + "/link");
  EXPECT_THROW(WebGameServer({.File = folder + "/link"}), Error) << "the disk that it leads to is away";
  std::filesystem::remove_all(folder);
}

// Goes through a port in use, a request that stays unfinished, an odd query and a body that is too
// large. The same server has to answer after each of them.
TEST(WebGameServer, ServesTheNextOneWhateverOneSends) {
  const WebGameServer server;
  EXPECT_THROW(WebGameServer({.Port = server.Port()}), Error) << "the port is taken";

  asio::io_context context;
  asio::ip::tcp::socket half(context);
  half.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(server.Port())});
  // The request breaks off inside a header and the connection stays open. If the server waited for
  // the rest before turning to others, the login below would run out of time.
  asio::write(half, asio::buffer(std::string_view("GET /mailbox HTTP/1.1\r\nHo")));
  Player player(server);
  player.Login("me");  // clients give up after 5 seconds

  // Which status comes back doesn't matter here, as long as one does.
  WebRequestHelper::HttpRequest request{WebRequestHelper::Method::GET, "/mailbox", "%41"};
  EXPECT_NE(player.http.Execute(request).StatusCode, WebRequestHelper::HttpStatusCode{}) << "no answer";
  // 17 << 20 is 17,825,792 bytes, more than the server takes in one body. The client must be told
  // so with a status, not find the connection dropped.
  request = {WebRequestHelper::Method::POST, "/account", {}, {}, std::string(17 << 20, ' '), "application/json"};
  EXPECT_EQ(player.http.Execute(request).StatusCode, WebRequestHelper::HttpStatusCode::RequestEntityTooLarge);
}

}  // namespace
