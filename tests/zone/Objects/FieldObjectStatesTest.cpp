/*
 * Checks rules that decide what a player may do or receive at the moment: jumping, moving, money
 * and shop answers. Each test builds its own stage and, where needed, replaces a component with
 * one that has known values.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/Shop.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocLocalRewards.h"

using namespace ZoneServerLib;
using Tests::Stage;

TEST(FieldObjectStates, AJumpNeedsAPause) {
  Stage stage;
  FieldObject& player = stage.AddPlayer().Player();
  player.JumpCooldown = 1.5;
  // Steps of 0.25 add up exactly in binary, so the check after 1.25 + 0.25 falls right on the 1.5
  // s of the cooldown, where jumping is allowed again.
  stage.Run(2, 0.25);
  player.LastJumpUseTime = player.Time_Total();
  stage.Run(1.25, 0.25);
  EXPECT_FALSE(player.IsAbleToJump());
  stage.Run(0.25, 0.25);
  EXPECT_TRUE(player.IsAbleToJump());
}

TEST(FieldObjectStates, WhoHasNoSpeedDoesNotMove) {
  Stage stage;
  FieldObject& player = stage.AddPlayer().Player();
  // An override of 0 counts as no override, so MoveSpeed decides.
  player.Set("OverrideMoveSpeed", 0);
  player.Set("MoveSpeed", 4.0);
  EXPECT_TRUE(player.IsAbleToMove());
  player.Set("MoveSpeed", 0.0);
  EXPECT_FALSE(player.IsAbleToMove());
}

TEST(FieldObjectStates, InsideTheClientMoneyGrowsUpToTheDaysShare) {
  struct Cash : FocFamilyCash {
    int32_t money = 100;
    int32_t GameMoney() override { return money; }
    void AddGameMoneyByZone(int32_t added) override { money += added; }
  };
  struct Rewards : FocLocalRewards {
    // Counts as already earned, which leaves little of the day's share.
    int32_t GameMoney() override { return 980; }
  };
  Stage stage;
  FieldObject& player = stage.AddPlayer().Player();
  player.Set("Level", 1);
  auto& cash = Tests::Replace<FocFamilyCash, Cash>(player);
  Tests::Replace<FocLocalRewards, Rewards>(player);
  player.SetGameMoneyByZone(300);
  EXPECT_EQ(cash.money, 300);
  stage.Engine.IsLocal(true);
  // Asks for 100 more but gets 20: with 980 earned, the share at level 1 is used up at 1000.
  // Before IsLocal was set, the full amount went through.
  player.SetGameMoneyByZone(400);
  EXPECT_EQ(cash.money, 320);
}

TEST(FieldObjectStates, TheWarsShopAnswersWhy) {
  using Packet::Message::PKS_ZC_SANCTUM_WAR_SHOP_BUY;
  Stage stage;
  auto& client = stage.AddPlayer();
  for (const auto& [error, result] :
       {std::pair{"", 0}, {"invalid_classId", 1}, {"failed_remainCooldown", 6}, {"failed_resourcePoint", 7}}) {
    client.Player().SendSanctumWarShopItemUsed(3, 1.5, error);
    // Taking the answers in each round empties them, so the count of one holds every time.
    const auto answers = client.Take<PKS_ZC_SANCTUM_WAR_SHOP_BUY>();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(static_cast<int32_t>(answers[0].result), result) << error;
    EXPECT_EQ(answers[0].shopClassId, 3);
  }
}
