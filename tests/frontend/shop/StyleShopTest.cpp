// Looks and costumes, as the player tries them on and buys them: client, zone, service and screens.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct StyleShopTest : Tests::Game {
  const Str layouts = std::exchange(engine::Layouts::Folder, "");

  StyleShopTest() : Game(false, true) {}
  ~StyleShopTest() override {
    UIGlobal::CloseAllUI();
    engine::Layouts::Folder = layouts;
  }
  Tests::Seen Open(const char* tab) {
    OpenUI::OpenUIAtContentView("Shop", tab);
    play->AwaitServices();
    play->Run(0.2);
    popups.Take();
    return Tests::Seen(UIGlobal::FindElement("Shop")->Object());
  }
};

TEST_F(StyleShopTest, SellsHairInAColour) {
  const Tests::Seen shop = Open("Shop_Look");
  EXPECT_EQ(shop.Look().find("Ponytail"), std::string::npos) << "for women only";
  shop.Row("Spiky").Click("ItemNormal");
  shop.Row("Curly").Click("ItemNormal");
  shop.Click("BuyAllItem");
  EXPECT_EQ(popups.Take(), "Buy this look? 30 Tp [Cancel] [Buy]\n") << "one of each group";
  popups.Press("Buy");
  play->WaitUntil("the new hair",
                  [&] { return client.Player->Customize.view().find("hair_m_curly:dye_default1") != std::string_view::npos; });
  play->Run(0.2);
  EXPECT_EQ(popups.Take(), "Your new look is ready.\n");
  EXPECT_EQ(client.FamilyData->BonusTp, 70);
}

TEST_F(StyleShopTest, SellsCostumesThatTheHeroLacks) {
  const Tests::Seen shop = Open("Shop_Costume");
  shop.Row("Cloak").Click("ItemNormal");
  shop.Click("BuyAllItem");
  EXPECT_EQ(popups.Take(), "") << "he has it";
  shop.Row("Wing").Click("Tab");
  shop.Row("Wings").Click("ItemNormal");
  shop.Click("BuyAllItem");
  EXPECT_EQ(popups.Take(), "Buy this look? 60 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  play->WaitUntil("wings", [&] { return !!client.ItemInventory->FindByClassName("Wings"); });
  play->Run(0.2);
  EXPECT_EQ(client.FamilyData->BonusTp, 40);
  EXPECT_EQ(client.Player->Equipments[101].ItemId, 7) << "he wears them at once";
}

}  // namespace
