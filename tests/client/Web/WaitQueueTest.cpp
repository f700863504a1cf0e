/*
 * Checks how the client gets through the wait queue: it asks for a place, polls with the newest
 * token, and ends admitted or refused. The fixture's HTTP server gives out answers in turn and
 * writes each request into seen; a mutex guards both, since the handler can run beside the test.
 * The boot clock is replaced by now, so a pause between polls ends when a test moves it.
 */
#include <gtest/gtest.h>

#include <mutex>
#include <thread>

#include "client/Session/Exceptions.h"
#include "client/Session/Globals.h"
#include "client/Web/WaitQueue.h"
#include "foundation/Util/Time.h"
#include "services/LocalServices/HttpServer.h"
#include "tests/support/LogLines.h"

namespace ClientLib {
namespace {

using LocalServices::HttpServer;

struct WaitQueueTest : testing::Test {
  LogLines log;
  std::mutex lock;
  std::vector<HttpServer::Answer> answers;
  std::string seen;
  // Declared after the lock, answers and seen, so it is destroyed before them and its handler
  // never meets a dead member. With no answers left it gives 500.
  HttpServer server{[this](const HttpServer::Request& request) {
    const std::lock_guard guard(lock);
    seen += request.Path + ' ' + request.Body + ' ' + std::string(request.Header("World")) + '\n';
    const HttpServer::Answer answer = answers.empty() ? HttpServer::Answer{500, ""} : answers.front();
    if (!answers.empty()) answers.erase(answers.begin());
    return answer;
  }};
  Client client;
  WaitQueue& queue = *client.WaitQueue;
  int told = 0;
  static double now;

  WaitQueueTest() {
    queue.InitWaitQueue(server.Url(), "W1");
    client.OnWaitResp.SubscribeForever([this](const WaitQueueResp*) { ++told; });
    now = 1000;
    Util::Time::BootTimeSource = [] { return now; };
  }
  ~WaitQueueTest() override {
    // Both are global and would reach into the tests that run after this one.
    Util::Time::BootTimeSource = nullptr;
    Globals::WorldName = nullptr;
  }
  void Run(const Func<bool()>& until) {
    for (int i = 0; i < 100'000 && !until(); ++i) {
      client.Update(0.01);
      std::this_thread::sleep_for(std::chrono::microseconds(300));
    }
    EXPECT_TRUE(until());
  }
  std::string Seen() {
    const std::lock_guard guard(lock);
    return std::exchange(seen, "");
  }
};
double WaitQueueTest::now;

TEST_F(WaitQueueTest, WaitsUntilThePlayerIsLetIn) {
  answers = {{200, R"({"State":1,"Token":"t1"})"},
             {408, ""},  // asked again
             {200, R"({"State":2,"Token":"t2","WaitQueueLength":700})"},
             {200, R"({"State":2,"Token":"t3","WaitQueueLength":100})"},
             {200, R"({"State":3,"Token":"t4","GameServiceUrl":"http://game"})"}};
  const auto admitted = queue.DoWaitQueue("W1");
  // Four requests are answered but three are told: the 408 is repeated with the same token t1 and
  // not reported.
  Run([&] { return told == 3; });  // the second poll follows the first answer
  EXPECT_EQ(Seen(), R"(/waitqueue/user {} W1
/waitqueue/status {"Token":"t1"} W1
/waitqueue/status {"Token":"t1"} W1
/waitqueue/status {"Token":"t2"} W1
)");
  // The next one when the time for 700 in the queue has passed.
  now += 3.4;
  // The pause follows the 700 that came with t2, not the newer 100: it isn't over after 3.4
  // seconds but is after 3.6. Frames alone don't shorten it.
  for (int i = 0; i < 20; ++i) client.Update(0.01);
  EXPECT_EQ(Seen(), "");
  now += 0.2;
  Run([&] { return told == 4; });
  now += 1;
  Run([&] { return admitted.IsResolved(); });
  EXPECT_EQ(admitted.Value().token, "t4");
  EXPECT_EQ(admitted.Value().gameServerUrl, "http://game");
}

TEST_F(WaitQueueTest, RefusalsSayWhy) {
  using State = WaitQueue::EWaitQueueState;
  // The last two cases have status 200: a body that can't be read counts as an internal error, and
  // State 9 comes out as MaxQueue.
  const struct {
    HttpServer::Answer answer;
    State state;
    const char* text;
  } cases[] = {{{406, ""}, State::InvalidWorldError, "NotFoundWorld:W1"},
               {{403, ""}, State::NotServiceTime, "NotServiceTime"},
               {{500, ""}, State::InternalError, "Fail"},
               {{200, "broken"}, State::InternalError, "Fail"},
               {{200, R"({"State":9})"}, State::MaxQueue, "Fail"}};
  for (const auto& each : cases) {
    answers = {each.answer};
    const auto refused = queue.DoWaitQueue("W1");
    Run([&] { return !refused.IsPending(); });
    refused.Then([] { ADD_FAILURE(); },
                 [&](const std::exception& error) {
                   const auto* failure = dynamic_cast<const Exceptions::WaitQRequestFailException*>(&error);
                   ASSERT_TRUE(failure);
                   EXPECT_EQ(failure->State, each.state);
                   EXPECT_EQ(failure->Message(), each.text);
                 });
  }
}

TEST_F(WaitQueueTest, AsksForTheProtocolVersion) {
  answers = {{200, R"({"PacketVersion":258150345})"}, {200, R"({"Error":2})"}};
  const auto version = queue.WebReqPacketVersion();
  const auto valid = queue.WebReqWyqaValidation(nullptr, "android");
  // Waiting for the second is enough: answers go out in order, so the version has come before.
  Run([&] { return valid.IsResolved(); });
  EXPECT_EQ(version.Value(), 258150345);
  EXPECT_EQ(valid.Value().Error, WYQAValidation::Response::ErrorCode::WyqTokenError);
  // Without a world the request fails at once: Catch turns it into 0 with no frame run.
  Globals::WorldName = nullptr;
  EXPECT_TRUE(queue.WebReqPacketVersion().Catch([](const std::exception&) { return 0; }).IsResolved());
}

}  // namespace
}  // namespace ClientLib
