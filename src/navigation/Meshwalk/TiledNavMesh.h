// A navigation mesh in memory. Its tiles are checked once, when they are added, and
// turned into flat lists of faces and portals that the searches run on without further
// checks. After loading nothing changes it, so threads may share it.
#pragma once

#include <span>
#include <vector>

#include "base/Numbers.h"
#include "navigation/Meshwalk/MeshTile.h"

namespace Meshwalk {

// A polygon, ready to be searched.
struct Face {
  static constexpr int32_t Wall = -1, Border = -2;

  Geometry::Vector3 Corners[Pathfinding::VERTS_PER_POLYGON];
  Pathfinding::PolyId Id;
  Pathfinding::PolygonType Type;
  uint8_t Area;
  int8_t CornerCount;
  int8_t Turn;                                         // 1 if the corners run anticlockwise, -1 if clockwise, 0 if they enclose nothing
  int32_t Neighbours[Pathfinding::VERTS_PER_POLYGON];  // behind each edge: a face, Wall, or Border where the portals know
  int32_t FirstTriangle, TriangleCount;                // of the surface
};

// A way out of a face, its ends as seen when leaving.
struct Portal {
  Geometry::Vector3 Left, Right;
  int32_t To;    // a face, -1 if its tile isn't there
  int16_t Edge;  // -1 for a step onto an off-mesh connection
  bool IsWhole;  // it takes the whole edge

  Geometry::Vector3 Middle() const noexcept { return (Left + Right) * 0.5; }
};

// The fields of a portal that a path search needs, packed so that more of them fit into the processor's cache.
struct Step {
  Geometry::Vector3 Middle;
  int32_t To;
};

class TiledNavMesh {
 public:
  using Vector3 = Geometry::Vector3;
  using PolyId = Pathfinding::PolyId;
  using MeshTile = Pathfinding::MeshTile;

  // ArgumentError if the sizes can't be.
  TiledNavMesh(const Vector3& origin, double tileWidth, double tileHeight, int32_t maxTiles, int32_t maxPolys);

  const Vector3 origin;
  const double tileWidth, tileHeight;
  const int32_t maxTiles, maxPolys;
  // An id is made of the tile's salt, the tile's place and the polygon's.
  const int32_t tileBits, polyBits, saltBits;

  const std::vector<MeshTile>& tiles() const noexcept { return tiles_; }
  // Drops the tile if its cell and layer are taken. FormatError if something in it
  // refers to what isn't there.
  void AddTile(MeshTile tile);
  const MeshTile* GetTileAt(int32_t x, int32_t y, int32_t layer) const noexcept;
  // The id of the tile's first polygon; 0 for no tile.
  PolyId GetPolyRefBase(const MeshTile* tile) const noexcept;

  // The id's face, or null if the mesh has no such polygon.
  const Face* Find(PolyId id) const noexcept {
    const uint32_t slot = Bits(id, polyBits, tileBits), index = Bits(id, 0, polyBits);
    if (id.IsNull() || slot >= tileFaces_.size()) return nullptr;
    const TileFaces& tile = tileFaces_[slot];
    if (Bits(id, polyBits + tileBits, saltBits) != tile.Salt || index >= static_cast<uint32_t>(tile.Count)) return nullptr;
    return &faces_[static_cast<size_t>(tile.First) + index];
  }
  bool IsValidPolyRef(PolyId id) const noexcept { return Find(id); }
  bool TryGetTileAndPolyByRef(PolyId id, const MeshTile*& tile, const Pathfinding::Poly*& poly) const noexcept;
  bool CheckOffMeshLink(PolyId id) const noexcept;

  const std::vector<Face>& Faces() const noexcept { return faces_; }
  std::span<const Face> FacesOf(const MeshTile& tile) const noexcept {
    const TileFaces& faces = tileFaces_[&tile - tiles_.data()];
    return {faces_.data() + faces.First, static_cast<size_t>(faces.Count)};
  }
  std::span<const Portal> Portals(const Face& face) const noexcept { return Of(portals_, IndexOf(face)); }
  std::span<const Step> Steps(int32_t face) const noexcept { return Of(steps_, face); }
  int32_t IndexOf(const Face& face) const noexcept { return static_cast<int32_t>(&face - faces_.data()); }
  // The way from one face to the next, or null.
  const Portal* PortalTo(const Face& from, const Face& to) const noexcept;
  double WalkableClimb(const Face& face) const noexcept { return TileOf(face).Header.WalkableClimb; }

  // On the ground plane, edges included.
  static bool IsOver(const Face& face, const Vector3& pos) noexcept;
  // The nearest point of the face on the ground plane, at the height of the surface
  // there; ClosestOnGround leaves that height out.
  Vector3 ClosestPoint(const Face& face, const Vector3& pos) const noexcept;
  static Vector3 ClosestOnGround(const Face& face, const Vector3& pos) noexcept;
  // False if no part of the surface lies at the position.
  bool ClosestHeight(const Face& face, const Vector3& pos, double& height) const noexcept;

