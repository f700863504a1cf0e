/*
 * Checks promises whose handlers run synchronously, inside the call that settles them or at once
 * if that has happened already. Values and errors pass down a chain of Then, Catch and Finally,
 * and a returned promise is waited for. A rejection that nobody handles goes to the hook
 * PromiseBase::OnUnhandled, which the fixture replaces to record it. The tests log one letter or
 * number per handler and compare the whole log, so they check the order as well.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Promise.h"

namespace {

// A promise of a type that is only declared can be held and passed on.
struct Later;
struct Holder {
  Promise<Later> promise{nullptr};
  Holder(const Holder&);
  ~Holder();
};
// Needs only to compile; it isn't called.
[[maybe_unused]] Promise<Later> PassOn(const Holder& holder) { return holder.promise; }

// Gives each test an empty log and its own unhandled hook. unhandled is static because the hook
// captures nothing and so can't reach the fixture.
struct PromiseTest : testing::Test {
  static inline std::string unhandled;
  std::string log;
  decltype(PromiseBase::OnUnhandled) before = PromiseBase::OnUnhandled;
  PromiseTest() {
    unhandled.clear();
    PromiseBase::OnUnhandled = [](const std::exception_ptr& error, const Str& name) {
      unhandled += std::string(name.view()) + '(';
      // Gets the message out of the exception_ptr by way of a promise that is rejected already.
      // Its Catch runs at once and handles the error, so this doesn't report a second time.
      Promise<>::Rejected(error).Catch([](const std::exception& e) { unhandled += e.what(); });
      unhandled += ')';
    };
  }
  ~PromiseTest() override {
    // The promises local to a test are gone by now, so whatever is still pending was leaked, for
    // example by a cycle of handles.
    EXPECT_TRUE(PromiseBase::AllPending().empty());
    PromiseBase::OnUnhandled = before;
  }

  auto Log(char c) {
    // Copies c, since the handler outlives this call.
    return [=, this] { log += c; };
  }
  auto LogError() {
    return [this](const std::exception& e) { log += '<' + std::string(e.what()) + '>'; };
  }
};

TEST_F(PromiseTest, HandlersRunInOrderInsideTheSettlingCall) {
  Promise<int> promise;
  promise.Then([&](int n) {
    log += std::to_string(n);
    promise.Resolve(9);             // settled already
    promise.Reject(FormatError());  // likewise
    promise.Then(Log('n'));         // at once
  });
  promise.Then([](int n) { return Promise<Str>::Resolved(std::to_string(n + 1)); }).Then([&](const Str& text) { log += text; });
  promise.Then(Log('a')).Then(Log('b')).Then(Log('c'));
  promise.Catch([](const std::exception&) { return 0; }).Then([&](int n) { log += std::to_string(n + 2); });
  EXPECT_EQ(log, "");
  promise.Resolve(1);
  // The first handler writes 1, and its inner Then adds n at once. Next come 1 + 1, the chain abc
  // as a whole, and 1 + 2 behind the Catch, which lets the value through as there is no error.
  EXPECT_EQ(log, "1n2abc3");
  EXPECT_EQ(promise.Value(), 1);
  EXPECT_EQ(unhandled, "");
}

TEST_F(PromiseTest, WhatAHandlerThrowsRejectsTheNextPromise) {
  Promise<> start;
  start.Then([] { throw ArgumentError("broken", "count"); })
      .Then(Log('x'),
            [&](const std::exception& e) {
              // The cast succeeds only if the error kept its own type on the way here. The throw
              // below then has to hand on this same object.
              log += dynamic_cast<const ArgumentError&>(e).ParamName.c_str();
              throw;  // passes on the same error
            })
      .Finally(Log('f'))
      .Catch([&](const std::exception& e) {
        Promise<> other;  // an error known by its base only keeps its type
        other.Reject(e);
        other.Catch([&](const std::exception& same) { log += dynamic_cast<const ArgumentError&>(same).ParamName.c_str(); });
      })
      .Then(Log('t'));
  // Even something that isn't a std::exception has to reach a handler that takes one.
  start.Then([]() -> int { throw 7; }).Catch([&](const std::exception&) { return log += '7', 7; });
  start.Resolve();
  // The x is skipped, Finally writes f and lets the error pass, and t runs because the Catch
  // before it has dealt with the error.
  EXPECT_EQ(log, "countfcountt7");
  EXPECT_EQ(unhandled, "");
}

TEST_F(PromiseTest, FollowsReturnedPromises) {
  Promise<std::unique_ptr<int>> inner;  // the value is shared, never copied
  Promise<> gate, after;
  auto outer = gate.Then([&] { return inner; }).Finally([&] { return after; });
  gate.Resolve();
  inner.Resolve(std::make_unique<int>(5));
  // inner has its value by now, but the Finally returned after, and outer waits for that as well.
  EXPECT_TRUE(outer.IsPending());
  after.Resolve();
  // Drops this handle, so outer has to keep the value alive by itself.
  inner = nullptr;
  EXPECT_EQ(*outer.Value(), 5);
  // A handler that returns a null promise rejects the next one instead of leaving it pending.
  gate.Then([] { return Promise<>(nullptr); }).Catch(LogError());
  EXPECT_TRUE(log.starts_with("<Object reference not set to an instance of an object.")) << log;
}

TEST_F(PromiseTest, ReportsARejectionThatNobodyHandlesOnce) {
  {
    auto promise = Promise<int>::Rejected(Error("a")).WithName("kept");
    auto copy = promise;
    // Value throws the error but doesn't count as handling it. The report comes when the block
    // ends and the last handle goes.
    EXPECT_THROW(copy.Value(), Error);
    EXPECT_EQ(unhandled, "");
  }
  EXPECT_EQ(unhandled, "kept(a)");
  unhandled.clear();
  Promise<> promise;
  promise.Then(Log('x')).Then(Log('x'));
  promise.Done(Log('x'), [](const std::exception&) { throw Error("in the last handler"); });
  promise.WithName("p").Done(Log('x'));
  promise.Catch([](const std::exception&) {});
  promise.Reject(Error("b"));
  // In the order the handlers were attached: the end of the unnamed Then chain, once for both
  // links; the Done whose error handler throws; and the Done without one. Both Done calls report
  // under the name of promise, although it got that name after the first of them.
  EXPECT_EQ(unhandled, "(b)p(in the last handler)p(b)");
  EXPECT_EQ(log, "");
}

// The handler that runs may hold the last handles of its own chain.
TEST_F(PromiseTest, HandlersMayDropEveryHandle) {
  auto promise = std::make_unique<Promise<std::string>>();
  std::string text = "a text that needs memory of its own";
  promise->Then([&](const std::string& value) {
    // Drops the only handle while Resolve is still running. The value, used in the next line, and
    // the second handler must survive it.
    promise.reset();
    log += value;
  });
  promise->Then([&](const std::string& value) { log += value; });
  promise->Resolve(text);
  EXPECT_EQ(log, text + text);
  Promise<> never;
  never.Then([never] {}).Then(Log('x'));
  never.Resolve();  // or it would keep itself alive
}

TEST_F(PromiseTest, Combines) {
  std::vector<Promise<int>> numbers(3);
  auto all = Promise<>::All(numbers);
  auto first = Promise<>::Race(numbers);
  auto any = Promise<>::Any(numbers);
  // Mixes types and leaves out numbers[1], so it is done before all is.
  auto mixed = Promise<>::All({numbers[0], Promise<Str>::Resolved("x"), Promise<>::Resolved()});
  numbers[2].Resolve(3);
  numbers[0].Resolve(1);
  EXPECT_TRUE(mixed.IsResolved());
  EXPECT_TRUE(all.IsPending());
  numbers[1].Resolve(2);
  // The values stand in the order of the list, although they arrived as 3, 1, 2.
  EXPECT_EQ(all.Value(), (std::vector{1, 2, 3}));
  EXPECT_EQ(first.Value(), 3);
  EXPECT_EQ(any.Value(), 3);
  EXPECT_TRUE(Promise<>::All(std::vector<Promise<>>()).IsResolved());

  std::vector<Promise<>> failing(2);
  auto failed = Promise<>::All(failing);
  Promise<>::Any(failing).Catch(LogError());
  failing[1].Reject(Error("second"));
  EXPECT_TRUE(failed.IsRejected());
  // One failure is enough for All but not for Any, which stays silent until both have failed.
  EXPECT_EQ(log, "");
  failing[0].Reject(Error("first"));
  EXPECT_EQ(log, "<first>");
  failed.Catch(LogError());
  // All kept the error that came first in time, from failing[1].
  EXPECT_EQ(log, "<first><second>");
}

TEST_F(PromiseTest, SequenceStartsEachStepWhenTheOneBeforeIsDone) {
  Promise<int> slow;
  std::vector<std::function<Promise<>()>> steps(10000, [&] { return Promise<>::Resolved(); });  // without deep calls
  steps.push_back([&] { return log += 'a', slow; });
  steps.push_back([&]() -> Promise<> { throw Error("b"); });
  steps.push_back([&] { return log += 'c', Promise<>(); });
  auto done = Promise<>::Sequence(steps);
  // All 10,000 finished steps and the one that returns slow have run, and the rest waits for slow.
  EXPECT_EQ(log, "a");
  slow.Resolve(1);
  done.Catch(LogError());
  // The step that throws rejects the sequence, so the c step isn't started.
  EXPECT_EQ(log, "a<b>");
}

TEST_F(PromiseTest, ListsPendingOnes) {
  Promise<> a, b, c;
  a.WithName("a");
  c.WithName("c");
  b.Resolve();
  auto pending = PromiseBase::AllPending();
  // b is settled and no longer listed; the others come in the order they were created.
  ASSERT_EQ(pending.size(), 2u);
  EXPECT_EQ(pending[0].Name, "a");
  EXPECT_EQ(pending[1].Name, "c");
  EXPECT_EQ(pending[1].Id, c.Id());
}

}  // namespace
