// The opening on a phone, from the first question to the title.
#include <filesystem>

#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/quests/DialogWindow.h"
#include "frontend/shell/Opening.h"
#include "tests/support/Start.h"

namespace {

struct OpeningTest : Tests::Start {
  OpeningTest() {
    engine::Application::Platform = engine::Application::PlatformKind::Phone;
    ClientLib::Globals::Stowlet().Set("Opening", "");
  }
  ~OpeningTest() override { engine::Application::Platform = engine::Application::PlatformKind::Desktop; }
};

TEST_F(OpeningTest, PassesTheTimeOfTheDownload) {
  Click("Yes");
  Until("first words", IsMovieDiaLog);
  Click("Btn_Next");
  Until("answer", [] { return IsMovieDiaLog() && Sees("Then tonight I won't run."); });
  EXPECT_FALSE(Shown("UIWindow_Login"));
  Click("Btn_Skip");
  Until("second dream", [this] { return log.find("Next : the_first_dream02") != log.npos && TimeLinePlayer::IsPlay(); });
  Until("wolf", [] {
    const auto wolf = Shown("Wolf_Agent");
    return wolf && wolf->Position().x < 10;
  });
  Until("title", [] { return !!Shown("UIWindow_Login"); });
  EXPECT_EQ(errors.find("Not found"), errors.npos) << errors;
  EXPECT_TRUE(GameManager::IsOverOpeningMovie());
  EXPECT_FALSE(GameManager::IsOpeningSceneLoaded || IES::IESTableManager::Contains("the_first_dream01"));
  EXPECT_EQ(log.find("NotFound] "), log.find("NotFound] ClassName in Sound.xml")) << log;
}

// Such as those of a package that lacks them.
TEST_F(OpeningTest, HoldsNobodyUpWithoutItsTables) {
  const Str data = engine::Application::DataPath;
  std::filesystem::create_directory_symlink(std::string(data) + "/resources", saved + "/resources");
  engine::Application::DataPath = saved;
  Click("Watch the opening");
  Until("end", [this] { return log.find("[Opening][IES][NotFound] Opening.xml") != log.npos && !GameManager::IsOpeningSceneLoaded; });
  EXPECT_FALSE(GameManager::IsOverOpeningMovie());
  Click("Yes");
  Click("Skip");  // the tale that is told instead
  Until("title", [] { return !!Shown("UIWindow_Login"); });
  engine::Application::DataPath = data;
}

}  // namespace
