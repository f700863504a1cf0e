/*
 * Keeps a list's items as raw bytes and leaves what depends on their type to the functions in ops,
 * so one compiled body serves every Seq. Own sets ops before a write, because sizes and alignment
 * are read from there. Slots below size hold live items, except the one that Open hands out for
 * the caller to fill.
 */
#include "base/Seq.h"

#include <cstring>

namespace base {

template class CopyOnWrite<ItemList>;

namespace {

void Move(const ItemOps& ops, char* to, char* from, size_t count) noexcept {
  if (ops.move) return ops.move(to, from, count);
  // A list without memory has a null first, which memmove mustn't get even for zero bytes.
  if (count > 0) std::memmove(to, from, count * ops.size);
}

}  // namespace

ItemList::ItemList(const ItemList& other) : ItemList() {
  ops = other.ops;
  if (other.size == 0) return;
  Reserve(other.size + 1);
  if (ops->copy) {
    // size grows with each copied item, so if one throws, the destructor destroys just those
    // already made.
    ops->copy(first, size, other.size, other.first);
  } else {
    std::memcpy(first, other.first, other.size * ops->size);
    size = other.size;
  }
}

ItemList::~ItemList() {
  if (!first) return;
  Shrink(0);
  ::operator delete(first, std::align_val_t(ops->align));
}

void ItemList::Reserve(size_t wanted) {
  if (wanted <= capacity) return;
  if (wanted > PTRDIFF_MAX / ops->size) throw std::bad_alloc();
  auto* larger = static_cast<char*>(::operator new(wanted * ops->size, std::align_val_t(ops->align)));
  Move(*ops, larger, first, size);
  ::operator delete(first, std::align_val_t(ops->align));
  first = larger;
  capacity = wanted;
}

void ItemList::Resize(size_t wanted) {
  Shrink(wanted);
  if (wanted > capacity) Reserve(wanted > capacity * 2 ? wanted : capacity * 2);
  ops->make(first, size, wanted);
}

void ItemList::Shrink(size_t wanted) noexcept {
  if (wanted >= size) return;
  const size_t count = size - wanted;
  size = wanted;
  if (ops->destroy) ops->destroy(first + wanted * ops->size, count);
}

void* ItemList::Open(size_t index) {
  if (size == capacity) Reserve(size ? size * 2 : 4);
  // Goes from the back so that no live item is overwritten: with 3 items and index 1, item 2 moves
  // to 3, then 1 to 2.
  for (size_t i = size++; i > index; --i) Move(*ops, first + i * ops->size, first + (i - 1) * ops->size, 1);
  return first + index * ops->size;
}

void ItemList::RemoveAt(size_t index) noexcept {
  char* place = first + index * ops->size;
  --size;
  if (ops->destroy) ops->destroy(place, 1);
  Move(*ops, place, place + ops->size, size - index);
}

}  // namespace base
