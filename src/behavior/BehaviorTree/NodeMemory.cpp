#include "behavior/BehaviorTree/NodeMemory.h"

#include <algorithm>
#include <cstdint>
#include <new>

namespace BehaviorTree {

struct alignas(16) NodeArena::Block {
  size_t size, used = 0;
  size_t users = 1;  // the arena and what lies in the block
};

namespace {

// Stands before each piece and leads to its block; null for a piece of its own.
struct alignas(16) Header {
  void* block;
};

}  // namespace

thread_local NodeArena* NodeArena::current_ = nullptr;

NodeArena::NodeArena() noexcept : outer_(current_) { current_ = this; }

NodeArena::~NodeArena() {
  current_ = outer_;
  if (block_) Release(block_);
}

void* NodeArena::Allocate(size_t size) {
  size = (sizeof(Header) + size + alignof(Header) - 1) & ~(alignof(Header) - 1);
#ifndef __SANITIZE_ADDRESS__  // which sees the use of a dead node only if the node had memory of its own
  if (NodeArena* const arena = current_) {
    Block*& block = arena->block_;
    if (!block || block->size - block->used < size) {
      const size_t wanted = std::max(size, block ? 2 * block->size : 960);
      auto* fresh = new (::operator new(sizeof(Header) + sizeof(Block) + wanted)) Block{wanted};
      if (block) Release(block);
      block = fresh;
    }
    auto* header = reinterpret_cast<Header*>(reinterpret_cast<char*>(block + 1) + block->used);
    block->used += size;
    ++block->users;
    header->block = block;
    return header + 1;
  }
#endif
  auto* header = static_cast<Header*>(::operator new(size));
  header->block = nullptr;
  return header + 1;
}

void NodeArena::Free(void* place) noexcept {
  if (!place) return;
  Header* header = static_cast<Header*>(place) - 1;
  if (header->block) {
    Release(static_cast<Block*>(header->block));
  } else {
    ::operator delete(header);
  }
}

void NodeArena::Release(Block* block) noexcept {
  if (--block->users == 0) ::operator delete(block);
}

}  // namespace BehaviorTree
