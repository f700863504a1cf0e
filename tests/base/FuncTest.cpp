#include <gtest/gtest.h>

#include <array>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "base/Func.h"

namespace {

int Twice(int n) { return 2 * n; }

// Small callables sit inside, large ones on the heap; both must behave alike.
template <size_t words>
void CopiesAndMoves() {
  auto alive = std::make_shared<int>(0);
  std::array<void*, words> more{};
  {
    Func<int()> count = [alive, more, n = 0]() mutable { return ++n; };
    EXPECT_EQ(count(), 1);
    Func<int()> copy = count;
    EXPECT_EQ(count(), 2);
    EXPECT_EQ(copy(), 2);  // a copy has state of its own
    EXPECT_EQ(alive.use_count(), 3);
    Func<int()> moved = std::move(count);
    EXPECT_FALSE(count);
    EXPECT_EQ(moved(), 3);
    copy = std::move(moved);
    EXPECT_EQ(copy(), 4);
    copy = *&copy;
    EXPECT_EQ(copy(), 5);
    EXPECT_EQ(alive.use_count(), 2);
  }
  EXPECT_EQ(alive.use_count(), 1);
}

TEST(Func, CopiesAndMovesSmallAndLargeCallables) {
  CopiesAndMoves<0>();
  CopiesAndMoves<10>();
}

TEST(Func, AnEmptyOneThrowsAndStaysEmptyAcrossSignatures) {
  Func<int(int)> none;
  EXPECT_THROW(none(1), NullError);
  EXPECT_TRUE(none == nullptr);
  EXPECT_FALSE((Func<long(int)>(none)));
  int (*null)(int) = nullptr;
  EXPECT_FALSE((Func<int(int)>(null)));
  Func<void(int)> ignoresTheResult = Twice;
  ignoresTheResult(1);
  EXPECT_EQ((Func<long(short)>{Func<int(int)>{Twice}}(4)), 8);
}

TEST(Func, PassesReferencesAndMoveOnlyArguments) {
  Func<std::unique_ptr<int>(std::unique_ptr<int>, int&)> add = [](std::unique_ptr<int> p, int& n) {
    *p += n++;
    return p;
  };
  int n = 3;
  EXPECT_EQ(*add(std::make_unique<int>(4), n), 7);
  EXPECT_EQ(n, 4);
}

}  // namespace
