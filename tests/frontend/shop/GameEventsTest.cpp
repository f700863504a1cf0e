// What goes on in the game at present.
#include "engine/Drawing/Picture.h"
#include "engine/Ui/Pictures.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct GameEventsTest : Tests::Game {
  GameEventsTest() : Game(false, true) {}
  ~GameEventsTest() override { UIGlobal::CloseAllUI(); }
};

// It is painted only once.
TEST_F(GameEventsTest, ABannerStaysForTheNextVisit) {
  Show("GameEvent");
  auto& banner = *UIGlobal::FindElement("GameEvent")->Object().Find("texture")->GetComponent<engine::Texture>();
  banner.Picture(Ref<engine::Picture>::New(2, 2));
  UIGlobal::CloseTopUI();
  play->Run(.2);
  EXPECT_FALSE(banner.IsActive());
  Show("GameEvent");
  EXPECT_TRUE(banner.Picture());
}

}  // namespace
