// Each screen is opened once by itself, also those that others only open with something to show. What it covers can't be touched, and the
// back key closes it.
#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/Log.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/windows/AllScreens.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"
#include "tests/support/Game.h"
#include "tests/support/UndeclaredColumns.h"

namespace {

namespace Touches = engine::Touches;

struct AllScreensTest : Tests::Game {
  std::string log;  // what goes wrong in a screen
  Tests::UndeclaredColumns columns;

  AllScreensTest() : Game(false, true) {
    engine::Log::Sink([this](engine::Log::Severity severity, std::string_view line) {
      if (severity != engine::Log::Severity::Message) log += std::string(line) + '\n';
    });
  }
  ~AllScreensTest() override {
    UIGlobal::CloseAllUI();
    engine::Log::Sink(nullptr);
  }

  void Answer() {
    play->Run(.1);
    play->AwaitServices();
    play->Run(.1);
    // Some services answer in their own time.
    std::string said = popups.Take();
    const auto isCovered = [&said] { return std::ranges::count(said, '(') != std::ranges::count(said, ')'); };
    for (int i = 0; i < 30'000 && isCovered(); ++i) {
      play->Run(.02);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      said += popups.Take();
    }
    EXPECT_FALSE(isCovered()) << said;
  }
};

// The first place at which a touch reaches something else than that window, its screen or a popup; empty if there is none.
std::string Gap(engine::GameObject& shown) {
  const auto isPartOfIt = [&](Ptr<engine::GameObject> at) {
    while (at && at != &shown && !at->GetComponent<SystemPopup>()) at = at->Parent();
    return !!at;
  };
  for (float y = -350; y < 360; y += 20)
    for (float x = -630; x < 640; x += 20)
      if (const auto touched = Touches::Under({x, y}); !isPartOfIt(touched))
        return std::string(Format("({0}, {1}) reaches {2}", x, y, touched ? touched->Name : Str("the field")));
  return "";
}
// A screen in a window of its own, or in the field's.
std::string Gap(UIElement& screen) {
  UIWindow& window = *screen.ParentWindow();
  return Gap(window.TakesTouches ? window.Object() : screen.Object());
}

// Two buttons, one of which lies partly over the other; empty if each has its place. One may lie within another, as a mark on a row.
// Lists, of which a part is seen, look after their own.
std::string Overlap(engine::GameObject& shown) {
  std::vector<std::pair<Str, engine::Box>> buttons;
  for (engine::Button* button : shown.GetComponentsBelow<engine::Button>())
    if (button->Object().IsActiveInTree() && !button->Object().GetComponentAbove<engine::ScrollView>())
      buttons.emplace_back(button->Object().Name, engine::BoundsIn(button->Object(), &shown));
  constexpr float kEdge = 3;
  const auto isPartOf = [](engine::Box whole, engine::Box part) {
    return part.Width() < whole.Width() - kEdge || part.Height() < whole.Height() - kEdge;
  };
  for (const auto& [one, a] : buttons)
    for (const auto& [other, b] : buttons)
      if (const engine::Box both = a & b; both.Width() > kEdge && both.Height() > kEdge && isPartOf(a, both) && isPartOf(b, both))
        return std::string(Format("{0} and {1}", one, other));
  return "";
}

TEST_F(AllScreensTest, CoverTheFieldAndClose) {
  // These show how far something is, and go by themselves.
  constexpr std::string_view kOwnEnd[] = {"Element_DownloadAssetBundles", "VideoPlayer"};
  // Beside these, the game goes on: one talks while walking, and reads the score of a battle.
  constexpr std::string_view kOpen[] = {"ChatMainDisplay", "MineScramble", "SanctumBoard", "SanctumShop"};
  const auto screens = UIGlobal::AllScreens();
  EXPECT_GT(screens.size(), 40u);
  for (const Str& screen : screens) {
    if (std::ranges::count(kOwnEnd, screen.view())) continue;
    SCOPED_TRACE(screen.view());
    const auto opened = Open(screen);
    ASSERT_TRUE(opened);
    Answer();
    // Some have nothing to show, and go.
    const bool covers = opened->Object().IsActiveInTree() && !std::ranges::count(kOpen, screen.view());
    EXPECT_EQ(covers ? Gap(*opened) : "", "");
    EXPECT_EQ(Overlap(opened->Object()), "");
    UIGlobal::CloseAllUI();
    UIGlobal::ZoneUIInit();
    EXPECT_EQ(std::exchange(log, ""), "");
  }
  EXPECT_EQ(columns.Take(), "");
  for (const char* name : {"UIWindow_Menu", "UIWindow_FieldEvent", "UIWindow_Alarm", "UIWindow_BuffInfo"}) {
    SCOPED_TRACE(name);
    engine::GameObject& window = UIGlobal::OpenWindow(name)->Object();
    EXPECT_EQ(Gap(window), "");
    EXPECT_EQ(Overlap(window), "");
    UIGlobal::CloseAllUI();
    UIGlobal::ZoneUIInit();
    EXPECT_EQ(std::exchange(log, ""), "");
  }
}

TEST_F(AllScreensTest, CoverTheHouse) {
  // Over these, heroes and furniture are chosen in the room.
  constexpr std::string_view kOpen[] = {"BarrackMain_New", "CharacterListView1", "BarrackFurnitureInventory", "BarrackRingCommand",
                                        "BarrackVisit"};
  UIGlobal::CloseAllUI();  // the field's
  UIGlobal::OpenWindow("UIWindow_BarrackMain");
  play->Run(.2);
  for (const Str& screen : UIGlobal::AllScreens(true)) {
    SCOPED_TRACE(screen.view());
    const auto opened = Open(screen);
    ASSERT_TRUE(opened);
    Answer();
    // One sees either one's own house or somebody else's.
    const auto own = UIGlobal::FindWindow("UIWindow_BarrackMain");
    own->SetActiveWindow(opened->ParentWindow() == own);
    if (opened->Object().IsActiveInTree()) {  // some have nothing to show, and go
      EXPECT_EQ(Gap(*opened).empty(), !std::ranges::count(kOpen, screen.view())) << Gap(*opened);
      opened->Close();
    }
    own->SetActiveWindow(true);
    EXPECT_EQ(std::exchange(log, ""), "");
  }
  UIGlobal::FindWindow("UIWindow_BarrackMain")->Object().Destroy();
  play->Run(.1);
  RoomProxy::Clear();
}

}  // namespace
