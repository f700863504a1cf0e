// A list of polygon ids with a stated maximum: searches fill it so far and no further.
#pragma once

#include <span>
#include <vector>

#include "navigation/Meshwalk/PolyId.h"

namespace Meshwalk::Pathfinding {

class PolyPath {
 public:
  explicit PolyPath(size_t capacity = 256) : capacity_(capacity) { ids_.reserve(capacity); }

  size_t Capacity() const noexcept { return capacity_; }
  bool IsFull() const noexcept { return ids_.size() >= capacity_; }
  // False, and nothing happens, when the list is full.
  bool Add(PolyId id) {
    if (IsFull()) return false;
    ids_.push_back(id);
    return true;
  }
  void Clear() noexcept { ids_.clear(); }

  size_t size() const noexcept { return ids_.size(); }
  bool empty() const noexcept { return ids_.empty(); }
  PolyId operator[](size_t index) const { return ids_[index]; }
  PolyId front() const { return ids_.front(); }
  PolyId back() const { return ids_.back(); }
  const PolyId* begin() const noexcept { return ids_.data(); }
  const PolyId* end() const noexcept { return ids_.data() + ids_.size(); }
  operator std::span<const PolyId>() const noexcept { return ids_; }

 private:
  size_t capacity_;
  std::vector<PolyId> ids_;
};

}  // namespace Meshwalk::Pathfinding
