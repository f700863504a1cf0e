/*
 * Checks the item inventory against a few inline item and cooldown rows: potions that share one
 * cooldown, potions used from their equipped slots, and items found or removed by handle, class id
 * or name. The fixture loads the tables before it takes a reference to the client's inventory, and
 * Add creates an instance, stores it and hands it back. The tests let time pass with field.Run and
 * then read the cooldown token or the change news.
 */
#include <gtest/gtest.h>

#include "client/Account/ItemInventory.h"
#include "tests/client/Meadow.h"

namespace ClientLib {
namespace {

struct ItemInventoryTest : testing::Test {
  Tests::Meadow field{R"(<idspace id="Item"><class ClassId="1" ClassName="Red" CooldownGroup="Potion" SubCategory="HealingPotion"/>
        <class ClassId="2" ClassName="Blue" CooldownGroup="Potion" SubCategory="SPPotion"/><class ClassId="3" ClassName="Ore"/></idspace>)",
                      R"(<idspace id="ItemCooldown"><class ClassId="1" ClassName="Potion" CooldownTime="10"/></idspace>)"};
  ItemInventory& items = *field.client.ItemInventory;

  Ref<ItemInstance> Add(int32_t classId, int32_t handle) {
    const auto item = ItemFactory::CreateInstance(classId, handle);
    items.Add(item);
    return item;
  }
};

TEST_F(ItemInventoryTest, AGroupCoolsDownTogether) {
  items.GroupItemCooldownReset();
  // The token is held by reference to the end of the test, so the checks read the same object
  // through start, correction and expiry.
  const auto& token = *items.FindGroupItemCooldownToken("Potion");
  const auto blue = Add(2, 20);
  items.StartCooldown("Potion");
  field.Run(3.5);
  // 3.5 of the 10 seconds are gone, so 6.5 / 10 = 0.65 is left and the label reads 6.
  EXPECT_NEAR(token.fillAmount, 0.65, 0.01);
  EXPECT_EQ(token.cooldownLabel, "6");
  EXPECT_FALSE(items.UseConsumeItem(blue.get()));
  // Group 1 now has 2 seconds. One second later the fill is 0.5, so it is measured against the new
  // 2 and not the table's 10; once it has run out, cooldownTime is back at 10.
  items.SetGroupItemCooldown(1, 2);  // what the zone says goes
  field.Run(1);
  EXPECT_NEAR(token.fillAmount, 0.5, 0.01);
  field.Run(1.1);
  EXPECT_EQ(token.cooldownLabel, "");
  EXPECT_EQ(token.cooldownTime, 10);
  EXPECT_TRUE(items.UseConsumeItem(blue.get()));
  EXPECT_FALSE(items.UseConsumeItem(ItemFactory::CreateInstance(3, 30).get())) << "it isn't here";
}

TEST_F(ItemInventoryTest, PotionsInTheirSlots) {
  const auto red = Add(1, 10), blue = Add(2, 20);
  items.GroupItemCooldownReset();
  items.SetEquipPotionSlot(PotionSlots::PotionSlot1, blue);
  items.SetEquipPotionSlot(PotionSlots::PotionSlot2, red);
  // The healing potion was put in PotionSlot2, yet the name looked up by its subcategory ends in
  // 1.
  EXPECT_EQ(items.GetPotionSlotName(PotionSubCategory::HealingPotion), "EquippedPotion1");
  FieldObject& player = field.Player();
  // With HP equal to MaxHP a healing potion is refused; one point less, 9 of 10, is enough to let
  // it through.
  for (const char* name : {"HP", "MaxHP"}) player.Set(name, 10);
  EXPECT_EQ(items.UsePotionSlot(PotionSlots::PotionSlot2), UsePotionResult::MaxHP);
  player.Set("HP", 9);
  EXPECT_EQ(items.UsePotionSlot(PotionSlots::PotionSlot2), UsePotionResult::Success);
  items.StartCooldown("Potion");
  EXPECT_EQ(items.UsePotionSlot(PotionSlots::PotionSlot2), UsePotionResult::Cooldown);
  items.SetEquipPotionSlot(PotionSlots::PotionSlot2, nullptr);
  EXPECT_EQ(items.UsePotionSlot(PotionSlots::PotionSlot2), UsePotionResult::NoItem);
}

TEST_F(ItemInventoryTest, WhatIsInItByWhateverItIsAskedFor) {
  std::string news;
  // The subscription is kept in a local so that it lasts for the whole test. Both Adds come before
  // the first Run and yield the single entry 2; the removals yield 1.
  const auto changes = items.InventorySlotChanged.Subscribe([&](int32_t count, int32_t) { news += std::to_string(count) + ' '; });
  const auto first = Add(3, 30), second = Add(3, 31);
  first->Set("StackCount", 5);
  second->Set("StackCount", 7);
  field.Run(0.1);
  EXPECT_EQ(items.GetStackCountByClassName("Ore"), 12);
  // Removal goes by the instance and not by the handle, so this stranger with handle 31 leaves the
  // stored item where it is.
  items.Remove(ItemFactory::CreateInstance(3, 31));  // another one with its handle
  EXPECT_EQ(items.FindByHandle(31), second);
  items.Remove(items.FindByClassId(3));
  EXPECT_EQ(items.FindByClassName("Ore"), second);
  field.Run(0.1);
  EXPECT_EQ(news, "2 1 ");
}

}  // namespace
}  // namespace ClientLib
