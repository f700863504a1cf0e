/*
 * Runs the life of promises apart from their value types. A state stays pending until Resolve,
 * Reject or SettleAs moves it on, which runs its queued reactions in order; each reaction settles
 * its target, and so an outcome travels down a chain. Reference counts keep states alive: handles,
 * reactions and borrowed values each hold one. Pending states also sit in a linked list per
 * thread.
 */
#include "base/Promise.h"

#include <cstdio>

namespace base {
namespace {

// Head of the list: nextPending_ leads to older states, previousPending_ to newer ones. A state
// must settle and die on the thread that made it, since Unlist writes this thread's head.
thread_local PromiseState* newestPending = nullptr;
thread_local uint32_t lastId = 0;

void WriteUnhandled(const std::exception_ptr& error, const Str& name) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "Unhandled rejection of promise \"%s\": %s\n", name.c_str(), e.what());
  } catch (...) {
    std::fprintf(stderr, "Unhandled rejection of promise \"%s\"\n", name.c_str());
  }
}

void Report(const std::exception_ptr& error, const Str& name) noexcept {
  try {
    (PromiseBase::OnUnhandled ? PromiseBase::OnUnhandled : WriteUnhandled)(error, name);
  } catch (...) {
    WriteUnhandled(error, name);
  }
}

// PromiseReaction has no virtual destructor, so a derived reaction deletes itself as its own type
// when run with null.
void Delete(PromiseReaction* reaction) noexcept {
  if (reaction->run) {
    reaction->run(*reaction, nullptr);
  } else {
    delete reaction;
  }
}

// Runs a reaction on a settled promise and deletes it.
void React(PromiseReaction* reaction, PromiseState& source) noexcept {
  std::exception_ptr error;
  try {
    if (source.status == PromiseState::kRejected ? reaction->takesRejected : reaction->takesResolved) {
      reaction->run(*reaction, &source);
    } else if (reaction->target) {
      reaction->target->SettleAs(source);
    } else if (source.status == PromiseState::kRejected) {
      error = source.error;
    }
  } catch (...) {
    error = std::current_exception();
  }
  if (error) {
    if (reaction->target) {
      reaction->target->Reject(error);
    } else {
      // Reached without a target, as after Done(), so nothing further down could report the error.
      Report(error, source.name);
    }
  }
  Delete(reaction);
}

}  // namespace

void (*PromiseBase::OnUnhandled)(const std::exception_ptr& error, const Str& name) = WriteUnhandled;

PromiseReaction::PromiseReaction(PromiseState* to, Run runs, bool resolved, bool rejected) noexcept
    : run(runs), takesResolved(resolved), takesRejected(rejected), target(to) {
  // Keeps the target alive until the reaction is gone, even if nobody holds a handle to it.
  if (target) target->Retain();
}
PromiseReaction::~PromiseReaction() {
  if (target) target->Release();
}

PromiseState::PromiseState(void (*destroyState)(PromiseState*) noexcept) noexcept
    : id(++lastId), nextPending_(newestPending), destroy_(destroyState) {
  if (newestPending) newestPending->previousPending_ = this;
  newestPending = this;
}

void PromiseState::Unlist() noexcept {
  (previousPending_ ? previousPending_->nextPending_ : newestPending) = nextPending_;
  if (nextPending_) nextPending_->previousPending_ = previousPending_;
}

void PromiseState::Die() noexcept {
  if (status == kPending) {
    Unlist();
    // Queued handlers are dropped without running. Deleting a reaction releases its target, which
    // may then die pending in the same way.
    while (PromiseReaction* reaction = first_) {
      first_ = reaction->next;
      Delete(reaction);
    }
  } else if (status == kRejected && !handled) {
    Report(error, name);
  }
  if (valueOwner) valueOwner->Release();
  destroy_(this);
}

void PromiseState::Attach(PromiseReaction* reaction) noexcept {
  // Set even if the reaction takes no rejections: the error then moves on to the target, or React
  // reports it.
  handled = true;
  if (status != kPending) {
    // A handler may drop the last handle to this state while React still reads it.
    Retain();
    React(reaction, *this);
    Release();
  } else {
    (first_ ? last_->next : first_) = reaction;
    last_ = reaction;
  }
}

// Reactions added from now on run at once, so the list only gets shorter.
void PromiseState::Settle(Status to) noexcept {
  // Unlisting and the new status come before the handlers, which may call back in. If the first of
  // reactions A and B attaches C, C runs inside A, before B.
  Unlist();
  status = to;
  Retain();
  while (PromiseReaction* reaction = first_) {
    first_ = reaction->next;
    React(reaction, *this);
  }
  Release();
}

