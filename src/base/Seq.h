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

// How the items of one type are made, copied, moved and destroyed.
struct ItemOps {
  size_t size, align;
  // Both add items behind the `count` that are there, until they are `wanted`.
  void (*make)(void* first, size_t& count, size_t wanted);
  void (*copy)(void* first, size_t& count, size_t wanted, const void* from);  // null: the bytes do
  // Upwards, also by less than their number; the old ones are destroyed.
  void (*move)(void* to, void* from, size_t count) noexcept;  // null: the bytes do
  void (*destroy)(void* first, size_t count) noexcept;        // null: nothing to do
};

// A list's items, whatever they are: compiled once, not for each type.
struct ItemList {
  const ItemOps* ops = nullptr;
  char* first = nullptr;
  size_t size = 0, capacity = 0;

  ItemList() = default;
  ItemList(const ItemList& other);
  ~ItemList();
  void Reserve(size_t wanted);
  void Resize(size_t wanted);
  void Shrink(size_t wanted) noexcept;
  // Room for one more at the index.
  void* Open(size_t index);
  void RemoveAt(size_t index) noexcept;
};
extern template class CopyOnWrite<ItemList>;

// A list whose items' type isn't known here.
struct AnySeq {
  constexpr AnySeq() noexcept = default;
  constexpr explicit AnySeq(Empty) noexcept : items(empty) {}

  CopyOnWrite<ItemList> items;
};

template <class T>
struct ItemFunctions {
  static void Make(void* first, size_t& count, size_t wanted) {
    for (; count < wanted; ++count) new (static_cast<T*>(first) + count) T();
  }
  static void Copy(void* first, size_t& count, size_t wanted, const void* from) {
    for (; count < wanted; ++count) new (static_cast<T*>(first) + count) T(static_cast<const T*>(from)[count]);
  }
  static void Move(void* to, void* from, size_t count) noexcept {
    for (size_t i = 0; i < count; ++i) {
      T* old = static_cast<T*>(from) + i;
      new (static_cast<T*>(to) + i) T(static_cast<T&&>(*old));
      old->~T();
    }
  }
  static void Destroy(void* first, size_t count) noexcept {
    while (count > 0) static_cast<T*>(first)[--count].~T();
  }
  static constexpr ItemOps List() {
    ItemOps ops{sizeof(T), alignof(T), nullptr, nullptr, nullptr, nullptr};
    if constexpr (requires { T(); }) ops.make = Make;
    if constexpr (!__is_trivially_copyable(T)) ops.copy = Copy, ops.move = Move, ops.destroy = Destroy;
    return ops;
  }
};
template <class T>
inline constexpr ItemOps ItemOpsOf = ItemFunctions<T>::List();

template <class T>
class Seq : private AnySeq {
 public:
  using value_type = T;

  constexpr Seq() noexcept = default;
  constexpr Seq(std::nullptr_t) noexcept {}
  constexpr Seq(Empty) noexcept : AnySeq(base::empty) {}
  Seq(std::initializer_list<T> list) : Seq(list.begin(), list.end()) {}
  template <class It>
  Seq(It first, It last) : AnySeq(base::empty) {
    if (first == last) return;
    for (; first != last; ++first) Add(*first);
  }
  // Any other list: a vector, a span.
  template <class R>
  requires(
      !requires(const R& r) { r.IsNull(); } && requires(const R& r) { T(*r.begin()), r.size(), r.end(); }) explicit Seq(const R& list)
      : Seq(list.begin(), list.end()) {}

  bool IsNull() const noexcept { return items.IsNull(); }
  size_t size() const noexcept { return items.get() ? items.get()->size : 0; }
  bool empty() const noexcept { return size() == 0; }
  const T* data() const noexcept { return items.get() ? reinterpret_cast<const T*>(items.get()->first) : nullptr; }
  const T* begin() const noexcept { return data(); }
  const T* end() const noexcept { return data() + size(); }
  const T& operator[](size_t index) const {
    if (index >= size()) ThrowIndex();
    return data()[index];
  }
  const T& front() const { return (*this)[0]; }
  const T& back() const { return (*this)[size() - 1]; }
  bool Contains(const T& item) const {
    for (const T& each : *this)
      if (each == item) return true;
    return false;
  }

  // Writing. An absent list becomes an empty one first.
  T& Add(T item) {
    ItemList& list = Own();
    if (list.size == list.capacity) list.Reserve(list.size ? list.size * 2 : 4);
    return *new (list.first + list.size++ * sizeof(T)) T(static_cast<T&&>(item));
  }
  T& At(size_t index) {
    if (index >= size()) ThrowIndex();
    return Items()[index];
  }
  void Insert(size_t index, T item) {
    if (index > size()) ThrowIndex();
    new (Own().Open(index)) T(static_cast<T&&>(item));
  }
  void RemoveAt(size_t index) {
    if (index >= size()) ThrowIndex();
    Own().RemoveAt(index);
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
  void Resize(size_t size) { Own().Resize(size); }
  void Reserve(size_t size) { Own().Reserve(size); }
  // All elements, to sort or change in place.
  struct Span {
    T *first, *last;
    T* begin() const noexcept { return first; }
    T* end() const noexcept { return last; }
  };
  Span Edit() {
    if (empty()) return {nullptr, nullptr};
    T* first = Items();
    return {first, first + size()};
  }

  Seq Share() {
    items.Share();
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
  // The list to write to: nobody else's, unless it is shared on purpose.
  ItemList& Own() {
    ItemList& list = items.Own();
    list.ops = &ItemOpsOf<T>;
    return list;
  }
  T* Items() { return reinterpret_cast<T*>(Own().first); }
};

}  // namespace base
