// What the hero wins, makes, uses up and sells: in the field, in the service, and after the next login.
#include <gtest/gtest.h>

#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Evening.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"

namespace {

using LocalServices::Account;

constexpr int32_t kSword = 3;

struct GoodsStepsTest : testing::Test {
  LogLines log;
  Tests::Play play;

  // With a sword.
  GoodsStepsTest() {
    const Str name = play->Login(play.Service->Url(), "me", "Fam", "Hero");
    play.Service->With("me", [](Account& account) {
      auto& sword = account.Player().Items.Add({});
      sword.Guid = 1;
      sword.ClassId = kSword;
      sword.Idspace = "Item";
    });
    play->EnterField(name);
  }

  // Each item with its count and how far it is reinforced, and the money.
  using Goods = std::map<int32_t, std::pair<int32_t, int32_t>>;
  Goods InClient() const {
    Goods goods{{0, {play->Client.FamilyData->GameMoney, 0}}};
    for (const auto& item : *play->Client.ItemInventory) goods[item->ClassId()] = {item->StackCount(), item->GetIntOrDefault("Reinforce")};
    return goods;
  }
  Goods InService() const {
    return play.Service->With("me", [](Account& account) {
      Goods goods{{0, {account.Family.CurrentGameMoney, 0}}};
      for (const auto& item : account.Player().Items) goods[item.ClassId] = {item.StackCount(), item.Reinforce};
      return goods;
    });
  }
};

TEST_F(GoodsStepsTest, WhatTheHeroMakesOfOreIsKept) {
  for (const auto step : {Terminal::WinOre, Terminal::BrewPotion, Terminal::DrinkPotion, Terminal::ReinforceSword, Terminal::BrewPotion,
                          Terminal::SellItem}) {
    step(*play);
  }
  const Goods held = InClient();
  EXPECT_EQ(held.at(kSword).second, 1);
  Terminal::LeaveAndComeBack(*play);
  EXPECT_EQ(InClient(), held);
  EXPECT_EQ(InService(), held);
}

}  // namespace
