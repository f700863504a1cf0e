// A list in a record: it can be absent, a copy is cheap, and copies part company
// on the first write. Share() gives a handle whose holders see each other's
// changes. Reading never copies: write through the functions named for it.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <new>

#include "base/Counted.h"

namespace base {

[[noreturn]] void ThrowIndex();

template <class T>
class Seq {
 public:
  using value_type = T;

  constexpr Seq() noexcept = default;
  constexpr Seq(std::nullptr_t) noexcept {}
  constexpr Seq(Empty) noexcept : handle_(base::empty) {}
  Seq(std::initializer_list<T> items) : Seq(items.begin(), items.end()) {}
  template <class It>
  Seq(It first, It last) : handle_(base::empty) {
    if (first == last) return;
    Block& block = Own();
    for (; first != last; ++first) block.Append(*first);
  }
  // Any other list: a vector, a span.
  template <class R>
  requires(
      !requires(const R& r) { r.IsNull(); } && requires(const R& r) { T(*r.begin()), r.size(), r.end(); }) explicit Seq(const R& items)
      : Seq(items.begin(), items.end()) {}

  bool IsNull() const noexcept { return handle_.IsNull(); }
  size_t size() const noexcept { return block() ? block()->size : 0; }
  bool empty() const noexcept { return size() == 0; }
  const T* data() const noexcept { return block() ? block()->items : nullptr; }
  const T* begin() const noexcept { return data(); }
  const T* end() const noexcept { return data() + size(); }
  const T& operator[](size_t index) const {
    if (index >= size()) ThrowIndex();
    return block()->items[index];
  }
  const T& front() const { return (*this)[0]; }
  const T& back() const { return (*this)[size() - 1]; }
  bool Contains(const T& item) const {
    for (const T& each : *this)
      if (each == item) return true;
    return false;
  }

  // Writing. An absent list becomes an empty one first.
  T& Add(T item) { return Own().Append(static_cast<T&&>(item)); }
  T& At(size_t index) {
    if (index >= size()) ThrowIndex();
    return Own().items[index];
  }
  void Insert(size_t index, T item) {
    if (index > size()) ThrowIndex();
    Block& block = Own();
    block.Append(static_cast<T&&>(item));
    for (size_t i = block.size - 1; i > index; --i) Swap(block.items[i], block.items[i - 1]);
  }
  void RemoveAt(size_t index) {
    if (index >= size()) ThrowIndex();
    Block& block = Own();
    for (size_t i = index; i + 1 < block.size; ++i) block.items[i] = static_cast<T&&>(block.items[i + 1]);
    block.items[--block.size].~T();
  }
  bool Remove(const T& item) {
    for (size_t i = 0; i < size(); ++i)
      if ((*this)[i] == item) return RemoveAt(i), true;
    return false;
  }
  void Clear() {
    if (!empty()) Own().Shrink(0);
    if (IsNull()) *this = Seq(base::empty);
  }
  void Resize(size_t size) {
    Block& block = Own();
    block.Shrink(size);
    block.Reserve(size);
    while (block.size < size) block.Append(T());
  }
  void Reserve(size_t size) { Own().Reserve(size); }
  // All elements, to sort or change in place.
  struct Span {
    T *first, *last;
    T* begin() const noexcept { return first; }
    T* end() const noexcept { return last; }
  };
  Span Edit() {
    if (empty()) return {nullptr, nullptr};
    Block& block = Own();
    return {block.items, block.items + block.size};
  }

  Seq Share() {
    Own().shared = true;
    return *this;
  }
  // A list of its own with the same elements, also from a shared one.
  Seq Copy() const { return IsNull() ? Seq() : Seq(begin(), end()); }

  friend bool operator==(const Seq& a, const Seq& b) {
    if (a.size() != b.size()) return false;
    for (size_t i = 0; i < a.size(); ++i)
      if (!(a.data()[i] == b.data()[i])) return false;
    return true;
  }

 private:
  struct Block : Counted {
    T* items = nullptr;
    size_t size = 0, capacity = 0;

    Block() {
      destroy = [](Counted* rep) noexcept { delete static_cast<Block*>(rep); };
    }
    ~Block() {
      Shrink(0);
      ::operator delete(items, std::align_val_t(alignof(T)));
    }
    void Shrink(size_t to) noexcept {
      while (size > to) items[--size].~T();
    }
    void Reserve(size_t wanted) {
      if (wanted <= capacity) return;
      auto* larger = static_cast<T*>(::operator new(wanted * sizeof(T), std::align_val_t(alignof(T))));
      for (size_t i = 0; i < size; ++i) {
        new (larger + i) T(static_cast<T&&>(items[i]));
        items[i].~T();
      }
      ::operator delete(items, std::align_val_t(alignof(T)));
      items = larger;
      capacity = wanted;
    }
    T& Append(T item) {
      if (size == capacity) Reserve(capacity ? capacity * 2 : 4);
      return *new (items + size++) T(static_cast<T&&>(item));
    }
  };

  static void Swap(T& a, T& b) {
    T old = static_cast<T&&>(a);
    a = static_cast<T&&>(b);
    b = static_cast<T&&>(old);
  }
  Block* block() const noexcept { return static_cast<Block*>(handle_.get()); }
  // The block to write to: nobody else's, unless it is shared on purpose.
  Block& Own() {
    Block* old = block();
    if (old && (old->refs == 1 || old->shared)) return *old;
    CountedHandle fresh(new Block);
    auto* copy = static_cast<Block*>(fresh.get());
    if (old) {
      copy->Reserve(old->size + 1);
      for (size_t i = 0; i < old->size; ++i) copy->Append(old->items[i]);
    }
    handle_ = static_cast<CountedHandle&&>(fresh);
    return *copy;
  }

  CountedHandle handle_;
};

}  // namespace base
