// Draws what the cameras see, and flat pictures over it, with OpenGL 3.3.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "engine/Drawing/Canvas.h"

struct SDL_Window;

namespace engine {

// Throws Error if a display is named and doesn't answer. Where none is, there's memory to draw in.
void FindDisplay();

class Graphics {
 public:
  // In a window if there is a display, else in memory.
  Graphics(const char* title, Vector2 size, int samples = 4);

  // Draws what all cameras see into their pictures and the window. `inScene` takes the rectangles in the scene.
  void DrawScene(Canvas& inScene);
  void Draw(const Canvas& canvas);  // over it, in pixels
  void Show();                      // in the window
  Ref<Picture> Read() const;        // what was drawn last

  SDL_Window* Window() const;
  Vector2 Size() const;  // in pixels
  void Size(Vector2 size);

 private:
  struct Impl;
  Ref<Impl> impl_;
};

}  // namespace engine
