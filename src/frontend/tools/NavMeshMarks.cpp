// The navigation mesh of the player's zone: its polygons with their numbers, and lines from each to those that can be reached from it.
#include <algorithm>

#include "base/Format.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "engine/Drawing/Lines.h"
#include "frontend/kit/Client.h"
#include "frontend/tools/Overlays.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"

using engine::Color, engine::MeshData, engine::Vector3, engine::Vertex;

namespace Overlays {
namespace {

// The polygons float kAbove over the mesh, so that the ground doesn't cover them.
constexpr float kAlpha = .52f, kAbove = .15f;
constexpr uint8_t kPalette[][3] = {{255, 64, 64}, {64, 64, 64},  {133, 64, 133},  {64, 64, 133},   {133, 64, 64},
                                   {64, 255, 64}, {64, 64, 255}, {153, 230, 102}, {102, 230, 153}, {179, 26, 77}};

Vector3 ToScene(const Meshwalk::Geometry::Vector3& p) {
  return {static_cast<float>(p.X), static_cast<float>(p.Y), static_cast<float>(p.Z)};
}
// Over the polygon's middle.
Vector3 LabelOf(const Meshwalk::Face& face) {
  // The highest corner sets the height, so that a label on a slope isn't buried: corners at 0, 1
  // and 2 give 2.25.
  const Vector3 a = ToScene(face.Corners[0]), b = ToScene(face.Corners[1]), c = ToScene(face.Corners[2]);
  return {(a.x + b.x + c.x) / 3, std::max({a.y, b.y, c.y}) + .25f, (a.z + b.z + c.z) / 3};
}

// Splits the corners into a fan from the first, so they must follow a convex outline in order:
// four give the triangles 0-1-2 and 0-2-3. Indices count on from the vertices already in the mesh,
// which is why first is taken before new ones are added.
void Add(MeshData& mesh, std::initializer_list<Vector3> corners, const uint8_t (&color)[3]) {
  const auto first = static_cast<uint32_t>(mesh.Vertices.size());
  for (const Vector3 corner : corners)
    mesh.Vertices.push_back({.Position = corner, .Normal = {0, 1, 0}, .Color = {color[0], color[1], color[2], 255}});
  for (uint32_t i = 2; i < corners.size(); ++i) mesh.Indices.insert(mesh.Indices.end(), {first, first + i - 1, first + i});
}
void AddLine(MeshData& mesh, Vector3 from, Vector3 to) {
  constexpr float kWidth = .1f;
  // side lies flat and at a right angle to the way; on level ground it is half the width long: a
  // way of (3, 0, 4) gives (.04, 0, -.03). The lower bound of .01 keeps a way of no length from
  // dividing by zero.
  const Vector3 way = to - from, side = Vector3{way.z, 0, -way.x} * (kWidth / 2 / std::max(way.Length(), .01f));
  Add(mesh, {from - side, to - side, to + side, from + side}, {255, 255, 0});
}

void Show(GameObject& parent, const char* name, MeshData&& data, float alpha) {
  if (data.Vertices.empty()) return;
  auto& shown = GameObject::Create(name, &parent).AddComponent<engine::MeshRenderer>();
  shown.Shape = Ref<engine::Mesh>::New(std::move(data));
  shown.CastsShadow = false;
  const auto look = Ref<engine::Material>::New();
  look->Queue = 3000;
  look->Keyword(engine::Looks::Unlit, true);
  // The vertex colours are opaque, so only this alpha makes the polygons translucent.
  look->Values.Set(engine::Looks::Tint, Color{1, 1, 1, alpha});
  shown.Materials.push_back(look);
}

// Takes the marks away once there is no player; the texts and meshes hang below its object.
class NavMesh_DEBUG final : public engine::Component {
  void Update() override {
    if (!client().Player) Object().Destroy();
  }
};

}  // namespace

// A mesh for each tile: there may be thousands of polygons.
GameObject& NavMesh(int32_t) {
  GameObject& root = GameObject::Create("debugNavMesh").AddComponent<NavMesh_DEBUG>().Object();
  const auto& info = client().NavInfo;
  // Without a mesh the caller still gets an object, just an empty one.
  if (!info || !info->navMeshQuery) return root;
  const Meshwalk::TiledNavMesh& mesh = *info->navMeshQuery->NavMesh;
  // Runs on across the tiles, so two faces in a row never share a colour; after ten the palette
  // begins again.
  size_t color = 0;
  for (const auto& tile : mesh.tiles()) {
    MeshData polygons, links;
    for (const Meshwalk::Face& face : mesh.FacesOf(tile)) {
      const Vector3 up{0, kAbove, 0}, label = LabelOf(face);
      color = (color + 1) % std::size(kPalette);
      // Seen from above they run clockwise, or nobody sees them.
      const size_t second = face.Turn > 0 ? 2 : 1;
      // 3 - second is the other corner: with Turn above 0 they go 0, 2, 1, else 0, 1, 2.
      Add(polygons, {ToScene(face.Corners[0]) + up, ToScene(face.Corners[second]) + up, ToScene(face.Corners[3 - second]) + up},
          kPalette[color]);
      auto& text = GameObject::Create(Format("PolyId_{0}", face.Id.Id), &root).AddComponent<engine::SceneText>();
      text.Text = Format("{0}", face.Id.Id);
      text.Size = .25f;
      text.Object().LocalPosition = label;
      // A negative To is no index into Faces() and gets no line. The others run from label to
      // label, raised by 1 to stay clear of the numbers.
      for (const Meshwalk::Portal& portal : mesh.Portals(face))
        if (portal.To >= 0)
          AddLine(links, label + Vector3{0, 1, 0}, LabelOf(mesh.Faces()[static_cast<size_t>(portal.To)]) + Vector3{0, 1, 0});
    }
    Show(root, "Polygons", std::move(polygons), kAlpha);
    Show(root, "Links", std::move(links), 1);
  }
  return root;
}

}  // namespace Overlays
