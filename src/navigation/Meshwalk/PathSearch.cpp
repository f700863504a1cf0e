/*
 * Searches for the shortest way with A* over the faces of a mesh, and gathers the faces around a
 * point with the same memory. Begin comes first, then Run as often as needed, then Length and the
 * walks, which follow the parents back to the start. Begin and Around both call Clear, so each
 * ends the search before it; after Around there are no costs or parents to walk by.
 */
#include "navigation/Meshwalk/PathSearch.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "navigation/Meshwalk/Ground.h"

namespace Meshwalk {

using Pathfinding::PolyId;

// Totals must not be negative, or their bits would sort wrongly. After a Take the new item sinks
// from the free first place, which saves moving the last item there.
void PathSearch::Frontier::Add(double total, int32_t node) {
  const auto bits = __builtin_bit_cast(uint64_t, total);  // of positive numbers in the same order
  const Item item = static_cast<Item>(bits) << 64 | static_cast<uint64_t>(added_++) << 32 | static_cast<uint32_t>(node);
  if (std::exchange(isTaken_, false)) return Sink(item);
  size_t at = items_.size();
  items_.push_back(item);
  for (; at > 0 && item < items_[(at - 1) / 2]; at = (at - 1) / 2) items_[at] = items_[(at - 1) / 2];
  items_[at] = item;
}

// Leaves the item where it is and only marks it as taken; the next Add or Take fills its place.
// The frontier must not be empty.
int32_t PathSearch::Frontier::Take() {
  if (std::exchange(isTaken_, true)) {
    const Item last = items_.back();
    items_.pop_back();
    Sink(last);
  }
  return static_cast<int32_t>(items_[0]);
}

// Puts the item in the place of the first.
void PathSearch::Frontier::Sink(Item item) {
  size_t at = 0;
  for (size_t next = 1; next < items_.size(); next = at * 2 + 1) {
    if (next + 1 < items_.size()) next += items_[next + 1] < items_[next];
    if (item < items_[next]) break;
    items_[at] = items_[next];
    at = next;
  }
  items_[at] = item;
}

PathSearch::PathSearch(const TiledNavMesh& mesh, int32_t maxNodes)
    : mesh_(mesh),
      maxNodes_(std::min(mesh.Faces().size(), static_cast<size_t>(std::max(maxNodes, 1)))),
      slots_(mesh.Faces().size()),
      nodes_(maxNodes_) {
  faces_.reserve(maxNodes_);
}

void PathSearch::Clear() {
  // A step of two makes all slots stale at once: with 6 now, a slot of 5 gives a huge unsigned
  // difference in NodeOf. On overflow the slots are wiped, as old numbers would count again.
  search_ += 2;
  if (search_ == 0) {
    std::fill(slots_.begin(), slots_.end(), Slot());
    search_ = 2;
  }
  faces_.clear();
  open_.Clear();
}

int32_t PathSearch::Add(int32_t face) {
  if (faces_.size() == maxNodes_) return -1;
  const auto node = static_cast<int32_t>(faces_.size());
  slots_[face] = {search_, node};
  faces_.push_back(face);
  return node;
}

void PathSearch::Begin(const Face& start, const Vector3& startPos, const Face& end, const Vector3& endPos) {
  Clear();
  end_ = mesh_.IndexOf(end);
  endPos_ = endPos;
  best_ = Add(mesh_.IndexOf(start));
  const double rest = (endPos - startPos).Length();
  bestRest_ = rest * H_SCALE;
  isFound_ = false;
  nodes_[best_] = {startPos, 0, bestRest_, rest, -1};
  open_.Add(bestRest_, best_);
}

int32_t PathSearch::Run(int32_t limit) {
  int32_t taken = 0;
  while (!open_.IsEmpty() && (limit == -1 || taken < limit)) {
    const int32_t index = open_.Take();
    const Node& node = nodes_[index];
    const int32_t face = faces_[index];
    if (IsDone(face)) continue;  // by a shorter way that was found later
    slots_[face].Search = search_ + 1;
    ++taken;
    // The end counts only when it is taken: when it is first seen, a shorter way to it may still
    // be waiting.
    if (face == end_) {
      best_ = index;
      isFound_ = true;
      open_.Clear();
      break;
    }

    for (const Step& step : mesh_.Steps(face)) {
      if (step.To < 0 || IsDone(step.To)) continue;  // no later way to a face is shorter
      int32_t neighbour = NodeOf(step.To);
      const bool isNew = neighbour < 0;
      if (isNew) {
        neighbour = Add(step.To);
        if (neighbour < 0) continue;
        nodes_[neighbour].Pos = step.Middle;
        nodes_[neighbour].Rest = (endPos_ - step.Middle).Length();
      }
      Node& to = nodes_[neighbour];
      const bool isEnd = step.To == end_;
      // With cost 10 and 100 left, a face gets a total of about 109.9, but the end gets 110, the
      // real length.
      const double cost = node.Cost + (to.Pos - node.Pos).Length(), ahead = isEnd ? to.Rest : to.Rest * H_SCALE;
      // A new node's total is left over from before, so it isn't compared.
      if (!isNew && cost + ahead >= to.Total) continue;
      to.Cost = cost;
      to.Total = cost + ahead;
      to.Parent = index;
      open_.Add(to.Total, neighbour);
      // Nothing is less than 0, so once the end is seen, the walk leads to it even if the search
      // stops early.
      const double rest = isEnd ? 0 : ahead;
      if (rest < bestRest_) bestRest_ = rest, best_ = neighbour;
    }
  }
  return taken;
}

double PathSearch::Length() const noexcept { return isFound_ ? nodes_[best_].Total : std::numeric_limits<double>::max(); }

void PathSearch::Walk(int32_t node, std::vector<PolyId>& reversed) const {
  reversed.clear();
  for (; node >= 0; node = nodes_[node].Parent) reversed.push_back(mesh_.Faces()[faces_[node]].Id);
}

void PathSearch::Walk(std::vector<PolyId>& reversed) const { Walk(best_, reversed); }

bool PathSearch::WalkTo(const Face& face, std::vector<PolyId>& reversed) const {
  const int32_t node = NodeOf(mesh_.IndexOf(face));
  if (node >= 0) Walk(node, reversed);
  return node >= 0;
}

std::span<const int32_t> PathSearch::Around(const Face& start, const Vector3& center, double radius) {
  Clear();
  Add(mesh_.IndexOf(start));
  // faces_ is queue and result in one: it grows while the loop goes through it, and stops growing
  // when the nodes run out.
  for (size_t i = 0; i < faces_.size(); ++i) {
    for (const Portal& portal : mesh_.Portals(mesh_.Faces()[faces_[i]])) {
      if (portal.To < 0 || NodeOf(portal.To) >= 0) continue;
      if (SegmentDistanceSquared2D(portal.Right, portal.Left, center) <= radius * radius) Add(portal.To);
    }
  }
  return faces_;
}

}  // namespace Meshwalk
