// A result that comes later. A Promise is a handle: copies share one state, and
// each of them may settle it, once; settling again does nothing.
//
//   Promise<Reply> promise;                       // pending
//   promise.Then([](const Reply& reply) { ... })  // a promise of what the handler returns
//       .Catch([](const std::exception& error) { ... });
//
// A promise that a handler returns is waited for.
//
// Handlers run inside the call that settles, in the order in which they were
// added, and at once on a settled promise. What a handler throws rejects the
// promise that it leads to. A rejection that nobody handles goes to OnUnhandled
// when the last handle is gone. A promise belongs to one thread.
#pragma once

#include <initializer_list>
#include <new>
#include <type_traits>

#include "base/Errors.h"
#include "base/Ref.h"
#include "base/Seq.h"

namespace base {

// The rejection of what was called off on purpose.
class PromiseCancelledError : public Error {
 public:
  explicit PromiseCancelledError(Str message = "The operation was cancelled.") : Error(static_cast<Str&&>(message)) {}
};

template <class T = void>
class Promise;

struct PromiseState;

// A reaction to a promise that settles. An outcome that it doesn't take
// passes on to the target.
struct PromiseReaction {
  // Handles a settled promise; deletes the reaction when given null.
  using Run = void (*)(PromiseReaction& self, PromiseState* source);

  explicit PromiseReaction(PromiseState* to, Run runs = nullptr, bool resolved = false, bool rejected = false) noexcept;
  ~PromiseReaction();

  const Run run;
  const bool takesResolved, takesRejected;
  PromiseReaction* next = nullptr;
  PromiseState* const target;  // null after the last handler of a chain
};

// The part of a promise that doesn't depend on its type.
struct PromiseState {
  enum Status : uint8_t { kPending, kResolved, kRejected };

  explicit PromiseState(void (*destroyState)(PromiseState*) noexcept) noexcept;
  PromiseState(const PromiseState&) = delete;
  void Retain() noexcept { ++refs; }
  void Release() noexcept {
    if (--refs == 0) Die();
  }
  void Attach(PromiseReaction* reaction) noexcept;  // owns it
  void Resolve(const void* result) noexcept;
  void Reject(const std::exception_ptr& reason) noexcept;
  // Settles this one like the other, a settled one. The value is shared.
  void SettleAs(PromiseState& other) noexcept;
  void Follow(PromiseState& other);
  // Settles this one like `outcome` once `other` has resolved.
  void FollowAfter(PromiseState& other, PromiseState& outcome);

  uint32_t refs = 1;
  Status status = kPending;
  bool handled = false;
  uint32_t id;
  Str name;
  const void* value = nullptr;
  PromiseState* valueOwner = nullptr;  // when the value lies in another one
  std::exception_ptr error;

 private:
  void Die() noexcept;
  void Unlist() noexcept;
  void Settle(Status to) noexcept;

  PromiseReaction *first_ = nullptr, *last_ = nullptr;
  PromiseState *previousPending_ = nullptr, *nextPending_;  // all pending ones of the thread
  void (*const destroy_)(PromiseState*) noexcept;

  friend class PromiseBase;
};

// The part that doesn't depend on the type of the result.
class PromiseBase {
 public:
  // Told of each rejection that nobody handled, with the promise's name. May be
  // replaced; at first it writes to stderr.
  static void (*OnUnhandled)(const std::exception_ptr& error, const Str& name);

  struct Pending {
    uint32_t Id;
    Str Name;
  };
  // The pending promises of this thread, the oldest first.
  static Seq<Pending> AllPending();

  // A promise may also be absent.
  bool IsNull() const noexcept { return !state_; }
  bool IsPending() const { return state().status == PromiseState::kPending; }
  bool IsResolved() const { return state().status == PromiseState::kResolved; }
  bool IsRejected() const { return state().status == PromiseState::kRejected; }
  uint32_t Id() const { return state().id; }
  const Str& Name() const { return state().name; }

  void Reject(const std::exception_ptr& error) const;
  template <class E>
  requires std::is_base_of_v<std::exception, E>
  void Reject(const E& error) const { Reject(Keep(error)); }

  // Resolves when all have, and rejects with the first rejection. A list of
  // promises of values gives a promise of the same kind of list of the values.
  static Promise<> All(std::initializer_list<Promise<>> promises);
  template <class List>
  static auto All(const List& promises);

