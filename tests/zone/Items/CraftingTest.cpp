#include <gtest/gtest.h>

#include "services/LocalServices/Rules.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Items/FocCraftInventory.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct Crafting : testing::Test {
  Tests::Owner owner;
  FocCraftInventory& recipes = *owner.Player.GetComp<FocCraftInventory>();
  ItemPtr ore = owner.Give("Ore", 5);

  // Two ores and five coins make a potion.
  Crafting() {
    owner.Cash.AddGameMoneyByZone(20);
    owner.Service.On<Web::CharItemCraft>([this](LocalServices::Account& account, const Web::CharItemCraft& request) {
      Web::CharItemCraft::Response answer;
      answer.Result = Web::CharItemCraft::Response::ResultCode::FailedNotEnoughMaterial;
      const auto stackOf = [&](int32_t classId) { return LocalServices::Find(account.Player().Items, classId, &DbItemObject::ClassId); };
      const uint64_t material = stackOf(40) ? stackOf(40)->Guid : 0;
      if (!LocalServices::TakeItem(account, material, 2 * request.CraftCount)) return answer;
      LocalServices::Pay(account, 5 * request.CraftCount);
      answer.Result = Web::CharItemCraft::Response::ResultCode::Success;
      const auto* left = LocalServices::FindItem(account, material);
      answer.ResultMatCounts = {{material, left ? left->StackCount() : 0}};
      if (auto* potions = stackOf(50)) {
        potions->StackCount(potions->StackCount() + request.CraftCount);
        answer.UpdatedResultItems = {{potions->Guid, potions->StackCount()}};
      } else {
        DbItemObject potion;
        potion.Guid = owner.Service.NextGuid();
        potion.ClassId = 50;
        potion.Idspace = "Item";
        potion.StackCount(request.CraftCount);
        answer.CreatedResultItems = {account.Player().Items.Add(potion)};
      }
      answer.GameMoney = account.Family.CurrentGameMoney;
      return answer;
    });
  }

  // The codes, each with how many were crafted.
  std::string Answers() {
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
  owner.Items.CreateItemByHuntAndCollect("Ore");  // the service hasn't heard of it yet
  owner.Items.CraftItemByWeb(101, 1);
  owner.Items.CraftItemByWeb(101, 1);
  EXPECT_EQ(Answers(), "DUPLICATED_REQUEST:0 SUCCESS:1 ");
  EXPECT_EQ(owner.Held(), "Ore:4 Potion 15$");

  // Two more join the stack, and only they count.
  owner.Items.CraftItemByWeb(101, 2);
  EXPECT_EQ(Answers(), "SUCCESS:2 ");
  EXPECT_EQ(owner.Held(), "Potion:3 5$");
}

TEST_F(Crafting, WantsMoneyAndMaterials) {
  owner.Items.CraftItemByWeb(9, 1);
  owner.Items.CraftItemByWeb(101, 3);
  owner.Items.CraftItemByWeb(101, 5);
  owner.Items.CraftItemByWeb(101, 1'000'000'000);  // the price is beyond 32 bits
  EXPECT_EQ(Answers(), "FAILED_UNKNOWN:0 FAILED_NOTENOUGH_MATERIAL:0 FAILED_NOTENOUGH_GOLD:0 FAILED_NOTENOUGH_GOLD:0 ");
  EXPECT_FALSE(ore->IsAwaitWebResponse());

  owner.Data.Add(R"(<idspace id="Craft"><category name="Trying">
    <class ClassId="111" ClassName="Twice" Material1="Ore" Material1Count="2" Material2="Ore" Material2Count="4"/>
    <class ClassId="112" ClassName="Quest" ReqQuest="{Nothing}"/>
  </category></idspace>)");
  owner.Items.CraftItemByWeb(111, 1);
  owner.Items.CraftItemByWeb(112, 1);
  EXPECT_EQ(Answers(), "FAILED_NOTENOUGH_MATERIAL:0 FAILED_NO_REQQUEST:0 ");
}

TEST_F(Crafting, RecipesAreLearntOnceAndTellOfTheirFirstReward) {
  LogLines log;
  recipes.AddRecipe(Seq<Str>{"Brewing", "Nothing"});
  recipes.AddRecipe(Seq<int32_t>{1, 9});
  EXPECT_EQ(log.Take(), "E Craft: [] - AddRecipe error - not found classId in CraftCategoryTable : 9\n");
  const auto added = owner.Client.Take<PKS_ZC_IESOBJECT_ADD_LIST>();
  ASSERT_EQ(added.size(), 1u);
  ASSERT_EQ(added[0].objects[0].properties.size(), 1u);

  recipes.UpdateRecipe(101, false);
  recipes.UpdateRecipe(101, false);
  owner.Settle();
  const auto updates = owner.Client.Take<PKS_ZC_IESOBJECT_UPDATE_LIST>();
  ASSERT_EQ(updates.size(), 1u);
  EXPECT_EQ(updates[0].objects[0].properties[0].value, 0);

  recipes.ClearRecipe();
  EXPECT_TRUE(recipes.GetRecord().empty());
  recipes.LoadRecipe({{1, {"Potion"}}});
  EXPECT_TRUE(recipes.GetRecord()[0]->properties.empty());
}

}  // namespace
