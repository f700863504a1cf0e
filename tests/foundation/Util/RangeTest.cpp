/*
 * Checks closed ranges with their arithmetic and rounding, then a set of ranges that merges,
 * inverts and draws values. A Range orders its ends itself and contains both, while the ranges of
 * a MultiRange include their start but not their end. Much of the set test runs on one object, so
 * each expected text builds on the calls before it.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "base/Errors.h"
#include "foundation/Util/MultiRange.h"
#include "foundation/Util/Range.h"

namespace {

using IntRange = Util::Range<int32_t>;
using RealRange = Util::Range<double>;

TEST(Range, KeepsItsEndsInOrder) {
  EXPECT_EQ(IntRange(7, 3), IntRange(3, 7));
  EXPECT_TRUE(IntRange(3, 7).Inside(3) && IntRange(3, 7).Inside(7));
  EXPECT_FALSE(IntRange(3, 7).Inside(2) || IntRange(3, 7).Inside(8));
  // The value is compared with the squares of the ends, here 4 and 9.
  EXPECT_TRUE(IntRange(2, 3).SqrInside(4) && IntRange(2, 3).SqrInside(9));
  EXPECT_FALSE(IntRange(2, 3).SqrInside(3) || IntRange(2, 3).SqrInside(10));
  EXPECT_EQ(IntRange(1, 4) * -2, IntRange(-8, -2));
  // Multiplied end by end, -2 * -4 and 3 * 5, not as the span of all products, which would start
  // at -12.
  EXPECT_EQ(IntRange(-2, 3) * IntRange(-4, 5), IntRange(8, 15));
  EXPECT_EQ(IntRange(1, 2) + IntRange(10, 20), IntRange(11, 22));
  // NaN comes before every number.
  EXPECT_TRUE(std::isnan(RealRange(1, std::nan("")).min));
  EXPECT_FALSE(RealRange(1, 2).Inside(std::nan("")));
}

TEST(Range, IntegerEndsRoundHalfToEvenAndDontWrap) {
  EXPECT_EQ(IntRange(3, 7) * 1.5, IntRange(4, 10));
  EXPECT_EQ(IntRange(1, 3) * 0.5, IntRange(0, 2));
  // The sum ends in .5 below the lowest integer, but rounding to even brings it back into range,
  // so nothing overflows.
  EXPECT_EQ(IntRange(INT32_MIN, 0) + -0.5, IntRange(INT32_MIN, 0));
  EXPECT_THROW(IntRange(INT32_MAX) + IntRange(1), OverflowError);
  EXPECT_THROW(IntRange(1) * std::nan(""), OverflowError);
  // 46341 squared is 2147488281, just above the largest 32-bit integer.
  EXPECT_THROW(IntRange(46341).SqrInside(1), OverflowError);
  EXPECT_EQ(RealRange(3, 7) * 1.5, RealRange(4.5, 10.5));
}

TEST(Range, Text) {
  EXPECT_EQ(IntRange(-1, 2).ToString(), "[-1, 2]");
  EXPECT_EQ(RealRange(0.5, 12).ToString(), "[0.5, 12]");
}

TEST(MultiRange, JoinsWhatTouches) {
  Util::MultiRange set(0, 10);
  const auto add = [&](double beg, double end) {
    set.AddRange(beg, end);
    return std::string(set.ToString().view());
  };
  EXPECT_EQ(add(3, 1), "{[01.00,03.00]}");
  // Cut to the bounds 0 and 10, nothing of this range remains.
  EXPECT_EQ(add(-5, 0), "{[01.00,03.00]}");
  EXPECT_EQ(add(10, 12), "{[01.00,03.00]}");  // nothing is left of it
  EXPECT_EQ(add(4, 4), "{[01.00,03.00]}");
  EXPECT_EQ(add(8, 20), "{[01.00,03.00][08.00,10.00]}");
  // Touching at 3 is enough to join. The joined range goes to the end of the list, so the text
  // isn't in rising order here.
  EXPECT_EQ(add(3, 5), "{[08.00,10.00][01.00,05.00]}");
  EXPECT_TRUE(set.IsOnRange(1) && set.IsOnRange(4.999));
  EXPECT_FALSE(set.IsOnRange(5));
  EXPECT_EQ(set.Invert().ToString(), "{[00.00,01.00][05.00,08.00]}");
  // Inverting has sorted the set itself, although its ranges are the same as before.
  EXPECT_EQ(set.ToString(), "{[01.00,05.00][08.00,10.00]}");
  EXPECT_EQ(Util::MultiRange(0, 10).Invert().ToString(), "{[00.00,10.00]}");
  EXPECT_EQ(add(0, 10), "{[00.00,10.00]}");
  EXPECT_EQ(set.Invert().ToString(), "{}");

  Util::MultiRange angles(0, 10);
  angles.AddRange(0, 3.141592653589793);
  EXPECT_EQ(angles.AngularView(), "{[000,180]}");
}

TEST(MultiRange, PicksEveryValueAlike) {
  Util::MultiRange set(0, 10);
  double value = 1;
  EXPECT_FALSE(set.GetAnyValueOnRange(value));
  EXPECT_EQ(value, 0);
  set.AddRange(1, 2);
  set.AddRange(4, 7);
  int high = 0;
  for (int i = 0; i < 4000; ++i) {
    ASSERT_TRUE(set.GetAnyValueOnRange(value) && set.IsOnRange(value)) << value;
    high += value > 3;
  }
  // The ranges are 1 and 3 long, so three quarters of the 4000 draws belong to the second.
  // Choosing a range first and then a value would give only about 2000.
  EXPECT_NEAR(high, 3000, 200);
}

}  // namespace
