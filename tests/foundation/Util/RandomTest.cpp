/*
 * Draws many random numbers and checks their spread and bounds, then compares sources with each
 * other and tests the characters of random texts. Counts are compared with wide margins, and a
 * fixed seed makes the first test repeatable. The second test is about which sources may share a
 * sequence, across threads and within one moment.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <thread>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "foundation/Util/TSRandomInstance.h"
#include "foundation/Util/Vec2.h"

using namespace Util;

namespace {

TEST(Random, DrawsEvenlyWithinTheBounds) {
  Random random(1);
  int counts[6] = {};
  // The upper bound is excluded, so -2 to 3 are shifted to the six places 0 to 5, with 10000 draws
  // expected in each. The margin of 500 is more than five standard deviations.
  for (int i = 0; i < 60000; ++i) ++counts[random.RangeInt(-2, 4) + 2];
  for (int count : counts) EXPECT_NEAR(count, 10000, 500);
  // Wider than a signed integer.
  int negative = 0;
  for (int i = 0; i < 1000; ++i) negative += random.RangeInt(INT32_MIN, INT32_MAX) < 0;
  EXPECT_NEAR(negative, 500, 100);
  // Equal bounds are allowed and give the bound itself; only reversed ones throw.
  EXPECT_EQ(random.RangeInt(3, 3), 3);
  EXPECT_EQ(random.RandomMax(0), 0);
  EXPECT_EQ(random.Range(2, 2), 2);
  for (int i = 0; i < 1000; ++i) {
    const double real = random.Range(-1, 1);
    EXPECT_TRUE(real >= -1 && real < 1);
    EXPECT_NEAR(random.RandomVec2().magnitude(), 1, 1e-9);
  }
  EXPECT_THROW(random.RangeInt(4, 3), OutOfRangeError);
  EXPECT_THROW(random.RandomMax(-2), OutOfRangeError);
  EXPECT_THROW(random.RandomMax(INT32_MAX), OutOfRangeError);
}

TEST(Random, EachSourceHasItsOwnSequence) {
  const int mine = RAND::RangeInt(0, INT32_MAX);
  int other = mine;
  // The thread is joined before the comparison, so its number is certain to be written.
  std::thread([&] { other = RAND::RangeInt(0, INT32_MAX); }).join();
  EXPECT_NE(mine, other);

  // Objects of one moment share a sequence, unless they are made for several threads.
  HeldClock clock(DateTime(2024, 1, 1));
  EXPECT_EQ(RANDInstance().Next(), RANDInstance().Next());
  EXPECT_NE(TSRandomInstance().Next(), TSRandomInstance().Next());
}

TEST(Random, Texts) {
  // The first character of each pair bounds what sorts before 'A', the second the rest. With "9@"
  // no letter passes, as '@' comes right before 'A'.
  auto consistsOf = [](const Str& text, std::string_view from, std::string_view to) {
    return text.size() == 500 && std::all_of(text.begin(), text.end(), [&](char c) { return from[c >= 'A'] <= c && c <= to[c >= 'A']; });
  };
  EXPECT_TRUE(consistsOf(RandomIdGenerator::GetNumChar(500), "0A", "9@"));
  EXPECT_TRUE(consistsOf(RandomIdGenerator::GetBase36(500), "0A", "9Z"));
  EXPECT_TRUE(consistsOf(RandomIdGenerator::GetBase62(500), "0A", "9z"));
  EXPECT_EQ(RandomIdGenerator::GetNumChar(0), "");
  EXPECT_THROW(RandomIdGenerator::GetNumChar(-1), OutOfRangeError);
}

}  // namespace
