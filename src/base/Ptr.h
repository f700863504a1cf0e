// A plain pointer whose -> and * throw NullError when it is null. Getters that
// may find nothing return it, so a script's mistake is an error that its guard
// catches, not the end of the program. It owns nothing and is good for the call
// (at most the frame) in which it was got.
#pragma once

#include <cstddef>

namespace base {

[[noreturn]] void ThrowNull();

template <class T>
class Ptr {
 public:
  constexpr Ptr(std::nullptr_t = nullptr) noexcept {}
  constexpr Ptr(T* p) noexcept : p_(p) {}
  // Unconstrained, so that it works on types that are only declared.
  template <class U>
  constexpr Ptr(Ptr<U> other) noexcept : p_(other.get()) {}

  constexpr T* get() const noexcept { return p_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!p_) ThrowNull();
    return *p_;
  }
  constexpr explicit operator bool() const noexcept { return p_; }

 private:
  T* p_ = nullptr;
};

template <class A, class B>
constexpr bool operator==(Ptr<A> a, Ptr<B> b) noexcept {
  return a.get() == b.get();
}
template <class A, class B>
constexpr bool operator==(Ptr<A> a, B* b) noexcept {
  return a.get() == b;
}
template <class A>
constexpr bool operator==(Ptr<A> a, std::nullptr_t) noexcept {
  return !a;
}

}  // namespace base

using namespace base;
