#include "navigation/Meshwalk/PathSearch.h"

#include <algorithm>
#include <limits>

#include "navigation/Meshwalk/Ground.h"

namespace Meshwalk {

using Pathfinding::PolyId;

PathSearch::PathSearch(const TiledNavMesh& mesh, int32_t maxNodes)
    : mesh_(mesh), maxNodes_(std::min(mesh.Faces().size(), static_cast<size_t>(std::max(maxNodes, 1)))), slots_(mesh.Faces().size()) {
  nodes_.reserve(maxNodes_);
  faces_.reserve(maxNodes_);
}

void PathSearch::Clear() {
  if (++search_ == 0) {
    std::fill(slots_.begin(), slots_.end(), Slot());
    search_ = 1;
  }
  nodes_.clear();
  faces_.clear();
  open_.clear();
  pushed_ = 0;
}

int32_t PathSearch::Add(int32_t face) {
  if (faces_.size() == maxNodes_) return -1;
  const auto node = static_cast<int32_t>(faces_.size());
  slots_[face] = {search_, node};
  faces_.push_back(face);
  return node;
}

void PathSearch::Push(int32_t node) {
  nodes_[node].IsOpen = true;
  open_.push_back({nodes_[node].Total, pushed_++, node});
  std::push_heap(open_.begin(), open_.end());
}

void PathSearch::Begin(const Face& start, const Vector3& startPos, const Face& end, const Vector3& endPos) {
  Clear();
  end_ = mesh_.IndexOf(end);
  endPos_ = endPos;
  best_ = Add(mesh_.IndexOf(start));
  const double rest = (endPos - startPos).Length();
  bestRest_ = rest * H_SCALE;
  isFound_ = false;
  nodes_.push_back({startPos, 0, bestRest_, rest, -1, true});
  Push(best_);
}

int32_t PathSearch::Run(int32_t limit) {
  int32_t taken = 0;
  while (!open_.empty() && (limit == -1 || taken < limit)) {
    const Open next = open_.front();
    std::pop_heap(open_.begin(), open_.end());
    open_.pop_back();
    Node& node = nodes_[next.Node];
    if (!node.IsOpen || next.Total != node.Total) continue;  // a shorter way here was found since
    node.IsOpen = false;
    ++taken;
    const int32_t face = faces_[next.Node];
    if (face == end_) {
      best_ = next.Node;
      isFound_ = true;
      open_.clear();
      break;
    }

    for (const Step& step : mesh_.Steps(face)) {
      if (step.To < 0) continue;
      int32_t neighbour = NodeOf(step.To);
      const bool isNew = neighbour < 0;
      if (isNew) {
        neighbour = Add(step.To);
        if (neighbour < 0) continue;
        nodes_.push_back({step.Middle, 0, 0, (endPos_ - step.Middle).Length(), -1, false});
      } else if (neighbour == node.Parent) {
        continue;
      }
      Node& to = nodes_[neighbour];
      const bool isEnd = step.To == end_;
      const double cost = node.Cost + (to.Pos - node.Pos).Length(), total = cost + (isEnd ? to.Rest : to.Rest * H_SCALE);
      if (!isNew && total >= to.Total) continue;
      to.Cost = cost;
      to.Total = total;
      to.Parent = next.Node;
      Push(neighbour);
      const double ahead = isEnd ? 0 : to.Rest * H_SCALE;
      if (ahead < bestRest_) bestRest_ = ahead, best_ = neighbour;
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
  for (size_t i = 0; i < faces_.size(); ++i) {
    for (const Portal& portal : mesh_.Portals(mesh_.Faces()[faces_[i]])) {
      if (portal.To < 0 || NodeOf(portal.To) >= 0) continue;
      if (SegmentDistanceSquared2D(portal.Right, portal.Left, center) <= radius * radius) Add(portal.To);
    }
  }
  return faces_;
}

}  // namespace Meshwalk
