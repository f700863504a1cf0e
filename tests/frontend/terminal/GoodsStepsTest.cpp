// What the hero wins, makes, uses up and sells: as client, zone and service know it, and after the next login.
#include <gtest/gtest.h>

#include "client/Account/ItemInventory.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Holdings.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"

namespace {

using LocalServices::Account;

TEST(GoodsStepsTest, WhatTheHeroMakesOfOreIsKept) {
  LogLines log;
  Tests::Play play;
  const Str name = play->Login(play.Service->Url(), "me", "Fam", "Hero");
  play.Service->With("me", [](Account& account) {
    auto& sword = account.Player().Items.Add({});
    sword.Guid = 1;
    sword.ClassId = 3;
    sword.Idspace = "Item";
  });
  play->EnterField(name);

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
  EXPECT_EQ(items.FindByClassName("Sword")->GetIntOrDefault("Reinforce"), 1);
  EXPECT_EQ(items.GetStackCountByClassName("Potion"), 1);
}

}  // namespace
