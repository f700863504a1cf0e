// The whole game as a player has it: the client with its zone and the services, figures on their ground, screens over them. As fast as the
// machine can, and without a picture unless one is asked for:
//
//   struct WalkTest : Tests::Game {};  // or WalkTest() : Game(true) {}, to see it
//
//   play->Fight(play->FindMonster("Wolf"));
//   Show("GuildJoinWait").Row("Ann").Click("Accept");
//   TakePicture({1920, 1080})->Save("/tmp/walk.png");
#pragma once

#include "engine/Drawing/Picture.h"
#include "frontend/field/FieldFigures.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "tests/support/Play.h"
#include "tests/support/Screens.h"

namespace engine {
class Window;
}

namespace Tests {

struct Game : testing::Test {
  const std::unique_ptr<engine::Window> window;  // before all else: the ground is only made where somebody sees it
  PopupList popups;
  Func<void()> OnFrame;  // after each one of the scene
  engine::Live<FieldFigures> field;
  Play play;
  ClientLib::Client& client = play->Client;
  const ZelkorNetworkHandler reactions{client};

  explicit Game(bool isSeen = false);
  ~Game() override;
  Seen Show(std::string_view screen) { return Screens::Show(screen); }
  Seen Find(std::string_view screen) { return Screens::Find(screen); }
  // What one would see now, in a window of that size. Only then is anything drawn.
  Ref<engine::Picture> TakePicture(engine::Vector2 size);

 private:
  void Frame(bool isOver);
};

}  // namespace Tests