  // Settles as the first one that settles.
  template <class List>
  static auto Race(const List& promises);
  // Resolves as the first one that resolves; rejects as the last one when none does.
  template <class List>
  static auto Any(const List& promises);

  // Calls the functions in turn, each when the promise of the one before has
  // resolved. The first failure ends it.
  template <class List>
  static Promise<> Sequence(List functions);

 protected:
  constexpr PromiseBase() noexcept = default;
  explicit PromiseBase(PromiseState* state) noexcept : state_(state) {}
  PromiseBase(const PromiseBase& other) noexcept : state_(other.state_) {
    if (state_) state_->Retain();
  }
  PromiseBase(PromiseBase&& other) noexcept : state_(other.state_) { other.state_ = nullptr; }
  PromiseBase& operator=(PromiseBase other) noexcept {
    PromiseState* old = state_;
    state_ = other.state_;
    other.state_ = old;
    return *this;
  }
  ~PromiseBase() {
    if (state_) state_->Release();
  }

  PromiseState& state() const {
    if (!state_) ThrowNull();
    return *state_;
  }
  // The error with its whole type, also when a handler only knows its base.
  template <class E>
  static std::exception_ptr Keep(const E& error) {
    return typeid(error) == typeid(E) ? std::make_exception_ptr(error) : KeepCaught(error);
  }
  static std::exception_ptr KeepCaught(const std::exception& error);
  [[noreturn]] static void ThrowUnresolved(const PromiseState& state);
  // Calls `handler(context, error)` inside a catch clause, so that it can throw on.
  static void WithError(const std::exception_ptr& error, void* context,
                        void (*handler)(void*, const std::exception&, const std::exception_ptr&));

  // Settles the target when the promises counted by `left` have all resolved, or
  // all been rejected if `any` one would do.
  static void Countdown(PromiseState& target, const PromiseBase& promise, const Ref<size_t>& left, bool any);

 private:
  template <class T>
  friend class Promise;

  PromiseState* state_ = nullptr;
};

template <class T>
struct PromiseValue final : PromiseState {
  PromiseValue() noexcept : PromiseState([](PromiseState* self) noexcept { delete static_cast<PromiseValue*>(self); }) {}
  ~PromiseValue() {
    if (value == &held) held.~T();
  }
  union {
    T held;
  };
};
template <>
struct PromiseValue<void> final : PromiseState {
  PromiseValue() noexcept : PromiseState([](PromiseState* self) noexcept { delete static_cast<PromiseValue*>(self); }) {}
};

template <class R>
struct PromiseResult {
  using type = std::remove_cvref_t<R>;
  static constexpr bool isPromise = false;
};
template <class R>
struct PromiseResult<Promise<R>> {
  using type = R;
  static constexpr bool isPromise = true;
};
template <class R>
struct PromiseResult<const Promise<R>&> : PromiseResult<Promise<R>> {};
template <class R>
struct PromiseResult<Promise<R>&> : PromiseResult<Promise<R>> {};

// Handlers of a value may also take nothing.
template <class T, class F>
decltype(auto) CallWithValue(F& f, const void* value) {
  if constexpr (std::is_void_v<T>) {
    return f();
  } else if constexpr (std::is_invocable_v<F&, const T&>) {
    return f(*static_cast<const T*>(value));
  } else {
    return f();
  }
}
// Handlers of an error take `const std::exception&`, `std::exception_ptr` or nothing.
template <class F>
decltype(auto) CallWithError(F& f, const std::exception& error, const std::exception_ptr& pointer) {
  if constexpr (std::is_invocable_v<F&, const std::exception&>) {
    return f(error);
  } else if constexpr (std::is_invocable_v<F&, const std::exception_ptr&>) {
    return f(pointer);
  } else {
    return f();
  }
}

template <class T>
class Promise : public PromiseBase {
  struct Nothing {};
  using Value_ = std::conditional_t<std::is_void_v<T>, Nothing, T>;

 public:
  Promise() : PromiseBase(new PromiseValue<T>) {}
  Promise(std::nullptr_t) noexcept {}
  // A promise of a value also serves where only its end matters.
  template <class U>
  requires(std::is_void_v<T> && !std::is_void_v<U>) Promise(const Promise<U>& other) {
    if (other.IsNull()) return;
    *this = Promise();
    state_->Follow(other.state());
  }

