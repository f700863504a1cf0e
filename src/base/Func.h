// A callable of any kind behind one type, like std::function but cheap to
// include. A copy clones the callable, so state captured by value is not shared.
// Calling an empty one throws NullError.
#pragma once

#include <cstddef>
#include <new>
#include <type_traits>

namespace base {

[[noreturn]] void ThrowNull();

template <class Signature>
class Func;

template <class T>
inline constexpr bool kIsFunc = false;
template <class Signature>
inline constexpr bool kIsFunc<Func<Signature>> = true;

template <class R, class... Args>
class Func<R(Args...)> {
 public:
  constexpr Func() noexcept {}
  constexpr Func(std::nullptr_t) noexcept {}

  template <class F, class D = std::decay_t<F>>
  requires(!std::is_same_v<D, Func> && std::is_invocable_r_v<R, D&, Args...>) Func(F&& f) {
    // An empty callable of another kind makes an empty one here.
    if constexpr (std::is_pointer_v<std::remove_reference_t<F>> || kIsFunc<D>) {
      // A null function pointer or an empty Func of another signature leaves ops_ null. Without
      // this test the new Func would count as full, and the call would fail inside the callable
      // instead.
      if (!f) return;
    }
    if constexpr (kInline<D>) {
      ::new (static_cast<void*>(place_)) D(static_cast<F&&>(f));
    } else {
      *reinterpret_cast<D**>(place_) = new D(static_cast<F&&>(f));
    }
    // Set last, once the callable stands in place_. The table holds a copy function too, so a
    // callable that can only be moved doesn't compile here.
    ops_ = &kOps<D>;
  }

  Func(const Func& other) {
    if (!other.ops_) return;
    other.ops_->copy(place_, other.place_);
    ops_ = other.ops_;
  }
  Func(Func&& other) noexcept { Take(other); }
  // The old callable goes last: it may be the one that is running this.
  Func& operator=(Func other) noexcept {
    // The argument was copied or moved before this body began, so a copy that throws leaves this
    // Func as it was, and assigning one to itself works.
    Func old(static_cast<Func&&>(*this));
    Take(other);
    return *this;
  }
  ~Func() {
    if (ops_) ops_->destroy(place_);
  }

  explicit operator bool() const noexcept { return ops_; }
  friend bool operator==(const Func& f, std::nullptr_t) noexcept { return !f.ops_; }

  R operator()(Args... args) const {
    if (!ops_) ThrowNull();
    return ops_->call(place_, static_cast<Args&&>(args)...);
  }

 private:
  static constexpr size_t kSize = 3 * sizeof(void*);

  struct Ops {
    // Args&& binds to the parameters of operator(), so an argument taken by value isn't moved
    // again on the way to the callable.
    R (*call)(unsigned char*, Args&&...);
    void (*copy)(unsigned char* to, const unsigned char* from);
    void (*move)(unsigned char* to, unsigned char* from) noexcept;  // leaves nothing to destroy
    void (*destroy)(unsigned char*) noexcept;
  };

  // Small callables live in place_ itself, up to 24 bytes where a pointer has 8: a lambda holding
  // three pointers fits, one holding four goes on the heap. The move must not throw, as Take is
  // noexcept.
  template <class D>
  static constexpr bool kInline = sizeof(D) <= kSize && alignof(D) <= alignof(void*) && std::is_nothrow_move_constructible_v<D>;

  template <class D>
  static D& Get(const unsigned char* place) noexcept {
    // The call operator is const, yet the callable may change its own state, so const is dropped
    // here.
    auto* p = const_cast<unsigned char*>(place);
    if constexpr (kInline<D>) {
      return *reinterpret_cast<D*>(p);
    } else {
      return **reinterpret_cast<D**>(p);
    }
  }

  template <class D>
  static constexpr Ops kOps{[](unsigned char* place, Args&&... args) -> R {
                              if constexpr (std::is_void_v<R>) {
                                Get<D>(place)(static_cast<Args&&>(args)...);
                              } else {
                                return Get<D>(place)(static_cast<Args&&>(args)...);
                              }
                            },
                            [](unsigned char* to, const unsigned char* from) {
                              // The source is read as const, so that D's copy constructor is
                              // chosen and not one that takes any D&.
                              if constexpr (kInline<D>) {
                                ::new (static_cast<void*>(to)) D(const_cast<const D&>(Get<D>(from)));
                              } else {
                                *reinterpret_cast<D**>(to) = new D(const_cast<const D&>(Get<D>(from)));
                              }
                            },
                            [](unsigned char* to, unsigned char* from) noexcept {
                              if constexpr (kInline<D>) {
                                D& old = Get<D>(from);
                                ::new (static_cast<void*>(to)) D(static_cast<D&&>(old));
                                // Ends the moved-from object, because Take clears the source's
                                // ops_ and its destructor then does nothing. On the heap just the
                                // pointer changes hands.
                                old.~D();
                              } else {
                                *reinterpret_cast<D**>(to) = *reinterpret_cast<D**>(from);
                              }
                            },
                            [](unsigned char* place) noexcept {
                              if constexpr (kInline<D>) {
                                Get<D>(place).~D();
                              } else {
                                delete &Get<D>(place);
                              }
                            }};

  void Take(Func& other) noexcept {
    ops_ = other.ops_;
    if (ops_) ops_->move(place_, other.place_);
    // From now on this Func alone owns the callable; otherwise both destructors would end it.
    other.ops_ = nullptr;
  }

  // Uninitialised while ops_ is null. Otherwise it holds the D itself or a pointer to it, as
  // kInline<D> decides.
  alignas(void*) mutable unsigned char place_[kSize];
  const Ops* ops_ = nullptr;
};

}  // namespace base

using namespace base;
