// What the bag's list shows and keeps, without its screen.
#include "client/Account/Character.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/InventorySort.h"
#include "frontend/items/ItemInfo.h"
#include "tests/support/Screens.h"

namespace {

using ViewModel::InvenTabCategory, ViewModel::InventoryElement;

// Fills the bag's view model from small tables and five items, and reads its list back as text.
// The tests change the client's inventory, tell the view model of it through calls such as
// AddItem, UpdateHandle or RefreshInventory, and compare what List() returns. List() runs Update
// first, so that waiting changes are in the text. The destructor empties the inventory, the
// character and the family's items, which the tests filled.
struct InventoryTest : Tests::Screens {
  Ref<ViewModel::InventoryViewModel> bag;

  InventoryTest() {
    for (const char* table :
         {R"(<idspace id="Item">
               <class ClassId="1" ClassName="Sword" Group="Weapon" ItemType="Equip" EquipSlot="[0,1]" InventorySortIndex="Equip" Level="1"/>
               <class ClassId="2" ClassName="Axe" Group="Weapon" ItemType="Equip" EquipSlot="[0,1]" InventorySortIndex="Equip" Level="30"/>
               <class ClassId="3" ClassName="Ore" Group="Material" InventorySortIndex="ETC" MaxStackPerSlot="99"/>
               <class ClassId="4" ClassName="Odd" Group="Material" InventorySortIndex="Nowhere"/>
               <class ClassId="5" ClassName="Dress" Group="Costume" InventorySortIndex="Costume"/></idspace>)",
          R"(<idspace id="FamilyItem"><class ClassId="3" ClassName="Ration"/><class ClassId="7" ClassName="Letter"/></idspace>)",
          R"(<idspace id="InventorySortFilter"><class ClassId="1" ClassName="Level"/><class ClassId="2" ClassName="ClassId"/></idspace>)"})
      tables.Add(table);
    // Class and handle are the same number here, so a test can name an item by either. The order
    // differs from the sorted one, so a list that was merely copied would fail.
    for (const int32_t id : {3, 2, 5, 1, 4}) client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(id, id));
    bag = bag.New();
    bag->SortVm->CreateInventorySortFilter();
    bag->RefreshLeftElement(InventoryElement::CharacterEquipInfo);
  }
  ~InventoryTest() override {
    client.ItemInventory->Clear();
    client.Character->Forget(ClientLib::Ended::Stay);
    client.FamilyData->FamilyItems->Clear();
  }
  std::string List() {
    bag->Update();
    std::string list;
    // A chosen icon gets a star and a stack above one its count, so five chosen Ore would read
    // "*Ore:5 ".
    for (const auto& icon : bag->ItemInfos())
      list += Format("{0}{1}{2} ", icon->IsMarked() ? "*" : "", icon->IconIES->ClassName(),
                     icon->StackCount() > 1 ? Str(Format(":{0}", icon->StackCount())) : Str(""));
    return list;
  }
  // Throws instead of returning null, so a test that asks for an unlisted item ends there.
  ViewModel::IconViewModel& Icon(int32_t handle) {
    for (const auto& icon : bag->ItemInfos())
      if (icon->ItemInstanceHandle() == handle) return *icon;
    throw Error("It isn't listed.");
  }
};

TEST_F(InventoryTest, WhatIsWornComesFirstThenTheGreatest) {
  // The Axe has level 30 and the Sword level 1. Odd names an unknown sort index and still comes
  // last, while the Dress waits for its own tab.
  EXPECT_EQ(List(), "Axe Sword Ore Odd ");
  client.Character->Equip(0, 1);
  bag->RefreshInventory();
  EXPECT_EQ(List(), "Sword Axe Ore Odd ");
  bag->SortVm->InventorySortFilter()[1]->ClickAction(*bag->SortVm->InventorySortFilter()[1]);
  // The Axe is put on after the click on the filter and no refresh follows, so the sorting has to
  // see what is worn by the time List() updates.
  client.Character->Equip(0, 2);
  EXPECT_EQ(List(), "Axe Sword Ore Odd ");

  for (const auto& [tab, items] :
       {std::pair(InvenTabCategory::Equip, "Axe Sword "), {InvenTabCategory::ETC, "Ore "}, {InvenTabCategory::Costume, "Dress "}}) {
    bag->CurInvenTabCategory(tab);
    EXPECT_EQ(List(), items);
  }
}

TEST_F(InventoryTest, ItemsComeAndGoInPlace) {
  List();
  // Holding the Ref keeps the icon alive. Otherwise a new icon could get the same address and the
  // comparison below would prove nothing.
  const Ref<ViewModel::IconViewModel> sword = &Icon(1);
  client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(2, 9));
  // Handle 9 is a second Axe. It is put at the end, behind Odd, until RefreshInventory sorts the
  // list again.
  bag->AddItem(9);
  client.ItemInventory->FindByHandle(3)->Set("StackCount", 5);
  bag->UpdateHandle(3);
  EXPECT_EQ(List(), "Axe Sword Ore:5 Odd Axe ");
  EXPECT_EQ(sword.get(), &Icon(1)) << "what stays the same isn't drawn again";

  // The icon was chosen before the list was made anew; its information closes as the item goes.
  Icon(1).Click(true);
  EXPECT_TRUE(bag->CharacterEquipVM->OpenItemInfo());
  bag->RefreshInventory();
  EXPECT_EQ(List(), "Axe Axe *Sword Ore:5 Odd ");
  bag->RemoveItem(2);
  EXPECT_TRUE(bag->CharacterEquipVM->OpenItemInfo());
  bag->RemoveItem(1);
  EXPECT_FALSE(bag->CharacterEquipVM->OpenItemInfo());
  EXPECT_FALSE(bag->SelectedItem);
  EXPECT_EQ(List(), "Axe Ore:5 Odd ");
}

// Their numbers are those of rows, which items may have as handles.
TEST_F(InventoryTest, TheFamilysItemsAreCounted) {
  // Row 3 with a count of two. In the Item table row 3 is Ore, so the name Ration shows that
  // FamilyItem was read.
  client.FamilyData->FamilyItems->Load({{3, 2}});
  bag->CurInvenTabCategory(InvenTabCategory::Family);
  EXPECT_EQ(List(), "Ration:2 ");
  for (int32_t i = 0; i < 2; ++i) bag->ItemInfos()[0]->Click(i == 0);
  EXPECT_EQ(List(), "Ration:2 ") << "whatever is touched";
  // 3 is also the handle of the Ore in the bag, which is what a removal by handle speaks of.
  bag->RemoveItem(3);
  const Dict<int32_t, int32_t> counts{{3, 4}, {7, 2}};
  bag->RefreshFamilyItem(counts);
  EXPECT_EQ(List(), "Ration:4 Letter:2 ");
  EXPECT_EQ(counts.size(), 2) << "others hear of it too";
  // A count of zero takes the entry out. When it returns below it is a new entry, and so stands
  // behind the Letter.
  bag->RefreshFamilyItem({{3, 0}});
  EXPECT_EQ(List(), "Letter:2 ");
  bag->RefreshFamilyItem({{3, 6}});
  EXPECT_EQ(List(), "Letter:2 Ration:6 ");
}

}  // namespace
