// What the family may take for what it has done: the quests of the day, achievements, mastery.
#include "frontend/progress/MasterAchieveRanking.h"
#include "frontend/rules/Seasons.h"
#include "frontend/shell/GameManager.h"
#include "tests/support/Game.h"

namespace {

// Each test of a reward screen sets the family's progress with Know, opens the screen and presses
// its buttons through Claim, then compares the rows before and after. Know changes the account
// only while the player is logged out, so that the next login brings the new state. The last test
// builds a single line of the ranking by itself.
struct RewardScreensTest : Tests::Game {
  RewardScreensTest() : Game(false, true) {}

  // As the service has it from now on.
  void Know(auto change) {
    play->LeaveField();
    play->Logout();
    play.Service->With("me", change);
    play->EnterField(play->LoginAgain());
    play->WaitUntil("zone", [] { return !GameManager::IsZoneChanging(); });
    play->Run(1);
  }
  // Presses the button, and returns what the family is told that it got.
  std::string Claim(const Tests::Seen& at, std::string_view button) {
    popups.Take();
    at.Click(button);
    std::string told;
    // Take empties what it returns, so each poll adds to told, or the text that ends the wait
    // would be lost.
    play->WaitUntil("reward", [&] { return !(told += popups.Take()).empty(); });
    // Another second lets late messages in, so a reward told twice breaks the comparison.
    play->Run(1);
    return told + popups.Take();
  }
};

TEST_F(RewardScreensTest, QuestsOfTheDayAndTheirSteps) {
  Know([](LocalServices::Account& account) {
    account.Family.DailyQuestList = {{.DailyQuestClassId = 2, .Rewards = empty, .Count = 7},
                                     {.DailyQuestClassId = 3, .Rewards = empty, .Count = 1}};
  });
  const auto screen = Show("DailyQuest");
  EXPECT_EQ(Claim(screen.Row("Slay 5 monsters"), "button_reward"), "What you get Ore:1\n");
  // Seven were slain, but the count is shown no higher than the goal of 5.
  EXPECT_EQ(screen.Row("Slay 5 monsters").Look(), "Slay 5 monsters [c][FFFFFF](5/5)[-] (icon_ore 2)\n");
  EXPECT_EQ(Claim(screen.Row("icon_potion"), "Select"), "What you get Potion:1\n");
  EXPECT_EQ(Claim(screen, "ReceiveAll"), "What you get Ore:1\n");
  EXPECT_NE(screen.Look().find("Cleared 2 / 7"), std::string::npos);
  // Rewards that were taken count towards a quest themselves, so a second press finds something
  // new.
  EXPECT_EQ(Claim(screen, "ReceiveAll"), "What you get Ore:1\n") << "The ore is three materials by now";
  EXPECT_NE(screen.Look().find("[Nothing] Take all"), std::string::npos) << "steps have buttons of their own";
}

TEST_F(RewardScreensTest, AchievementsRaiseTheFamily) {
  Know([](LocalServices::Account& account) { account.Family.Achievements = {{.ClassId = 101, .Value = 25}}; });
  const auto screen = Show("Achievement");
  EXPECT_EQ(screen.Row("Beast hunter").Look(),
            "Beast hunter Slay beasts. 25 / 1 [GObj_RewardFamilyPoint] 10 [GObj_RewardBonusTp] 5 [RewardButtonObj] Take\n");
  // The first step accounts for 10 points and 5 TP of this; the other 20 and 10 come from further
  // steps that a value of 25 has reached. The next goal is 100, and the value isn't used up.
  EXPECT_EQ(Claim(screen, "WhenAbleToGetAllRewards"), "What you get BonusTP:15 FamilyPoint:30\n");
  EXPECT_EQ(
      screen.Row("Beast hunter").Look(),
      "Beast hunter Slay beasts. 25 / 100 [GObj_RewardFamilyPoint] 50 [GObj_RewardBonusTp] 20 [GObj_RewardCharacterTitle] Under way\n");
  EXPECT_NE(screen.Look().find("Family level 1 30 / 100"), std::string::npos);
}

TEST_F(RewardScreensTest, MasteryGoesStepByStep) {
  // The progress has to carry the season that is running by the tables, or the screen would not
  // count it.
  const int32_t season = CalcLastStartedSeason(1)->seasonIdx;
  Know([&](LocalServices::Account& account) { account.Progress.MasterAchievements = {{.SeasonIdx = season, .ClassId = 2, .Count = 60}}; });
  const auto screen = Show("MasterAchievement");
  EXPECT_EQ(screen.Row("Wolf hunter").Look(),
            "Wolf hunter Slay 10 beasts. 60 / 10 (icpp_masterpoint 10) (ic_mo_silver 50) [GObj_RewardBtn] Take\n");
  EXPECT_EQ(Claim(screen.Row("Wolf hunter"), "GObj_RewardBtn"), "What you get MasterAchievementRankPoint:10 GameMoney:50\n");
  EXPECT_EQ(Claim(screen, "AllReward"), "What you get MasterAchievementRankPoint:20 GameMoney:200\n");
  EXPECT_EQ(Claim(screen, "GObj_FamilyRewardBtn"), "What you get BonusTP:5\n");
  // The two claims gave 10 + 20 = 30 points, just what the second level takes.
  EXPECT_NE(screen.Look().find("Lv.2 30 / 30 (ic_mo_TP 20) [GObj_FamilyRewardBtn] Take"), std::string::npos);
  // After the last step the count of 60 is held at the goal of 50 and the button is gone.
  EXPECT_EQ(screen.Row("Wolf hunter").Look(), "Wolf hunter Slay 50 beasts. 50 / 50 (icpp_masterpoint 20) (ic_mo_silver 200)\n");
}

TEST_F(RewardScreensTest, LinesOfTheRankingAreSortedByTheirNames) {
  auto& line = engine::Make<Slot_MasterAchieveRank>(engine::Root::Window());
  line.Init(7, "Rovers", 1200);
  EXPECT_EQ(Tests::Seen(line.Object()).Look(), "7 Rovers 1200\n");
  // Names are sorted as text, where 10 would come before 7. Padded with zeros to eight digits,
  // 00000007 comes before 00000010.
  EXPECT_EQ(line.Object().Name, "00000007");
}

}  // namespace
