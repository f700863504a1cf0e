/*
 * Crafting is tried here through a complete player and a service whose answers arrive when the
 * owner settles. A request goes out, the service decides, and the client gets a result packet;
 * after settling, what the player holds must equal what the service has stored. The last test runs
 * the whole chain of winning, equipping, crafting, using and selling, then loads the stored
 * account into a second player.
 */
#include <gtest/gtest.h>

#include "base/Json.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Objects/FieldObjectLoader.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

// Each test starts with five ores and 20 coins. The other members are taken from owner, so it has
// to be declared first.
struct Crafting : testing::Test {
  Tests::Owner owner;
  FocCraftInventory& recipes = *owner.Player.CraftInventory();
  ItemPtr ore = owner.Give("Ore", 5);

  // Two ores and five coins make a potion.
  Crafting() { owner.Cash.AddGameMoneyByZone(20); }

  // The result codes, each with the number of crafted items.
  std::string Answers() {
    // Settling comes first, because before it the two sides may differ. The comparison then runs
    // for refused requests too, which must not change either side.
    owner.Settle();
    EXPECT_EQ(owner.Held(), owner.Stored());
    std::string text;
    for (const auto& packet : owner.Client.Take<PKS_ZC_ITEM_CRAFT_RESULT>())
      text += Format("{0}:{1} ", packet.result, packet.itemList.size());
    return text;
  }
};

TEST_F(Crafting, TurnsMaterialsIntoItems) {
  recipes.AddRecipe(Seq<int32_t>{1});
  owner.Items.CreateItemByHuntAndCollect("Ore");  // the service hasn't been told of it yet
  // The new ore makes six, of which one potion takes two, and 20 - 5 leaves 15 coins. The second
  // request is sent while the first is unanswered; it is refused at once, so its result stands
  // first in the text.
  owner.Items.CraftItemByWeb(101, 1);
  owner.Items.CraftItemByWeb(101, 1);
  EXPECT_EQ(Answers(), "DUPLICATED_REQUEST:0 SUCCESS:1 ");
  EXPECT_EQ(owner.Held(), "Ore:4 Potion 15$");

  // The two new potions are merged into the stack, and only they are reported.
  owner.Items.CraftItemByWeb(101, 2);
  // The stack grows from one to three, but the packet counts two. The last four ores and ten of
  // the 15 coins are spent.
  EXPECT_EQ(Answers(), "SUCCESS:2 ");
  EXPECT_EQ(owner.Held(), "Potion:3 5$");
}

