// Boxes of which the player chooses: how choices replace each other.
#include "client/Account/ItemInventory.h"
#include "frontend/items/ItemBox.h"
#include "tests/support/Screens.h"

namespace {

// Opens boxes from small tables and clicks through their choices. Open() hands the view model an
// item made from the table, Click() turns one slot over, and State() writes the marked slots, the
// words for the choices left and the description into one line to compare. The boxes differ in how
// many choices they allow: one, three or none, and the Bag isn't a box to choose from. One view
// model is kept through the test, so what an earlier box left in it can be seen.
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
          R"(<idspace id="TextDictionary"><class ClassId="1523" Text="Left"/></idspace>)"})
      tables.Add(table);
  }
  void Open(int32_t classId) { box->Init(ClientLib::ItemFactory::CreateInstance(classId, classId)); }
  // Which are chosen, and what is said of the last one.
  std::string Click(size_t slot) {
    const Ref<ViewModel::IconViewModel> icon = box->BoxList()[slot].IconItem;
    // Click without an argument reads the state, and with one it sets it. So a second click on the
    // same slot takes the choice back.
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
  // The first slot is chosen as the box opens, which leaves 0 of the one choice.
  EXPECT_EQ(State(), "0 Left [0] Ore\nHeavy");
  EXPECT_EQ(Click(1), "1 Left [0] ") << "money needs no words";
  // The figures are those of the status row with the lowest level, 4 and not 9, though it stands
  // second in the table. Accuracy has no value there and gets no line.
  EXPECT_EQ(Click(2), "2 Left [0] Ann\nKind\nDodging 4\n");
  EXPECT_EQ(Click(2), "Left [1] ");

  Open(3);
  Click(1);
  Click(2);
  // Slot 0 is chosen on opening, then 1 and 2, which makes three. The fourth click replaces the
  // latest choice, so 2 goes and 0 and 1 stay. Slot 3 names an item that has no row; it can be
  // chosen but has no description.
  EXPECT_EQ(Click(3), "0 1 3 Left [0] ");
  EXPECT_EQ(box->BoxList()[0].IconItem->StackCount(), 5);

  Open(5);
  // The Bag has no BoxKind, so Init leaves the box opened before in place.
  EXPECT_EQ(box->ItemBoxName(), "Three") << "it isn't such a box";
  Open(4);
  // This box has no ItemBoxGroupChoiceCount, which counts as zero, so the click marks nothing.
  EXPECT_EQ(Click(1), "Left [0] ") << "nothing may be chosen";
}

}  // namespace
