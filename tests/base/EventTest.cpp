#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "base/Errors.h"
#include "base/Event.h"

namespace {

struct EventTest : testing::Test {
  Event<> event;
  std::string log;
  std::vector<Subscription> tokens;
  void On(
      char name, Func<void()> then = [] {}) {
    tokens.push_back(event.Subscribe([=, this] {
      log += name;
      then();
    }));
  }
  std::string Raise() {
    log.clear();
    event();
    return log;
  }
};

TEST_F(EventTest, HandlersMayAddRemoveAndRaise) {
  EXPECT_EQ(Raise(), "");
  bool once = true;
  On('a', [&] {
    if (!once) return;
    once = false;
    tokens[1] = {};                          // the next one: skipped at once
    for (char c = 'p'; c < 'z'; ++c) On(c);  // seen from the next raise on, the nested one too
    event.Raise();
    log += '|';
  });
  On('b');
  On('c', [&] { tokens[2] = {}; });  // itself, while it runs
  EXPECT_EQ(Raise(), "aacpqrstuvwxy|");
  EXPECT_EQ(Raise(), "apqrstuvwxy");
  tokens.clear();
  EXPECT_EQ(Raise(), "");
}

TEST_F(EventTest, AnExceptionEndsTheRaiseAndReachesTheCaller) {
  On('a');
  On('b', [&] { throw FormatError(); });
  On('c');
  EXPECT_THROW(Raise(), FormatError);
  EXPECT_EQ(log, "ab");
  tokens.erase(tokens.begin() + 1);
  EXPECT_EQ(Raise(), "ac");
}

TEST(Event, HandlersLiveAsLongAsTheirSubscription) {
  auto alive = std::make_shared<int>(0);
  std::optional<Event<int>> event(std::in_place);
  Subscription token = event->Subscribe([alive](int n) { *alive += n; });
  event->SubscribeForever([alive](int n) { *alive += 10 * n; });
  event->Raise(1);
  EXPECT_EQ(*alive, 11);
  token.End();
  EXPECT_EQ(alive.use_count(), 2);
  event->Raise(1);
  EXPECT_EQ(*alive, 21);
  token = event->Subscribe([](int) {});
  event.reset();
  EXPECT_EQ(alive.use_count(), 1);
  token = {};  // after the event
}

TEST(Event, DyingInItsOwnRaiseEndsIt) {
  auto event = std::make_unique<Event<std::string>>();
  std::string text = "a text that needs memory of its own", seen;
  event->SubscribeForever([&](std::string s) {
    text.clear();
    text.shrink_to_fit();
    seen += s;
  });
  event->SubscribeForever([&](const std::string& s) {
    event.reset();
    seen += s;
  });
  event->SubscribeForever([&](std::string) { seen += "too late"; });
  event->Raise(text);
  EXPECT_EQ(seen, "a text that needs memory of its owna text that needs memory of its own");
}

TEST(Event, SubscribingIsSafeFromOtherThreads) {
  Event<int&> event;
  std::vector<std::thread> threads;
  for (int i = 0; i < 3; ++i) {
    threads.emplace_back([&] {
      for (int n = 0; n < 2000; ++n) {
        Subscription token = event.Subscribe([](int& seen) { ++seen; });
        if (n % 10 == 0) token.Detach();
      }
    });
  }
  int seen = 0;
  for (int n = 0; n < 2000; ++n) event.Raise(seen);
  for (auto& thread : threads) thread.join();
  seen = 0;
  event.Raise(seen);
  EXPECT_EQ(seen, 600);
}

}  // namespace
