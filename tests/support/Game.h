// The whole game as a player has it: the client with its zone and the services, figures on their ground, screens over them. As fast as the
// machine can, and without a picture unless one is asked for:
//
//   struct WalkTest : Tests::Game {};  // or WalkTest() : Game(true) {}, to see it
//
//   ClickGround({3, -2});
//   ClickAgent("Wolf");
//   play->WaitUntil("end of the wolf", [&] { return !client.GetFieldObject(wolf)->IsAlive(); });
//   Show("GuildJoinWait").Row("Ann").Click("Accept");
//   TakePicture({1920, 1080})->Save("/tmp/walk.png");
#pragma once

#include "engine/Drawing/Picture.h"
#include "frontend/field/Agent.h"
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
  Play play;
  ClientLib::Client& client = play->Client;
  const ZelkorNetworkHandler reactions{client};

  // In peace, no monsters are about: they bite a hero that stands still.
  explicit Game(bool isSeen = false, bool isPeace = false);
  ~Game() override;
  Seen Show(std::string_view screen) { return Screens::Show(screen); }
  Seen Find(std::string_view screen) { return Screens::Find(screen); }
  // What one would see now, in a window of that size. Only then is anything drawn.
  Ref<engine::Picture> TakePicture(engine::Vector2 size);

  // Who stands in the field for that object, or for the nearest one of that name, once all of the figure is there.
  Agent& AgentOf(int32_t handle);
  Agent& AgentOf(std::string_view name);
  // As a finger would, through the camera. It must be within the picture.
  void ClickAgent(std::string_view name);
  void ClickGround(Util::Vec2 place);
  void ClickAt(engine::Vector3 place);

 private:
  void Frame(bool isOver);
  bool isOn_ = false;
};

}  // namespace Tests
