/*
 * Builds flat one-tile meshes in memory from a rectangle with obstacles, from grid lines with
 * blocked cells, or from a drawing in characters. Each way ends in a list of triangles over the
 * crossings of a grid, which MakeMesh turns into polygons, links, detail triangles and a bounding
 * volume tree. MakeGroundMesh goes through MakeGridMesh, while MakeDrawnMesh makes its own
 * triangles so that it can slant the corners.
 */
#include "navigation/Meshwalk/GridMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <vector>

#include "base/Errors.h"
#include "base/Text.h"

namespace Meshwalk {

using namespace Pathfinding;
using Geometry::Vector3;

namespace {

constexpr double kAgentRadius = 0.6, kUnitsPerMeter = 4;
constexpr int32_t kSalt = 1;

int32_t Count(const auto& list) { return static_cast<int32_t>(list.size()); }

// The polygons from `first` on: one is a leaf, more are a node with both halves behind it.
void AddVolumes(const MeshTile& tile, int32_t first, int32_t count, Seq<BVTree<QuantizedPoint>::Node>& nodes) {
  // Starts inside out, so that the first vertex sets both ends.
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
  // Rounds outwards, so a box never gets smaller than its polygons. A subtree over n polygons has
  // 2n - 1 nodes, and an inner node stores that number below zero: 4 polygons give -7, which tells
  // how far to jump to pass over it.
  nodes.Add({{quantize(low, std::floor), quantize(high, std::ceil)}, count == 1 ? first : 1 - 2 * count});
  if (count == 1) return;
  AddVolumes(tile, first, count / 2, nodes);
  AddVolumes(tile, first + count / 2, count - count / 2, nodes);
}

using Triangle = std::array<int32_t, 3>;

// Of the grid's crossings, which are numbered along X first.
std::shared_ptr<const TiledNavMesh> MakeMesh(std::span<const double> xs, std::span<const double> zs, std::span<const Triangle> triangles) {
  if (triangles.empty()) throw ArgumentError("A mesh needs a free cell.");
  const int32_t polygons = Count(triangles);
  MeshTile tile;
  for (double z : zs)
    for (double x : xs) tile.Verts.Add({x, 0, z});

  // Takes the first and last crossing as the extremes, so both lists of lines must ascend.
  const Vector3 margin{1, 1, 1}, low = tile.Verts.front() - margin, high = tile.Verts.back() + margin;
  const Vector3 size = high - low;
  auto mesh = std::make_shared<TiledNavMesh>(low, size.X, size.Z, 1, polygons);

  // Neighbours go along the same edge in opposite directions.
  std::map<std::pair<int32_t, int32_t>, int32_t> edges;
  // Cell corners 0, 1, 4, 3 give the triangles 0-1-4 and 0-4-3. The first has the edge 4 to 0 and
  // the second 0 to 4, so looking up the reverse finds the neighbour. This needs all triangles to
  // wind the same way.
  for (int32_t i = 0; i < polygons; ++i)
    for (int32_t edge = 0; edge < 3; ++edge) edges[{triangles[i][edge], triangles[i][(edge + 1) % 3]}] = i;
  for (const Triangle& corners : triangles) {
    Poly& polygon = tile.Polys.Add({});
    polygon.FirstLink = -1;
    polygon.Verts = {corners[0], corners[1], corners[2]};
    polygon.Flags = 1;
    polygon.VertCount = VERTS_PER_POLYGON;
    polygon.Area.Id = 255;
    for (int32_t edge = 0, last = -1; edge < 3; ++edge) {
      const auto neighbour = edges.find({corners[(edge + 1) % 3], corners[edge]});
      polygon.Neis.Add(neighbour == edges.end() ? 0 : neighbour->second + 1);
      if (neighbour == edges.end()) continue;
      // Chains the polygon's links: the first goes into FirstLink, each later one into Next of the
      // one before, and -1 ends the chain.
      const int32_t place = Count(tile.Links);
      (last < 0 ? polygon.FirstLink : tile.Links.At(last).Next) = place;
      // The salt sits above the bits of the polygon's index and must equal the tile's Salt set
      // below.
      tile.Links.Add({PolyId(kSalt << mesh->polyBits | neighbour->second), -1, edge, BoundarySide::Internal});
      last = place;
    }
    tile.DetailMeshes.Add({0, 0, Count(tile.DetailTris), 1});
    tile.DetailTris.Add({0, 1, 2, 0});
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
  // Needs the header's bounds, since the boxes are counted from their minimum.
  AddVolumes(tile, 0, polygons, tile.BVTree.emplace().nodes);
  header.BvNodeCount = Count(tile.BVTree->nodes);

  tile.Salt = kSalt;
  tile.DetailVerts = empty;
  tile.OffMeshConnections = empty;
  mesh->AddTile(std::move(tile));
  return mesh;
}

}  // namespace

std::shared_ptr<const TiledNavMesh> MakeGroundMesh(const GroundRect& walkable, std::span<const GroundRect> obstacles) {
  // Obstacles grow by the agent's radius, so that the mesh can treat an agent as a point: 2 to 4
  // becomes 1.4 to 4.6. Their edges become grid lines, so a cell lies either wholly within a grown
  // obstacle or outside it.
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
    // Written as a negation so that a NaN is dropped too.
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
  // As many lines as nx bound nx - 1 cells. A cell number past the end makes at() throw.
  std::vector<bool> isBlocked((nx - 1) * (nz - 1));
  for (auto [i, j] : blocked) isBlocked.at(j * (nx - 1) + i) = true;
  std::vector<Triangle> triangles;
  for (int32_t j = 0; j < nz - 1; ++j) {
    for (int32_t i = 0; i < nx - 1; ++i) {
      if (isBlocked[j * (nx - 1) + i]) continue;
      const int32_t v00 = j * nx + i, v01 = v00 + nx;
      triangles.push_back({v00, v00 + 1, v01 + 1});
      triangles.push_back({v00, v01 + 1, v01});
    }
  }
  return MakeMesh(xs, zs, triangles);
}

std::shared_ptr<const TiledNavMesh> MakeDrawnMesh(std::string_view drawing, double cellSize) {
  std::vector<std::string_view> rows = Split(drawing, '\n');
  while (!rows.empty() && rows.back().empty()) rows.pop_back();
  if (rows.empty()) throw ArgumentError("There is no drawing.");
  std::ranges::reverse(rows);  // from south to north
  const int32_t width = Count(std::ranges::max(rows, {}, &std::string_view::size)), height = Count(rows);
  const auto isFree = [&](int32_t i, int32_t j) {
    // Rows may differ in length; what is beyond a row's end counts as blocked.
    return i >= 0 && j >= 0 && j < height && i < Count(rows[j]) && rows[j][i] != '#' && rows[j][i] != ' ';
  };
  const auto lines = [&](int32_t count) {
    std::vector<double> places;
    // Centred on the origin: 3 cells of size 2 have lines at -3, -1, 1 and 3.
    for (int32_t i = 0; i <= count; ++i) places.push_back((i - count / 2.) * cellSize);
    return places;
  };

  // The corner of a cell that lies between two sides beyond which all is unlike it: 0 is the lower left one, and so on to
  // the right around. None if its sides are otherwise.
  constexpr int32_t kNone = -1;
  const auto corner = [&](int32_t i, int32_t j, auto isLike) {
    const bool left = isLike(i - 1, j), right = isLike(i + 1, j), below = isLike(i, j - 1), above = isLike(i, j + 1);
    if (left == right || below == above) return kNone;
    // If the cell is like those to its left and below, the odd corner is the upper right one, 2.
    return below ? left ? 2 : 3 : left ? 1 : 0;
  };
  const auto cut = [&](int32_t i, int32_t j) { return isFree(i, j) ? corner(i, j, isFree) : kNone; };
  const auto isWhole = [&](int32_t i, int32_t j) { return isFree(i, j) && cut(i, j) == kNone; };

  std::vector<Triangle> triangles;
  for (int32_t j = 0; j < height; ++j) {
    for (int32_t i = 0; i < width; ++i) {
      const int32_t v00 = j * (width + 1) + i, v01 = v00 + width + 1;
      // Three corners in a row from here wind the same way wherever they start, as MakeMesh needs.
      const int32_t around[] = {v00, v00 + 1, v01 + 1, v01};
      const auto add = [&](int32_t first) { triangles.push_back({around[first % 4], around[(first + 1) % 4], around[(first + 2) % 4]}); };
      if (isWhole(i, j)) {
        add(0);
        add(2);
      } else if (isFree(i, j)) {
        // For a cut corner 2 this takes 3, 0 and 1.
        add(cut(i, j) + 1);  // without that corner
      } else if (const int32_t filled = corner(i, j, [&](int32_t x, int32_t z) { return !isWhole(x, z); }); filled != kNone) {
        // For corner 0 this takes 3, 0 and 1, so a blocked cell between two whole ones is half
        // filled and a staircase of cells becomes a slanted wall.
        add(filled + 3);  // around it
      }
    }
  }
  return MakeMesh(lines(width), lines(height), triangles);
}

}  // namespace Meshwalk
