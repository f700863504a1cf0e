// Looks and costumes, as the player tries them on and buys them: client, zone, service and screens.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/PlainGame.h"

namespace {

struct StyleShopTest : Tests::PlainGame {
  StyleShopTest() : PlainGame(true) {}
  Tests::Seen Open(const char* tab) {
    OpenUI::OpenUIAtContentView("Shop", tab);
    play->AwaitServices();
    play->Run(0.2);
    popups.Take();
    return Tests::Seen(UIGlobal::FindElement("Shop")->Object());
  }
};

TEST_F(StyleShopTest, SellsHairInAColourAndFacePaint) {
  const Tests::Seen shop = Open("Shop_Look");
  EXPECT_EQ(shop.Look().find("Ponytail"), std::string::npos) << "for women only";
  shop.Row("Spiky").Click("ItemNormal");
  shop.Row("Curly").Click("ItemNormal");
  shop.Row("Face paint").Click("Tab");
  shop.Row("War paint").Click("ItemNormal");
  shop.Click("BuyAllItem");
  EXPECT_EQ(popups.Take(), "Buy this look? 50 Tp [Cancel] [Buy]\n") << "one of each group";
  popups.Press("Buy");
  play->WaitUntil("the new hair",
                  [&] { return client.Player->Customize.view().find("hair_m_curly:dye_default1") != std::string_view::npos; });
  play->Run(0.2);
  EXPECT_EQ(popups.Take(), "Your new look is ready.\n");
  EXPECT_TRUE(client.Player->Customize.view().ends_with("FaceTatoo:tattoo_warpaint")) << client.Player->Customize.c_str();
  EXPECT_EQ(client.FamilyData->BonusTp, 50);
}

TEST_F(StyleShopTest, ShowsNothingOfATabThatOneHasLeft) {
  const Tests::Seen shop = Open("Shop_Look");
  const std::string looks = shop.Look();
  shop.Row("Exchange").Click("Tab");
  shop.Row("Looks").Click("Tab");  // before its goods have come
  play->AwaitServices();
  play->Run(0.2);
  EXPECT_EQ(shop.Look(), looks);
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

TEST_F(StyleShopTest, ACouponLowersThePrice) {
  const Tests::Seen shop = Open("Shop_Exchange");
  shop.Row("Barber's coupon").Click("ItemNormal");
  Tests::Seen(UIGlobal::FindElement("ShowSelectItem")->Object()).Click("OnClickBuyItem");
  const auto hasCoupon = [&] { return !!client.ItemInventory->FindByClassName("LookCoupon"); };
  play->WaitUntil("the coupon", hasCoupon);
  play->Run(0.2);
  Open("Shop_Look");
  shop.Row("Curly").Click("ItemNormal");
  shop.Click("BuyAllItem");
  EXPECT_EQ(popups.Take(),
            "Buy this look?\n[[F1F134]Barber's coupon[-]] is used for this.\nPrice: [s]30[/s]  >  10 10 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  play->WaitUntil("the coupon's use", [&] { return !hasCoupon(); });
  play->Run(0.2);
  EXPECT_EQ(client.FamilyData->BonusTp, 90);
}

TEST_F(StyleShopTest, SomeThingsTakePaidTp) {
  const Tests::Seen shop = Open("Shop_Costume");
  shop.Row("Wing").Click("Tab");
  shop.Row("Wings").Click("ItemNormal");
  shop.Row("Headdress").Click("Tab");
  shop.Row("Crown").Click("ItemNormal");
  shop.Click("BuyAllItem");
  EXPECT_TRUE(popups.Take().starts_with("You don't have enough TP.")) << "all that he has was a gift";

  play.Service->With("me", [](LocalServices::Account& account) { account.Family.CurrentCash->TP = 90; });
  client.FamilyData->Tp = 90;
  shop.Click("BuyAllItem");
  EXPECT_EQ(popups.Take(), "Buy this look?\n[FF4545]This takes paid TP only.[-] 140 PaidTp [Cancel] [Buy]\n");
  popups.Press("Buy");
  play->WaitUntil("a crown", [&] { return !!client.ItemInventory->FindByClassName("GoldCrown"); });
  play->Run(0.2);
  EXPECT_EQ(client.FamilyData->Tp, 10);
  EXPECT_EQ(client.FamilyData->BonusTp, 40);
  EXPECT_EQ(client.Player->Equipments[106].ItemId, 75);
}

}  // namespace
