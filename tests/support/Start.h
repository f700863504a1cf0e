// The program from its first picture on, with all services, by clicks on what one sees:
//
//   struct HeroesTest : Tests::Start {};
//
//   Download(), Login(), Found();
//   Click("Warrior");
//   EXPECT_TRUE(Sees("Recruit"));
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "engine/Drawing/Picture.h"
#include "engine/Scene.h"
#include "frontend/shell/Program.h"
#include "frontend/shell/ZelkorLogger.h"
#include "frontend/terminal/GameClock.h"

namespace engine {
class Window;
}

namespace Tests {

struct Start : testing::Test {
  const std::unique_ptr<engine::Window> window;
  const std::string saved;  // what the device keeps
  ClientLib::Client& client = ClientLib::Globals::Client();
  std::string log, errors;
  Logger::ZelkorLogger logger;
  std::unique_ptr<Terminal::GameClock> clock = std::make_unique<Terminal::GameClock>();
  std::unique_ptr<Program> program;

  explicit Start(bool isSeen = false);
  ~Start() override;
  void Begin();  // anew, on the same device

  double patience = 300;  // seconds of the game
  // Without those with which the zone notes each way to another place.
  std::string Errors() const;

  void Run(double seconds);
  bool IsAwaited() const;
  void Until(std::string_view what, Func<bool()> isSo);
  // Null if it isn't in sight.
  static Ptr<engine::GameObject> Shown(std::string_view name);
  static bool Sees(std::string_view text);
  static bool Reads(std::string_view text);  // somewhere within a text
  // By its name, or by what is written on it; the one nearest to another text, picture or part of the window, if there is one.
  void Click(std::string_view button, std::string_view beside = {});
  bool TryClick(std::string_view button, std::string_view beside = {});  // false if it can't be touched now
  void Back();                             // the key
  void ClickAgent(std::string_view name);  // in the field
  void Write(std::string_view input, const Str& text);
  // What one would see now.
  Ref<engine::Picture> TakePicture(engine::Vector2 size = {1280, 720});

  // The steps of the way.
  void Download();
  void Login();
  void Found();     // a family, up to the choice of its first hero
  void MakeHero();  // the first one: he sets out as soon as he has a name
  void GoHome();    // from the field
};

}  // namespace Tests
