// What is put together to be sold at once, without its screen. That is in InventoryWalkTest.
#include "client/Account/ItemInventory.h"
#include "frontend/items/Sale.h"
#include "tests/support/Screens.h"

namespace {

using ViewModel::ItemBundleSellFilter;

struct SaleTest : Tests::Screens {
  Ref<ViewModel::InventoryViewModel> bag;

  SaleTest() {
    tables.Add(R"(<idspace id="Item">
      <class ClassId="1" ClassName="Sword" Group="Weapon" EnableSell="true" SellPrice="10" Grade="1"/>
      <class ClassId="2" ClassName="Axe" Group="Weapon" EnableSell="true" SellPrice="2000000000" Grade="4"/>
      <class ClassId="3" ClassName="Ore" Group="Material" EnableSell="true" SellPrice="10" Grade="1" MaxStackPerSlot="99"/>
      <class ClassId="4" ClassName="Plank" Group="Manufactured" SubCategory="Manufactured" EnableSell="true" Grade="2"/>
      <class ClassId="5" ClassName="Crest" Group="Manufactured" SubCategory="Other" EnableSell="true" Grade="2"/>
      <class ClassId="6" ClassName="Heirloom" Group="Weapon" Grade="1"/></idspace>)");
    for (const int32_t id : {1, 2, 3, 4, 5, 6}) Hold(id, id);
    client.ItemInventory->FindByHandle(3)->Set("StackCount", 8);
    bag = bag.New();
    bag->RefreshLeftElement(ViewModel::InventoryElement::ItemBundleSell);
    bag->Update();
  }
  ~SaleTest() override { client.ItemInventory->Clear(); }

  void Hold(int32_t classId, int32_t handle) { client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(classId, handle)); }
  ViewModel::ItemBundleSellViewModel& Sale() { return *bag->ItemBundleSellVM; }
  ViewModel::IconViewModel& Icon(std::string_view name) {
    for (const auto& icon : bag->ItemInfos())
      if (icon->IconIES->ClassName() == name) return *icon;
    throw Error("It isn't listed.");
  }
  // The items to be sold; a "!" where the list doesn't mark the same.
  std::string Sold() {
    std::string sold;
    for (const auto& icon : Sale().Items())
      sold += Format("{0}:{1}{2} ", icon->IconIES->ClassName(), icon->StackCount(), Icon(icon->IconIES->ClassName()).IsMarked() ? "" : "!");
    size_t marked = 0;
    for (const auto& icon : bag->ItemInfos()) marked += icon->IsMarked();
    return sold + (marked == Sale().Items().size() ? "" : "!");
  }
};

TEST_F(SaleTest, ClicksPutInAndTakeOut) {
  EXPECT_THROW(Icon("Heirloom"), Error) << "it can't be sold";
  Icon("Sword").Click(true);
  Icon("Ore").Click(true);
  ASSERT_EQ(Sale().CountedIcon(), &Icon("Ore"));
  Sale().Add(Icon("Ore"), 5);
  Sale().EndCount();
  EXPECT_EQ(Sold(), "Sword:1 Ore:5 ");
  EXPECT_EQ(Sale().TotalPrice(), 60);
  EXPECT_FALSE(Sale().IsPrecious());

  // The list is made anew; then there is less of the ore.
  bag->RefreshInventory();
  bag->Update();
  client.ItemInventory->FindByHandle(3)->Set("StackCount", 2);
  bag->UpdateHandle(3);
  Sale().OnSelectedItemChanged_Update(3);
  EXPECT_EQ(Sold(), "Sword:1 Ore:2 ");

  // From either side.
  const Ref<ViewModel::IconViewModel> sword = Sale().Items()[0];
  sword->Click(true);
  EXPECT_EQ(Sold(), "Ore:2 ");
  Icon("Ore").Click(false);
  EXPECT_EQ(Sold(), "");

  // The player doesn't say how many.
  Icon("Ore").Click(true);
  Sale().EndCount();
  EXPECT_EQ(Sold(), "");

  Icon("Axe").Click(true);
  Sale().Add(Icon("Ore"), 2);
  EXPECT_TRUE(Sale().IsPrecious());
  EXPECT_EQ(Sale().TotalPrice(), 2'000'000'020);
  EXPECT_FALSE(Sale().Add(Icon("Ore"), 3));
  Sale().CleanUp();
  EXPECT_EQ(Sold(), "");
}

TEST_F(SaleTest, AreChosenByKind) {
  client.ItemInventory->FindByHandle(1)->Set("Reinforce", 1);
  for (const auto& [filter, sold] : {std::pair<ItemBundleSellFilter, const char*>({}, ""),
                                     {{.Groups = {"Weapon"}}, "Axe:1 "},
                                     {{.Groups = {"Weapon"}, .TakesImproved = true}, "Sword:1 Axe:1 "},
                                     {{.Groups = {"Weapon"}, .Grades = {1}}, ""},
                                     {{.Groups = {"Manufactured"}, .Grades = {1}}, "Plank:1 "},
                                     {{.Grades = {1, 2}}, "Ore:8 Plank:1 Crest:1 "}}) {
    Sale().ApplyByFiltering(filter);
    EXPECT_EQ(Sold(), sold);
    Sale().CleanUp();
  }
}

TEST_F(SaleTest, ThirtyAtMost) {
  for (int32_t handle = 10; handle < 50; ++handle) Hold(1, handle);
  bag->RefreshInventory();
  bag->Update();
  Sale().ApplyByFiltering({.Grades = {1}});
  EXPECT_EQ(Sale().Items().size(), 30);
}

}  // namespace
