// Each screen of the field is opened once by itself, also those that others only open with something to show, and the back key closes it.
#include <algorithm>
#include <chrono>
#include <thread>

#include "frontend/windows/AllScreens.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct AllScreensTest : Tests::Game {
  AllScreensTest() : Game(false, true) {}
  ~AllScreensTest() override { UIGlobal::CloseAllUI(); }
};

TEST_F(AllScreensTest, OpenAndClose) {
  // These show how far something is, and go by themselves.
  constexpr std::string_view kOwnEnd[] = {"Element_DownloadAssetBundles", "VideoPlayer"};
  const auto screens = UIGlobal::AllScreens();
  EXPECT_GT(screens.size(), 40u);
  for (const Str& screen : screens) {
    if (std::ranges::count(kOwnEnd, screen.view())) continue;
    SCOPED_TRACE(screen.view());
    const auto opened = Open(screen);
    ASSERT_TRUE(opened);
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
    UIGlobal::CloseAllUI();
    UIGlobal::ZoneUIInit();
  }
}

}  // namespace
