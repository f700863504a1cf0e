// The game whose screens have no layout files: what is seen is what code writes.
#pragma once

#include <string>
#include <utility>

#include "engine/Ui/Layout.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"
#include "tests/support/Game.h"

namespace Tests {

struct PlainGame : Game {
  explicit PlainGame(bool isPeace = false) : Game(false, isPeace) { engine::Layouts::Forget(); }
  ~PlainGame() override {
    UIGlobal::CloseAllUI();
    engine::Layouts::Folder = layouts_;
    engine::Layouts::Forget();
  }
  // An open screen, and what it reads like once the services have answered.
  static Seen Element(const char* name) { return Seen(UIGlobal::FindElement(name)->Object()); }
  std::string Look(const char* name) {
    play->AwaitServices();
    play->Run(0.3);
    return Element(name).Look();
  }

 private:
  const Str layouts_ = std::exchange(engine::Layouts::Folder, "");
};

}  // namespace Tests
