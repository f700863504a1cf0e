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
  constexpr Seq(Empty) noexcept : items_(base::empty) {}
  Seq(std::initializer_list<T> items) : Seq(items.begin(), items.end()) {}
  template <class It>
  Seq(It first, It last) : items_(base::empty) {
    if (first == last) return;
    Items& items = items_.Own();
    for (; first != last; ++first) items.Append(*first);
  }
  // Any other list: a vector, a span.
  template <class R>
  requires(
      !requires(const R& r) { r.IsNull(); } && requires(const R& r) { T(*r.begin()), r.size(), r.end(); }) explicit Seq(const R& items)
      : Seq(items.begin(), items.end()) {}

  bool IsNull() const noexcept { return items_.IsNull(); }
  size_t size() const noexcept { return items_.get() ? items_.get()->size : 0; }
  bool empty() const noexcept { return size() == 0; }
  const T* data() const noexcept { return items_.get() ? items_.get()->first : nullptr; }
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
  T& Add(T item) { return items_.Own().Append(static_cast<T&&>(item)); }
  T& At(size_t index) {
    if (index >= size()) ThrowIndex();
    return items_.Own().first[index];
  }
  void Insert(size_t index, T item) {
    if (index > size()) ThrowIndex();
    Items& items = items_.Own();
    items.Append(static_cast<T&&>(item));
    for (size_t i = items.size - 1; i > index; --i) Swap(items.first[i], items.first[i - 1]);
  }
  void RemoveAt(size_t index) {
    if (index >= size()) ThrowIndex();
    Items& items = items_.Own();
    for (size_t i = index; i + 1 < items.size; ++i) items.first[i] = static_cast<T&&>(items.first[i + 1]);
    items.first[--items.size].~T();
  }
  bool Remove(const T& item) {
    for (size_t i = 0; i < size(); ++i)
      if ((*this)[i] == item) return RemoveAt(i), true;
    return false;
  }
  void Clear() {
    if (!empty()) items_.Own().Shrink(0);
    if (IsNull()) *this = Seq(base::empty);
  }
  void Resize(size_t size) {
    Items& items = items_.Own();
    items.Shrink(size);
    if (size > items.capacity) items.Reserve(size > items.capacity * 2 ? size : items.capacity * 2);
    while (items.size < size) items.Append(T());
  }
  void Reserve(size_t size) { items_.Own().Reserve(size); }
  // All elements, to sort or change in place.
  struct Span {
    T *first, *last;
    T* begin() const noexcept { return first; }
    T* end() const noexcept { return last; }
  };
  Span Edit() {
    if (empty()) return {nullptr, nullptr};
    Items& items = items_.Own();
    return {items.first, items.first + items.size};
  }

  Seq Share() {
    items_.Share();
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
  struct Items {
    T* first = nullptr;
    size_t size = 0, capacity = 0;

    Items() = default;
    Items(const Items& other) : Items() {
      Reserve(other.size + 1);
      for (size_t i = 0; i < other.size; ++i) Append(other.first[i]);
    }
    ~Items() {
      Shrink(0);
      Free();
    }
    void Shrink(size_t to) noexcept {
      while (size > to) first[--size].~T();
    }
    void Reserve(size_t wanted) {
      if (wanted <= capacity) return;
      auto* larger = static_cast<T*>(::operator new(wanted * sizeof(T), std::align_val_t(alignof(T))));
      for (size_t i = 0; i < size; ++i) {
        new (larger + i) T(static_cast<T&&>(first[i]));
        first[i].~T();
      }
      Free();
      first = larger;
      capacity = wanted;
    }
    void Free() noexcept { ::operator delete(first, std::align_val_t(alignof(T))); }
    T& Append(T item) {
      if (size == capacity) Reserve(capacity ? capacity * 2 : 4);
      return *new (first + size++) T(static_cast<T&&>(item));
    }
  };

  static void Swap(T& a, T& b) {
    T old = static_cast<T&&>(a);
    a = static_cast<T&&>(b);
    b = static_cast<T&&>(old);
  }

  CopyOnWrite<Items> items_;
};

}  // namespace base
