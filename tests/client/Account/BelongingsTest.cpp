/*
 * Checks items, the materials chosen for upgrades, job equipment rules and craft recipes against
 * small tables written into the tests. Factories read those tables, so the tables come first in
 * every test. The material tests share a fixture that puts stacks into a client's inventory and
 * then asks which handles, and how many of each, would pay for a step. The log is compared where
 * an unknown id must be reported.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {
namespace {

using Tests::Tables;

// Keeps a null map apart from an empty one: "absent" means that no choice of materials was made,
// an empty text that nothing has to be paid.
std::string ToText(const Dict<int32_t, int32_t>& map) {
  if (map.IsNull()) return "absent";
  std::string text;
  for (const auto& [handle, count] : map) text += Format("{0}:{1} ", handle, count);
  return text;
}

TEST(ItemInstanceTest, WhatTheRowAndTheZoneSay) {
  LogLines log;
  Tables tables{R"(<idspace id="Item"><class ClassId="1" ClassName="Axe" ItemType="Equip" EquipSlot="[3,5]" MaxStackPerSlot="1"/>
                   <class ClassId="2" ClassName="Ore" MaxStackPerSlot="99"/></idspace>)"};
  const auto axe = ItemFactory::CreateInstance(1, 7), ore = ItemFactory::CreateInstance(2, 8);
  EXPECT_TRUE(axe->CanEquip());
  EXPECT_EQ(std::pair(axe->EquipSlotRange.min, axe->EquipSlotRange.max), std::pair(3, 5));
  EXPECT_FALSE(axe->IsStackable());
  EXPECT_FALSE(ore->CanEquip());
  EXPECT_TRUE(ore->IsStackable());
  // A count that was never set reads as 1 and is not written to the record. Once set, even 0 is
  // kept and written, so unset and 0 stay different.
  EXPECT_EQ(ore->StackCount(), 1);
  EXPECT_TRUE(ore->ToDbItemObject().Props.empty());
  ore->Set("StackCount", 0);
  EXPECT_EQ(ore->StackCount(), 0);
  EXPECT_EQ(ore->ToDbItemObject().Props["StackCount"], 0);

  Packet::Message::PKS_ZC_CARD_SLOT cards;
  cards.Cards.Add({.ClassId = 2});
  axe->ChangedCardSlot(cards);
  EXPECT_TRUE(axe->ExistsCard(2));
  // A card message replaces the whole set, so an empty one clears it.
  axe->ChangedCardSlot({});
  EXPECT_TRUE(axe->Cards.empty());
  EXPECT_EQ(log.Take(), "");
  EXPECT_FALSE(ItemFactory::CreateInstance(9, 9));
  EXPECT_EQ(log.Take(), "E ItemFactory: CreateInstance error - not found item : 9\n");
}

// Item 1 is the axe to be upgraded; items 2 and 3 are the materials A and B that the cost rows
// name. Members are built in the order they are declared: the tables must stand before the client
// and the axe, and items before the axe, because Hold already uses both while the fixture is being
// built.
struct UpgradeMaterialsTest : testing::Test {
  Tables tables{
      R"(<idspace id="Item"><class ClassId="1" ClassName="Axe" Group="Weapon" ItemType="Equip" Grade="1"/>
         <class ClassId="2" ClassName="A"/><class ClassId="3" ClassName="B"/></idspace>)",
      R"(<idspace id="EnchantCost_Material"><category name="Grade1">
         <class ClassId="1" ClassName="e0" FixedOptionCount="0" CostItemSet="A,B" CostItemCount="2"/>
         <class ClassId="2" ClassName="e1" FixedOptionCount="1" CostItemSet="A" CostItemCount="3" FixedCostItemSet="A,B" FixedCostItemCount="3"/>
         </category></idspace>)",
      R"(<idspace id="ItemReinforceCost"><class ClassId="1" ClassName="W_N_R00" CostItemSet="A,A,B" CostItemCount="5"/>
         <class ClassId="2" ClassName="W_N_R01" CostItemSet="A"/></idspace>)",
      R"(<idspace id="TranscendenceCost"><category name="Grade1">
         <class ClassId="1" ClassName="t2" Transcendence="2" CostItemSet="A" CostItemCount="9"/>
         <class ClassId="2" ClassName="t3" Transcendence="3" CostItemSet="B" CostItemCount="0"/></category></idspace>)",
      R"(<idspace id="AbilityLevelUp"><category name="up"><class ClassId="1" ClassName="l1" Level="1"/>
         <class ClassId="2" ClassName="l2" Level="2" CostItemSet="B,A" CostItemCount="5"/></category></idspace>)"};
  Client client;
  ItemInventory& items = *client.ItemInventory;
  const Ref<ItemInstance> axe = Hold(1, 1, 1);
  Dict<int32_t, int32_t> taken, kept;

  Ref<ItemInstance> Hold(int32_t classId, int32_t handle, int32_t count) {
    const auto item = ItemFactory::CreateInstance(classId, handle);
    item->Set("StackCount", count);
    items.Add(item);
    return item;
  }
};

TEST_F(UpgradeMaterialsTest, StacksInTheOrderOfTheCostAndOfArrival) {
  const IESClass& ability =
      *tables.Add(R"(<idspace id="Ability"><class ClassId="1" ClassName="a" LevelUpCategory="up"/></idspace>)")->Get(1);
  Hold(2, 12, 3);
  Hold(2, 13, 4);
  Hold(3, 11, 1);
  EXPECT_TRUE(items.FindAbilityLevelUpMaterials(&ability, 2, taken));
  // The cost is 5 pieces in total from the set "B,A": the single B of stack 11 comes first, then 3
  // from stack 12 and 1 from stack 13.
  EXPECT_EQ(ToText(taken), "11:1 12:3 13:1 ");
  // Level 1 has a row without a cost, which is payable with an empty map. Level 3 has no row at
  // all, which gives false and a null map.
  EXPECT_TRUE(items.FindAbilityLevelUpMaterials(&ability, 1, taken));
  EXPECT_EQ(ToText(taken), "");
  EXPECT_FALSE(items.FindAbilityLevelUpMaterials(&ability, 3, taken));
  EXPECT_EQ(ToText(taken), "absent");
  items.Remove(items.FindByHandle(13));
  EXPECT_FALSE(items.FindAbilityLevelUpMaterials(&ability, 2, taken));
  // Only 1 + 3 = 4 of the 5 pieces are left. The answer is false, but the map still shows what was
  // found, so a filled map alone does not mean that the cost can be paid.
  EXPECT_EQ(ToText(taken), "11:1 12:3 ");
  EXPECT_THROW(items.FindReinforceMaterials({}, taken), ArgumentNullError);
}

TEST_F(UpgradeMaterialsTest, TheNextStepOfTheItemIsPaid) {
  Hold(2, 12, 3);
  Hold(2, 13, 4);
  EXPECT_TRUE(items.FindReinforceMaterials(axe.get(), taken));
  // Row W_N_R00 asks for 5 pieces of "A,A,B". Naming A twice must not count its stacks twice: 3
  // from stack 12 and 2 from stack 13.
  EXPECT_EQ(ToText(taken), "12:3 13:2 ");
  axe->Set("Reinforce", 1);  // costs nothing
  EXPECT_TRUE(items.FindReinforceMaterials(axe.get(), taken));
  EXPECT_EQ(ToText(taken), "");
  // There is no row for this step, unlike the free one before it.
  axe->Set("Reinforce", 2);
  EXPECT_FALSE(items.FindReinforceMaterials(axe.get(), taken));
  EXPECT_EQ(ToText(taken), "absent");

  axe->Set("TranscendenceCount", 3);
  axe->Set("TranscendenceValue", 1);
  EXPECT_FALSE(items.FindTranscendenceMaterials(axe.get(), taken));
  // From value 1 the next row is t2, which asks for 9 of A. The two stacks hold 7, so they are
  // listed but do not suffice.
  EXPECT_EQ(ToText(taken), "12:3 13:4 ");
  for (const int32_t step : {2, 3}) {
    axe->Set("TranscendenceValue", step);
    EXPECT_FALSE(items.FindTranscendenceMaterials(axe.get(), taken)) << "at no cost, but without the material";
  }
  Hold(3, 14, 1);
  EXPECT_TRUE(items.FindTranscendenceMaterials(axe.get(), taken));
  // Row t3 asks for 0 of B, yet a stack of B has to be there and is listed with 0. The value is 3
  // by now, and t3 is still the row that is used.
  EXPECT_EQ(ToText(taken), "14:0 ");
}

TEST_F(UpgradeMaterialsTest, AnEnchantmentPromisesNoItemTwice) {
  Hold(2, 12, 5);
  Hold(3, 13, 1);
  EXPECT_TRUE(items.FindEnchantMaterials(axe.get(), 1, taken, kept));
  // Row e1 takes 3 of A, then wants 3 more from "A,B" to keep the fixed option. Stack 12 has 5 - 3
  // = 2 left for that, and stack 13 adds the third piece.
  EXPECT_EQ(ToText(taken) + "/ " + ToText(kept), "12:3 / 12:2 13:1 ");
  items.Remove(items.FindByHandle(13));
  EXPECT_FALSE(items.FindEnchantMaterials(axe.get(), 1, taken, kept));
  // The 2 pieces left are fewer than the 3 needed, and here the second map becomes null instead of
  // showing a part.
  EXPECT_EQ(ToText(taken) + "/ " + ToText(kept), "12:3 / absent");
  items.Remove(items.FindByHandle(12));
  EXPECT_FALSE(items.FindEnchantMaterials(axe.get(), 1, taken, kept));
  EXPECT_EQ(ToText(taken), "absent");
}

TEST(ItemHelperTest, WeaponsThatAJobFavours) {
  Tables tables{
      R"(<idspace id="Item"><class ClassId="1" ClassName="Dagger1" Group="Weapon" SubCategory="Dagger" EquipSlot="[1]" BaseAttackPower="12"/>
                   <class ClassId="2" ClassName="Dagger2" Group="Weapon" SubCategory="Dagger"/></idspace>)",
      R"(<idspace id="Job"><category name="Archer"><class ClassId="1" ClassName="a"/></category>
                   <category name="Scout"><class ClassId="2" ClassName="s"/></category>
                   <category name="Mage"><class ClassId="3" ClassName="m"/></category></idspace>)"};
  const auto dagger = ItemFactory::CreateInstance(1, 1), unworn = ItemFactory::CreateInstance(2, 2);
  std::string favour;
  // The dagger is valuable to jobs 1 and 2, Archer and Scout, but not to the Mage.
  for (const int32_t id : {1, 2, 3})
    if (Behaviors::ItemHelper::IsValuableEquipments(dagger.get(), JobFactory::CreateInstance(id, 1).get())) favour += Format("{0} ", id);
  EXPECT_EQ(favour, "1 2 ");
  const auto archer = JobFactory::CreateInstance(1, 1);
  // Dagger2 has the same group and subcategory, but its row gives neither a slot nor an attack
  // power.
  EXPECT_FALSE(Behaviors::ItemHelper::IsValuableEquipments(unworn.get(), archer.get()));
  EXPECT_TRUE(Behaviors::ItemHelper::IsAvailableEquip(dagger.get(), archer.get()));
  EXPECT_FALSE(Behaviors::ItemHelper::IsAvailableEquip(dagger.get(), {}));
  EXPECT_EQ(Behaviors::ItemHelper::GetItemOverAllPoint(*dagger->BaseClass), 12);
}

TEST(CraftInventoryTest, EachIndexFollows) {
  LogLines log;
  Tables tables{
      R"(<idspace id="Item"><class ClassId="1" ClassName="Axe" Group="Weapon"/><class ClassId="2" ClassName="Hat" Group="Armor"/></idspace>)",
      R"(<idspace id="CraftResult"><category name="axe"><class ClassId="1" ClassName="a" RewardClassName="Axe"/></category>
                   <category name="hat"><class ClassId="2" ClassName="h" RewardClassName="Hat"/></category></idspace>)",
      R"(<idspace id="Craft"><class ClassId="1" ClassName="r1" CraftResult="axe"/><class ClassId="2" ClassName="r2" CraftResult="axe"/>
                   <class ClassId="3" ClassName="r3" CraftResult="hat"/><class ClassId="4" ClassName="r4"/></idspace>)"};
  CraftInventory crafts;
  int32_t told = 0;
  const auto added = crafts.OnAddedCraftRecipe.Subscribe([&](const auto& args) { told = told * 10 + args.ResultItemClassId; });
  for (const int32_t id : {1, 2, 3, 4, 1}) crafts.Add(RecipeInfoFactory::CreateInstance(id));
  // One digit per event, and each is the class id of the recipe, not of the item it makes: recipe
  // 2 makes item 1, yet adds a 2. Adding recipe 1 again is told once more but leaves the count at
  // 4.
  EXPECT_EQ(told, 12341);
  EXPECT_EQ(crafts.Count(), 4);
  const auto listed = [&](const Seq<Str>& groups) {
    std::string names;
    for (const auto& recipe : crafts.GetCraftListByGroupList(groups)) names += std::string(recipe->ClassName()) + ' ';
    return names;
  };
  // Groups come in the order asked for, a group named twice is listed twice, and an unknown one
  // adds nothing. Recipe r1 stands behind r2 because it was added again last.
  EXPECT_EQ(listed({"Armor", "Weapon", "None", "Armor"}), "r3 r2 r1 r3 ");
  EXPECT_EQ(crafts.GetCraftByResultItemName("Axe")->ClassId(), 1);
  crafts.Remove(1);
  EXPECT_FALSE(crafts.ContainsByClassId(1) || crafts.GetCraftByClassName("r1"));
  // Two recipes make the axe; with r1 gone the name must lead to r2 and not to a removed entry.
  EXPECT_EQ(crafts.GetCraftByResultItemName("Axe")->ClassId(), 2);
  EXPECT_EQ(listed({"Weapon"}), "r2 ");
  EXPECT_EQ(log.Take(), "");
  EXPECT_FALSE(RecipeInfoFactory::CreateInstance(9));
  EXPECT_EQ(log.Take(), "E RecipeInfoFactory: CraftInstance error - not found craft : 9\n");
}

}  // namespace
}  // namespace ClientLib
