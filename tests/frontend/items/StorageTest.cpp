// What goes into the family's storage and out of it, and what its house shows of it.
#include "client/Account/Character.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Account/ItemInventory.h"
#include "frontend/items/Storage.h"
#include "frontend/items/StorageDisplay.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "rules/PureFormula/ItemStats.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Screens.h"

namespace {

using ViewModel::FamilyStorageViewModel, ViewModel::StorageDisplayItemViewModel;

struct StorageTest : Tests::Screens {
  ClientLib::Family::FamilyStorage& storage = *client.FamilyData->Storage;

  StorageTest() {
    for (
        const char* table :
        {R"(<idspace id="Item">
               <class ClassId="1" ClassName="Sword" Name="Sword" Group="Weapon" SubCategory="Any" EquipSlot="[0]" BaseAddDamage="0" BaseMaxHP="20" BaseMaxMP="5"/>
               <class ClassId="2" ClassName="Axe" Name="Axe" Group="Weapon" SubCategory="Any" EquipSlot="[0]" BaseAddDamage="3" BaseMaxHP="30"/>
               <class ClassId="3" ClassName="Shirt" Name="Shirt" Group="Shirts" SubCategory="Any" EquipSlot="[2]" BaseMaxHP="7"/>
               <class ClassId="4" ClassName="Ore" Name="Ore" MaxStackPerSlot="99"/></idspace>)",
         R"(<idspace id="Stat"><class ClassId="1" ClassName="MaxHP" Name="Health"/></idspace>)",
         R"(<idspace id="FamilyStorage"><class ClassId="1" ClassName="a" TotalAdd="5"/></idspace>)",
         R"(<idspace id="TextDictionary"><class ClassId="153" Text="Room"/><class ClassId="643" Text="Full"/><class ClassId="1003" Text="{0}: none"/>
               <class ClassId="1707" Text="Not this"/><class ClassId="1728" Text="Gain"/><class ClassId="2158" Text="On a stand"/></idspace>)"})
      tables.Add(table);
    std::string shares = R"(<idspace id="DisplayEquipStatus"><class ClassId="1" ClassName="Any")";
    for (const Str& stat : PureFormula::DisplayItemExtensions::DisplayItemPropNames()) shares += Format(" {0}Fix='1'", stat);
    tables.Add(shares + "/></idspace>");
    for (const int32_t id : {1, 2, 3, 4}) storage.Add(ClientLib::ItemFactory::CreateInstance(id, id));
  }
  ~StorageTest() override {
    storage.Clear();
    storage.LoadStorageDisplaySlots({});
    client.ItemInventory->Clear();
    client.Character->Forget(ClientLib::Ended::Stay);
    client.FamilyData->Set("StorageExtend", 0);
  }
};

TEST_F(StorageTest, SaysWhyAnItemStays) {
  const auto bag = Ref<ViewModel::InventoryViewModel>::New();
  FamilyStorageViewModel& panel = *bag->FamilyStorageVm;
  panel.Init();
  ASSERT_EQ(panel.FamilyItemList().size(), 4);
  EXPECT_EQ(Format("{0} / {1}", panel.Count(), panel.MaxCount()), "4 / 40");

  // The bag has no room without a hero.
  panel.FamilyItemList()[0]->Click(true);
  ASSERT_EQ(panel.TargetIconView(), panel.FamilyItemList()[0]);
  panel.RequestAction(1);
  EXPECT_EQ(popups.Take(), "Full [OK]\n");

  const auto click = [&](int32_t handle) {
    panel.TargetIconView(nullptr);
    const auto icon = ViewModel::IconOf(client.ItemInventory->FindByHandle(handle));
    icon->ClickCommand = FamilyStorageCommandByInventory(*bag);
    icon->Click(true);
    return !!panel.TargetIconView();
  };
  for (const int32_t handle : {11, 12, 13}) client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(1, handle));
  client.Character->Equip(0, 11);
  client.ItemInventory->FindByHandle(12)->Set("BindOnChar", 1);
  EXPECT_FALSE(click(11) || click(12));
  EXPECT_EQ(popups.Take(), "Not this\nNot this\n");
  EXPECT_TRUE(click(13)) << "even then, it may go in";
  storage.Add(client.ItemInventory->FindByHandle(13));
  storage.SetStorageDisplaySlot(0, 13);
  panel.RequestAction(1);
  EXPECT_EQ(popups.Take(), "On a stand\n");

  client.FamilyData->Set("StorageExtend", 1);
  panel.UpdateCount();
  panel.UpdateCount();
  EXPECT_EQ(popups.Take(), "Room [ [09ff32]40[-] [ffffff](45)[-] ] [OK]\n");
}

TEST_F(StorageTest, StandsCompareWhatTheyShow) {
  const auto stands = Ref<StorageDisplayItemViewModel>::New();
  stands->CheckAllStatusTip();
  EXPECT_EQ(stands->AllStatusTip(), "Gain: none");

  storage.SetStorageDisplaySlot(0, 1);
  storage.SetStorageDisplaySlot(1, 3);
  stands->CheckAllStatusTip();
  EXPECT_EQ(stands->AllStatusTip(), "Health +27\nMaxMP +5\n");

  stands->RefreshInventory();
  ASSERT_EQ(stands->ItemInfos().size(), 2);
  stands->UpdateDesc();
  EXPECT_EQ(stands->Desc(), "Health +20\nMaxMP +5\n");
  stands->SelectSlot(1);
  stands->UpdateDesc();
  const Str worse = GetColorTag(LabelColorType::LightRed), better = GetColorTag(LabelColorType::Mint);
  EXPECT_EQ(stands->Desc(), Format("Health +20   >>   {0}+30[-]  (Axe)\nMaxMP +5   >>    {1}0[-]  (Axe)\n"
                                   "{0}AddDamage(New) 0   >>   3[-]  (Axe)\n",
                                   better, worse));

  stands->CurTabCategory(StorageDisplayItemViewModel::TabCategory::Armor);
  stands->RefreshInventory();
  EXPECT_FALSE(stands->TargetItemVm()) << "a weapon has no place there";
  EXPECT_EQ(stands->ItemInfos().size(), 1);
}

// Else it couldn't be taken off.
TEST_F(StorageTest, WhatStandsThereIsChosenFirst) {
  tables.Add(
      R"(<idspace id="Furniture"><category name="Stand"><class ClassId="1" ClassName="Stand" StandType="Weapon"/></category></idspace>)");
  storage.SetStorageDisplaySlot(0, 2);
  WebGameService::Contracts::BarrackFurniture stand;
  stand.Guid = stand.ClassId = 1;
  stand.Location = ClientLib::Family::Furniture::kBarrack;
  client.FamilyData->FurnitureInven->Load(client, {stand});
  kit::StorageDisPlayPopup();
  engine::Scene::RunFrame(0.1f);
  EXPECT_NE(Find("StorageDisplayItem").Look().find("[UnEquip]"), std::string::npos) << Find("StorageDisplayItem").Look();
  client.FamilyData->FurnitureInven->Clear();
}

}  // namespace
