// Mails and recipes put dots on buttons, with the zone and the services behind them.
#include "client/Account/ItemInventory.h"
#include "client/Session/ZoneRequests.h"
#include "frontend/tools/SampleMenu.h"
#include "tests/support/Game.h"

namespace {

struct SampleMenuTest : Tests::Game {
  std::string Dots() {
    std::string dots;
    const SampleMenu& menu = *engine::Scene::FindAll<SampleMenu>().at(0);
    for (const auto& [name, dot] : {std::pair("Menu", &menu.Dot_Menu), {"Mail", &menu.Dot_Mail}, {"Craft", &menu.Dot_Craft}}) {
      if ((*dot)->RedDot->Active()) dots += Format("{0}! ", name);
      if ((*dot)->NewDot->Active()) dots += Format("{0}:new ", name);
    }
    return dots;
  }
};

TEST_F(SampleMenuTest, DotsComeAndGo) {
  const auto screen = Show("Samples");
  play->WaitUntil("dots", [&] { return Dots() == "Menu! Mail! Craft:new "; });
  screen.Click("Craft");
  play->Run(0.1);
  EXPECT_EQ(Dots(), "Menu! Mail! ");
  screen.Click("Menu");
  EXPECT_EQ(popups.Take(), "Look at: Mail, Inventory\n");

  // The bag holds a sword, but no hand does.
  ReqZoneItemEquip(client, client.ItemInventory->FindByClassName("ShortSword")->Handle, 0);
  play->WaitUntil("the sword", [&] { return !RedDots()->Find("Menu", "Inventory")->Activity(); });
  // The mail brings a leaf, which teaches another recipe.
  screen.Click("Mail");
  play->WaitUntil("the leaf", [&] { return Dots() == "Menu:new Craft:new "; });
  screen.Click("Craft");
  play->Run(0.1);
  EXPECT_EQ(Dots(), "");
}

}  // namespace
