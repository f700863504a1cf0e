// What a family has begun on one evening has come about by the next, whatever happens to disk and clock. By taps alone.
#include <filesystem>

#include "base/Files.h"
#include "base/ProjectDir.h"
#include "client/Account/Achievements.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "services/LocalServices/RankingRules.h"
#include "services/WebGameService/Ranking.h"
#include "tests/support/Walk.h"

namespace {

struct NextEveningTest : Tests::Walk {
  const std::string accounts = saved + "/accounts.json";

  void TakeLetter() {
    const int32_t before = Held("Potion");
    OpenMenu("Mail");
    Click("btn_receive", "Something for the way");
    Click("btn_Receive", "Who takes it?");
    Until("potions", [&] { return Held("Potion") > before; });
    BackToField();
  }
  // Turns the calendar, and with it that of all services, as long as the test runs.
  static void Turn(int32_t days) {
    static Clock::Source before;
    static int64_t turned;
    turned = TimeSpan::FromDays(days).Ticks();
    before = Clock::Replace([] { return before() + turned; });
  }
};

TEST_F(NextEveningTest, AFamilyThatWasAskedIsAFriend) {
  SetOut();
  OpenMenu("Friend");
  Write("Input_Name", "Mia");
  Click("Find");
  Click("Be friends");
  Click("Ask", "Ask to be friends?");
  Click("OK", "Your request was sent.");
  BackToField();
  PlayAgain([] { Turn(1); });
  OpenMenu("Friend");
  Until("friend", [] { return Sees("Mia"); });
  EXPECT_EQ(Errors(), "");
}

TEST_F(NextEveningTest, AFullDiskIsToldAndCostsNothing) {
  SetOut();
  // Each attempt to save writes a new file first: this one has no room.
  program->Game.Listen([fresh = accounts + ".new"](auto&&...) {
    std::error_code isThere;
    std::filesystem::create_symlink("/dev/full", fresh, isThere);
  });
  Until("word of it", [] { return Reads("No space left on device"); });
  Click("OK", "What you do can't be saved!");
  const std::string before = base::ReadFile(accounts);
  TakeLetter();
  EXPECT_EQ(Held("Potion"), 3);
  EXPECT_EQ(base::ReadFile(accounts), before);

  program->Game.Listen({});
  Until("room", [] { return Sees("The game is saved again."); });
  PlayAgain();
  EXPECT_EQ(Held("Potion"), 3);
}

TEST_F(NextEveningTest, WhoseClockWasAYearAheadWaitsNoLonger) {
  constexpr int32_t kBerries = 31011;
  const auto goHome = [this] {
    Click("Btn_Menu");
    Click("Home");
    Click("Go home");
    Until("house", [] { return !!Shown("UIWindow_BarrackMain"); });
  };
  SetOut();
  TakeLetter();
  goHome();
  Click("Rooms");
  Click("Outside");
  Click("Shop");
  Click("Btn_Tab", "Product");
  BuyFurniture("Fruit", "Berry hedge");

  PlayAgain([] { Turn(-365); });
  TakeLetter();
  EXPECT_EQ(Held("Potion"), 6);
  goHome();
  clock->Advance(3600);
  Click("At work");
  Click("Btn_Take", "Fruit");
  Until("fruit", [this] { return client.FamilyData->FamilyItems->GetCount(kBerries) > 0; });
  EXPECT_EQ(Errors(), "");
}

TEST_F(NextEveningTest, ASeasonsEndPaysForWhatWasWonInIt) {
  constexpr int32_t kSeason = 182, kHunters = 2;  // in days; of "RankingCategory"
  SetOut();
  OpenMenu("Rankings");
  Click("Hunters");
  Until("his place", [] { return Reads("Wanderers"); });
  const LocalServices::GameData data(Format("{0}/content", ProjectDir).c_str());
  program->Game.With("ann", [&](LocalServices::Account& account) {
    SetRankingPoints(account, data, "FieldBossPoint", WebGameService::Contracts::Models::RankingEventType::Period, 1'000'000);
  });
  TakeLetter();
  PlayAgain([] { Turn(kSeason); });
  OpenMenu("Rankings");
  Until("last season's result", [this] { return !client.Achievements->ResultsOf(kHunters).empty(); });
  Click("Hunters");
  Until("his place", [] { return Sees("Your place") && Sees("1,000,000"); });
  Click("Take");
  OpenMenu("Mail");
  Click("btn_receive", "Place 1");
  Click("btn_Receive", "Who takes it?");
  Until("reward", [this] { return Held("Whetstone") >= 7; });
}

}  // namespace
