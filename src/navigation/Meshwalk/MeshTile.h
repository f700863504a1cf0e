// A tile of a navigation mesh as its file holds it: the members and their order are
// those of the file. The searches run on what TiledNavMesh makes of it.
#pragma once

#include <optional>

#include "base/Seq.h"
#include "navigation/Meshwalk/PolyId.h"

namespace Meshwalk {

// Corner indices of a detail triangle: below the polygon's VertCount its own corners,
// from there on the extra vertices of its detail mesh.
namespace PolyMeshDetail {

struct MeshData {
  int32_t VertexIndex = 0, VertexCount = 0;  // in DetailVerts
  int32_t TriangleIndex = 0, TriangleCount = 0;
  FIELDS(VertexIndex, VertexCount, TriangleIndex, TriangleCount)
};

struct TriangleData {
  int32_t VertexHash0 = 0, VertexHash1 = 0, VertexHash2 = 0;
  int32_t Flags = 0;
  FIELDS(VertexHash0, VertexHash1, VertexHash2, Flags)
};

}  // namespace PolyMeshDetail

namespace Pathfinding {

inline constexpr int32_t VERTS_PER_POLYGON = 3;

enum class PolygonType : uint8_t { Ground, OffMeshConnection, OffMeshLink };
enum class BoundarySide : uint8_t { PlusX, PlusXPlusZ, PlusZ, MinusXPlusZ, MinusX, MinusXMinusZ, MinusZ, PlusXMinusZ, Internal = 255 };
enum class OffMeshConnectionFlags : uint8_t { None, Bidirectional };

template <class Point>
struct Box {
  Point Min, Max;
  FIELDS(Min, Max)
};

namespace PathfindingCommon {

struct NavMeshInfo {
  int32_t X = 0, Y = 0, Layer = 0;  // the tile's cell
  int32_t PolyCount = 0, VertCount = 0, MaxLinkCount = 0;
  int32_t DetailMeshCount = 0, DetailVertCount = 0, DetailTriCount = 0;
  int32_t BvNodeCount = 0, OffMeshConCount = 0;
  int32_t OffMeshBase = 0;                                           // the first polygon that is an off-mesh connection
  double WalkableHeight = 0, WalkableRadius = 0, WalkableClimb = 0;  // the agent that the mesh was built for
  Box<Geometry::Vector3> Bounds;
  double BvQuantFactor = 0;  // units of BVTree for one of the world
  FIELDS(X, Y, Layer, PolyCount, VertCount, MaxLinkCount, DetailMeshCount, DetailVertCount, DetailTriCount, BvNodeCount, OffMeshConCount,
         OffMeshBase, WalkableHeight, WalkableRadius, WalkableClimb, Bounds, BvQuantFactor)
};

}  // namespace PathfindingCommon

struct Area {
  uint8_t Id = 0;
  bool IsWalkable() const noexcept { return Id != 0; }
  FIELDS(Id)
  COMPUTED(IsWalkable)
};

struct Poly {
  PolygonType PolyType{};
  int32_t FirstLink = 0;  // -1 for none
  Seq<int32_t> Verts;
  // For each edge (edge k leads from corner k to the next): 0 for a wall, n for polygon
  // n - 1 of the tile, negative on the tile's border, where the links know the neighbour.
  Seq<int32_t> Neis;
  int32_t Flags = 0;
  int32_t VertCount = 0;
  Pathfinding::Area Area;
  int32_t PolyRegion = 0;
  FIELDS(PolyType, FirstLink, Verts, Neis, Flags, VertCount, Area, PolyRegion)
};

struct Link {
  PolyId Reference;  // the polygon that it leads to
  int32_t Next = 0;  // of the same polygon, -1 at the end
  int32_t Edge = 0;
  BoundarySide Side{};
  int32_t BMin = 0, BMax = 0;  // the part of the edge in 1/255; 0 and 0 for all of it
  bool OffLink = false;
  FIELDS(Reference, Next, Edge, Side, BMin, BMax, OffLink)
};

struct OffMeshConnection {
  Geometry::Vector3 Pos0, Pos1;
  double Radius = 0;
  int32_t Poly = 0;
  OffMeshConnectionFlags Flags{};
  BoundarySide Side{};
  Reserved Tag;
  FIELDS(Pos0, Pos1, Radius, Poly, Flags, Side, Tag)
};

// The bounding-volume tree, depth first. A leaf's index is its polygon; an inner node's
// is -n, its subtree having n nodes.
template <class Point>
struct BVTree {
  struct Node {
    Box<Point> Bounds;
    int32_t Index = 0;
    FIELDS(Bounds, Index)
  };
  Seq<Node> nodes;
  FIELDS(nodes)
};

struct QuantizedPoint {
  int32_t X = 0, Y = 0, Z = 0;
  FIELDS(X, Y, Z)
};

struct MeshTile {
  int32_t Salt = 1;
  int32_t LinksFreeList = -1;
  PathfindingCommon::NavMeshInfo Header;
  Seq<Poly> Polys;
  Seq<Geometry::Vector3> Verts;
  Seq<Link> Links;
  Seq<PolyMeshDetail::MeshData> DetailMeshes;
  Seq<Geometry::Vector3> DetailVerts;
  Seq<PolyMeshDetail::TriangleData> DetailTris;
  Seq<OffMeshConnection> OffMeshConnections;
  std::optional<Pathfinding::BVTree<QuantizedPoint>> BVTree;
  std::optional<Pathfinding::BVTree<Geometry::Vector3>> BVTreeVector;
  FIELDS(Salt, LinksFreeList, Header, Polys, Verts, Links, DetailMeshes, DetailVerts, DetailTris, OffMeshConnections, BVTree, BVTreeVector)
};

}  // namespace Pathfinding
}  // namespace Meshwalk
