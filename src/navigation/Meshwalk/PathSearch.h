// The search for the shortest way over a mesh (A*). It goes from portal to portal, can
// stop after any number of steps, and uses its memory again for the next search.
#pragma once

#include <vector>

#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk {

class PathSearch {
 public:
  using Vector3 = Geometry::Vector3;

  // How much of the straight distance to the end is counted on ahead.
  static constexpr double H_SCALE = 0.999f;

  // A search takes in no more than `maxNodes` faces.
  PathSearch(const TiledNavMesh& mesh, int32_t maxNodes);

  void Begin(const Face& start, const Vector3& startPos, const Face& end, const Vector3& endPos);
  // Looks at up to `limit` faces, at any number if it is -1. Fewer than the limit: the search is over.
  int32_t Run(int32_t limit);
  // The length of the way found, or the largest double.
  double Length() const noexcept;

  // The faces from the start to the one nearest to the end, in reverse.
  void Walk(std::vector<Pathfinding::PolyId>& reversed) const;
  // The same to the given face; false if the search hasn't seen it.
  bool WalkTo(const Face& face, std::vector<Pathfinding::PolyId>& reversed) const;

  // All faces that can be reached from the start through portals within the radius of
  // the centre. Good until the next search.
  std::span<const int32_t> Around(const Face& start, const Vector3& center, double radius);

 private:
  struct Node {
    Vector3 Pos;
    double Cost, Total;
    double Rest;  // straight to the end
    int32_t Parent;
  };
  // What is to be looked at: the smallest total first, of equal ones the one that was added first.
  class Frontier {
   public:
    bool IsEmpty() const noexcept { return items_.size() == isTaken_; }
    void Clear() noexcept { items_.clear(), isTaken_ = false, added_ = 0; }
    void Add(double total, int32_t node);
    int32_t Take();

   private:
    // Total, order and node in one number, which is compared without a branch.
    using Item = unsigned __int128;
    void Sink(Item item);

    std::vector<Item> items_;  // a heap
    bool isTaken_ = false;     // its first item, into whose place the next one comes
    uint32_t added_ = 0;
  };
  struct Slot {
    uint32_t Search = 0;  // one more than search_: the search is done with the face
    int32_t Node = 0;
  };

  void Clear();
  // The face's node; -1 if there is none.
  int32_t NodeOf(int32_t face) const noexcept {
    const Slot& slot = slots_[face];
    return slot.Search - search_ <= 1 ? slot.Node : -1;
  }
  bool IsDone(int32_t face) const noexcept { return slots_[face].Search == search_ + 1; }
  int32_t Add(int32_t face);
  void Walk(int32_t node, std::vector<Pathfinding::PolyId>& reversed) const;

  const TiledNavMesh& mesh_;
  const size_t maxNodes_;
  std::vector<Slot> slots_;  // one for each face; only those of the current search count
  uint32_t search_ = 0;      // even
  std::vector<Node> nodes_;
  std::vector<int32_t> faces_;  // of the nodes
  Frontier open_;

  int32_t end_ = -1;
  Vector3 endPos_;
  int32_t best_ = 0;  // the node nearest to the end
  double bestRest_ = 0;
  bool isFound_ = false;
};

}  // namespace Meshwalk
