/*
 * Checks how the interface keeps to the safe area of the screen, and how lists close when
 * something beside them is touched. The first test sets a safe area and reads the sizes and the
 * side strips from UISpaceRatio. The second opens small screens that register with UIClickFocus as
 * they are shown, then sends touches and runs frames until the window has closed.
 */
#include "engine/Device/Screen.h"
#include "frontend/windows/SpaceRatio.h"
#include "frontend/windows/UIClickFocus.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"

namespace {

struct UIElement_SortList final : UIElement {
  Use<Button> Btn_Level;
  FIELDS(Btn_Level)
  void OnShown() override { UIClickFocus::Register(*this); }
};
SCREEN(UIElement_SortList, "SortList");
struct UIElement_FilterList final : UIElement {
  void OnShown() override { UIClickFocus::Register(*this); }
};
SCREEN(UIElement_FilterList, "FilterList");

struct SpaceTest : Tests::Screens {
  // The safe area belongs to the whole engine and would otherwise stay for the tests that follow.
  ~SpaceTest() override { engine::Screen::SafeArea({}); }
};

TEST_F(SpaceTest, StripsBesideTheSafeAreaAreLeftOut) {
  engine::Screen::SafeArea({88, 0, 1280, 720});
  auto& space = UISpaceRatio::Inst();
  EXPECT_EQ(space.NotchX->Size(), (engine::Vector2{1280 - 88, 720}));
  EXPECT_EQ(space.FullScreenSzie(), (engine::Vector2{1280, 720}));
  const auto sides = [&](NotchOpenType type, bool active) {
    space.SetActiveNotchBackground(type, active);
    return Format("{0} {1}", space.BG_Left->Object().Active(), space.BG_Right->Object().Active());
  };
  using enum NotchOpenType;
  EXPECT_EQ(sides(AllActive, true), "True True");
  // None touches neither strip, so both keep what the call before gave them.
  EXPECT_EQ(sides(None, false), "True True");
  EXPECT_EQ(sides(LeftActive_RightOff, true), "True False");
  EXPECT_EQ(sides(RightActive_LeftOff, false), "False False");
  // The free width is 1280 - 88 = 1192, and half of it is 596: the left strip ends where the
  // centred area begins.
  EXPECT_EQ(BoundsIn(space.BG_Left->Object(), &engine::Root::Window()), (engine::Box{-650, -360, -596, 360}));
}

TEST_F(SpaceTest, AClickBesideItClosesAList) {
  const Tests::Seen list = Show("SortList");
  const auto isOpen = [] { return UIGlobal::IsOpen("UIWindow_ContentView"); };
  // Two frames, because a click is told to the list only after the touch itself is over.
  const auto frame = [] { engine::Scene::RunFrame(0.02f), engine::Scene::RunFrame(0.02f); };
  list.Click("Level");
  frame();
  EXPECT_TRUE(isOpen());
  GameObject& hud = GameObject::Create("hud", &engine::Root::Window());
  hud.AddComponent<engine::Panel>().Depth = 100'000;  // what lies below the list can't be touched
  hud.AddComponent<Sprite>();
  hud.AddComponent<engine::Collider>();
  EXPECT_EQ(engine::Touches::Click(hud), "");
  EXPECT_TRUE(isOpen());  // until the click has been told
  frame();
  EXPECT_FALSE(isOpen());

  // Where nothing else is, neither.
  hud.Destroy();
  Show("SortList");
  frame();
  engine::Touches::Begin({-600, -340});
  engine::Touches::End();
  frame();
  EXPECT_FALSE(isOpen());
}

}  // namespace
