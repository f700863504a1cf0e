// What one gets for coming by and for resting, with the zone and the service behind it.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "frontend/kit/Rewards.h"
#include "tests/support/Game.h"

namespace {

struct DailyEventsTest : Tests::Game {
  int32_t Potions() {
    int32_t count = 0;
    for (const auto& item : *client.ItemInventory)
      if (item->ClassName() == "Potion") count += item->StackCount();
    return count;
  }
};

TEST_F(DailyEventsTest, ADayGivesOneReward) {
  const int32_t before = Potions();
  auto screen = Show("Event");
  play->WaitUntil("the events", [&] { return screen.Look().find("Harvest Feast") != std::string::npos; });
  popups.Take();
  screen.Row("Healing potion").Click("Slot");
  play->WaitUntil("the reward", [&] { return Potions() == before + 3; });
  play->Run(0.2);
  EXPECT_EQ(popups.Take(), "()What you get Potion:3\n");
  // The same day again only tells what it is.
  screen.Row("Healing potion").Click("Slot");
  play->Run(0.5);
  EXPECT_EQ(Potions(), before + 3);
}

TEST_F(DailyEventsTest, RestPointsBuyAllThatTheySufficeFor) {
  play.Service->With("me", [](LocalServices::Account& account) { account.Family.RestPoint = 35; });
  client.FamilyData->Set("RestPoint", 35);
  const int32_t potions = Potions();
  auto screen = Show("Event");
  play->WaitUntil("the events", [&] { return screen.Look().find("Rest") != std::string::npos; });
  screen.Row("Rest").Click("Tab");
  play->Run(0.1);
  EXPECT_NE(screen.Look().find("35/50"), std::string::npos);
  popups.Take();
  screen.Click("RequestRestReward");
  popups.Press("OK");
  play->WaitUntil("the reward", [&] { return Potions() == potions + 2; });
  play->Run(0.2);
  EXPECT_NE(screen.Look().find("0/50"), std::string::npos) << screen.Look();
  popups.Take();
  screen.Click("RequestRestReward");
  EXPECT_EQ(popups.Take(), "You don't have enough rest points yet.\n");
}

}  // namespace
