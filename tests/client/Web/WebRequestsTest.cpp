/*
 * Checks the queue that carries the client's web requests: they go out one after the other, and an
 * answer is applied, retried or turned into an error before the next one's turn. The fixture's
 * HTTP server replies with statuses and body and records requests in seen, under a mutex shared
 * with the tests. Two clocks are steered separately: now decides when the session is polled, and
 * the frame lengths given to Update make the pauses between retries pass.
 */
#include <gtest/gtest.h>

#include <mutex>
#include <thread>

#include "client/Session/Exceptions.h"
#include "client/Web/WebCall.h"
#include "client/Web/WebRequests.h"
#include "foundation/Util/Time.h"
#include "services/LocalServices/HttpServer.h"
#include "services/WebGameService/Account.h"
#include "services/WebGameService/Guild.h"
#include "tests/support/LogLines.h"

namespace ClientLib {
namespace {

using LocalServices::HttpServer;
using WebGameService::Contracts::GetGuildInfo;

struct WebRequestsTest : testing::Test {
  LogLines log;
  // The statuses to answer with, in turn; the last one goes on.
  std::mutex lock;
  // Must never be empty: the handler takes the front and drops it only if another follows, so
  // {401} goes on for ever and {500, 200} fails once.
  std::vector<int32_t> statuses{200};
  std::string body = "{}", seen;
  HttpServer server{[this](const HttpServer::Request& request) {
    const std::lock_guard guard(lock);
    seen += request.Method + ' ' + request.Path + ' ' + request.Query + ' ' + std::string(request.Header("World")) + ' ' +
            std::string(request.Header("Authorization")) + '\n';
    const int32_t status = statuses.front();
    if (statuses.size() > 1) statuses.erase(statuses.begin());
    return HttpServer::Answer{status, body};
  }};
  Client client;
  std::string told;  // what the player hears of failures
  double seconds = 0;

  WebRequestsTest() {
    client.OnWebState.SubscribeForever([this](const Str& text) { told += "wait: " + std::string(text) + '\n'; });
    client.OnNoticeWebState.SubscribeForever([this](const Str& text) { told += "notice: " + std::string(text) + '\n'; });
    client.InitWebClient(server.Url(), "W1");
    client.SetAccessToken("secret");
    now = -1;  // no poll
    Util::Time::BootTimeSource = [] { return now; };
  }
  ~WebRequestsTest() override { Util::Time::BootTimeSource = nullptr; }
  static double now;

