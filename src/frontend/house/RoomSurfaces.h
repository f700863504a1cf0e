// The floor and the walls of the room: what covers them, and what stands around the furniture without being any.
#pragma once

#include "base/Enum.h"
#include "engine/Drawing/Lines.h"
#include "frontend/house/RoomGrid.h"

class RoomManager;
namespace engine {
struct Asset;
}  // namespace engine

ENUM(SurfaceType, uint8_t, Floor, Wall, FloorDecoration, WallDecoration, Outdoor);

class RoomSurfaces {
 public:
  explicit RoomSurfaces(RoomManager& room) : room_(room) {}
  void Make();
  void UpdateTransform();  // after a change of the grid

  // The cover of the floor, or of both walls: the same on each tile.
  struct Tiles {
    Ref<engine::Picture> Texture, AddTexture;                                      // the second one is laid over it
    engine::Color TextureColor{1, 1, 1}, SimpleColor{1, 1, 1}, AddColor{1, 1, 1};  // the second one is that of the edges
    engine::Vector2 TextureScale{1, 1};
    Str Name = "";  // in the table
  };
  void ChangeSurface(DeployTarget target, const Tiles& tiles);
  const Tiles& Shown(DeployTarget target) const { return tiles_[target == DeployTarget::Wall]; }
  // Null: none. Without any, neither the floor nor the walls are seen.
  void ChangeSurfaceMesh(SurfaceType type, const Ref<engine::Asset>& model, engine::Vector3 rotation = {});
  void ChangeBackground(const Ref<engine::Picture>& picture, const Str& name = "");
  const Str& BackgroundName() const { return backgroundName_; }
  void ClearSurfaces();

  // The edges of all tiles.
  void EnableSurfaceGrid(bool isOn, DeployTarget target);

  // A plate that marks tiles of the floor or a wall, over whatever covers them.
  engine::GameObject& MakeTile();
  void LayTile(engine::GameObject& tile, const RangeInfo& range, int32_t wall, const engine::Color& color) const;

  enum class LightType : uint8_t { Spot, Directional };
  void SetLightSetting(LightType type, engine::Vector3 angle, float shadowStrength);

 private:
  void Cover(int32_t surface);

  RoomManager& room_;
  engine::Live<engine::GameObject> root_, models_[5];
  struct Surface {
    engine::Live<engine::MeshRenderer> Face, Over, Edge;
    engine::Live<engine::Line> Grid;
  } surfaces_[3];  // the floor and both walls
  Tiles tiles_[2];
  engine::Live<engine::MeshRenderer> background_;
  Str backgroundName_ = "";
};
