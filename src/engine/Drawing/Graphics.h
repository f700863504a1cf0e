// Draws what cameras see. Its users know meshes, materials and pictures, and nothing of what draws them.
#pragma once

#include <span>
#include <vector>

#include "base/Ref.h"
#include "base/Str.h"
#include "engine/Drawing/Canvas.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Matrix.h"

namespace engine {

// A picture that can be drawn into: a texture's number, and 0 for the window.
using TextureNumber = uint32_t;

// What a material has: "tint", "glow"; for ground "detail", "detailSize", "under". That of one object stands over its material's.
struct Property {
  enum Kinds { Number, Paint, Texture };
  Property(Str of, float number) : Name(of), What(Number), Value{number} {}
  Property(Str of, const Color& color) : Name(of), What(Paint), Value(color) {}
  Property(Str of, TextureNumber picture) : Name(of), What(Texture), Image(picture) {}

  Str Name;
  Kinds What;
  Color Value;
  TextureNumber Image = 0;
};
using Properties = std::vector<Property>;

struct View {
  Vector3 Eye;
  Quaternion Turn;
  float Degrees = 30, Near = 1, Far = 150;
  uint32_t Layers = 1;       // draws the objects that are in one of them
  TextureNumber Target = 0;  // into this one
  bool Clears = true;        // before it draws; else it draws over what earlier cameras left, with a new depth
  Color Background;
  bool Shadows = true;
};

// What is done to the whole picture.
struct Filter {
  float Blur = 0;  // 0 to 1
  Color Fade{0, 0, 0, 0};
};

class Graphics {
 public:
  // In a window if there is a display, else in memory.
  Graphics(const char* title, int width, int height, int samples);

  uint32_t Load(const MeshData& mesh);
  TextureNumber Load(int width, int height, const uint32_t* pixels);  // repeats, with smaller copies
  TextureNumber MakePicture(int width, int height);

  // For the next frame.
  void Draw(uint32_t mesh, uint32_t layer, const Matrix4& place, const Properties& material = {}, const Properties& own = {});
  // A figure's colours (up to 8) and where its bones are; all meshes that hang on them are drawn with the number that it gives.
  uint32_t Place(std::span<const Color> palette, std::span<const Matrix4> bones);
  void Draw(uint32_t mesh, uint32_t layer, uint32_t figure);

  void Render(const View& camera, const Canvas* inWorld = nullptr);
  void Show(const Filter& filter = {});  // what was rendered, in the window
  void Draw(const Canvas& canvas);       // over it, in pixels
  void EndFrame();

  Vector3 ToWindow(const View& camera, Vector3 point) const;  // z is the distance
  std::vector<uint32_t> ReadWindow() const;                   // from the lowest row up

 private:
  struct Impl;
  Ref<Impl> impl_;
};

}  // namespace engine
