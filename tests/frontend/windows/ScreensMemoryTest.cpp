// Screens that nobody opens again go after a while, with all that they had.
#include <malloc.h>

#include <algorithm>

#include "frontend/windows/AllScreens.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Ways.h"

namespace {

struct ScreensMemoryTest : Tests::Ways {
  // Opens and closes all screens. Returns the bytes that are in use then.
  int64_t Round() {
    for (const Str& screen : UIGlobal::AllScreens()) {
      if (screen == "Element_DownloadAssetBundles" || screen == "VideoPlayer") continue;  // these go by themselves
      Open(screen);
      Run(0.1);
      UIGlobal::CloseAllUI();
      UIGlobal::ZoneUIInit();
    }
    Run(12);
    errors = {}, log = {};
    return static_cast<int64_t>(mallinfo2().uordblks);
  }
};

// A list that grows now and then takes a step in one round; what is never freed adds to most of them.
TEST_F(ScreensMemoryTest, StaysLevelOverTenRounds) {
  Round(), Round();
  std::vector<int64_t> growth;
  for (int64_t before = Round(), after; growth.size() < 10; before = after) {
    after = Round();
    growth.push_back(after - before);
  }
  std::ranges::sort(growth);
  EXPECT_LT(growth[5], 20'000);
}

}  // namespace
