#include "frontend/house/RoomSurfaces.h"

#include <algorithm>
#include <cmath>

#include "engine/Assets/Bundles.h"
#include "engine/Curves.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Light.h"
#include "engine/Drawing/Lines.h"
#include "frontend/house/RoomManager.h"

using namespace engine;

namespace {

constexpr float kThick = .02f, kLineWidth = .0025f;  // in shares of the room's range
constexpr float kAbove = .004f;                      // what lies on a surface
constexpr Vector3 kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

// Seen from where `up` is above and `across` goes to the right.
void AddQuad(MeshData& mesh, Vector3 corner, Vector3 across, Vector3 up, Vector2 repeats = {}) {
  const Vector3 ahead = Cross(up, across), normal = ahead * (1 / std::max(ahead.Length(), 1e-6f));
  const auto first = static_cast<uint32_t>(mesh.Vertices.size());
  const auto add = [&](Vector3 place, Vector2 at) {
    Vertex& vertex = mesh.Vertices.emplace_back();
    vertex.Position = place, vertex.Normal = normal, vertex.Place = at;
  };
  add(corner, {0, repeats.y}), add(corner + up, {0, 0});
  add(corner + up + across, {repeats.x, 0}), add(corner + across, repeats);
  for (const uint32_t i : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.Indices.push_back(first + i);
}

MeshRenderer& PutMesh(GameObject& object, int32_t queue = 2000) {
  MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
  const auto material = Ref<Material>::New();
  material->Queue = queue;
  renderer.Materials = {material};
  renderer.CastsShadow = false;
  return renderer;
}

}  // namespace

void RoomSurfaces::Make() {
  root_ = &GameObject::Create("Surfaces", &room_.Object());
  for (int32_t i = 0; i < 3; ++i) {
    GameObject& surface = GameObject::Create(i == 0 ? "Floor" : "Wall", root_.get());
    const auto part = [&](const char* name) -> GameObject& {
      GameObject& object = GameObject::Create(name, &surface);
      object.Layer = i == 0 ? kGroundLayer : 0;
      return object;
    };
    surfaces_[i] = {&PutMesh(part("Face")), &PutMesh(part("Over"), 3000), &PutMesh(part("Edge")), &part("Grid").AddComponent<Line>()};
    surfaces_[i].Over->Object().LocalPosition = (i == 0 ? kY : i == 1 ? kZ : kX) * kAbove;
    surfaces_[i].Grid->IsInWorld = true;
    surfaces_[i].Grid->LiesFlat = i == 0;
    surfaces_[i].Grid->Color = surfaces_[i].Grid->EndColor = {1, 1, 1, .45f};
    surfaces_[i].Grid->Object().Active(false);
  }
  // Shadows find the ground by this collider.
  surfaces_[0].Face->Object().AddComponent<BoxCollider>();
  UpdateTransform();
  for (const SurfaceType type : {SurfaceType::Floor, SurfaceType::Wall}) ChangeSurfaceMesh(type, nullptr);
}

void RoomSurfaces::UpdateTransform() {
  const RoomGrid& grid = room_.Grid;
  const Vector3 size = grid.Size(), low = grid.GetWorldPosition(0, 0, -1), left = grid.GetWorldPosition(0, 0, 0),
                right = grid.GetWorldPosition(0, 0, 1);
  const float thick = kThick * grid.roomRange, tile = grid.TileInterval();

  MeshData floor, wallLeft, wallRight;
  AddQuad(floor, {low.x + size.x, -thick, low.z + size.z}, kX * -size.x, kY * thick);
  AddQuad(floor, {low.x + size.x, -thick, low.z}, kZ * size.z, kY * thick);
  AddQuad(wallLeft, {left.x - thick, size.y, left.z - thick}, kX * (size.x + thick), kZ * thick);
  AddQuad(wallLeft, {left.x + size.x, -thick, left.z - thick}, kZ * thick, kY * (size.y + thick));
  AddQuad(wallRight, {right.x - thick, size.y, right.z}, kX * thick, kZ * size.z);
  AddQuad(wallRight, {right.x, -thick, right.z + size.z}, kX * -thick, kY * (size.y + thick));
  surfaces_[0].Edge->Shape = Ref<Mesh>::New(std::move(floor));
  surfaces_[1].Edge->Shape = Ref<Mesh>::New(std::move(wallLeft));
  surfaces_[2].Edge->Shape = Ref<Mesh>::New(std::move(wallRight));

  BoxCollider& ground = *surfaces_[0].Face->Object().GetComponent<BoxCollider>();
  ground.Size = {size.x * 5, 1, size.z * 5}, ground.Center = {0, -.5f, 0};
  for (int32_t i = 0; i < 3; ++i) {
    Cover(i);
    Line& line = *surfaces_[i].Grid;
    const int32_t along = i == 2 ? grid.tileCountY : grid.tileCountX, pillar = grid.pillarSize;
    line.Width = line.EndWidth = kLineWidth * grid.roomRange;
    line.Points.clear();
    const auto points = i == 0 ? TileLines(along, grid.tileCountY, pillar) : TileLines(along - pillar, grid.heightCount);
    for (const Vector2 at : points) {
      const float across = (at.x + static_cast<float>(i == 0 ? 0 : pillar)) * tile, further = at.y * tile;
      line.Points.push_back(i == 0   ? low + Vector3{across, kAbove, further}
                            : i == 1 ? left + Vector3{across, further, kAbove}
                                     : right + Vector3{kAbove, further, across});
    }
  }
  for (const auto& model : models_)
    if (model) model->LocalScale = Vector3{1, 1, 1} * (grid.roomRange / 4);
}

// The texture is repeated on each tile.
void RoomSurfaces::Cover(int32_t surface) {
  const RoomGrid& grid = room_.Grid;
  const Vector3 size = grid.Size(), from = grid.GetWorldPosition(0, 0, surface - 1);
  const Tiles& tiles = tiles_[surface > 0];
  const auto repeats = [&](int32_t across, int32_t up) {
    return Vector2{static_cast<float>(across) * tiles.TextureScale.x, static_cast<float>(up) * tiles.TextureScale.y};
  };
  MeshData face;
  if (surface == 0) AddQuad(face, from, kX * size.x, kZ * size.z, repeats(grid.tileCountX, grid.tileCountY));
  if (surface == 1) AddQuad(face, from + kX * size.x, kX * -size.x, kY * size.y, repeats(grid.tileCountX, grid.heightCount));
  if (surface == 2) AddQuad(face, from, kZ * size.z, kY * size.y, repeats(grid.tileCountY, grid.heightCount));

  constexpr Color grey{.5f, .5f, .5f, 1};
  const Surface& seen = surfaces_[surface];
  seen.Face->Shape = seen.Over->Shape = Ref<Mesh>::New(std::move(face));
  const auto show = [](MeshRenderer& renderer, const Ref<Picture>& picture, const Color& color) {
    renderer.Own.Clear();
    if (picture) renderer.Own.Set(Looks::Texture, picture);
    renderer.Own.Set(Looks::Tint, color);
  };
  show(*seen.Face, tiles.Texture, tiles.Texture ? tiles.TextureColor : grey);
  show(*seen.Over, tiles.AddTexture, tiles.AddColor);
  show(*seen.Edge, nullptr, tiles.Texture ? tiles.SimpleColor : grey);
  seen.Over->Object().Active(static_cast<bool>(tiles.AddTexture));
}

void RoomSurfaces::ChangeSurface(DeployTarget target, const Tiles& tiles) {
  const bool isWall = target == DeployTarget::Wall;
  tiles_[isWall] = tiles;
  if (!isWall) return Cover(0);
  Cover(1), Cover(2);
}

void RoomSurfaces::ChangeSurfaceMesh(SurfaceType type, const Ref<Asset>& model, Vector3 rotation) {
  auto& shown = models_[static_cast<size_t>(type)];
  if (shown) shown->Destroy();
  shown = {};
  if (model) {
    GameObject& made = model->MakeIn(*root_);
    made.LocalRotation = made.LocalRotation * TurnOf(rotation);
    made.LocalScale = Vector3{1, 1, 1} * (room_.Grid.roomRange / 4);
    const bool isDecoration = type == SurfaceType::FloorDecoration || type == SurfaceType::WallDecoration;
    for (Renderer* renderer : made.GetComponentsBelow<Renderer>()) renderer->CastsShadow = isDecoration;
    shown = &made;
  }
  const auto has = [this](SurfaceType which) { return static_cast<bool>(models_[static_cast<size_t>(which)]); };
  surfaces_[0].Face->Object().Parent()->Active(has(SurfaceType::Floor) || has(SurfaceType::FloorDecoration));
  for (int32_t i = 1; i < 3; ++i) surfaces_[i].Face->Object().Parent()->Active(has(SurfaceType::Wall) || has(SurfaceType::WallDecoration));

  // The ground outside lies where what stands on the floor ends below.
  const auto &outdoor = models_[static_cast<size_t>(SurfaceType::Outdoor)],
             &floor = models_[static_cast<size_t>(SurfaceType::FloorDecoration)];
  if (!outdoor || !floor) return;
  float lowest = INFINITY;
  for (const MeshRenderer* renderer : floor->GetComponentsBelow<MeshRenderer>()) {
    Vector3 low, high;
    renderer->Bounds(low, high);
    lowest = std::min(lowest, low.y);
  }
  if (lowest < INFINITY) outdoor->LocalPosition.y = lowest;
}

void RoomSurfaces::ClearSurfaces() {
  for (size_t i = 0; i < std::size(models_); ++i) ChangeSurfaceMesh(static_cast<SurfaceType>(i), nullptr);
}

void RoomSurfaces::ChangeBackground(const Ref<Picture>& picture, const Str& name) {
  backgroundName_ = name;
  if (background_) background_->Object().Destroy();
  background_ = {};
  if (!picture) return;
  const Camera& camera = *room_.Camera.mainCamera;
  const float far = camera.Far * .95f, half = far * std::tan(camera.Degrees * 3.14159265f / 360),
              window = Screen::Size().x / Screen::Size().y;
  MeshRenderer& seen = PutMesh(GameObject::Create("Background", &camera.Object()));
  MeshData mesh;
  AddQuad(mesh, {-half * window, -half, far}, kX * (2 * half * window), kY * (2 * half), {1, 1});
  seen.Shape = Ref<Mesh>::New(std::move(mesh));
  seen.Materials[0]->Keyword(Looks::Unlit, true);
  seen.Own.Set(Looks::Texture, picture);
  background_ = &seen;
}

void RoomSurfaces::EnableSurfaceGrid(bool isOn, DeployTarget target) {
  for (int32_t i = 0; i < 3; ++i) surfaces_[i].Grid->Object().Active(isOn && (target == DeployTarget::Wall) == (i > 0));
}

GameObject& RoomSurfaces::MakeTile() {
  static const Ref<Mesh> plate = [] {
    MeshData mesh;
    AddQuad(mesh, {-.5f, 0, -.5f}, kX, kZ);
    return Ref<Mesh>::New(std::move(mesh));
  }();
  GameObject& tile = GameObject::Create("Tile", root_.get());
  MeshRenderer& renderer = PutMesh(tile, 3010);
  renderer.Shape = plate;
  renderer.Materials[0]->Keyword(Looks::Unlit, true);
  return tile;
}

void RoomSurfaces::LayTile(GameObject& tile, const RangeInfo& range, int32_t wall, const Color& color) const {
  const RoomGrid& grid = room_.Grid;
  const Vector3 size = Vector3{static_cast<float>(range.Width()), static_cast<float>(range.Height()), static_cast<float>(range.Depth())} *
                       grid.TileInterval();
  const Vector3 across = wall == 1 ? kZ * size.z : kX * size.x, up = wall == -1 ? kZ * size.z : kY * size.y;
  const int32_t first = wall == 1 ? range.minZ : range.minX, second = wall == -1 ? range.minZ : range.minY;
  const Vector3 ahead = wall == -1 ? kY : wall == 0 ? kZ : kX;
  tile.Position(grid.GetWorldPosition(first, second, wall) + (across + up) * .5f + ahead * (kAbove * 2));
  tile.LocalRotation = wall == -1 ? Quaternion() : wall == 0 ? Quaternion::Euler(90, 0, 0) : Quaternion::Euler(0, 0, -90);
  tile.LocalScale = wall == -1 ? Vector3{size.x, 1, size.z} : wall == 0 ? Vector3{size.x, 1, size.y} : Vector3{size.y, 1, size.z};
  tile.GetComponent<MeshRenderer>()->Own.Set(Looks::Tint, color);
}

// A lamp above makes the room warm; outside, the place itself says what colours its light has.
void RoomSurfaces::SetLightSetting(LightType type, Vector3 angle, float shadowStrength) {
  Surroundings& now = Surroundings::Now;
  if (type == LightType::Spot) {
    const float sun = .4f + shadowStrength, rest = 1 - sun / 2;
    now = {.Sun = {1.3f * sun, 1.12f * sun, .86f * sun},
           .FromAbove = {.98f * rest, .88f * rest, .8f * rest},
           .FromBelow = {.7f * rest, .54f * rest, .46f * rest},
           .Sky = {.7f, .82f, .88f}};
  }
  now.ToSun = TurnOf(angle) * Vector3{0, 0, -1};
}