void PromiseState::Resolve(const void* result) noexcept {
  if (status != kPending) return;
  value = result;
  Settle(kResolved);
}

void PromiseState::Reject(const std::exception_ptr& reason) noexcept {
  if (status != kPending) return;
  error = reason;
  Settle(kRejected);
}

void PromiseState::SettleAs(PromiseState& other) noexcept {
  if (status != kPending) return;
  if (other.status == kRejected) return Reject(other.error);
  if (other.value) {
    // Points at the state that really holds the value, not at one that borrowed it: if B took its
    // value from A and C settles as B, C retains A and B may go.
    valueOwner = other.valueOwner ? other.valueOwner : &other;
    valueOwner->Retain();
  }
  Resolve(other.value);
}

void PromiseState::Follow(PromiseState& other) { other.Attach(new PromiseReaction(this)); }

void PromiseState::FollowAfter(PromiseState& other, PromiseState& outcome) {
  struct Reaction : PromiseReaction {
    // Takes only success, so if `other` is rejected, React passes that rejection to the target and
    // `outcome` is dropped.
    Reaction(PromiseState* to, PromiseState& with) noexcept : PromiseReaction(to, Run, true, false), outcome(with) { outcome.Retain(); }
    ~Reaction() { outcome.Release(); }
    static void Run(PromiseReaction& self, PromiseState* source) {
      if (source) {
        self.target->SettleAs(static_cast<Reaction&>(self).outcome);
      } else {
        delete &static_cast<Reaction&>(self);
      }
    }
    PromiseState& outcome;
  };
  other.Attach(new Reaction(this, outcome));
}

Seq<PromiseBase::Pending> PromiseBase::AllPending() {
  Seq<Pending> all{base::empty};
  // Walks to the oldest state, then back: with 3 as head, it goes 3, 2, 1 and adds 1, 2, 3.
  const PromiseState* state = newestPending;
  while (state && state->nextPending_) state = state->nextPending_;
  for (; state; state = state->previousPending_) all.Add({state->id, state->name});
  return all;
}

void PromiseBase::Reject(const std::exception_ptr& error) const {
  // React takes a null error for none, and rethrowing a null pointer is undefined.
  if (!error) throw ArgumentNullError("error");
  state().Reject(error);
}

std::exception_ptr PromiseBase::KeepCaught(const std::exception& error) {
  std::exception_ptr caught = std::current_exception();
  if (caught) {
    try {
      // Rethrowing gives access to the exception being handled; the same address proves that
      // `error` is that object, so its full type is kept. Otherwise only the message survives.
      throw;
    } catch (const std::exception& e) {
      if (&e == &error) return caught;
    } catch (...) {
    }
  }
  return std::make_exception_ptr(Error(error.what()));
}

void PromiseBase::ThrowUnresolved(const PromiseState& state) {
  if (state.status == PromiseState::kRejected) std::rethrow_exception(state.error);
  throw InvalidOperationError();
}

void PromiseBase::WithError(const std::exception_ptr& error, void* context,
                            void (*handler)(void*, const std::exception&, const std::exception_ptr&)) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    // What the handler throws leaves this function, as sibling catch clauses don't apply, and
    // reaches React, which rejects the target.
    handler(context, e, error);
  } catch (...) {
    handler(context, Error("Unknown error."), error);
  }
}

// For All over three promises `left` goes 3, 2, 1, 0 and the last one resolves the target. A
// rejection isn't counted but passes straight to the target. With `any` the roles are swapped.
void PromiseBase::Countdown(PromiseState& target, const PromiseBase& promise, const Ref<size_t>& left, bool any) {
  struct Reaction : PromiseReaction {
    Reaction(PromiseState* to, const Ref<size_t>& count, bool rejected) : PromiseReaction(to, Run, !rejected, rejected), left(count) {}
    static void Run(PromiseReaction& self, PromiseState* source) {
      if (!source) {
        delete &static_cast<Reaction&>(self);
      } else if (--*static_cast<Reaction&>(self).left == 0) {
        if (self.takesRejected) {
          self.target->Reject(source->error);
        } else {
          self.target->Resolve(nullptr);
        }
      }
    }
    Ref<size_t> left;
  };
  // `left` must hold the full count by now, since a settled promise counts down at once.
  promise.state().Attach(new Reaction(&target, left, any));
}

// The explicit template argument selects the template; a plain call would pick this overload again
// and recurse without end.
Promise<> PromiseBase::All(std::initializer_list<Promise<>> promises) { return All<std::initializer_list<Promise<>>>(promises); }

}  // namespace base
