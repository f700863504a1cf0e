// Boxes of which the player chooses: how choices replace each other, and what he is told of them.
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "frontend/items/ItemBox.h"
#include "tests/support/Screens.h"

namespace {

struct ItemBoxTest : Tests::Screens {
  const Ref<ViewModel::ItemBoxViewModel> box = box.New();

  ItemBoxTest() {
    for (const char* table :
         {R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="Ore" Description1="Heavy"/>
               <class ClassId="2" ClassName="One" Name="One" BoxKind="Choice" ItemBoxGroupChoice="any" ItemBoxGroupChoiceCount="1"/>
               <class ClassId="3" ClassName="Three" Name="Three" BoxKind="Choice" ItemBoxGroupChoice="any" ItemBoxGroupChoiceCount="3"/>
               <class ClassId="4" ClassName="None" Name="None" BoxKind="Choice" ItemBoxGroupChoice="any"/>
               <class ClassId="5" ClassName="Bag" Name="Bag" ItemBoxGroupChoice="any"/></idspace>)",
          R"(<idspace id="ItemBoxGroupChoice"><category name="any">
               <class ClassId="1" ClassName="a" Index="7" RewardType="Item" RewardClassName="Ore" RewardCount="5"/>
               <class ClassId="2" ClassName="b" Index="8" RewardType="GameMoney" RewardCount="5000"/>
               <class ClassId="3" ClassName="c" Index="9" RewardType="Fellow" RewardClassName="Ann"/>
               <class ClassId="4" ClassName="d" Index="10" RewardType="Item" RewardClassName="Gone"/></category></idspace>)",
          R"(<idspace id="Fellow"><class ClassId="1" ClassName="Ann" Name="Ann" Description="Kind" StatusCategoryName="good"/></idspace>)",
          R"(<idspace id="FellowStatus"><category name="good"><class ClassId="2" ClassName="b" CharLevel="2" Dodge="9"/>
               <class ClassId="1" ClassName="a" CharLevel="1" Dodge="4"/></category></idspace>)",
          R"(<idspace id="Stat"><category name="Sub"><class ClassId="1" ClassName="Accuracy" Name="Aim"/>
               <class ClassId="2" ClassName="Dodge" Name="Dodging"/></category></idspace>)",
          R"(<idspace id="TextDictionary"><class ClassId="1523" Text="Left"/><class ClassId="2541" Text="Enough"/></idspace>)"})
      tables.Add(table);
  }
  void Open(int32_t classId) { box->Init(ClientLib::ItemFactory::CreateInstance(classId, classId)); }
  // Which are chosen, and what is said of the last one.
  std::string Click(size_t slot) {
    const Ref<ViewModel::IconViewModel> icon = box->BoxList()[slot].IconItem;
    icon->Click(!icon->Click());
    return State();
  }
  std::string State() const {
    std::string state;
    for (size_t i = 0; i < box->BoxList().size(); ++i)
      if (box->BoxList()[i].IconItem->IsMarked()) state += Format("{0} ", i);
    return Format("{0}{1} {2}", state, box->ChoiceState(), box->Description());
  }
};

TEST_F(ItemBoxTest, ANewChoiceTakesThePlaceOfTheLast) {
  Open(2);
  EXPECT_EQ(State(), "0 Enough Ore\nHeavy");
  EXPECT_EQ(Click(1), "1 Enough ") << "money needs no words";
  EXPECT_EQ(Click(2), "2 Enough Ann\nKind\nDodging 4\n");
  EXPECT_EQ(Click(2), "2 Enough Ann\nKind\nDodging 4\n") << "a touch on the only one means it";

  Open(3);
  EXPECT_EQ(Click(0), "Left [3] ") << "of several each can be left out";
  Click(0);
  Click(1);
  Click(2);
  EXPECT_EQ(Click(3), "0 1 3 Enough ");
  EXPECT_EQ(box->BoxList()[0].IconItem->StackCount(), 5);

  Open(5);
  EXPECT_EQ(box->ItemBoxName(), "Three") << "it isn't such a box";
  Open(4);
  EXPECT_EQ(Click(1), "Enough ") << "nothing may be chosen";
}

TEST_F(ItemBoxTest, TellsWhatEquipmentIsGoodFor) {
  for (const char* table : {R"(<idspace id="Job"><class ClassId="1" ClassName="Guard" EquipWeaponCategory="{Sword}"/></idspace>)",
                            R"(<idspace id="Item">
             <class ClassId="11" ClassName="Sword" Name="Sword" Group="Weapon" SubCategory="Sword" EquipSlot="[0]" BaseAttackPower="65"/>
             <class ClassId="12" ClassName="Bow" Name="Bow" Group="Weapon" SubCategory="Bow" EquipSlot="[0]" BaseAttackPower="72"/>
             <class ClassId="13" ClassName="Shirt" Name="Shirt" Group="Shirts" EquipSlot="[2]" BaseDefense="46" BaseMaxHP="30"/>
             <class ClassId="15" ClassName="Coat" Group="Shirts" EquipSlot="[2]" OverAllPoint="46"/>
             <class ClassId="14" ClassName="Trunk" BoxKind="Choice" ItemBoxGroupChoice="arms" ItemBoxGroupChoiceCount="1"/></idspace>)",
                            R"(<idspace id="ItemBoxGroupChoice"><category name="arms">
             <class ClassId="11" ClassName="aa" RewardType="Item" RewardClassName="Sword"/>
             <class ClassId="12" ClassName="bb" RewardType="Item" RewardClassName="Bow"/>
             <class ClassId="13" ClassName="cc" RewardType="Item" RewardClassName="Shirt"/></category></idspace>)",
                            R"(<idspace id="Stat"><class ClassId="11" ClassName="AttackPower" Name="Attack"/>
             <class ClassId="12" ClassName="Defense" Name="Defence"/><class ClassId="13" ClassName="MaxHP" Name="Life"/></idspace>)",
                            R"(<idspace id="TextDictionary"><class ClassId="2183" Text="Not yours"/></idspace>)",
                            R"(<idspace id="LabelColorTable"><class ClassId="1" ClassName="LightRed" Name="[red]"/></idspace>)",
                            R"(<idspace id="PC"><class ClassId="1" ClassName="PC"/></idspace>)"})
    tables.Add(table);
  client.Character->AddJob(ClientLib::JobFactory::CreateInstance(1, 1));
  client.Player = Ref<ClientLib::FieldObject>::New(IES::IESTableManager::GetClass("PC", 1), 1, client);
  client.Player->JobClass = IES::IESTableManager::GetClass("Job", 1);
  Open(14);
  EXPECT_EQ(State(), "0 Enough Sword\nAttack 65");
  EXPECT_EQ(Click(1), "1 Enough Bow\nAttack 72  [red]Not yours[-]");
  EXPECT_EQ(Click(2), "2 Enough Shirt\nDefence 46, Life 30");
  std::string better;
  for (const auto& slot : box->BoxList()) better += Format("{0} ", slot.IconItem->OverAllPoint());
  EXPECT_EQ(better, "65 0 46 ") << "he wears nothing, and no bows";
  client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(11, 11));
  Open(14);
  EXPECT_EQ(State(), "2 Enough Shirt\nDefence 46, Life 30") << "he has the sword already";
  client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(15, 15));
  Open(14);
  EXPECT_EQ(State(), "Left [1] ") << "and in his bag something as good as the shirt";
  EXPECT_EQ(box->BoxList()[2].IconItem->OverAllPoint(), 0);
  client.Player = nullptr;
  client.Character->Forget(ClientLib::Ended::Stay);
}

}  // namespace