  static Promise Resolved(Value_ value) requires(!std::is_void_v<T>) {
    Promise promise;
    promise.Resolve(static_cast<Value_&&>(value));
    return promise;
  }
  static Promise Resolved() requires std::is_void_v<T> {
    Promise promise;
    promise.Resolve();
    return promise;
  }
  template <class E>
  static Promise Rejected(const E& error) {
    Promise promise;
    promise.Reject(error);
    return promise;
  }

  void Resolve(Value_ value) const requires(!std::is_void_v<T>) {
    if (IsPending()) Store(*state_, static_cast<Value_&&>(value));
  }
  void Resolve() const requires std::is_void_v<T> { state().Resolve(nullptr); }

  // The result of a resolved promise. Throws the error of a rejected one, and
  // InvalidOperationError while it is pending.
  const Value_& Value() const requires(!std::is_void_v<T>) {
    if (!IsResolved()) ThrowUnresolved(*state_);
    return *static_cast<const T*>(state_->value);
  }

  // The name appears in AllPending and in reports.
  Promise WithName(Str name) const {
    state().name = static_cast<Str&&>(name);
    return *this;
  }

  template <class Ok>
  auto Then(Ok ok) const {
    return Chain<OkResult<Ok>>(static_cast<Ok&&>(ok), None());
  }
  // Only one of the two runs; what `ok` throws doesn't reach `fail`.
  template <class Ok, class Fail>
  auto Then(Ok ok, Fail fail) const {
    return Chain<Common<OkResult<Ok>, FailResult<Fail>>>(static_cast<Ok&&>(ok), static_cast<Fail&&>(fail));
  }
  // A promise of the same type when the handler returns a value in place of the
  // missing one (or only throws: `-> T`). When it returns nothing, there is no
  // value to go on with, and what follows is a Promise<>.
  template <class Fail>
  auto Catch(Fail fail) const {
    return Chain<Common<T, FailResult<Fail>>>(None(), static_cast<Fail&&>(fail));
  }
  // Runs in both cases and passes the outcome on, after the promise that it may return.
  template <class F>
  Promise Finally(F f) const {
    struct Reaction : PromiseReaction {
      Reaction(PromiseState* to, F&& handler) : PromiseReaction(to, Run, true, true), f(static_cast<F&&>(handler)) {}
      static void Run(PromiseReaction& reaction, PromiseState* source) {
        auto& self = static_cast<Reaction&>(reaction);
        if (!source) {
          delete &self;
        } else if constexpr (PromiseResult<std::invoke_result_t<F&>>::isPromise) {
          self.target->FollowAfter(self.f().state(), *source);
        } else {
          self.f();
          self.target->SettleAs(*source);
        }
      }
      F f;
    };
    Promise next;
    state().Attach(new Reaction(next.state_, static_cast<F&&>(f)));
    return next;
  }

  // The end of a chain: what isn't handled here is reported at once.
  void Done() const { state().Attach(new PromiseReaction(nullptr)); }
  template <class Ok>
  void Done(Ok ok) const {
    state().Attach(new Handlers<void, Ok, None>(nullptr, static_cast<Ok&&>(ok), None()));
  }
  template <class Ok, class Fail>
  void Done(Ok ok, Fail fail) const {
    state().Attach(new Handlers<void, Ok, Fail>(nullptr, static_cast<Ok&&>(ok), static_cast<Fail&&>(fail)));
  }

 private:
  struct None {};
  template <class Ok>
  using OkResult = typename PromiseResult<decltype(CallWithValue<T>(std::declval<Ok&>(), nullptr))>::type;
  template <class Fail>
  using FailResult = typename PromiseResult<decltype(CallWithError(std::declval<Fail&>(), std::declval<std::exception&>(), nullptr))>::type;
  template <class A, class B>
  using Common = std::conditional_t<std::is_void_v<B>, void, A>;

  template <class V>
  static void Store(PromiseState& state, V&& value) {
    auto& place = static_cast<PromiseValue<T>&>(state).held;
    ::new (const_cast<void*>(static_cast<const void*>(&place))) T(static_cast<V&&>(value));
    state.Resolve(&place);
  }

  // Runs a handler and settles the target with what it returns.
  template <class R, class F>
  static void Finish(PromiseState* target, F call) {
    using Result = decltype(call());
    if constexpr (PromiseResult<Result>::isPromise) {
      static_assert(std::is_void_v<R> || std::is_same_v<R, typename PromiseResult<Result>::type>, "the handlers' results must match");
      auto promise = call();
      if (target) {
        target->Follow(promise.state());
      } else {
        promise.Done();
      }
    } else if constexpr (std::is_void_v<R>) {
      call();
      if (target) target->Resolve(nullptr);
    } else {
      Promise<R>::Store(*target, call());
    }
  }

