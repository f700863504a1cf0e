// What the player hears while the game's services can't be reached.
#include "frontend/shell/NetworkConnectionChecker.h"
#include "tests/support/Screens.h"

namespace {

struct NetworkTest : Tests::Screens {};

TEST_F(NetworkTest, ItsAbsenceIsToldAgainAndAgainUntilItIsBack) {
  tables.Add(R"(<idspace id="TextDictionary"><class ClassId="447" Text="Offline"/></idspace>)");
  static bool isOnline;
  const auto hear = [&](float seconds, bool isBack) {
    isOnline = isBack;
    NetworkConnectionChecker::Update(seconds, [] { return isOnline; });
    return popups.Take();
  };
  hear(1.5f, true);  // begins a new period
  EXPECT_EQ(hear(1.4f, false), "");
  EXPECT_EQ(hear(.1f, false), "Offline\n");
  EXPECT_EQ(hear(1.4f, false), "");
  EXPECT_EQ(hear(.1f, false), "Offline\n");
  EXPECT_EQ(hear(1.5f, true), "");
}

}  // namespace
