// Screens that nobody opens again go after a while, with all that they had.
#include <malloc.h>

#include "frontend/windows/AllScreens.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Ways.h"

namespace {

struct ScreensMemoryTest : Tests::Ways {
  // All screens are opened and closed. What is in use then, in bytes.
  size_t Round() {
    for (const Str& screen : UIGlobal::AllScreens()) {
      if (screen == "Element_DownloadAssetBundles" || screen == "VideoPlayer") continue;  // these go by themselves
      Open(screen);
      Run(0.1);
      UIGlobal::CloseAllUI();
      UIGlobal::ZoneUIInit();
    }
    Run(12);
    errors = {}, log = {};
    return mallinfo2().uordblks;
  }
};

TEST_F(ScreensMemoryTest, StaysLevelOverTenRounds) {
  Round(), Round();
  const size_t before = Round();
  size_t after = 0;
  for (int32_t i = 0; i < 10; ++i) after = Round();
  EXPECT_LT(after, before + before / 100);
}

}  // namespace
