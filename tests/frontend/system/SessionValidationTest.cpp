#include <thread>

#include "client/Web/WaitQueue.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/system/SessionValidation.h"
#include "frontend/terminal/GameClock.h"
#include "services/LocalServices/WaitQueueServer.h"
#include "tests/support/Screens.h"

namespace {

using enum WebGameService::Contracts::WYQAValidation::Response::ErrorCode;

struct SessionValidationTest : Tests::Screens {
  Terminal::GameClock clock;
  LocalServices::WaitQueueServer queue{server.Url()};
  Tests::Tables texts{R"(<idspace id="TextDictionary"><class ClassId="2114" Text="Install it again."/>
      <class ClassId="2115" Text="No longer valid."/><class ClassId="2118" Text="Too many tries."/></idspace>)"};

  SessionValidationTest() {
    client.WaitQueue->InitWaitQueue(queue.Url(), "W1");
    Lumo().Status = LumoServerStatus::Success;
    Lumo().RequireGetUserInfo = false;
  }
  // How it ends, and after how many seconds.
  std::string Check(WebGameService::Contracts::WYQAValidation::Response::ErrorCode answer) {
    LocalServices::WaitQueueServer::Manner manner;
    manner.Account = answer;
    queue.Behave(manner);
    const Promise<> result = WYQAValidate(Ref<ServiceCommon::WYQAccountInfo>::New());
    result.Catch([] {});
    seconds = 0;
    for (int i = 0; i < 100'000 && result.IsPending(); ++i) {
      clock.Advance(0.05);
      client.Update(0.05);
      seconds += 0.05;
      std::this_thread::sleep_for(std::chrono::microseconds(200));  // the service answers in real time
    }
    return result.IsPending() ? "?" : result.IsResolved() ? "in" : popups.Take();
  }
  double seconds = 0;
};

TEST_F(SessionValidationTest, TellsWhyNobodyGetsIn) {
  EXPECT_EQ(Check(None), "in");
  EXPECT_EQ(Check(AppVersionError), "Install it again. [OK]\n");
  EXPECT_EQ(Check(WyqTokenError), "No longer valid.\n(error code: 2) [OK]\n");
  Lumo().Status = LumoServerStatus::Maintenance;
  EXPECT_EQ(Check(None), "");
}

// A service that doesn't answer in time is asked seven times more, after longer and longer pauses.
TEST_F(SessionValidationTest, TriesAgain) {
  EXPECT_EQ(Check(WyqTokenRequestTimout), "Too many tries. [OK]\n");
  EXPECT_GE(seconds, 1 + 1 + 2 + 3 + 5 + 8 + 10);
}

}  // namespace