  // Calls visit(face) for each polygon whose bounds overlap the box, until it returns false.
  template <class Visit>
  void ForEachFace(const Vector3& min, const Vector3& max, Visit visit) const;

 private:
  struct Triangle {
    Vector3 Corners[3];
  };
  struct TileFaces {
    uint32_t Salt;
    int32_t First, Count;
  };
  struct OpenLink {
    int32_t Portal;
    PolyId To;
  };

  const MeshTile& TileOf(const Face& face) const noexcept { return tiles_[Bits(face.Id, polyBits, tileBits)]; }
  static constexpr uint32_t Bits(PolyId id, int32_t from, int32_t count) noexcept {
    return static_cast<uint32_t>(id.Id) >> from & ((1u << count) - 1);
  }
  template <class T>
  std::span<const T> Of(const std::vector<T>& portals, int32_t face) const noexcept {
    const int32_t* first = &firstPortals_[face];
    return {portals.data() + first[0], static_cast<size_t>(first[1] - first[0])};
  }
  void Check(const MeshTile& tile, int32_t slot) const;
  void CheckLinks(const MeshTile& tile, int32_t slot, const Pathfinding::Poly& polygon, std::vector<bool>& seen) const;
  void AddFace(const MeshTile& tile, int32_t index);
  void AddPortals(const MeshTile& tile, int32_t index);

  std::vector<MeshTile> tiles_;
  std::vector<TileFaces> tileFaces_;
  std::vector<Face> faces_;
  std::vector<Portal> portals_;
  std::vector<Step> steps_;                  // the same again
  std::vector<int32_t> firstPortals_ = {0};  // of each face, and the end
  std::vector<Triangle> triangles_;
  std::vector<OpenLink> openLinks_;  // into tiles that aren't there yet
};

template <class Visit>
void TiledNavMesh::ForEachFace(const Vector3& min, const Vector3& max, Visit visit) const {
  for (const MeshTile& tile : tiles_) {
    const Vector3 &low = tile.Header.Bounds.Min, &high = tile.Header.Bounds.Max;
    if (!(min.X <= high.X && max.X >= low.X && min.Z <= high.Z && max.Z >= low.Z)) continue;
    const std::span<const Face> faces = FacesOf(tile);

    // Either tree is walked in its order; what lies beside the box is skipped with its subtree.
    const auto walk = [&](const auto& nodes, const auto& from, const auto& to) {
      for (auto at = nodes.begin(), end = nodes.end(); at != end;) {
        const auto& node = *at;
        const auto &a = node.Bounds.Min, &b = node.Bounds.Max;
        const bool overlaps = (a.X <= to.X) & (b.X >= from.X) & (a.Z <= to.Z) & (b.Z >= from.Z) & (a.Y <= to.Y) & (b.Y >= from.Y);
        if (overlaps && node.Index >= 0 && !visit(faces[node.Index])) return false;
        at += overlaps || node.Index >= 0 ? 1 : -node.Index;
      }
      return true;
    };
    const Vector3 from = Geometry::Clamp(min, low, high), to = Geometry::Clamp(max, low, high);
    if (tile.BVTree && !tile.BVTree->nodes.empty()) {
      // Outwards, to an even and an odd number.
      const Vector3 a = (from - low) * tile.Header.BvQuantFactor, b = (to - low) * tile.Header.BvQuantFactor;
      const auto floor = [](double value) { return ToInt(value) & ~1; };
      const auto ceil = [](double value) { return ToInt(__builtin_ceil(value)) | 1; };
      if (!walk(tile.BVTree->nodes, Pathfinding::QuantizedPoint{floor(a.X), floor(a.Y), floor(a.Z)},
                Pathfinding::QuantizedPoint{ceil(b.X), ceil(b.Y), ceil(b.Z)}))
        return;
    } else if (tile.BVTreeVector && !tile.BVTreeVector->nodes.empty()) {
      if (!walk(tile.BVTreeVector->nodes, from, to)) return;
    } else {
      for (const Face& face : faces) {
        if (face.Type == Pathfinding::PolygonType::OffMeshConnection) continue;
        Vector3 a = face.Corners[0], b = a;
        for (const Vector3& corner : face.Corners) a = Geometry::Min(a, corner), b = Geometry::Max(b, corner);
        const bool overlaps = a.X <= to.X && b.X >= from.X && a.Z <= to.Z && b.Z >= from.Z && a.Y <= to.Y && b.Y >= from.Y;
        if (overlaps && !visit(face)) return;
      }
    }
  }
}

}  // namespace Meshwalk
