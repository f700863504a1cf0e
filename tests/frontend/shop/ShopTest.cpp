// The shop, as the player uses it in the field: client, zone, service and screens.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "frontend/hud/DeadScreen.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/PlainGame.h"

namespace {

struct ShopTest : Tests::PlainGame {
  ShopTest() : PlainGame(true) {}
};

TEST_F(ShopTest, SellsPotions) {
  Show("Shop");
  EXPECT_TRUE(Look("Shop").starts_with(
      "Goods\nPackages [Tab]\nExchange [Tab]\nLooks [Tab]\nCostumes [Tab]\nTo use\nMaterials [Tab]\nTo wear [Tab]\n"
      "Healing Potion 10 [ItemNormal] [ItemInfo]\nBlue Potion 10 [ItemNormal] [ItemInfo]\n"));
  Element("Shop").Row("Large potion").Click("ItemNormal");
  const Tests::Seen popup = Element("ShowSelectItem");
  // For one; what he has; for all.
  const auto prices = [&] {
    const std::string look = popup.Look();
    return look.substr(look.find(" 45 "), look.find(" [") - look.find(" 45 "));
  };
  popup.Click("BuyItemMax");
  EXPECT_EQ(prices(), " 45 2,000 1,980") << "as many as he can pay";
  popup.Click("Min");
  popup.Click("Plus");
  popup.Click("Plus");
  EXPECT_EQ(prices(), " 45 2,000 135");
  popups.Take();
  popup.Click("OnClickBuyItem");
  popup.Click("OnClickBuyItem");
  EXPECT_EQ(popups.Take(), "You can't buy this right now. [OK]\n");
  play->WaitUntil("potions", [&] { return client.ItemInventory->GetStackCountByClassName("LargePotion") == 3; });
  play->Run(0.2);
  EXPECT_EQ(popups.Take(), "Large potion x3\n");
  EXPECT_EQ(popup.Look(), "") << "it has closed";
  EXPECT_EQ(client.FamilyData->GameMoney, 1865);
}

TEST_F(ShopTest, HasOneBoxADayForEachFamily) {
  OpenUI::OpenUIAtContentView("Shop", "Shop_Item>Shop_Consume>TravellersBox");
  const std::string offer = Look("ShowSelectItem");
  EXPECT_TRUE(offer.starts_with("Traveller's Box One of the things that every traveller needs. Left : 1 ")) << offer;
  EXPECT_NE(offer.find("Time left"), std::string::npos) << offer;
  popups.Take();
  Element("ShowSelectItem").Click("OnClickBuyItem");
  EXPECT_EQ(popups.Take(), "Traveller's Box 5 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  play->WaitUntil("the box", [&] { return !!client.ItemInventory->FindByClassName("TravellersBox"); });
  play->Run(0.2);
  EXPECT_EQ(client.FamilyData->BonusTp, 95);
  const Tests::Seen row = Element("Shop").Row("Traveller's Box");
  EXPECT_NE(row.Look().find("Left : 0"), std::string::npos);
  row.Click("ItemNormal");
  EXPECT_EQ(Element("ShowSelectItem").Look(), "");
  EXPECT_TRUE(Find("ShopInfoPopup").Look().starts_with("Traveller's Box Left : 0\n")) << "it only tells what it is";
}

// The hero lies in a dungeon, and has no crystal.
TEST_F(ShopTest, SellsTheCrystalThatOneRisesWith) {
  bool hasRisen = false;
  DeadScreen::OpenInDungeon(60, {}, [&] { hasRisen = true; });
  play->Frame();
  Element("OnDead").Click("DungeonResurrection");
  play->Frame();
  Find("ShopPopup").Click("Shop");
  Look("Shop");
  Element("Shop").Row("Soul Crystal").Click("ItemNormal");
  popups.Take();
  Element("ShowSelectItem").Click("OnClickBuyItem");
  popups.Press("Buy");
  play->WaitUntil("the crystal", [&] { return !!client.ItemInventory->FindByClassName("Soul_Crystal"); });
  play->Run(0.2);
  popups.Take();
  UIGlobal::CloseTopUI();
  play->Run(0.5);
  Element("OnDead").Click("DungeonResurrection");
  EXPECT_TRUE(hasRisen);
}

}  // namespace