  void RunUntil(const Func<bool()>& condition, double frame = 0.01) {
    for (int i = 0; i < 100'000 && !condition(); ++i) {
      client.Update(frame);
      seconds += frame;
      std::this_thread::sleep_for(std::chrono::microseconds(300));
    }
    EXPECT_TRUE(condition());
  }
  // Runs no frames, so the promise has to be settled already; for a pending one the text would
  // stay "resolved".
  template <class T>
  Str ErrorOf(const Promise<T>& promise) {
    Str text = "resolved";
    promise.Then([] {}, [&](const std::exception& error) { text = error.what(); });
    return text;
  }
  std::string Seen() {
    const std::lock_guard guard(lock);
    return std::exchange(seen, "");
  }
};
double WebRequestsTest::now;

TEST_F(WebRequestsTest, OneAfterTheOther) {
  std::string order;
  // The 2 counts this request too: it leaves the queue after its answer is applied. Seen() inside
  // the callback shows that b hasn't been sent by then.
  const auto first = WebCall(client, GetGuildInfo{"a"},
                             [&](Client&, const auto&) { order += "a " + std::to_string(client.WebRequestQueueCount()) + Seen(); });
  const auto second = WebCall(client, GetGuildInfo{"b"}, [&](Client&, const auto&) { order += "b " + Seen(); });
  RunUntil([&] { return second.IsResolved(); });
  EXPECT_EQ(order,
            "a 2GET /guild guildName=a W1 secret\n"
            "b GET /guild guildName=b W1 secret\n");
  EXPECT_EQ(client.WebRequestQueueCount(), 0);
}

TEST_F(WebRequestsTest, AnAnswerThatCantBeAppliedRejects) {
  body = "[broken";
  const auto broken = WebCall(client, GetGuildInfo{"a"});
  // The exception is logged and the promise stays open, but the queue moves on.
  const auto next = WebCall(client, GetGuildInfo{"b"}, [](Client&, const auto&) { throw Exceptions::ApplicationException("known"); });
  RunUntil([&] { return broken.IsRejected(); });
  {
    const std::lock_guard guard(lock);
    body = "{}";
  }
  RunUntil([&] { return client.WebRequestQueueCount() == 0; });
  EXPECT_TRUE(next.IsPending());  // an ApplicationException has been dealt with by the code that throws it
  EXPECT_EQ(log.Take(), "W Client: known\n");
}

TEST_F(WebRequestsTest, OtherStatusesFailAtOnce) {
  // A second try would get the 200, so the rejection shows that there was none.
  statuses = {500, 200};
  const auto failed = WebCall(client, GetGuildInfo{"a"});
  RunUntil([&] { return !failed.IsPending(); });
  EXPECT_EQ(ErrorOf(failed), "HttpStatus is not OK. Internal Server Error");
  EXPECT_EQ(told, "notice: InternalServerError\n");
  EXPECT_TRUE(client.IsAuthorized());
}

TEST_F(WebRequestsTest, RetriesThenDropsTheToken) {
  statuses = {401};
  // Eight requests spread over more than 10 seconds of frame time, after which the token is
  // dropped. The player hears of it once, not with each try.
  const auto refused = WebCall(client, GetGuildInfo{"a"}, Feedback::Yes);
  RunUntil([&] { return !refused.IsPending(); }, 0.05);
  EXPECT_GT(seconds, 10);
  EXPECT_LT(seconds, 60);  // on a busy machine each answer takes some of the test's frames, too
  std::string all = Seen();
  EXPECT_EQ(std::count(all.begin(), all.end(), '\n'), 8);
  EXPECT_EQ(told, "wait: Unauthorized\n");
  EXPECT_FALSE(client.IsAuthorized());
  EXPECT_THROW(WebCall(client, GetGuildInfo{"b"}), Exceptions::UnAuthorizedException);

  // The tries are used up until something succeeds.
  client.SetAccessToken("secret");
  // The new token doesn't bring back the tries: this 404 rejects, although another try would meet
  // the 200.
  statuses = {404, 200};
  const auto next = WebCall(client, GetGuildInfo{"b"});
  RunUntil([&] { return !next.IsPending(); });
  EXPECT_TRUE(next.IsRejected());
}

TEST_F(WebRequestsTest, PollsTheSession) {
  // The part of ExtraData before the comma comes back as the NoticeKey of the next poll.
  body = R"({"UserEvents":[{"Event":7,"ExtraData":"key1,more"},{"Event":4}]})";
  std::string events;
  client.OnSessionEventHandler.SubscribeForever([&](const auto& list) {
    for (const auto& each : list) events += EnumName(each.Event).view();
  });
  now = 1000;
  RunUntil([&] { return !events.empty(); });
  EXPECT_EQ(events, "NOTICEGUILD_MEMBER_DISMISSED");
  EXPECT_EQ(Seen(), "GET /account/session UtcTime=False W1 secret\n");
  // The clock stands still, so these frames start no poll; moving it by 10 seconds does.
  for (int i = 0; i < 50; ++i) client.Update(0.01);
  EXPECT_EQ(client.WebRequestQueueCount(), 0);
  now += 10;
  RunUntil([&] { return !seen.empty(); });
  EXPECT_EQ(Seen(), "GET /account/session NoticeKey=key1&UtcTime=False W1 secret\n");
}

TEST_F(WebRequestsTest, LogsOut) {
  std::string answered;
  client.OnWebReqResponded.SubscribeForever([&](bool isLogout) { answered += isLogout ? "logout" : "answer"; });
  {
    // It takes its time to answer: frames go on, and only the next login waits.
    const std::lock_guard busy(lock);
    // The handler needs the lock that the test holds, so the logout can't be answered yet; Exit
    // still reports it and resets the mode at once.
    client.Exit("test");
    EXPECT_EQ(answered, "logout");
    EXPECT_EQ(client.Mode(), ServerMode::NONE);
    // Sends no second logout: a single one is seen below.
    client.Exit("again");
    client.SetAccessToken("next");
    WebCall(client, GetGuildInfo{"a"});
    for (int i = 0; i < 10; ++i) client.Update(0.01);
    EXPECT_EQ(seen, "");
  }
  RunUntil([&] { return client.WebRequestQueueCount() == 0; });
  // The logout keeps the old token, though the next was set before it was answered, and the guild
  // request waits for it.
  EXPECT_EQ(Seen(), "POST /account/logout  W1 secret\nGET /guild guildName=a W1 next\n");
  EXPECT_EQ(log.Take().find("WebReqLogoutError"), std::string::npos);
  client.Exit("at the end");
  Client::HttpRequest::FinishLogout(client);
  EXPECT_EQ(Seen(), "POST /account/logout  W1 next\n");
}

TEST_F(WebRequestsTest, TheNextLoginMeetsNoneOfTheLastOnes) {
  // The first one's answer ends the session.
  const auto last = WebCall(client, GetGuildInfo{"a"}, [](Client& receiver, const auto&) { receiver.Exit("test"); });
  // Still queued when the first answer ends the session, so it is rejected instead of reaching
  // into the next login.
  const auto dropped = WebCall(client, GetGuildInfo{"b"});
  RunUntil([&] { return !dropped.IsPending(); });
  EXPECT_TRUE(last.IsResolved());
  EXPECT_EQ(ErrorOf(dropped), "The session has ended.");
  EXPECT_EQ(client.WebRequestQueueCount(), 0);

  Client::HttpRequest::FinishLogout(client);
  client.SetAccessToken("secret");
  // Takes away the lines of the ended session, so that the last check sees the new request alone.
  Seen();
  const auto next = WebCall(client, GetGuildInfo{"c"});
  RunUntil([&] { return next.IsResolved(); });
  EXPECT_EQ(Seen(), "GET /guild guildName=c W1 secret\n");
}

}  // namespace
}  // namespace ClientLib
