// What is given away for an item's next level, without the screen. That is in UpgradeWalkTest.
#include "client/Account/ItemInventory.h"
#include "frontend/items/LevelUp.h"
#include "tests/support/Screens.h"

namespace {

struct LevelUpTest : Tests::Screens {
  Ref<ViewModel::InventoryViewModel> bag;

  LevelUpTest() {
    for (
        const char* table :
        {R"(<idspace id="Item">
               <class ClassId="1" ClassName="Sword" Group="Weapon" ItemType="Equip" Grade="1" BaseMaxLevel="3" BaseAttackPower="10"
                      AttackPower="10" AttackPowerFix="1" LevelUpProp="{AttackPower}"/>
               <category name="Material_LevelUp"><class ClassId="2" ClassName="Stone" Group="Material" Grade="1" MaxStackPerSlot="99"/></category>
               <class ClassId="3" ClassName="Heirloom" Group="Weapon" ItemType="Equip" Grade="4" BaseMaxLevel="3"/></idspace>)",
         R"(<idspace id="ItemLevelUpReward"><category name="Material"><class ClassId="1" ClassName="a" Condition="1" GameMoney_Grade1="3" Exp_Grade1="10"/></category>
               <category name="Weapon"><class ClassId="2" ClassName="b" Condition="1" GameMoney_Grade1="7" Exp_Grade1="25"/></category></idspace>)",
         R"(<idspace id="ItemEXPTable"><category name="Weapon"><class ClassId="1" ClassName="a" Condition="1" Grade1="100"/>
               <class ClassId="2" ClassName="b" Condition="2" Grade1="300"/><class ClassId="3" ClassName="c" Condition="3" Grade1="600"/></category></idspace>)",
         R"(<idspace id="ItemLevelUpValue"><category name="LevelUpValue"><class ClassId="2" ClassName="2" AttackPower_N="4"/>
               <class ClassId="3" ClassName="3" AttackPower_N="9"/></category></idspace>)",
         R"(<idspace id="Grade"><class ClassId="1" ClassName="Grade1" Name="N"/></idspace>)",
         R"(<idspace id="ItemOption"><class ClassId="5" ClassName="Option_AttackPower"/></idspace>)",
         R"(<idspace id="Dictionary"><category name="StatList"><class ClassId="1" ClassName="AttackPower" Description="Attack"/></category></idspace>)",
         R"(<idspace id="TextDictionary"><class ClassId="995" Text="Nothing left"/><class ClassId="1660" Text="Too many"/>
               <class ClassId="1661" Text="Enough"/><class ClassId="1665" Text="Yes"/><class ClassId="1737" Text="Precious?"/></idspace>)"})
      tables.Add(table);
    Hold(1, 1);
    Hold(2, 2)->Set("StackCount", 12);
    Hold(3, 3);
    bag = bag.New();
    bag->RefreshLeftElement(ViewModel::InventoryElement::LevelUp);
    Click(1);
  }
  ~LevelUpTest() override { client.ItemInventory->Clear(); }

  Ref<ClientLib::ItemInstance> Hold(int32_t classId, int32_t handle) {
    const auto item = ClientLib::ItemFactory::CreateInstance(classId, handle);
    item->Set("Level", 1);
    client.ItemInventory->Add(item);
    return item;
  }
  ViewModel::IconViewModel& Icon(int32_t handle) {
    bag->Update();
    for (const auto& icon : bag->ItemInfos())
      if (icon->ItemInstanceHandle() == handle) return *icon;
    throw Error("It isn't listed.");
  }
  void Click(int32_t handle) {
    auto& icon = Icon(handle);
    icon.Click(!icon.Click());
  }
  ViewModel::LevelUpViewModel& LevelUp() { return *bag->LevelUpVm; }
  // The level, how far the next one is, the price; each material, and what is left of it in the list.
  std::string Look() {
    std::string look = Format("{0} {1:0.00} {2}$", LevelUp().ItemNextLevel, LevelUp().ExpProgressBarValue, LevelUp().RequiredMoney).c_str();
    for (const auto& material : LevelUp().AddedMasterials())
      look +=
          Format(" {0}:{1}/{2}", material->IconIES->ClassName(), material->StackCount(), Icon(material->ItemInstanceHandle()).StackCount());
    return look;
  }
};

TEST_F(LevelUpTest, StacksAreGivenPieceByPiece) {
  for (int i = 0; i < 3; ++i) Click(2);
  EXPECT_EQ(Look(), "1 0.30 9$ Stone:3/9");
  bag->RefreshInventory();
  EXPECT_TRUE(Icon(2).IsMarked());
  EXPECT_EQ(Look(), "1 0.30 9$ Stone:3/9") << "after the list was made anew";

  const Ref<ViewModel::IconViewModel> stones = LevelUp().AddedMasterials()[0];
  stones->Click(true);
  EXPECT_EQ(Look(), "1 0.20 6$ Stone:2/10");
  client.ItemInventory->FindByHandle(2)->Set("StackCount", 1);
  LevelUp().Refresh();
  EXPECT_EQ(LevelUp().AddedMasterials()[0]->StackCount(), 1) << "there are no more";
  stones->Click(true);
  EXPECT_EQ(Look(), "1 0.00 0$");
  EXPECT_FALSE(Icon(2).IsMarked());
  Click(2);
  Click(2);
  EXPECT_EQ(popups.Take(), "Nothing left\n");
}

TEST_F(LevelUpTest, ThePreviewKnowsTheHighestLevel) {
  const auto sword = client.ItemInventory->FindByHandle(1);
  sword->Set("ItemExp", 190);
  sword->Set("OptionCount", 1);
  sword->Set("OptionSlot0", 5);
  sword->Set("OptionSlotValue0", 10);
  LevelUp().Refresh();
  EXPECT_EQ(Look(), "2 0.45 0$");
  ASSERT_EQ(LevelUp().Stats.size(), 1);
  EXPECT_EQ(LevelUp().Stats[0].After, 16) << "14 and 10 percent, rounded up";
  sword->Set("ItemExp", 290);
  Click(2);
  EXPECT_EQ(Look(), "3 1.00 3$ Stone:1/11");
  EXPECT_TRUE(LevelUp().IsMaxLevel);
  Click(2);
  EXPECT_EQ(popups.Take(), "Enough\n");
}

TEST_F(LevelUpTest, WhatIsPreciousIsAskedFor) {
  Click(3);
  EXPECT_EQ(popups.Take(), "Precious? [Cancel] [Yes]\n");
  EXPECT_EQ(Look(), "1 0.00 0$");
  bag->RefreshInventory();  // the icon that was clicked is gone
  bag->Update();
  popups.Press("Yes");
  EXPECT_EQ(Look(), "1 0.00 0$ Heirloom:1/1");
  EXPECT_TRUE(Icon(3).IsMarked());
  Click(3);
  LevelUp().IsShowWarring(false);
  Click(3);
  EXPECT_EQ(popups.Take(), "");
  EXPECT_EQ(Look(), "1 0.00 0$ Heirloom:1/1");
}

TEST_F(LevelUpTest, FortyMaterialsAtMost) {
  for (int32_t handle = 10; handle < 51; ++handle) Hold(1, handle)->Set("Grade", 9);
  LevelUp().IsShowWarring(false);
  bag->RefreshInventory();
  for (int32_t handle = 10; handle < 51; ++handle) Click(handle);
  EXPECT_EQ(LevelUp().AddedMasterials().size(), 40);
  EXPECT_EQ(popups.Take(), "Too many\n");
}

}  // namespace
