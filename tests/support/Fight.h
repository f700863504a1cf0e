// A player and a wolf, two steps apart, with all that characters have, and every roll
// the same:
//
//   Fight fight;
//   HitHelper::Hit(&fight.Player, &fight.Wolf, *message);
//   EXPECT_EQ(fight.Wolf.HP(), 90);
#pragma once

#include "tests/support/Dice.h"
#include "tests/support/Stage.h"

namespace Tests {

struct Fight : Stage {
  FakeClient& Client;
  ZoneServerLib::FieldObject &Player, &Wolf;

  explicit Fight(double roll = 0.5);

 private:
  const Dice dice_;
};

}  // namespace Tests
