#include "client/Account/FamilyInfo.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/shop/ShopState.h"
#include "frontend/system/ShownPopups.h"
#include "tests/support/Screens.h"

namespace {

struct GoodsPopupsTest : Tests::Screens {
  ShownPopups shown;

  GoodsPopupsTest() {
    for (const char* table :
         {R"(<idspace id="TextDictionary"><class ClassId="26" Text="Too few TP."/><class ClassId="538" Text="It is yours."/>
               <class ClassId="1909" Text="Sure?"/><class ClassId="2045" Text="{0} TP for {1}?"/>
               <class ClassId="2085" Text="{0} paid TP for {1}?"/><class ClassId="2142" Text="Too few paid TP."/></idspace>)",
          R"(<idspace id="LabelColorTable"><class ClassId="1" ClassName="LightRed" Name="[red]"/></idspace>)",
          R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="Ore" Icon="ore" TexturePath="ui/" Grade="1"/></idspace>)"})
      tables.Add(table);
  }
  static void Run(float seconds) {
    for (; seconds > 0; seconds -= 0.1f) engine::Scene::RunFrame(0.1f);
  }
};

TEST_F(GoodsPopupsTest, APurchaseTellsWhatWillBeLeft) {
  struct Case {
    int32_t paid, bonus;
    Purchase purchase;
    const char* look;
  };
  const Case kCases[] = {{900, 300, {.Tp = 500, .ItemName = "Hat"}, "300  >  [red]0[-] 900  >  [red]700[-] 500 TP for Hat?"},
                         {900, 300, {.Tp = 200, .Message = "Buy?"}, "300  >  [red]100[-] 900 Buy?"},
                         {100, 300, {.PaidTp = 100, .ItemName = "Hat"}, "[747474]300 100  >  [red]0[-] 100 paid TP for Hat?"},
                         {99, 300, {.PaidTp = 100, .ItemName = "Hat"}, "[747474]300 [red]99[-] [red]Too few paid TP.[-]"},
                         {200, 50, {.PaidTp = 200, .Tp = 100, .Message = "All?"}, "[red]50[-] [red]200[-] [red]Too few TP.[-]"},
                         {0, 0, {.Message = "Free?"}, "0 0 Free?"}};
  for (const auto& [paid, bonus, purchase, look] : kCases) {
    client.FamilyData->Tp = paid;
    client.FamilyData->BonusTp = bonus;
    AskToBuy(purchase);
    EXPECT_EQ(Find("PurchasePopup").Look(), Format("{0} Sure? [Yes] [No]", look));
  }
  int32_t bought = 0;
  AskToBuy({.Tp = 1, .Message = "One?", .Buy = [&] { ++bought; }});
  Find("PurchasePopup").Click("Yes");
  EXPECT_EQ(Find("PurchasePopup").Look(), "");
  EXPECT_EQ(bought, 1);
}

TEST_F(GoodsPopupsTest, RewardsAreToldByTheirHeadings) {
  Rewards rewards;
  rewards.Add(RewardType::ItemForJob, "Ore", 5);
  rewards.Add(RewardType::Exp, 10);
  ShowRewards(rewards, "First");
  ShowRewards(rewards, "Second");
  ShowRewards(rewards, "Third");
  const auto popup = Find("RewardPopup");
  EXPECT_EQ(popup.Look(), "First (ore 5) [Next] [Skip]");
  Run(5.2f);
  EXPECT_EQ(popup.Look(), "Second (ore 5) [Next] [Skip]");
  popup.Click("Next");
  EXPECT_EQ(popup.Look(), "Third (ore 5) [Next] [Skip]");
  ItemInfoPopup(FindRow("Item", "Ore"), {});
  EXPECT_NE(Find("ItemMiniInfo").Look(), "");
  Run(5.2f);
  EXPECT_EQ(popup.Look(), "");
  EXPECT_EQ(Find("ItemMiniInfo").Look(), "");
}

TEST_F(GoodsPopupsTest, WhatIsNewComesOneByOne) {
  const auto ore = FindRow("Item", "Ore");
  shopState().EnableItemPopup = false;
  ItemPopup(ore, "Never seen");
  shopState().EnableItemPopup = true;
  ItemPopup(ore, "", 3);
  ItemPopup(ore, "From Ann", 1);
  const auto popup = Find("ShopResultPopup");
  EXPECT_EQ(popup.Look(), "Ore x3 It is yours. [Close]");
  popup.Click("Close");
  EXPECT_EQ(popup.Look(), "Ore x1 From Ann [Close]");
  Run(5.2f);
  EXPECT_EQ(popup.Look(), "");
}

}  // namespace
