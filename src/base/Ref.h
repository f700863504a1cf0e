// A nullable record on the heap that may have several holders, who all see its
// changes: records in records. -> and * throw NullError when it is null. A type that
// derives from Counted counts itself: any plain pointer to it makes a new Ref.
#pragma once

#include <new>

#include "base/Counted.h"
#include "base/Ptr.h"

namespace base {

template <class T>
class Ref {
 public:
  constexpr Ref(std::nullptr_t = nullptr) noexcept {}

  template <class... Args>
  static Ref New(Args&&... args) {
    static_assert(alignof(T) <= alignof(Counted));
    if constexpr (__is_base_of(Counted, T)) {
      auto* value = new T(static_cast<Args&&>(args)...);
      value->destroy = [](Counted* rep) noexcept { delete static_cast<T*>(rep); };
      return Ref(CountedHandle(value), value);
    } else {
      struct Box : Counted {
        explicit Box(Args&&... a) : value(Make(static_cast<Args&&>(a)...)) {}
        static T Make(Args&&... a) {
          // Not T{}, which would make the bases of an aggregate from out here.
          if constexpr (sizeof...(Args) == 0) {
            return T();
          } else {
            return T{static_cast<Args&&>(a)...};
          }
        }
        alignas(Counted) T value;
      };
      auto* box = new Box(static_cast<Args&&>(args)...);
      box->destroy = [](Counted* rep) noexcept { delete static_cast<Box*>(rep); };
      return Ref(CountedHandle(box), &box->value);
    }
  }

  template <class U>
  requires requires(U* u, T*& t, Counted*& c) { t = u, c = u; }
  Ref(U* value) noexcept : value_(value) {
    if (!value) return;
    ++value->refs;
    handle_ = CountedHandle(static_cast<Counted*>(value));
  }
  template <class U>
  requires requires(U* u, T*& t, Counted*& c) { t = u, c = u; }
  Ref(Ptr<U> value) noexcept : Ref(value.get()) {}

  // A record is also held as its base record.
  template <class U>
  requires requires(U* u, T*& t) { t = u; }
  Ref(const Ref<U>& other) noexcept : handle_(other.handle_), value_(other.value_) {}

  T* get() const noexcept { return value_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!value_) ThrowNull();
    return *value_;
  }
  explicit operator bool() const noexcept { return value_; }
  operator Ptr<T>() const noexcept { return value_; }
  bool IsNull() const noexcept { return !value_; }

  template <class U>
  friend bool operator==(const Ref& a, const Ref<U>& b) noexcept {
    return a.get() == b.get();
  }
  friend bool operator==(const Ref& a, std::nullptr_t) noexcept { return !a.value_; }

 private:
  template <class U>
  friend class Ref;
  Ref(CountedHandle handle, T* value) noexcept : handle_(static_cast<CountedHandle&&>(handle)), value_(value) {}

  CountedHandle handle_;
  T* value_ = nullptr;
};

}  // namespace base
