// A routine that runs in steps: each `co_yield` hands out a value and waits for
// the next call of Next.
//
//   Routine<int> Count(int to) {
//     for (int i = 0; i < to; ++i) co_yield i;
//   }
//   for (auto routine = Count(3); routine.Next();) Use(routine.Current());
//
// The compiler in use frees some temporaries in the operand of `co_yield` twice,
// so only a named variable is accepted there. Nor may a routine refer to what its
// caller holds: it is a free or static function with parameters by value; member
// functions and lambdas don't compile.
#pragma once

#include <coroutine>
#include <new>
#include <type_traits>
#include <utility>

#include "base/Errors.h"

namespace base {

template <class T>
class [[nodiscard]] Routine {
 public:
  class promise_type {
   public:
    Routine get_return_object() noexcept { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    // Throwing on leaves the routine done, its variables destroyed.
    void unhandled_exception() { throw; }
    void return_void() noexcept {}

    template <class U>
    requires(!std::is_const_v<U> && std::is_convertible_v<U&, T>) std::suspend_always yield_value(U& value) {
      current_ = value;
      return {};
    }
    template <class U>
    void await_transform(U&&) = delete;

   private:
    friend class Routine;
    T current_{};
    bool running_ = false, dropped_ = false;
  };

  Routine() noexcept = default;
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    Routine old(std::exchange(handle_, std::exchange(other.handle_, nullptr)));
    return *this;
  }
  // A routine that is dropped by its own step goes on to the next `co_yield`.
  ~Routine() {
    if (!handle_) return;
    if (handle_.promise().running_) {
      handle_.promise().dropped_ = true;
    } else {
      handle_.destroy();
    }
  }

  // Whether there is a routine that hasn't ended.
  explicit operator bool() const noexcept { return handle_ && !handle_.done(); }

  // Runs to the next value; false when there is none. An exception in the routine
  // ends it and reaches the caller.
  bool Next() {
    const Handle handle = handle_;
    if (!handle || handle.done()) return false;
    if (handle.promise().running_) throw InvalidOperationError();
    struct Step {
      explicit Step(Handle h) : handle(h) { handle.promise().running_ = true; }
      ~Step() {
        handle.promise().running_ = false;
        if (handle.promise().dropped_) handle.destroy();
      }
      const Handle handle;
    } step(handle);
    handle.resume();
    return !handle.done() && !handle.promise().dropped_;
  }

  // The value of the last successful Next.
  const T& Current() const {
    if (!handle_) ThrowNull();
    return handle_.promise().current_;
  }

 private:
  using Handle = std::coroutine_handle<promise_type>;
  explicit Routine(Handle handle) noexcept : handle_(handle) {}

  Handle handle_;
};

}  // namespace base

template <class T, class... Params>
struct std::coroutine_traits<base::Routine<T>, Params...> {
  // The object of a member function or of a lambda counts as a parameter.
  static_assert((!std::is_reference_v<Params> && ...), "a routine is a free or static function with parameters by value");
  using promise_type = typename base::Routine<T>::promise_type;
};

using namespace base;
