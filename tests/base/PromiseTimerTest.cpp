/*
 * Drives a PromiseTimer by hand and checks which waits an update settles, and in what order.
 * Handlers attached through Log append a name to one shared string, with the error's text in angle
 * brackets after a rejection. Tick empties that string, updates once and returns what was added,
 * so an expected string is the exact record of one step.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "base/PromiseTimer.h"

namespace {

struct PromiseTimerTest : testing::Test {
  std::unique_ptr<PromiseTimer> timer = std::make_unique<PromiseTimer>();
  std::string log;

  // What an update of a tenth of a second settles.
  std::string Tick() {
    log.clear();
    timer->Update(0.1);
    return log;
  }
  void Log(const Promise<>& wait, std::string name) {
    wait.Done([=, this] { log += name; }, [=, this](const std::exception& e) { log += name + '<' + e.what() + '>'; });
  }
};

TEST_F(PromiseTimerTest, SettlesWaitsInTheirOrder) {
  Log(timer->WaitFor(0.3f), "for ");
  Log(timer->WaitUntil([](const TimeData& time) { return time.ElapsedUpdates == 2; }), "until ");
  Log(timer->WaitWhile([](const TimeData& time) { return time.ElapsedTime < 0.3f; }), "while ");
  Log(timer->WaitFor(0), "none ");
  EXPECT_EQ(Tick(), "none ");
  // Added after the first update, so its 0.2 seconds run from there and end in the third, behind
  // the two older waits.
  Log(timer->WaitFor(0.2f), "later ");
  EXPECT_EQ(Tick(), "until ");
  EXPECT_EQ(Tick(), "for while later ");
  EXPECT_EQ(Tick(), "");
}

TEST_F(PromiseTimerTest, AThrowingPredicateRejectsItsPromiseOnly) {
  Log(timer->WaitUntil([](const TimeData&) -> bool { throw Error("broken"); }), "a");
  Log(timer->WaitFor(0), "b");
  EXPECT_EQ(Tick(), "a<broken>b");
  EXPECT_EQ(Tick(), "");
}

TEST_F(PromiseTimerTest, HandlersAndPredicatesMayAddCancelAndUpdate) {
  auto last = timer->WaitFor(0);
  auto other = timer->WaitFor(100);
  // Renews itself in its own handler: once an update, not for ever.
  Func<void()> again = [&] {
    log += "again ";
    for (int i = 0; i < 50; ++i) timer->WaitFor(100);  // the list grows while it is walked
    timer->WaitFor(0).Done(again);
  };
  timer->WaitFor(0).Done(again);
  // The predicate takes self by reference because the promise it cancels exists only once
  // WaitUntil has returned. The cancelling wins over the true it then returns.
  Promise<> self = timer->WaitUntil([&](const TimeData&) {
    timer->Cancel(self);
    return true;
  });
  Log(self, "self");
  Log(other, "other");
  // This wait is the oldest, so its handler cancels other, and logs that, before the first
  // "again".
  last.Done([&] { EXPECT_TRUE(timer->Cancel(other)); });
  EXPECT_EQ(Tick(), "other<The operation was cancelled.>again self<The operation was cancelled.>");
  EXPECT_FALSE(timer->Cancel(other));
  EXPECT_EQ(Tick(), "again ");
  // The nested update settles the wait that "again" has just renewed, hence two in one Tick.
  timer->WaitFor(0).Done([&] { timer->Update(0.1); });
  EXPECT_EQ(Tick(), "again again ");
}

TEST_F(PromiseTimerTest, MayDieInItsOwnUpdate) {
  auto held = std::make_shared<int>();
  Log(timer->WaitFor(0), "a");
  timer->WaitFor(0).Done([&] { timer.reset(); });
  timer->WaitFor(0).Done([&, held] { log += "too late"; });
  EXPECT_EQ(Tick(), "a");
  // The handler's copy of held is gone, though it never ran.
  EXPECT_EQ(held.use_count(), 1);
}

}  // namespace
