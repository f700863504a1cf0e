// What can be done with an item from its information, and what the player is asked before.
#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "frontend/items/BindOn.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/ItemInfo.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"
#include "wire/Packet/Message/Item.h"

namespace {

using ViewModel::ItemSellPopupViewModel;

struct EquipmentTest : Tests::Screens {
  const Ref<ViewModel::InventoryViewModel> bag;
  ViewModel::CharacterEquipViewModel* equipment = nullptr;

  EquipmentTest() : bag(bag.New()) {
    std::string texts = R"(<idspace id="TextDictionary">)";
    for (const int32_t id : {199, 433, 434, 1215, 1217, 1246, 1248, 1369, 1370, 1386, 1455, 1456, 1738, 1739, 1740, 1776})
      texts += Format(R"(<class ClassId="{0}" Text="{0}"/>)", id);
    tables.Add(texts + R"(<class ClassId="1471" Text="1471 {0}"/></idspace>)");
    for (const char* table : {R"(<idspace id="Item">
               <class ClassId="1" ClassName="Sword" Name="Sword" EquipSlot="[0,1]" BindType="family" BindWay="equip" SellPrice="2000000000"/>
               <class ClassId="2" ClassName="Ore" Name="Ore" MaxStackPerSlot="99" SellPrice="10" RecycleItem="Dust:4"/>
               <class ClassId="3" ClassName="Dust" Name="Dust"/>
               <class ClassId="4" ClassName="Crown" Name="Crown" Grade="4" RecycleItem="Gone"/>
               <class ClassId="5" ClassName="Ring" Name="Ring" EquipSlot="[6,7]"/>
               <class ClassId="6" ClassName="Solvent" Name="Solvent" Group="BindUnlock"/></idspace>)",
                              R"(<idspace id="BindOn"><class ClassId="1" ClassName="BindOnFamily" ItemName="Solvent"/></idspace>)"})
      tables.Add(table);
    for (const int32_t id : {1, 2, 4, 5, 6}) client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(id, id));
    client.ItemInventory->FindByHandle(2)->Set("StackCount", 20);
    equipment = bag->CharacterEquipVM.get();
  }
  ~EquipmentTest() override {
    UIGlobal::CloseAllUI();
    client.ItemInventory->Clear();
    client.Character->Forget(ClientLib::Ended::Stay);
  }
  auto& Choose(int32_t handle) {
    equipment->OpenItemInfo(true);
    equipment->ItemInfoVM->SetItemInfo(client.ItemInventory->FindByHandle(handle));
    return equipment->ItemInfoVM->Actions;
  }
};

TEST_F(EquipmentTest, AsksBeforeSomethingIsBoundOrACardIsWornTwice) {
  const auto sword = client.ItemInventory->FindByHandle(1), ring = client.ItemInventory->FindByHandle(5);
  Choose(1).Equip();
  EXPECT_EQ(popups.Take(), "1471 1386\n1215 [Cancel] [1217]\n");
  sword->Set("BindLock", 1);
  Choose(1).Equip();
  EXPECT_EQ(popups.Take(), "1471 [FF0000]1776[-]\n1215 [Cancel] [1217]\n");
  sword->Set("BindOnFamily", 1);
  Choose(1).Equip();
  EXPECT_EQ(popups.Take(), "");
  EXPECT_FALSE(equipment->OpenItemInfo()) << "the request is out";

  for (const auto& item : {sword, ring}) item->Cards = {{.ClassId = 20}};
  client.Character->Equip(6, 5);
  Choose(1).Equip();
  EXPECT_EQ(popups.Take(), "1246 [Cancel] [1217]\n");
  EXPECT_TRUE(equipment->OpenItemInfo());
  client.ItemInventory->Remove(sword);
  popups.Press("1217");
  Choose(1).Equip();  // nothing: it is gone
  EXPECT_EQ(popups.Take(), "");
}

TEST_F(EquipmentTest, SellsSoManyAndAsksForWhatIsPrecious) {
  Choose(2).Sell();
  const auto& sale = equipment->ItemSellPopupVm;
  sale->SetCount(50);
  EXPECT_EQ(sale->TotalPrice(), 200);
  sale->SetCount(-3);
  EXPECT_EQ(sale->TotalPrice(), 10);
  Choose(2).Disassemble();
  sale->SetCount(3);
  EXPECT_EQ(sale->RecycleItemTotalCount(), 12);
  client.ItemInventory->FindByHandle(2)->Set("StackCount", 2);
  sale->Update();
  EXPECT_EQ(sale->RecycleItemTotalCount(), 8);
  sale->RecycleAction();
  EXPECT_EQ(popups.Take(), "");
  EXPECT_EQ(equipment->OpenItemSellPopup(), ItemSellPopupViewModel::Purpose::None);

  Choose(4).Disassemble();
  EXPECT_FALSE(sale->RecycleItemIes) << "not what the item before became";
  sale->RecycleAction();
  EXPECT_EQ(popups.Take(), "1738\n1739 [Cancel] [1740]\n");
}

TEST_F(EquipmentTest, BackClosesOneAfterTheOther) {
  Choose(2).Sell();
  equipment->OpenCharacterInfo(true);
  EXPECT_FALSE(equipment->OpenItemInfo()) << "they lie in one place";
  for (const bool isSomethingOpen : {true, true, false}) EXPECT_EQ(equipment->CloseTop(), isSomethingOpen);
}

TEST_F(EquipmentTest, ABindingIsLifted) {
  const auto sword = client.ItemInventory->FindByHandle(1);
  sword->Set("BindOnFamily", 1);
  ShowBindUnlock(6);
  const Tests::Seen screen(UIGlobal::FindElement("BindOn")->Object());
  EXPECT_EQ(screen.Look(), "() x1 [BindUnlock] [Close]");
  screen.Click("Select");
  EXPECT_EQ(screen.Look(), "() Sword\n1369 1455 x1 [BindUnlock] [Close]");
  // The zone has done it: nothing is left to unlock.
  sword->Set("BindOnFamily", 0);
  InventoryChangedEventHandler({InventoryChangedEventArgs::E_EVT::UPDATED, 1});
  EXPECT_FALSE(UIGlobal::FindElement("BindOn")->Object().Active());
}

}  // namespace
