/*
 * Checks a coroutine that its caller advances: Next resumes the body up to its next co_yield and
 * tells whether there was one, and Current gives the value yielded. Much of it concerns the life
 * of the suspended body when its Routine is moved, replaced, dropped or left by an exception. The
 * use counts of shared pointers show whether the body's own copies have been released.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "base/Routine.h"

namespace {

struct Shape {
  virtual ~Shape() = default;
};
struct Circle : Shape {};

// Only a variable may be yielded, of any type that converts.
template <class V, class T>
concept CanYield = requires(typename Routine<T>::promise_type& promise, V&& value) {
  promise.yield_value(static_cast<V&&>(value));
};
static_assert(CanYield<std::shared_ptr<Circle>&, std::shared_ptr<Shape>>);
static_assert(!CanYield<std::shared_ptr<Shape>, std::shared_ptr<Shape>>);
// A const temporary is tried as well, since an overload that refuses plain rvalues would not catch
// it.
static_assert(!CanYield<const std::shared_ptr<Shape>, std::shared_ptr<Shape>>);

Routine<std::shared_ptr<int>> Count(std::shared_ptr<int> at, int to) {
  std::vector<std::string> held(3, "a text that needs memory of its own");
  for (; *at < to; ++*at) co_yield at;
  if (to == 13) throw FormatError();
}

TEST(Routine, RunsOneStepAtATime) {
  auto at = std::make_shared<int>(0);
  auto routine = Count(at, 2);
  // One owner is the variable here, the other the parameter kept in the coroutine.
  EXPECT_EQ(at.use_count(), 2);
  ASSERT_TRUE(routine.Next());
  EXPECT_EQ(routine.Current(), at);
  auto moved = std::move(routine);
  EXPECT_FALSE(routine.Next());
  EXPECT_TRUE(moved.Next());
  EXPECT_EQ(*at, 1);
  EXPECT_FALSE(moved.Next());
  EXPECT_FALSE(moved.Next());
  EXPECT_EQ(*at, 2);
  moved = Count(at, 5);
  EXPECT_TRUE(moved.Next());
  moved = {};  // in the middle
  EXPECT_EQ(at.use_count(), 1);
}

TEST(Routine, AnErrorReachesTheCallerAndEndsIt) {
  // Counting starts at 12, so one yield comes before the loop ends at 13 and the body throws.
  auto routine = Count(std::make_shared<int>(12), 13);
  EXPECT_TRUE(routine.Next());
  EXPECT_THROW(routine.Next(), FormatError);
  EXPECT_FALSE(routine);
  EXPECT_FALSE(routine.Next());
}

struct Owner {
  Routine<int> routine;
  std::string log;
};

// The owner holds the routine and the routine's parameter holds the owner. Dropping the routine
// from inside breaks this ring.
Routine<int> UsesItsOwner(std::shared_ptr<Owner> owner) {
  int step = 1;
  co_yield step;
  EXPECT_THROW(owner->routine.Next(), InvalidOperationError);
  // The running body can't be destroyed under itself. It goes on to the next co_yield and ends
  // there, so the last line of it is never reached.
  owner->routine = {};
  owner->log += "goes on to the next yield";
  co_yield step;
  owner->log += ", not further";
}

TEST(Routine, MayDropItselfWhileItRuns) {
  auto owner = std::make_shared<Owner>();
  owner->routine = UsesItsOwner(owner);
  EXPECT_TRUE(owner->routine.Next());
  EXPECT_FALSE(owner->routine.Next());
  EXPECT_EQ(owner->log, "goes on to the next yield");
  EXPECT_EQ(owner.use_count(), 1);
}

}  // namespace
