// What Seq, Dict and Ref have in common: a block with a plain count and its own
// way to be freed, so that a header which only declares T can hold, copy and
// drop them. A block belongs to one thread at a time.
#pragma once

#include <cstdint>

namespace base {

// `Seq<Item> Items{empty};` starts as a list without elements instead of absent.
struct Empty {
  explicit Empty() = default;
};
inline constexpr Empty empty{};

struct alignas(16) Counted {
  uint32_t refs = 1;
  bool shared = false;  // all handles see a change
  void (*destroy)(Counted*) noexcept;
};

// A handle on a counted block; null is absent, kEmpty is there but has no block yet.
class CountedHandle {
 public:
  constexpr CountedHandle() noexcept = default;
  constexpr explicit CountedHandle(Empty) noexcept : rep_(kEmpty) {}
  explicit CountedHandle(Counted* rep) noexcept : rep_(reinterpret_cast<uintptr_t>(rep)) {}
  CountedHandle(const CountedHandle& other) noexcept : rep_(other.rep_) {
    if (Counted* rep = get()) ++rep->refs;
  }
  CountedHandle(CountedHandle&& other) noexcept : rep_(other.rep_) { other.rep_ = 0; }
  CountedHandle& operator=(CountedHandle other) noexcept {
    const uintptr_t rep = rep_;
    rep_ = other.rep_;
    other.rep_ = rep;
    return *this;
  }
  ~CountedHandle() {
    if (Counted* rep = get(); rep && --rep->refs == 0) rep->destroy(rep);
  }

  bool IsNull() const noexcept { return rep_ == 0; }
  Counted* get() const noexcept { return rep_ > kEmpty ? reinterpret_cast<Counted*>(rep_) : nullptr; }

 private:
  static constexpr uintptr_t kEmpty = 1;
  uintptr_t rep_ = 0;
};

// What a list or map holds: absent, or a value whose copies part company on the
// first write, unless its holders share it on purpose.
template <class Value>
class CopyOnWrite {
 public:
  constexpr CopyOnWrite() noexcept = default;
  constexpr explicit CopyOnWrite(Empty) noexcept : handle_(empty) {}

  bool IsNull() const noexcept { return handle_.IsNull(); }
  // Null also for a value that is empty from the start.
  const Value* get() const noexcept { return block() ? &block()->value : nullptr; }
  // To write to; an absent value becomes an empty one.
  Value& Own() {
    Block* old = block();
    if (old && (old->refs == 1 || old->shared)) return old->value;
    Block* fresh = old ? new Block(old->value) : new Block;
    handle_ = CountedHandle(fresh);
    return fresh->value;
  }
  void Share() {
    Own();
    block()->shared = true;
  }

 private:
  struct Block : Counted {
    Value value;
    Block() : Counted{1, false, Destroy} {}
    explicit Block(const Value& from) : Counted{1, false, Destroy}, value(from) {}
    static void Destroy(Counted* rep) noexcept { delete static_cast<Block*>(rep); }
  };
  Block* block() const noexcept { return static_cast<Block*>(handle_.get()); }

  CountedHandle handle_;
};

}  // namespace base
