#include "client/Account/FamilyInfo.h"
#include "engine/Ui/Text.h"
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
         {R"(<idspace id="TextDictionary"><class ClassId="26" Text="Too few TP."/><class ClassId="2180" Text="It is yours."/>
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
  ShowRewards(rewards, "Third");
  const auto popup = Find("RewardPopup");
  EXPECT_EQ(popup.Look(), "First Ore (ore 5) [Skip] [Next] [Shade]");
  Run(5.2f);
  EXPECT_EQ(popup.Look(), "Second Ore (ore 5) [Skip] [Next] [Shade]");
  popup.Click("Next");
  EXPECT_EQ(popup.Look(), "Third Ore (ore 10) [Next] [Shade]");
  Run(5.2f);
  EXPECT_EQ(popup.Look(), "");
}

TEST_F(GoodsPopupsTest, WhoTouchesSomethingBesideNewRecipesMeansThat) {
  engine::GameObject& line = engine::GameObject::Create("Line", &engine::Root::Window());
  engine::Attach<engine::Collider>(line).Own = {-640, -360, 640, 360};
  int32_t touched = 0;
  line.AddComponent<engine::Button>().OnClick.SubscribeForever([&] { ++touched; });
  for (const RewardType type : {RewardType::ItemForJob, RewardType::Craft}) {
    Rewards rewards;
    rewards.push_back({.Type = type, .Count = 1, .Row = FindRow("Item", "Ore")});
    ShowRewards(rewards, "New");
    Find("RewardPopup").Click("Shade");
    EXPECT_EQ(Find("RewardPopup").Look(), "");
    EXPECT_EQ(touched, type == RewardType::Craft ? 1 : 0);
  }
}

TEST_F(GoodsPopupsTest, ManyNamesStayOnTheirBand) {
  engine::Layouts::Folder = layouts;
  engine::Layouts::Forget();
  std::string rows = R"(<idspace id="Item">)";
  for (int id = 11; id <= 22; ++id)
    rows +=
        Format(R"(<class ClassId="{0}" ClassName="Wear{0}" Name="Frost leather trousers" Icon="ore" TexturePath="ui/" Grade="1"/>)", id);
  tables.Add(rows + "</idspace>");
  Rewards rewards;
  for (int id = 11; id <= 22; ++id) rewards.Add(RewardType::ItemForJob, Format("Wear{0}", id), 1);
  ShowRewards(rewards, "New");
  const auto names = engine::Scene::Find("label_names")->GetComponent<engine::Label>();
  EXPECT_NE(names->Text.view().find("trousers +"), std::string_view::npos);  // the others are counted
  float size = 0;
  const auto lines = names->Lay(size);
  EXPECT_EQ(size, names->FontSize);  // not shrunk
  EXPECT_EQ(lines.size(), 2u);
  for (const auto& line : lines) EXPECT_LT(line.Width, 600);  // beyond that, the band fades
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
