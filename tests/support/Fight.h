// A player and a wolf, two steps apart, with all that characters have, and every roll
// the same:
//
//   Fight fight;
//   HitHelper::Hit(&fight.Player, &fight.Wolf, *message);
//   EXPECT_EQ(fight.Wolf.HP(), 90);
#pragma once

#include "foundation/Util/RAND.h"
#include "tests/support/Stage.h"

namespace Tests {

// Draws the same part of every range: of 0 to 99 the number 50 for 0.5.
Util::Random Always(double part);

struct Fight : Stage {
  FakeClient& Client;
  ZoneServerLib::FieldObject &Player, &Wolf;

  explicit Fight(double roll = 0.5);
  ~Fight();

 private:
  const Util::Random before_;
};

}  // namespace Tests
