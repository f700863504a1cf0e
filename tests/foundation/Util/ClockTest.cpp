#include <gtest/gtest.h>

#include <thread>

#include "base/Errors.h"
#include "foundation/Util/Clock.h"
#include "foundation/Util/Ping.h"
#include "foundation/Util/PostUpdateActionHelper.h"
#include "foundation/Util/Time.h"

// base has a Clock too.
using UtilClock = Util::Clock;

namespace {

TEST(Clock, TicksAtMostOncePerStep) {
  UtilClock clock;
  std::string ticks;
  for (int i = 0; i < 9; ++i) ticks += clock.Update(0.4) ? '!' : '.';
  EXPECT_EQ(ticks, "..!..!..!");
  clock.Reset();
  EXPECT_FALSE(clock.Update(1));  // due, but not past
  EXPECT_TRUE(clock.Update(4));
  EXPECT_FALSE(clock.Update(1));
  clock.TickTime(0.5);
  EXPECT_TRUE(clock.IsTickReached(0));
  EXPECT_TRUE(clock.Update(0));
}

TEST(Clock, ExtraDelayAndNoPeriod) {
  UtilClock clock, reporting;
  double since;
  clock.AddTempDelay(2);
  reporting.AddTempDelay(2);
  EXPECT_FALSE(clock.Update(2.9));
  EXPECT_TRUE(reporting.Update(2.9, since));
  EXPECT_EQ(since, 2.9);
  EXPECT_TRUE(clock.Update(0.2));
  EXPECT_TRUE(clock.Update(1.1));  // only once
  EXPECT_TRUE(UtilClock(0).Update(0.1));
  EXPECT_FALSE(UtilClock(0).Update(0.1, since));
}

TEST(Time, MeasuresFramesAndTheApplication) {
  HeldClock clock(DateTime(2024, 1, 1));
  Util::Time time;
  time.Init();
  clock.Advance(TimeSpan(0, 0, 3));
  EXPECT_EQ(time.Update().TotalSeconds(), 3);
  EXPECT_EQ(time.Update().TotalSeconds(), 0);
  const double start = Util::Time::GetAppTime();
  std::this_thread::sleep_for(std::chrono::milliseconds(2));
  EXPECT_GT(Util::Time::GetAppTime(), start);
}

TEST(Ping, HalfTheWayAndItsAverage) {
  static double now;
  Util::Time::AppTimeSource = [] { return now; };
  Util::Ping ping;
  ping.Receive();
  EXPECT_EQ(ping.LastPing, 0);
  const auto at = [&](double time) -> Util::Ping& {
    now = time;
    return ping;
  };
  at(0).Generate();
  at(1).Generate();
  at(0.2).Receive();
  EXPECT_FALSE(at(6).Timeout());
  EXPECT_TRUE(at(6.1).Timeout());
  at(1.4).Receive();
  EXPECT_NEAR(ping.LastPing, 0.2, 1e-9);
  EXPECT_NEAR(ping.AveragePing, 0.15, 1e-9);
  for (int i = 0; i < 5; ++i) {
    at(10).Generate();
    at(12).Receive();
  }
  EXPECT_NEAR(ping.AveragePing, 1, 1e-9);
  Util::Time::AppTimeSource = nullptr;
}

TEST(PostUpdateActions, RunOnceAlsoAfterAFailure) {
  Util::PostUpdateActionHelper actions;
  std::string log;
  const auto write = [&](char c) { return [&log, c] { log += c; }; };
  std::thread([&] { actions.AddPostUpdate(write('x')); }).join();
  actions.AddPostUpdate(write('a'));
  actions.AddPostUpdate([&] {
    actions.AddPostUpdate(write('d'));
    throw InvalidOperationError();
  });
  actions.AddPostUpdate(write('b'));
  EXPECT_THROW(actions.Update(), InvalidOperationError);
  EXPECT_EQ(log, "a");
  actions.Update();
  EXPECT_EQ(log, "abdx");
  actions.Update();
  EXPECT_EQ(log, "abdx");
}

}  // namespace
