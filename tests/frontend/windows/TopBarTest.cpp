// What the bar above the screens says belongs to the screen below it.
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct TopBarTest : Tests::Game {
  TopBarTest() : Game(false, true) {}
  ~TopBarTest() override { UIGlobal::CloseAllUI(); }

  static Tests::Seen Window() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_ContentView")->Object()); }
  std::string Part(const char* name) {
    play->Run(.5);
    return Tests::Seen(*UIGlobal::FindWindow("UIWindow_ContentView")->Object().Find(name)).Look();
  }
};

TEST_F(TopBarTest, CountsWhatAPanelTakes) {
  Show("Inventory");
  play->Run(.5);
  const std::string usual = Part("Topbar");
  // A tab has room for two kinds of materials; here is one of each.
  for (const auto& [tab, materials] :
       {std::pair("Enchant", "\n[Button] 0\n"), {"Refine", " [Button] 0\n\n"}, {"Awaken", "\n[Button] 0\n"}}) {
    Window().Row(tab).Click("Tab");
    EXPECT_EQ(Part("Topbar"), Format("[Back] [Replay] Upgrade{0}[Button] 100\n[Button] 2,000\n[Right]", materials)) << tab;
  }
  Window().Row("Equipment").Click("Tab");
  EXPECT_EQ(Part("Topbar"), usual);
}

}  // namespace
