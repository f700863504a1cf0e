/*
 * Takes in tiles and turns them into flat lists of faces, triangles, portals and steps that name
 * each other by index. AddTile checks a tile as a whole before it changes anything, then adds all
 * its faces, then their portals, and last joins links that waited for this tile. The queries rely
 * on these checks and don't repeat them. An id holds salt, tile slot and polygon index, so the
 * constructor's split into bits governs both the making and the reading of ids. Portals and steps
 * run in parallel: what changes one must change the other.
 */
#include "navigation/Meshwalk/TiledNavMesh.h"

#include <bit>
#include <cmath>

#include "base/Errors.h"
#include "base/Format.h"
#include "navigation/Meshwalk/Ground.h"

namespace Meshwalk {

using namespace Pathfinding;
using Geometry::Vector3;

namespace {

// The bits that tell `count` things apart.
int32_t BitsFor(int32_t count) { return count <= 1 ? 0 : std::bit_width(static_cast<uint32_t>(count) - 1); }

void Require(bool holds, const char* what, int64_t index) {
  if (!holds) throw FormatError(Format("Damaged navigation mesh: {0} {1}", what, index));
}

// The index comes in 64 bits, so that sums of damaged values are compared before they could
// overflow.
template <class List>
void RequireIndex(int64_t index, const List& list, const char* what) {
  Require(index >= 0 && index < static_cast<int64_t>(list.size()), what, index);
}

bool IsFinite(const Vector3& v) { return std::isfinite(v.X) && std::isfinite(v.Y) && std::isfinite(v.Z); }

// An index from 0 up names a polygon; a negative one leads that many nodes further on, at most to
// the end. Of 10 nodes, number 4 may hold -6, since 4 + 6 = 10, but not -7. A tile without a tree
// passes.
template <class Point>
void CheckTree(const std::optional<BVTree<Point>>& tree, const Seq<Poly>& polygons) {
  if (!tree) return;
  const auto count = static_cast<int64_t>(tree->nodes.size());
  for (int64_t i = 0; i < count; ++i) {
    const int64_t index = tree->nodes[i].Index;
    if (index >= 0) RequireIndex(index, polygons, "bounding volume of polygon");
    Require(i - index <= count || index >= 0, "bounding volume of subtree", index);
  }
}

bool IsConnection(const Poly& polygon) { return polygon.PolyType == PolygonType::OffMeshConnection; }

}  // namespace

// With 100 tiles and 1000 polygons the slot takes 7 bits and the polygon 10, which leaves 15 for
// the salt. The salt gets 31 at most, because Check shifts a 32-bit number by that count. Negative
// counts give 0 bits here and are turned down below.
TiledNavMesh::TiledNavMesh(const Vector3& origin, double tileWidth, double tileHeight, int32_t maxTiles, int32_t maxPolys)
    : origin(origin),
      tileWidth(tileWidth),
      tileHeight(tileHeight),
      maxTiles(maxTiles),
      maxPolys(maxPolys),
      tileBits(BitsFor(maxTiles)),
      polyBits(BitsFor(maxPolys)),
      saltBits(std::min(31, 32 - tileBits - polyBits)) {
  if (!IsFinite(origin)) throw OutOfRangeError("origin", "The origin of a navigation mesh must be a place.");
  // Put as a negation so that NaN, which fails every comparison, is turned down too.
  if (!(tileWidth > 0 && tileHeight > 0 && std::isfinite(tileWidth) && std::isfinite(tileHeight)))
    throw OutOfRangeError("tileWidth", "The tiles of a navigation mesh must have a size.");
  if (maxTiles < 0 || maxPolys < 0 || saltBits < 1) throw OutOfRangeError("maxPolys", "A navigation mesh can't have so many polygons.");
}

void TiledNavMesh::AddTile(MeshTile tile) {
  const auto& header = tile.Header;
  // A second tile for the same place is ignored without an error.
  if (GetTileAt(header.X, header.Y, header.Layer)) return;
  const auto slot = static_cast<int32_t>(tiles_.size());
  Require(slot < maxTiles, "tile", slot);
  // Throws before anything is added, so a damaged tile leaves the mesh as it was.
  Check(tile, slot);

  // Taken before the move: `header` refers into `tile` and must not be read after it.
  const TileFaces own{static_cast<uint32_t>(tile.Salt), static_cast<int32_t>(faces_.size()), header.PolyCount};
  tiles_.push_back(std::move(tile));
  tileFaces_.push_back(own);
  const MeshTile& added = tiles_.back();
  for (int32_t i = 0; i < own.Count; ++i) AddFace(added, i);
  // Only after all faces are there, since a portal may lead to a later face of the same tile.
  for (int32_t i = 0; i < own.Count; ++i) AddPortals(added, i);
  // Links to tiles that weren't there yet have -1 as their goal. Each new tile gives them another
  // try, and those that find their face leave the list.
  std::erase_if(openLinks_, [this](const OpenLink& link) {
    const Face* to = Find(link.To);
    if (to) portals_[link.Portal].To = steps_[link.Portal].To = IndexOf(*to);
    return to;
  });
}

// So that nothing behind this needs to look at an index again.
void TiledNavMesh::Check(const MeshTile& tile, int32_t slot) const {
  const bool isWhole = !tile.Polys.IsNull() && !tile.Verts.IsNull() && !tile.Links.IsNull() && !tile.DetailMeshes.IsNull() &&
                       !tile.DetailVerts.IsNull() && !tile.DetailTris.IsNull() && !tile.OffMeshConnections.IsNull();
  // Comes first, as all that follows asks these lists for their size or items.
  Require(isWhole, "an absent list in tile", slot);
  const auto& header = tile.Header;
  const auto salt = static_cast<uint32_t>(tile.Salt);
  // A salt of 0 would give polygon 0 of slot 0 the id 0, which means null. One that is too wide
  // would lose its upper bits in the id.
  Require(salt > 0 && salt >> saltBits == 0, "salt", tile.Salt);
  // The index must fit into its bits, or it would run into the slot: 10 bits allow 1024 polygons,
  // the last with index 1023.
  Require(header.PolyCount == static_cast<int64_t>(tile.Polys.size()) && header.PolyCount <= int64_t{1} << polyBits, "polygon count",
          header.PolyCount);
  // The difference is finite only if both bounds are, so one test covers the two.
  const Vector3 size = header.Bounds.Max - header.Bounds.Min;
  Require(IsFinite(size) && size.X >= 0 && size.Y >= 0 && size.Z >= 0, "bounds of tile", slot);
  for (size_t i = 0; i < tile.Verts.size(); ++i) Require(IsFinite(tile.Verts[i]), "vertex", static_cast<int64_t>(i));
  for (size_t i = 0; i < tile.DetailVerts.size(); ++i) Require(IsFinite(tile.DetailVerts[i]), "detail vertex", static_cast<int64_t>(i));
  CheckTree(tile.BVTree, tile.Polys);
  CheckTree(tile.BVTreeVector, tile.Polys);

  // Shared by all polygons of the tile, so no two of them can hold the same link.
  std::vector<bool> seenLinks(tile.Links.size());
  int64_t triangles = 0;
  for (size_t i = 0; i < tile.Polys.size(); ++i) {
    const Poly& polygon = tile.Polys[i];
    const auto index = static_cast<int64_t>(i);
    Require(polygon.VertCount > 0 && polygon.VertCount <= VERTS_PER_POLYGON, "corner count", polygon.VertCount);
    Require(polygon.Verts.size() >= static_cast<size_t>(polygon.VertCount), "corners of polygon", index);
    for (int32_t k = 0; k < polygon.VertCount; ++k) RequireIndex(polygon.Verts[k], tile.Verts, "corner");
    // Neighbours count from 1; 0 and negative numbers name no polygon of this tile and pass.
    for (int32_t neighbour : polygon.Neis)
      if (neighbour > 0) RequireIndex(neighbour - 1, tile.Polys, "neighbour");
    CheckLinks(tile, slot, polygon, seenLinks);

    if (IsConnection(polygon)) continue;
    RequireIndex(index, tile.DetailMeshes, "detail mesh");
    const auto& detail = tile.DetailMeshes[i];
    const int64_t first = detail.TriangleIndex, count = detail.TriangleCount, all = static_cast<int64_t>(tile.DetailTris.size());
    // Each belongs to one polygon, so that damaged counts can't ask for more than there is.
    triangles += count;
    Require(first >= 0 && count >= 0 && first + count <= all && triangles <= all, "detail triangles of polygon", index);
    // Corners below the corner count are the polygon's own, the others go on in the tile's detail
    // vertices. With 3 corners and a VertexIndex of 20, corner 4 is detail vertex 20 + 4 - 3 = 21.
    for (int64_t t = first; t < first + count; ++t) {
      const auto& triangle = tile.DetailTris[t];
      for (int64_t corner : {triangle.VertexHash0, triangle.VertexHash1, triangle.VertexHash2})
        if (corner < 0 || corner >= polygon.VertCount)
          RequireIndex(corner < 0 ? corner : detail.VertexIndex + corner - polygon.VertCount, tile.DetailVerts, "detail corner");
    }
  }
}

// Follows the polygon's chain of links up to -1. As each link may be met only once, the loops in
// AddPortals are sure to end.
void TiledNavMesh::CheckLinks(const MeshTile& tile, int32_t slot, const Poly& polygon, std::vector<bool>& seen) const {
  for (int32_t next = polygon.FirstLink; next != -1;) {
    RequireIndex(next, tile.Links, "link");
    Require(!seen[next], "endless links at", next);
    seen[next] = true;
    const Link& link = tile.Links[next];
    const PolyId to = link.Reference;
    // The tile isn't in the mesh yet, so Find can't help: links into its own slot are compared
    // with the tile itself. Links to other slots are looked up later, when portals are made.
    const bool within = !to.IsNull() && Bits(to, polyBits, tileBits) == static_cast<uint32_t>(slot);
    Require(!within ||
                (Bits(to, polyBits + tileBits, saltBits) == static_cast<uint32_t>(tile.Salt) && Bits(to, 0, polyBits) < tile.Polys.size()),
            "linked polygon", to.Id);
    // A link of an off-mesh connection has no edge to cross.
    Require(link.OffLink || (link.Edge >= 0 && link.Edge < polygon.VertCount) || IsConnection(polygon) ||
                (within && IsConnection(tile.Polys[Bits(to, 0, polyBits)])),
            "linked edge", link.Edge);
    next = link.Next;
  }
}

// The tile must already be the last in tiles_ and tileFaces_: the id and the neighbours' indices
// are derived from there.
void TiledNavMesh::AddFace(const MeshTile& tile, int32_t index) {
  const Poly& polygon = tile.Polys[index];
  Face face{};
  face.Id = PolyId(GetPolyRefBase(&tile).Id | index);
  face.Type = polygon.PolyType;
  face.Area = polygon.Area.Id;
  face.CornerCount = polygon.VertCount;
  for (int32_t k = 0; k < VERTS_PER_POLYGON; ++k) {
    // A polygon with fewer than three corners repeats its last one, so a connection from a to b
    // becomes a, b, b. Its Turn is then 0, and IsOver never holds for it.
    face.Corners[k] = tile.Verts[polygon.Verts[std::min(k, polygon.VertCount - 1)]];
    const int32_t neighbour = static_cast<size_t>(k) < polygon.Neis.size() ? polygon.Neis[k] : 0;
    // If the tile's faces begin at 100, neighbour 3 becomes face 102.
    face.Neighbours[k] = neighbour < 0 ? Face::Border : neighbour == 0 ? Face::Wall : tileFaces_.back().First + neighbour - 1;
  }
  const double turn = Turn2D(face.Corners[0], face.Corners[1], face.Corners[2]);
  face.Turn = turn > 0 ? 1 : turn < 0 ? -1 : 0;

  if (!IsConnection(polygon)) {
    const auto& detail = tile.DetailMeshes[index];
    face.FirstTriangle = triangles_.size();
    face.TriangleCount = detail.TriangleCount;
    for (int32_t t = 0; t < detail.TriangleCount; ++t) {
      const auto& triangle = tile.DetailTris[detail.TriangleIndex + t];
      const auto corner = [&](int32_t i) {
        return i < polygon.VertCount ? face.Corners[i] : tile.DetailVerts[detail.VertexIndex + i - polygon.VertCount];
      };
      triangles_.push_back({{corner(triangle.VertexHash0), corner(triangle.VertexHash1), corner(triangle.VertexHash2)}});
    }
  }
  faces_.push_back(face);
}

// Makes the portals of one face from its chain of links. Must be called for the faces in their
// order, since firstPortals_ only notes where each one's portals end.
void TiledNavMesh::AddPortals(const MeshTile& tile, int32_t index) {
  const Face& face = FacesOf(tile)[index];
  const auto links = [&](int32_t polygon, auto visit) {
    for (int32_t i = tile.Polys[polygon].FirstLink; i != -1; i = tile.Links[i].Next) visit(tile.Links[i]);
  };
  links(index, [&](const Link& link) {
    if (link.Reference.IsNull()) return;
    const Face* to = Find(link.Reference);
    // Edge 0 or less means the first corner of a connection, a higher one the second, if it has
    // two.
    const auto end = [](const Face& connection, int32_t edge) { return connection.Corners[edge > 0 && connection.CornerCount > 1]; };
    Portal portal{{}, {}, to ? IndexOf(*to) : -1, static_cast<int16_t>(link.Edge), link.BMin == 0 && link.BMax == 0};
    if (face.Type == PolygonType::OffMeshConnection) {
      portal.Left = portal.Right = end(face, link.Edge);
    } else if (to && to->Type == PolygonType::OffMeshConnection) {
      // The connection's own link back knows which of its ends lies here.
      portal.Edge = -1;
      links(Bits(to->Id, 0, polyBits), [&](const Link& back) {
        if (back.Reference == face.Id) portal.Left = portal.Right = end(*to, back.Edge);
      });
    } else if (link.Edge >= 0 && link.Edge < face.CornerCount) {
      const Vector3 &a = face.Corners[link.Edge], &b = face.Corners[(link.Edge + 1) % face.CornerCount];
      // The bounds are parts of 255 along the edge: 51 and 204 leave the stretch from 0.2 to 0.8.
      portal.Right = portal.IsWhole ? a : Lerp(a, b, link.BMin / 255.0);
      portal.Left = portal.IsWhole ? b : Lerp(a, b, link.BMax / 255.0);
      // Seen from inside, the edge of a face that turns the other way runs from left to right.
      if (face.Turn < 0) std::swap(portal.Left, portal.Right);
    } else {
      return;
    }
    // Before the push, the size is the index that the portal is about to get, in portals_ and
    // steps_ alike.
    if (!to) openLinks_.push_back({static_cast<int32_t>(portals_.size()), link.Reference});
    portals_.push_back(portal);
    steps_.push_back({portal.Middle(), portal.To});
  });
  // Pushed for a face without portals too, or the places of all later faces would shift.
  firstPortals_.push_back(portals_.size());
}

// Null if there is none. The pointer holds only until the next AddTile, which may move the tiles.
const MeshTile* TiledNavMesh::GetTileAt(int32_t x, int32_t y, int32_t layer) const noexcept {
  for (const MeshTile& tile : tiles_)
    if (tile.Header.X == x && tile.Header.Y == y && tile.Header.Layer == layer) return &tile;
  return nullptr;
}

// With 10 polygon bits and 7 tile bits, salt 1 in slot 3 gives 1 << 17 | 3 << 10 = 134144; the
// polygon's index fills the low bits. The slot comes from the address, so the tile must be the one
// inside tiles_, not a copy.
PolyId TiledNavMesh::GetPolyRefBase(const MeshTile* tile) const noexcept {
  if (!tile) return PolyId::Null;
  const auto slot = static_cast<uint32_t>(tile - tiles_.data());
  return PolyId(static_cast<int32_t>(static_cast<uint32_t>(tile->Salt) << (polyBits + tileBits) | slot << polyBits));
}

// Leaves both pointers as they were if the id isn't found.
bool TiledNavMesh::TryGetTileAndPolyByRef(PolyId id, const MeshTile*& tile, const Poly*& poly) const noexcept {
  const Face* face = Find(id);
  if (!face) return false;
  tile = &TileOf(*face);
  poly = &tile->Polys[Bits(id, 0, polyBits)];
  return true;
}

bool TiledNavMesh::CheckOffMeshLink(PolyId id) const noexcept {
  const Face* face = Find(id);
  return face && face->Type == PolygonType::OffMeshLink;
}

// Searches the steps, whose place in their list is also the portal's place. Gives the first of
// several portals between the two, and null if none leads there or its tile hasn't been added.
const Portal* TiledNavMesh::PortalTo(const Face& from, const Face& to) const noexcept {
  const int32_t index = IndexOf(to);
  for (const Step& step : Steps(IndexOf(from)))
    if (step.To == index) return &portals_[&step - steps_.data()];
  return nullptr;
}

bool TiledNavMesh::IsOver(const Face& face, const Vector3& pos) noexcept {
  // A point on the edge of two faces must not fall between them by a rounding error.
  constexpr double kSlack = -1e-9;
  // Multiplied by Turn, the three tests hold for corners in either direction. The height of the
  // point plays no part.
  const auto& [a, b, c] = face.Corners;
  const double turn = face.Turn;
  return turn != 0 && Turn2D(a, b, pos) * turn >= kSlack && Turn2D(b, c, pos) * turn >= kSlack && Turn2D(c, a, pos) * turn >= kSlack;
}

// A point over the face comes back unchanged, with its own height. Another goes to the nearest
// place on the three edges, measured on the ground, and gets its height from that edge.
Vector3 TiledNavMesh::ClosestOnGround(const Face& face, const Vector3& pos) noexcept {
  if (IsOver(face, pos)) return pos;
  Vector3 closest = face.Corners[0];
  double best = INFINITY;
  for (int k = 0; k < VERTS_PER_POLYGON; ++k) {
    const Vector3 &from = face.Corners[k], &to = face.Corners[(k + 1) % VERTS_PER_POLYGON];
    const Vector3 point = Lerp(from, to, NearestOnSegment2D(from, to, pos));
    const double distance = DistanceSquared2D(point, pos);
    if (distance < best) best = distance, closest = point;
  }
  return closest;
}

// Unlike ClosestOnGround it gives the height of the detail triangles, if one of them holds the
// point.
Vector3 TiledNavMesh::ClosestPoint(const Face& face, const Vector3& pos) const noexcept {
  Vector3 closest = ClosestOnGround(face, pos);
  ClosestHeight(face, closest, closest.Y);
  return closest;
}

// The first triangle that holds the point decides. If none does, `height` isn't touched, so
// callers can pass the point's own Y and keep it.
bool TiledNavMesh::ClosestHeight(const Face& face, const Vector3& pos, double& height) const noexcept {
  // A point that was moved onto an edge may miss it by a rounding error.
  constexpr double kSlack = 1e-9;
  const Triangle* triangles = triangles_.data() + face.FirstTriangle;
  for (int32_t i = 0; i < face.TriangleCount; ++i) {
    const auto& [a, b, c] = triangles[i].Corners;
    const Vector3 ab = b - a, ac = c - a, ap = pos - a;
    const double area = Cross2D(ab, ac);
    // A triangle without an area on the ground can't be divided by.
    if (area == 0) continue;
    // The shares of b and c; dividing by the signed area makes them positive inside, whichever way
    // the corners turn. With heights 0, 2 and 4 and shares 0.25 and 0.5, the height is 0.5 + 2 =
    // 2.5.
    const double toB = Cross2D(ap, ac) / area, toC = Cross2D(ab, ap) / area;
    if (toB < -kSlack || toC < -kSlack || toB + toC > 1 + kSlack) continue;
    height = a.Y + ab.Y * toB + ac.Y * toC;
    return true;
  }
  return false;
}

}  // namespace Meshwalk
