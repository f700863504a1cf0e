// What the hero wins, makes, uses up and sells: as client, zone and service know it, and after the next login.
#include <gtest/gtest.h>

#include "client/Account/ItemInventory.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Holdings.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"

namespace {

TEST(GoodsStepsTest, WhatTheHeroMakesOfOreIsKept) {
  LogLines log;
  Tests::Play play;
  play.Enter();
  for (const auto step : {Terminal::WinOre, Terminal::BrewPotion, Terminal::DrinkPotion, Terminal::ReinforceSword, Terminal::BrewPotion,
                          Terminal::SellItem}) {
    step(*play);
    Tests::SaveAll(play);
    const std::string seen = Tests::HoldingsInClient(play);
    EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play)), "") << "in the zone";
    EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play)), "") << "in the service";
  }
  Terminal::LeaveAndComeBack(*play);
  const auto& items = *play->Client.ItemInventory;
  EXPECT_EQ(items.FindByClassName("ShortSword")->GetIntOrDefault("Reinforce"), 1);
  EXPECT_EQ(items.GetStackCountByClassName("Potion"), 1);
}

}  // namespace