  template <class R, class Ok, class Fail>
  struct Handlers : PromiseReaction {
    static constexpr bool kOk = !std::is_same_v<Ok, None>, kFail = !std::is_same_v<Fail, None>;

    Handlers(PromiseState* to, Ok&& onValue, Fail&& onError)
        : PromiseReaction(to, Run, kOk, kFail), ok(static_cast<Ok&&>(onValue)), fail(static_cast<Fail&&>(onError)) {}

    static void Run(PromiseReaction& reaction, PromiseState* source) {
      auto& self = static_cast<Handlers&>(reaction);
      if (!source) {
        delete &self;
        return;
      }
      if constexpr (kFail) {
        if (source->status == PromiseState::kRejected) return WithError(source->error, &self, Failed);
      }
      if constexpr (kOk) Finish<R>(self.target, [&]() -> decltype(auto) { return CallWithValue<T>(self.ok, source->value); });
    }
    static void Failed(void* handlers, const std::exception& error, const std::exception_ptr& pointer) {
      auto& self = *static_cast<Handlers*>(handlers);
      Finish<R>(self.target, [&]() -> decltype(auto) { return CallWithError(self.fail, error, pointer); });
    }
    [[no_unique_address]] Ok ok;
    [[no_unique_address]] Fail fail;
  };

  template <class R, class Ok, class Fail>
  Promise<R> Chain(Ok&& ok, Fail&& fail) const {
    PromiseState& source = state();
    Promise<R> next;
    source.Attach(new Handlers<R, Ok, Fail>(next.state_, static_cast<Ok&&>(ok), static_cast<Fail&&>(fail)));
    return next;
  }

  template <class U>
  friend class Promise;
  friend class PromiseBase;
};

template <class List>
Promise<> PromiseValues(const Promise<>& all, const List&) {
  return all;
}
template <template <class...> class List, class T, class... More>
requires(!std::is_void_v<T>) Promise<List<T>> PromiseValues(const Promise<>& all, const List<Promise<T>, More...>& promises) {
  return all.Then([promises] {
    List<T> values;
    for (auto& promise : promises) {
      if constexpr (requires { values.push_back(promise.Value()); }) {
        values.push_back(promise.Value());
      } else {
        values.Add(promise.Value());
      }
    }
    return values;
  });
}

template <class List>
auto PromiseBase::All(const List& promises) {
  size_t count = 0;
  for ([[maybe_unused]] auto& promise : promises) ++count;
  Promise<> all;
  if (!count) all.Resolve();
  auto left = Ref<size_t>::New(count);
  for (auto& promise : promises) Countdown(all.state(), promise, left, false);
  return PromiseValues(all, promises);
}

template <class List>
auto PromiseBase::Race(const List& promises) {
  std::remove_cvref_t<decltype(*promises.begin())> first;
  for (auto& promise : promises) first.state().Follow(promise.state());
  return first;
}

template <class List>
auto PromiseBase::Any(const List& promises) {
  size_t count = 0;
  for ([[maybe_unused]] auto& promise : promises) ++count;
  std::remove_cvref_t<decltype(*promises.begin())> first;
  if (!count) first.Reject(InvalidOperationError());
  auto left = Ref<size_t>::New(count);
  for (auto& promise : promises) Countdown(first.state(), promise, left, true);
  return first;
}

template <class List>
Promise<> PromiseBase::Sequence(List functions) {
  struct Steps {
    List functions;
    decltype(functions.begin()) next{};
    Promise<> done{};

    static void Run(const Ref<Steps>& steps) {
      try {
        while (steps->next != steps->functions.end()) {
          auto promise = (*steps->next++)();
          if (promise.IsResolved()) continue;
          promise.Done([steps] { Run(steps); }, [steps](const std::exception_ptr& error) { steps->done.Reject(error); });
          return;
        }
        steps->done.Resolve();
      } catch (...) {
        steps->done.Reject(std::current_exception());
      }
    }
  };
  auto steps = Ref<Steps>::New(static_cast<List&&>(functions));
  steps->next = steps->functions.begin();
  Steps::Run(steps);
  return steps->done;
}

}  // namespace base

using namespace base;
