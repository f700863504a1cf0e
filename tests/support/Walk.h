// A player's evening, from the first start on, by taps and keys alone:
//
//   struct JourneyTest : Tests::Walk {};
//
//   SetOut();
//   WalkTo({0, -36});
//   ClickAgent("To the town");
//   OpenMenu("Mail");
#pragma once

#include "foundation/Util/Vec2.h"
#include "tests/support/Start.h"

namespace Tests {

struct Walk : Start {
  explicit Walk(bool isSeen = false) : Start(isSeen) { patience = 60; }
  void SetOut();  // with a new family, whose first hero is a warrior
  // Tips come when there is a reason, such as few potions, and lie over all else.
  void Click(std::string_view button, std::string_view beside = {});

  bool IsThere(int32_t zone) const;
  int32_t Held(const char* item) const;
  // A tap on the ground after the other.
  void WalkTo(Util::Vec2 place);
  void BackToField();
  void BackToRoom();
  void OpenMenu(const char* content);
  void BuyFurniture(const char* tab, const char* piece);  // from the house's shop, which is open
  // Closes the window. The next login leads to the field again; what happens meanwhile, such as days that pass, is a function.
  void PlayAgain(Func<void()> meanwhile = [] {});

 private:
  bool TapGround(Util::Vec2 place);
};

}  // namespace Tests
