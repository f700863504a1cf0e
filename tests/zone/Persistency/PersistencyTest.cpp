/*
 * Drives the local persistency client against an HTTP server inside the test process, from a
 * queued command to its settled promise. Service hands out prepared answers in order and keeps the
 * text of what was asked, while the fixture gathers the outcome of the watched promises in one
 * string, in the order in which they settle. A test connects, sends, and then calls Update until
 * the client is idle or a chosen moment is reached, or lets Exit finish the work. The last test
 * talks to the real game service instead and looks into the account that it stored.
 */
#include <gtest/gtest.h>

#include <deque>
#include <mutex>
#include <thread>

#include "base/Json.h"
#include "services/LocalServices/WebGameServer.h"
#include "services/WebGameService/AllRecords.h"
#include "services/WebRequestHelper/RequestHelper.h"
#include "tests/support/LogLines.h"
#include "zone/Objects/FieldObjectTravel.h"
#include "zone/Persistency/LocalServerPersistencyProvider.h"

using namespace ZoneServerLib;
using namespace Persistency::Local;
using LocalServices::HttpServer;

namespace {

// A service with prepared answers, which keeps the requests: "METHOD path?query body".
class Service {
 public:
  // Each request uses up one answer. When none is left, Handle replies 500 with an empty body, and
  // the tests of a failing session count on that.
  explicit Service(std::initializer_list<HttpServer::Answer> answers = {}) : answers_(answers) {}
  std::string Url() const { return server_.Url(); }
  std::vector<std::string> Take() {
    std::lock_guard lock(mutex_);
    return std::exchange(asked_, {});
  }

 private:
  HttpServer::Answer Handle(const HttpServer::Request& request) {
    std::lock_guard lock(mutex_);
    // The question mark appears only with a query, but the space before the body is always
    // written, so a request without a body ends in a space.
    asked_.push_back(request.Method + ' ' + request.Path + (request.Query.empty() ? "" : '?' + request.Query) + ' ' + request.Body);
    if (answers_.empty()) return {500, ""};
    const HttpServer::Answer answer = answers_.front();
    answers_.pop_front();
    return answer;
  }

  // Guards both the answers and the kept requests, since the server may be in Handle while the
  // test calls Take.
  std::mutex mutex_;
  std::deque<HttpServer::Answer> answers_;
  std::vector<std::string> asked_;
  // Declared last, so that the members used by Handle exist before a request can arrive and are
  // destroyed only after the server.
  HttpServer server_{[this](const HttpServer::Request& request) { return Handle(request); }};
};

struct PersistencyTest : testing::Test {
  LogLines log;
  LocalServerPersistencyProvider provider;
  // The same object as client below, but with its own type, which gives the tests the queue count
  // and the idle state.
  LocalPersistencyClient& local = provider.LocalPersistency;
  IPersistencyClient& client = local;
  std::string settled;  // the results of the promises

