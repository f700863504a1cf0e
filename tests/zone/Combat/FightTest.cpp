#include <gtest/gtest.h>

#include "tests/support/Fight.h"

using namespace Tests;

TEST(Fight, RollsAreHeld) {
  Fight fight(0.25);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(Util::RAND::RangeInt(0, 100), 25);
    EXPECT_DOUBLE_EQ(Util::RAND::Range(0, 1), 0.25);
  }
  EXPECT_EQ(fight.Wolf.CurrentMap(), fight.Player.CurrentMap());
}
