// A walk through windows, icons and popups, by clicks.
#include "client/Account/ItemInventory.h"
#include "frontend/system/ShownPopups.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"

namespace {

struct SamplesTest : Tests::Screens {
  ShownPopups shown;

  SamplesTest() {
    for (const char* table :
         {R"(<idspace id="TextDictionary"><class ClassId="199" Text="Cancel"/><class ClassId="538" Text="It is yours."/>
               <class ClassId="1909" Text="Sure?"/><class ClassId="2045" Text="{0} TP for {1}?"/></idspace>)",
          R"(<idspace id="LabelColorTable"><class ClassId="1" ClassName="LightRed" Name="[red]"/></idspace>)",
          R"(<idspace id="Item"><class ClassId="1" ClassName="Sword" Name="Sword" Group="Weapon" Icon="sword" TexturePath="ui/"/>
               <class ClassId="2" ClassName="Ore" Name="Ore" Group="Material" Icon="ore" TexturePath="ui/" SellPrice="10"/></idspace>)",
          R"(<idspace id="DIALOG"><class ClassId="1" ClassName="Meadow_Greeting" Caption="Ann" Text1="Hello."/>
               <class ClassId="2" ClassName="Meadow_Slimes" Caption="Ann" Text1="Mind the slimes."/></idspace>)"})
      tables.Add(table);
    for (const int32_t id : {1, 2}) client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(id, id));
    client.ItemInventory->FindByHandle(2)->Set("StackCount", 5);
  }
  ~SamplesTest() override {
    UIGlobal::CloseAllUI();
    client.ItemInventory->Clear();
  }
  void Run(float seconds) {
    for (; seconds > 0; seconds -= 0.1f) {
      client.Update(0.1);
      engine::Scene::RunFrame(0.1f);
    }
  }
};

TEST_F(SamplesTest, AWalk) {
  const auto screen = Show("Samples");
  const Tests::Seen window(UIGlobal::FindWindow("UIWindow_ContentView")->Object());
  EXPECT_EQ(screen.Look(), "*(sword) (ore 5) (sword) Sword [Sort] [Sell] [Buy] [Talk]");
  window.Row("Materials").Click("Tab");
  EXPECT_EQ(screen.Look(), "*(ore 5) (ore 5) Ore [Sort] [Sell] [Buy] [Talk]");

  // Selling asks, covers the screen for a second, and tells of it.
  screen.Click("Sell");
  const auto question = Find("SelectPopup");
  EXPECT_EQ(question.Look(), "Sell Ore? 50 Cancel [Press]\nYes (9) [Press]\n");
  question.Row("Yes (9)").Click("Press");
  EXPECT_TRUE(IsBusy());
  Run(1.2f);
  EXPECT_FALSE(IsBusy());
  EXPECT_EQ(Find("SimplePopup").Look(), "Sold for 50 silver.");
  Run(2);
  EXPECT_EQ(Find("SimplePopup").Look(), "It was only a sample: you still have it.");

  screen.Click("Buy");
  Find("PurchasePopup").Click("Yes");
  EXPECT_EQ(Find("ShopResultPopup").Look(), "Ore x1 It is yours. [Close]");
  Find("ShopResultPopup").Click("Close");

  screen.Click("Sort");
  Find("DropBoxPopup").Click("ClosePopup");
  EXPECT_EQ(Find("DropBoxPopup").Look(), "");

  screen.Click("Talk");
  EXPECT_EQ(window.Look(), "");
  Find("SampleTalk").Click("Skip");
  Find("SampleTalk").Click("Close");
  Run(0.1f);
  EXPECT_NE(window.Look(), "");

  // The back key closes one after the other.
  screen.Click("Sell");
  UIGlobal::CloseTopUI();
  EXPECT_EQ(question.Look(), "");
  EXPECT_NE(screen.Look(), "");
  UIGlobal::CloseTopUI();
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_ContentView"));
}

}  // namespace
