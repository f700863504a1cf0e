// The program's window. While there is one, each frame of the scene ends with its picture: what the cameras see, and the UI over it.
// Without a display it is drawn in memory.
#pragma once

#include "base/Ref.h"
#include "engine/Math.h"

namespace engine {

class Picture;

class Window {
 public:
  // `samples` for each pixel make edges smooth.
  explicit Window(const char* title, Vector2 size = {1280, 720}, int samples = 4);
  ~Window();
  Window(const Window&) = delete;

  // Hands on what the player did since the last frame. False once the window is closed.
  bool Read();
  // The picture in the window. While it rests, no frames are drawn: each call then runs one that takes no time. Call it between frames.
  Ref<engine::Picture> Picture() const;
  void Rest(bool isResting = true);
  // The same of the program's window, as the last frame drew it. Null without one.
  static Ref<engine::Picture> Shown();
  static bool Exists();       // though it may rest
  void Size(Vector2 pixels);  // Screen::Size() tells it
  // Tells what has gone wrong, in a box of the system's own, and waits until it is closed: for the program's last words.
  void Tell(const char* fault) const;

 private:
  struct Impl;
  Ref<Impl> impl_;
};

}  // namespace engine
