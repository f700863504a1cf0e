// The scene "Main" as the program's start brings it: bundles, pictures and sounds work, and all that sounds is noted.
#pragma once

#include <string>

namespace Tests {

// For the next test: nothing sounds, and no voice is there yet.
void Silence();

struct MainScene {
  MainScene();
  ~MainScene();
  // Frames of a tenth of a second.
  void Run(float seconds);
  // The names of what was played since the last call, one after another.
  std::string Played();
};

}  // namespace Tests