TEST_F(Crafting, WantsMoneyAndMaterials) {
  // Three potions cost 15 of the 20 coins but need six ores, so the material is short. Five would
  // need ten ores and 25 coins, and the answer names the gold: money is checked before material.
  owner.Items.CraftItemByWeb(9, 1);
  owner.Items.CraftItemByWeb(101, 3);
  owner.Items.CraftItemByWeb(101, 5);
  owner.Items.CraftItemByWeb(101, 1'000'000'000);  // the price is beyond 32 bits
  EXPECT_EQ(Answers(), "FAILED_UNKNOWN:0 FAILED_NOTENOUGH_MATERIAL:0 FAILED_NOTENOUGH_GOLD:0 FAILED_NOTENOUGH_GOLD:0 ");
  // A refused request must not leave the ore waiting for the service, or later requests for it
  // would be held up.
  EXPECT_FALSE(ore->IsAwaitWebResponse());

  owner.Data.Add(R"(<idspace id="Craft"><category name="Trying">
    <class ClassId="111" ClassName="Twice" Material1="Ore" Material1Count="2" Material2="Ore" Material2Count="4"/>
    <class ClassId="112" ClassName="Quest" ReqQuest="{Nothing}"/>
  </category></idspace>)");
  // Both materials are ore, 2 + 4 = 6 against five held. Each line alone could be met, so this
  // fails only if the counts are added up.
  owner.Items.CraftItemByWeb(111, 1);
  owner.Items.CraftItemByWeb(112, 1);
  EXPECT_EQ(Answers(), "FAILED_NOTENOUGH_MATERIAL:0 FAILED_NO_REQQUEST:0 ");
}

TEST_F(Crafting, RecipesAreLearntOnceAndTellOfTheirFirstReward) {
  LogLines log;
  // Packets from the setup are dropped, so that the counts below cover the recipes alone.
  owner.Client.Received.clear();
  // Category 1 is already known when it comes again by id, so one packet is sent in all. The
  // unknown id 9 is logged, the unknown name isn't.
  recipes.AddRecipe(Seq<Str>{"Brewing", "Nothing"});
  recipes.AddRecipe(Seq<int32_t>{1, 9});
  EXPECT_EQ(log.Take(), "E Craft: [] - AddRecipe error - not found classId in CraftCategoryTable : 9\n");
  const auto added = owner.Client.Take<PKS_ZC_IESOBJECT_ADD_LIST>();
  ASSERT_EQ(added.size(), 1u);
  ASSERT_EQ(added[0].objects[0].properties.size(), 1u);

  recipes.UpdateRecipe(101, false);
  // The repeated call changes nothing, so the client gets one update, with the value 0.
  recipes.UpdateRecipe(101, false);
  owner.Settle();
  const auto updates = owner.Client.Take<PKS_ZC_IESOBJECT_UPDATE_LIST>();
  ASSERT_EQ(updates.size(), 1u);
  EXPECT_EQ(updates[0].objects[0].properties[0].value, 0);

  recipes.ClearRecipe();
  EXPECT_TRUE(recipes.GetRecord().empty());
  // The loaded list names Craft_Potion, so the category carries no property for it, whereas the
  // freshly added one above had one.
  recipes.LoadRecipe({{1, {"Craft_Potion"}}});
  EXPECT_TRUE(recipes.GetRecord()[0]->properties.empty());
}

// A player wins, makes, uses and sells items, and logs in again.
TEST(Belongings, WhatWasWonMadeUsedAndSoldIsThereAtTheNextLogin) {
  const auto settled = [](Tests::Owner& owner) {
    owner.Settle();
    EXPECT_EQ(owner.Held(), owner.Stored());
    return owner.Held();
  };
  // This text is all that passes from the first player to the second. The first owner is gone at
  // the end of the block, so nothing kept in its memory can help the login.
  std::string stored;
  {
    Tests::Owner owner;
    FocItemInventory& items = owner.Items;
    const ItemPtr sword = owner.Give("Sword");
    items.EquipItem(sword->Handle(), 0, true, true);
    // A period that starts now isn't replaced during the test, as one older than half an hour
    // would be.
    owner.Rewards.Load({.StartTime = DateTime::UtcNow().Ticks()});
    owner.Cash.AddGameMoneyByZone(20);
    EXPECT_TRUE(items.CreateItemByHuntAndCollect("Ore", {}, true, 9));
    EXPECT_EQ(settled(owner), "Ore:9 Sword@0 20$");

    // Three potions take six of the nine ores and 15 of the 20 coins.
    items.CraftItemByWeb(101, 3);
    EXPECT_EQ(settled(owner), "Ore:3 Potion:3 Sword@0 5$");

    // At the sale the service hasn't been told yet of the used potion and the new ore.
    owner.Player.HP(10);
    EXPECT_EQ(items.UseItem(items.FindItemsByClassName("Potion").at(0)->Handle()), GameCommon::ItemUseResponse::SUCCESS);
    EXPECT_TRUE(items.CreateItemByHuntAndCollect("Ore"));
    PKS_CZ_ITEM_SELL sale;
    sale.itemHandle = sword->Handle();
    sale.count = 1;
    items.ItemSellByWeb(sale);
    // One ore came and one potion went: 3 + 1 and 3 - 1. The sword brings ten coins on top of
    // five, although it was worn.
    EXPECT_EQ(settled(owner), "Ore:4 Potion:2 15$");
    stored = owner.Service.With("me", [](LocalServices::Account& account) { return Json::Encode(account); });
  }
  Tests::Owner owner;
  // The account is decoded twice, once for the service and once for the player, so that both sides
  // start equal and the final comparison can hold.
  owner.Service.With("me", [&](LocalServices::Account& account) { Json::Decode(stored, account); });
  LocalServices::Account account;
  Json::Decode(stored, account);
  Extensions::FieldObjectLoader::LoadPc(owner.Player, account.Family, account.Player());
  EXPECT_EQ(settled(owner), "Ore:4 Potion:2 15$");
}

}  // namespace