  // The game service and the market service share one address here. The callback writes into the
  // same string as the promises, so a test also sees when a disconnection came among them. Log
  // lines from connecting are thrown away.
  void Connect(const std::string& url) {
    provider.SetLocalPersistencyClient("token", url, url, "world");
    provider.CreateClient("world", "token", "", "", [this](const Str& token) { settled += Format("disconnected({0}) ", token); });
    log.Take();
  }
  // Update runs at least once, even if the client is idle at the start. There is no time limit, so
  // a client that never becomes idle hangs the test.
  void Run(double elapsed = 0) {
    while (client.Update(elapsed), !local.IsIdle()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // Adds "name " on success and "name:(message) " on failure. An exception that is not an Error
  // makes the reference cast throw std::bad_cast. The name is kept as a pointer, so it has to
  // outlive the promise, as a literal does.
  void Watch(const char* name, const Promise<>& promise) {
    promise.Then(
        [this, name] { settled += Format("{0} ", name); },
        [this, name](const std::exception& error) { settled += Format("{0}:({1}) ", name, dynamic_cast<const Error&>(error).Message()); });
  }
  // Empties the string, so each expectation covers what has settled since the one before.
  std::string Settled() { return std::exchange(settled, ""); }
};

constexpr char kOk[] = R"({"Success":true})";

}  // namespace

TEST_F(PersistencyTest, CommandsTravelTogetherWithTheNewestValues) {
  // One result for each of the five commands below, in the same order: accepted, refused with a
  // reason, refused without one, null and empty.
  Service service{{200, R"([{"Success":true,"CurExp":1200},{"Success":false,"Error":"no"},{"Success":false},null,{}])"}};
  Connect(service.Url());
  int64_t exp = 1000;
  // Called when the batch is put together, not at Send: exp is still 1000 when the command is
  // queued, but 1200 goes out.
  const Func<void(Web::QueryUpdateCharacterExp&)> renew = [&](Web::QueryUpdateCharacterExp& command) { command.Exp = exp; };
  Watch("exp", client.Send(Web::QueryUpdateCharacterExp{0, 10, 100, exp}, renew));
  Watch("item", client.Send(Web::QueryAddCharacterItemCount{7, 1, 2}));
  Watch("cooldown", client.SendUnchecked(Web::QuerySaveSkillCooldown{{{5, 60}}}));
  // A renewal that throws does not hold its command back. The command is sent with the values it
  // was given, 1, 3 and 4.
  const Func<void(Web::QueryUpdateCharacterJobProps&)> fail = [](Web::QueryUpdateCharacterJobProps&) { throw Error("gone"); };
  Watch("job", client.Send(Web::QueryUpdateCharacterJobProps{1, 3, 4}, fail));
  Watch("merge", client.SendUnchecked(Web::QueryMergetCharacterItem{1, 2}));
  exp = 1200;
  EXPECT_EQ(local.CommandQueueCount(), 5);
  Run();

  const auto asked = service.Take();
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_TRUE(asked[0].starts_with("POST /persistency/commands ["));
  // Each command is an object whose values are themselves JSON texts, hence strings here and not
  // nested objects.
  Seq<Dict<Str, Str>> sent;
  Json::Decode(std::string_view(asked[0]).substr(asked[0].find('[')), sent);
  ASSERT_EQ(sent.size(), 5u);
  EXPECT_EQ(sent[0].size(), 40u);
  EXPECT_EQ(sent[0]["_QueryUpdateCharacterExp"], R"({"AddLevel":0,"Level":10,"AddExp":100,"Exp":1200})");
  // The key differs from the name of the command type, QueryAddCharacterItemCount. The fields that
  // were not given go out with their defaults.
  EXPECT_EQ(sent[1]["_QueryUpdateCharacterItemCount"],
            R"({"ItemGuid":7,"ItemClassId":1,"AddCount":2,"Consumed":false,"NeedLearCraft":false,"DungeonId":0})");
  EXPECT_TRUE(sent[3]["_QueryUpdateCharacterJobProps"].view().starts_with(R"({"ClassId":1,"AddExp":3,"JobExp":4)"));
  // Send fails its promise on a refused or null result. SendUnchecked does not look at Success, so
  // cooldown succeeds with false and merge with an empty object.
  EXPECT_EQ(Settled(), "exp item:(no) cooldown job:(Object reference not set to an instance of an object.) merge ");
}

TEST_F(PersistencyTest, CommandsWithoutAResultGoOutAgain) {
  Service service{{200, R"([{"Success":true}])"}, {200, R"([{"Success":true},{"Success":true},{"Success":true}])"}};
  Connect(service.Url());
  // d is queued while the first answer is being handled, behind b and c, which are still waiting
  // for a result.
  Watch("a",
        client.SendUnchecked(Web::QueryCompleteProgress{1}).Then([&] { Watch("d", client.SendUnchecked(Web::QueryCompleteProgress{4})); }));
  Watch("b", client.SendUnchecked(Web::QueryCompleteProgress{2}));
  Watch("c", client.SendUnchecked(Web::QueryCompleteProgress{3}));
  while (Settled() != "a ") client.Update();
  // One result came for three commands, so two go back for another attempt. The loop above clears
  // the string at each turn and ends only if a settles alone.
  EXPECT_EQ(log.Take(), "W LocalPersistencyClient: Command is Dropped. 2, RetryHelper(1)\n");
  EXPECT_EQ(service.Take().size(), 1u);

  // A second later.
  client.Update(0.9);
  // The queue holds b, c and d: the new command waits along with the repeated ones and does not
  // overtake them.
  EXPECT_EQ(local.CommandQueueCount(), 3);
  // Now 1.1 seconds have passed, so all three leave the queue in one batch.
  client.Update(0.2);
  EXPECT_EQ(local.CommandQueueCount(), 0);
  Run();
  EXPECT_EQ(Settled(), "b c d ");
}

TEST_F(PersistencyTest, ResultsThatFitNoCommandFailThem) {
  // More results than commands, an object and a null: none can be matched to the two commands, so
  // both fail, even where the results say success.
  std::vector<HttpServer::Answer> wrong{{200, R"([{"Success":true},{"Success":true},{"Success":true}])"}, {200, "{}"}, {200, "null"}};
  for (const auto& answer : wrong) {
    Service service{answer};
    Connect(service.Url());
    Watch("a", client.SendUnchecked(Web::QueryCompleteProgress{1}));
    Watch("b", client.SendUnchecked(Web::QueryCompleteProgress{2}));
    Run();
    EXPECT_EQ(Settled(), "a:(miss match value of command and responses) b:(miss match value of command and responses) ") << answer.Body;
  }
  // When all attempts are used up, the commands that the service did answer still succeed.
  const HttpServer::Answer none{200, "[]"};
  // Seven empty lists and one result make eight attempts. The last one answers a, and b has no
  // attempt left.
  Service service{none, none, none, none, none, none, none, {200, Format("[{0}]", kOk)}};
  Connect(service.Url());
  Watch("a", client.SendUnchecked(Web::QueryCompleteProgress{1}));
  Watch("b", client.SendUnchecked(Web::QueryCompleteProgress{2}));
  Run();
  EXPECT_EQ(Settled(), "a b:(miss match value of command and responses) ");
}

TEST_F(PersistencyTest, RequestsAreSentOneByOneBeforeCommands) {
  // In the order of use: fellow is turned away once and then accepted, log gets a body that is not
  // JSON, sell gets null, and the last answer is for the command, although that was queued first.
  Service service{{503, ""}, {200, "{}"}, {200, "not read"}, {200, "null"}, {200, Format("[{0}]", kOk)}};
  Connect(service.Url());
  Watch("command", client.SendUnchecked(Web::QueryCompleteProgress{1}));
  Watch("fellow", client.Send(Web::UnSummonFellow{"act", Web::UnsummonType::UserInteraction, 3, 4, 5}));
  Watch("log", client.Send(Web::MarketUpdateLogging{.Action = "buy"}));
  // The second argument is the message of the error when the answer is null.
  Watch("sell", client.Send(Web::CharItemsSell{{{.Guid = 1}}}, "nothing"));
  while (client.Update(), log.Take().empty()) {
  }
  client.Update(0.9);
  EXPECT_EQ(service.Take().size(), 1u);
  client.Update(0.2);
  Run();
  const auto asked = service.Take();
  ASSERT_EQ(asked.size(), 4u);
  EXPECT_EQ(asked[0], "DELETE /character/fellow?ActionId=act&Type=UserInteraction&FellowId=3&FellowLevel=4&FellowRank=5 ");
  EXPECT_TRUE(asked[1].starts_with("PUT /log/market/update {"));
  EXPECT_TRUE(asked[3].starts_with("POST /persistency/commands"));
  EXPECT_EQ(Settled(), "fellow log sell:(nothing) command ");
}

TEST_F(PersistencyTest, AnExchangeThatFailsForGoodEndsTheSessionOnce) {
  // The 404 is for mail. The batch with quest then finds no prepared answer and gets 500, but the
  // callback is not called a second time.
  Service service{{404, ""}};
  Connect(service.Url());
  Watch("mail", client.Send(Web::GuildSimpleInfoLoad{}));
  Watch("quest", client.SendUnchecked(Web::QueryCompleteProgress{1}));
  Run();
  EXPECT_EQ(Settled(),
            "mail:(HttpStatus is not OK. Not Found) disconnected(token) "
            "quest:(command queue request is not success. Internal Server Error) ");

  // No disconnection after the player has left.
  Service next{{200, R"({"Success":false,"Error":"twice"})"}};
  Connect(next.Url());
  // Leaving is refused here, and still the failure of mail after it no longer reports a
  // disconnection.
  Watch("leave", FieldObjectTravel::LeaveWorld(client, 1));
  Watch("mail", client.Send(Web::GuildSimpleInfoLoad{}));
  Run();
  EXPECT_EQ(Settled(), "leave:(twice) mail:(HttpStatus is not OK. Internal Server Error) ");
}

TEST_F(PersistencyTest, WhoLeavesMayTryAgainUnlessItCouldCountTwice) {
  // The command adds 100 experience. If its answer is lost, nobody knows whether that was stored,
  // so the client stays closed; a plain 500 lets it reopen. The third round shows that a lost
  // answer does not spoil the next connection.
  for (const bool isLost : {false, true, false}) {
    Service service{{.Status = 500, .IsLost = isLost}};
    Connect(service.Url());
    client.Send(Web::QueryUpdateCharacterExp{0, 10, 100, 1000}).Catch([] {});
    Run();
    client.Status(PersistencyStatus::Closed);  // the session has ended
    client.Reopen();
    EXPECT_EQ(client.Status(), isLost ? PersistencyStatus::Closed : PersistencyStatus::Ready);
  }
  log.Take();
}

TEST_F(PersistencyTest, ExitSendsWhatTheAnswersLeadTo) {
  Service service{{200, "{}"}, {200, Format("[{0}]", kOk)}};
  Connect(service.Url());
  provider.Exit();
  EXPECT_EQ(log.Take(), "");
  Connect(service.Url());
  // The command is created only when the first answer arrives, which happens inside Exit, so Exit
  // has to go on until this second exchange is done too.
  Watch("last",
        client.Send(Web::GuildSimpleInfoLoad{}).Then([&] { return Promise<>(client.SendUnchecked(Web::QueryCompleteProgress{1})); }));
  provider.Exit();
  EXPECT_EQ(Settled(), "last ");
  EXPECT_NE(log.Take().find("W LocalServerPersistencyProvider: too many request in stack after LocalServer exit : 4\n"), std::string::npos);
  EXPECT_TRUE(client.Update());
  // Rejected at once: the result is there without another Update.
  Watch("late", client.SendUnchecked(Web::QueryCompleteProgress{1}));
  EXPECT_EQ(Settled(), "late:(client has closed) ");
}

TEST_F(PersistencyTest, ExitDoesNotWaitForAServiceThatIsGone) {
  Connect("http://127.0.0.1:1");
  // Each failure leads to a new request, so an Exit that waited for all of them would not end. The
  // watched promise is that of the second request.
  for (int i = 0; i < 3; ++i)
    Watch("mail", client.Send(Web::GuildSimpleInfoLoad{}).Catch([&] { return client.Send(Web::GuildSimpleInfoLoad{}); }));
  Watch("quest", client.SendUnchecked(Web::QueryCompleteProgress{1}));
  provider.Exit();
  EXPECT_TRUE(local.IsIdle());
  EXPECT_EQ(Settled(), "quest:(client has closed) mail:(client has closed) mail:(client has closed) mail:(client has closed) ");
}

// The whole way to the local service, which stores it.
TEST_F(PersistencyTest, WhatThePlayerEarnedIsStored) {
  LocalServices::WebGameServer server({.Characters = R"([{"ClassId":3,"JobId":7,"ZoneId":12}])"});
  WebRequestHelper::HttpClient http(server.Url());
  // Sends a request outside the client under test, waits for the reply and decodes it into the
  // answer type that the request names.
  const auto ask = [&](const auto& request) {
    typename std::remove_cvref_t<decltype(request)>::Answer answer;
    Json::Decode(http.Execute(WebRequestHelper::RequestHelper::GetRequest(request)).Content, answer);
    return answer;
  };
  Web::AccountLogin login;
  login.AccountName = "me";
  // Login has to come first, because the family and the character are created with its token.
  http.Authenticator.AccessToken = ask(login).AccessToken;
  ask(Web::FamilyCreate{"Wolf"});
  ask(Web::CharacterCreate{.Name = "Hero", .PcId = 3});

  provider.SetLocalPersistencyClient(http.Authenticator.AccessToken, server.Url(), "", "world");
  EXPECT_EQ(log.Take(),
            "W LocalServerPersistencyProvider: SetLocalPersistencyClient marketservice URI is null. set default url : "
            "http://127.0.0.1:51755\n");
  Watch("load", client.Send(Web::FamilyLoadToZone{}));
  Watch("place", client.Send(Web::QueryUpdateCharacterLocation{12, 3.5f, 4}));
  Watch("health", client.Send(Web::QueryUpdateCharacterHpMp{55, 66}));
  Run();
  EXPECT_EQ(Settled(), "load place health ");
  server.With("me", [](LocalServices::Account& account) {
    // 3.5 has an exact binary form, so the float that was sent compares equal after its way
    // through JSON.
    EXPECT_EQ(account.Player().PosX, 3.5);
    EXPECT_EQ(account.Player().HpMp->Hp, 55);
    return 0;
  });
}
