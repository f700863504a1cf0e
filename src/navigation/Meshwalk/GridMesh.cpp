#include "navigation/Meshwalk/GridMesh.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"

namespace Meshwalk {

using namespace Pathfinding;
using Geometry::Vector3;

namespace {

constexpr double kAgentRadius = 0.6, kUnitsPerMeter = 4;
constexpr int32_t kSalt = 1;

int32_t Count(const auto& list) { return static_cast<int32_t>(list.size()); }

// The polygons from `first` on: one is a leaf, more are a node with both halves behind it.
void AddVolumes(const MeshTile& tile, int32_t first, int32_t count, Seq<BVTree<QuantizedPoint>::Node>& nodes) {
  Vector3 low = tile.Header.Bounds.Max, high = tile.Header.Bounds.Min;
  for (int32_t i = first; i < first + count; ++i) {
    for (int32_t corner : tile.Polys[i].Verts) {
      low = Min(low, tile.Verts[corner]);
      high = Max(high, tile.Verts[corner]);
    }
  }
  const auto quantize = [&](const Vector3& point, double (*round)(double)) {
    const Vector3 units = (point - tile.Header.Bounds.Min) * kUnitsPerMeter;
    return QuantizedPoint{ToInt(round(units.X)), ToInt(round(units.Y)), ToInt(round(units.Z))};
  };
  nodes.Add({{quantize(low, std::floor), quantize(high, std::ceil)}, count == 1 ? first : 1 - 2 * count});
  if (count == 1) return;
  AddVolumes(tile, first, count / 2, nodes);
  AddVolumes(tile, first + count / 2, count - count / 2, nodes);
}

}  // namespace

std::shared_ptr<const TiledNavMesh> MakeGroundMesh(const GroundRect& walkable, std::span<const GroundRect> obstacles) {
  std::vector<double> xs{walkable.MinX, walkable.MaxX}, zs{walkable.MinZ, walkable.MaxZ};
  std::vector<GroundRect> grown;
  // To the millimetre, or sums that should be equal would leave cells as thin as a rounding error.
  const auto line = [](double value) { return std::round(value * 1000) / 1000; };
  for (const GroundRect& each : obstacles) {
    grown.push_back(
        {line(each.MinX - kAgentRadius), line(each.MinZ - kAgentRadius), line(each.MaxX + kAgentRadius), line(each.MaxZ + kAgentRadius)});
    xs.insert(xs.end(), {grown.back().MinX, grown.back().MaxX});
    zs.insert(zs.end(), {grown.back().MinZ, grown.back().MaxZ});
  }
  const auto tidy = [](std::vector<double>& lines, double low, double high) {
    std::erase_if(lines, [&](double line) { return !(line >= low && line <= high); });
    std::sort(lines.begin(), lines.end());
    lines.erase(std::unique(lines.begin(), lines.end()), lines.end());
  };
  tidy(xs, walkable.MinX, walkable.MaxX);
  tidy(zs, walkable.MinZ, walkable.MaxZ);

  std::vector<std::pair<int32_t, int32_t>> blocked;
  for (size_t i = 0; i + 1 < xs.size(); ++i) {
    for (size_t j = 0; j + 1 < zs.size(); ++j) {
      const bool covered = std::any_of(grown.begin(), grown.end(), [&](const GroundRect& each) {
        return each.MinX <= xs[i] && each.MaxX >= xs[i + 1] && each.MinZ <= zs[j] && each.MaxZ >= zs[j + 1];
      });
      if (covered) blocked.push_back({static_cast<int32_t>(i), static_cast<int32_t>(j)});
    }
  }
  return MakeGridMesh(xs, zs, blocked);
}

std::shared_ptr<const TiledNavMesh> MakeGridMesh(std::span<const double> xs, std::span<const double> zs,
                                                 std::span<const std::pair<int32_t, int32_t>> blocked) {
  const int32_t nx = Count(xs), nz = Count(zs);
  if (nx < 2 || nz < 2) throw ArgumentError("A grid needs two lines along each axis.");

  MeshTile tile;
  for (double z : zs)
    for (double x : xs) tile.Verts.Add({x, 0, z});

  // Each free cell's first polygon, the one at its lower right; the other follows it.
  constexpr int32_t kNone = -1;
  std::vector<int32_t> cells((nx - 1) * (nz - 1));
  for (auto [i, j] : blocked) cells.at(j * (nx - 1) + i) = kNone;
  int32_t polygons = 0;
  for (int32_t& cell : cells)
    if (cell != kNone) cell = std::exchange(polygons, polygons + 2);
  if (polygons == 0) throw ArgumentError("A mesh needs a free cell.");
  const auto polygonAt = [&](int32_t i, int32_t j, int32_t which) {
    const int32_t cell = i < 0 || j < 0 || i >= nx - 1 || j >= nz - 1 ? kNone : cells[j * (nx - 1) + i];
    return cell == kNone ? kNone : cell + which;
  };

  const Vector3 margin{1, 1, 1}, low = tile.Verts.front() - margin, high = tile.Verts.back() + margin;
  const Vector3 size = high - low;
  auto mesh = std::make_shared<TiledNavMesh>(low, size.X, size.Z, 1, polygons);

  const auto add = [&](std::initializer_list<int32_t> corners, std::initializer_list<int32_t> neighbours) {
    Poly& polygon = tile.Polys.Add({});
    polygon.FirstLink = -1;
    polygon.Verts = corners;
    polygon.Flags = 1;
    polygon.VertCount = VERTS_PER_POLYGON;
    polygon.Area.Id = 255;
    int32_t edge = 0, last = -1;
    for (int32_t neighbour : neighbours) {
      polygon.Neis.Add(neighbour + 1);
      if (neighbour != kNone) {
        const int32_t place = Count(tile.Links);
        (last < 0 ? polygon.FirstLink : tile.Links.At(last).Next) = place;
        tile.Links.Add({PolyId(kSalt << mesh->polyBits | neighbour), -1, edge, BoundarySide::Internal});
        last = place;
      }
      ++edge;
    }
    tile.DetailMeshes.Add({0, 0, Count(tile.DetailTris), 1});
    tile.DetailTris.Add({0, 1, 2, 0});
  };
  for (int32_t j = 0; j < nz - 1; ++j) {
    for (int32_t i = 0; i < nx - 1; ++i) {
      const int32_t lower = polygonAt(i, j, 0), upper = polygonAt(i, j, 1), v00 = j * nx + i, v01 = v00 + nx;
      if (lower == kNone) continue;
      add({v00, v00 + 1, v01 + 1}, {polygonAt(i, j - 1, 1), polygonAt(i + 1, j, 1), upper});
      add({v00, v01 + 1, v01}, {lower, polygonAt(i, j + 1, 0), polygonAt(i - 1, j, 0)});
    }
  }

  auto& header = tile.Header;
  header.PolyCount = header.OffMeshBase = header.DetailMeshCount = header.DetailTriCount = polygons;
  header.VertCount = Count(tile.Verts);
  header.MaxLinkCount = Count(tile.Links);
  header.WalkableHeight = 2;
  header.WalkableRadius = kAgentRadius;
  header.WalkableClimb = 0.9;
  header.Bounds = {low, high};
  header.BvQuantFactor = kUnitsPerMeter;
  AddVolumes(tile, 0, polygons, tile.BVTree.emplace().nodes);
  header.BvNodeCount = Count(tile.BVTree->nodes);

  tile.Salt = kSalt;
  tile.DetailVerts = empty;
  tile.OffMeshConnections = empty;
  mesh->AddTile(std::move(tile));
  return mesh;
}

}  // namespace Meshwalk
