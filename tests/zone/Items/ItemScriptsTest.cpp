/*
 * Uses and holds items whose scripts act on buffs or on characters nearby. The fixture adds four
 * item rows that name these scripts; the tests give the items to the player, use them or let time
 * run, and look at the buffs, HP and counts that result.
 */
#include <gtest/gtest.h>

#include "tests/support/Owner.h"
#include "zone/Combat/BuffInstance.h"

using namespace ZoneServerLib;
using GameCommon::ItemUseResponse;

namespace {

struct ItemScriptsTest : testing::Test {
  Tests::Owner owner;

  ItemScriptsTest() {
    owner.Data.Add(R"(<idspace id="Item">
      <class ClassId="101" ClassName="Rage" Script="AddBuff" Group="Consume" MaxStackPerSlot="9" Arg1String="AttackUp" Arg1="3"/>
      <class ClassId="102" ClassName="Calm" Script="DeleteBuffGroup" Group="Consume" MaxStackPerSlot="9" DeleteBuffGroup="AttackUp"/>
      <class ClassId="103" ClassName="Charm" Script="ExpireItemSample" Group="Consume" Arg1String="AttackUp"/>
      <class ClassId="104" ClassName="Feather" Script="FeatherOfChick"/></idspace>)");
  }
  ItemUseResponse Use(const ItemPtr& item) { return owner.Items.UseItem(item->Handle()); }
};

TEST_F(ItemScriptsTest, BuffsComeAndGoWithItemsThatAreUsed) {
  const ItemPtr rage = owner.Give("Rage", 5), calm = owner.Give("Calm", 5);
  // There is no buff to delete yet, so the use fails and costs no item.
  EXPECT_EQ(Use(calm), ItemUseResponse::FAILED_INVALID_STATE);
  EXPECT_EQ(Use(rage), ItemUseResponse::SUCCESS);
  EXPECT_EQ(owner.Player.BuffLevel("AttackUp"), 3);
  // The buff is already there, so this use fails too. Each item has had one success, which leaves
  // 4 of 5.
  EXPECT_EQ(Use(rage), ItemUseResponse::FAILED_NOTFOUND_ITEM);
  EXPECT_EQ(Use(calm), ItemUseResponse::SUCCESS);
  EXPECT_FALSE(owner.Player.HasBuff("AttackUp"));
  EXPECT_EQ(owner.Held(), "Calm:4 Rage:4 0$");
}

TEST_F(ItemScriptsTest, ACharmWorksWhileItIsHadAndGood) {
  const ItemPtr charm = owner.Give("Charm");
  const auto buff = owner.Player.FindBuff("AttackUp");
  ASSERT_TRUE(buff);
  EXPECT_TRUE(buff->IsInfinite());
  charm->SetExpireDateTime(DateTime::UtcNow() + TimeSpan::FromSeconds(2));
  // After 1 s the charm's 2 s aren't over; after 3 s more they are.
  owner.Run(1);
  EXPECT_TRUE(owner.Player.HasBuff("AttackUp"));
  owner.Run(3);
  EXPECT_FALSE(owner.Player.HasBuff("AttackUp"));
}

TEST_F(ItemScriptsTest, AFeatherBurnsWhoeverIsNear) {
  owner.Give("Feather");
  // Raised before HP is set, so that 1500 is within the maximum.
  owner.Wolf.Set("BaseMaxHP", 2000);
  owner.Wolf.HP(1500);
  owner.Run(3.2);
  EXPECT_LE(owner.Wolf.HP(), 1000);
}

}  // namespace
