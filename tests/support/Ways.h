// The program with a hero in the field, and whatever buttons lead on from there:
//
//   struct EveryButtonTest : Tests::Ways {};
//
//   for (const std::string& button : way) Press(button);
//   EXPECT_TRUE(Return());
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "tests/support/Start.h"

namespace Tests {

struct Ways : Start {
  using Way = std::vector<std::string>;  // of buttons, by where they stand

  Ways();
  // Those that can be touched now. Rows of a list are alike.
  static std::vector<std::pair<std::string, engine::GameObject*>> Buttons();
  // False if it isn't there.
  bool Press(const std::string& button);

  // Popups that wait for the player.
  static std::string Left();
  // From wherever the buttons have led. False if the player can't get out of something.
  bool Return();

 private:
  bool IsInField() const;
  bool ReadOn();
};

}  // namespace Tests
