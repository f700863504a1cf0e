// The visible scene of a frame, as the card gets it: figures and their looks as rows of four numbers, and the items that are drawn with
// them.
#pragma once

#include "engine/Drawing/Meshes.h"

namespace engine {

struct SceneItem {
  enum Kinds : uint8_t {
    Plain = 0,
    HasLook = 1,
    IsGround = 2,
    HasPicture = 4,
    IsUnlit = 8,
    IsFigure = 16
  };  // together they choose the shader
  enum Extras : uint8_t { CastsShadow = 1, ShinesThrough = 2, HasOutline = 4, IsMirrored = 8, CoversShades = 16 };

  Mesh* Shape;
  Picture* Image;
  const engine::Material* Material;
  int32_t Queue;
  uint8_t Kind, Extra;
  uint32_t Layer;         // its bit
  uint32_t Figure, Look;  // where they begin in the rows
  Vector3 Middle;         // of a ball around it
  float Reach;
};

struct SceneItems {
  static constexpr int kPalette = 8, kBlended = 3000;

  std::vector<SceneItem> All;  // those that can be drawn at once stand side by side
  std::vector<Vector4> Rows;   // of a figure: its palette, then three for each bone; of a look: Look's
  std::vector<Renderer*> NoMeshes;

  void Collect();
};

}  // namespace engine
