// The memory of nodes and their lists. While a NodeArena exists, new nodes, such as the
// copy of a tree, are placed in a few blocks in the order of their creation, which is the order
// in which a pass visits them. A block is freed with the last node in it.
#pragma once

#include <cstddef>

namespace BehaviorTree {

class NodeArena {
 public:
  NodeArena() noexcept;
  ~NodeArena();
  NodeArena(const NodeArena&) = delete;

  static void* Allocate(size_t size);
  static void Free(void* place) noexcept;

 private:
  struct Block;
  static void Release(Block* block) noexcept;

  static thread_local NodeArena* current_;
  NodeArena* const outer_;
  Block* block_ = nullptr;
};

template <class T>
struct NodeAllocator {
  using value_type = T;

  NodeAllocator() noexcept = default;
  template <class U>
  NodeAllocator(NodeAllocator<U>) noexcept {}

  T* allocate(size_t count) { return static_cast<T*>(NodeArena::Allocate(count * sizeof(T))); }
  void deallocate(T* place, size_t) noexcept { NodeArena::Free(place); }
  friend bool operator==(NodeAllocator, NodeAllocator) noexcept { return true; }
};

}  // namespace BehaviorTree
