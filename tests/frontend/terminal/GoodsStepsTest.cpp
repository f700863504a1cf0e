// What the hero wins, makes, uses up and sells: as client, zone and service know it, and after the next login.
#include <gtest/gtest.h>
#include <malloc.h>

#include "client/Account/ItemInventory.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Holdings.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Crafting.h"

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

// Whatever the client knew of him before, it then knows anew.
TEST(GoodsStepsTest, TheConnectionMayEndAndComeBackWhileHeBrews) {
  LogLines log;
  bool hasEnded = false;
  Func<void()> comeBack;
  Tests::Play play([&](bool isOver) {
    if (isOver && std::exchange(hasEnded, false)) comeBack();
  });
  play.Enter();
  Terminal::WinOre(*play);
  comeBack = [&] { Terminal::LeaveAndComeBack(*play); };
  const auto listening = play->Client.OnPacketReceived.Subscribe(
      [&](const auto& args) { hasEnded |= !!dynamic_cast<const Packet::Message::PKS_ZC_ITEM_CRAFT_RESULT*>(args.Packet.get()); });
  mallopt(M_PERTURB, 0xaa);  // what is freed is overwritten
  EXPECT_NO_THROW(Terminal::BrewPotion(*play));
  mallopt(M_PERTURB, 0);
}

}  // namespace
