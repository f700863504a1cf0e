// An event: handlers run in the order in which they subscribed, over the list as
// it stood when the raise began. Adding and removing during a raise is fine; a
// handler whose subscription ended meanwhile is skipped. An exception of a
// handler ends the raise and reaches its caller.
//
// Subscribing and ending a subscription may happen on any thread.
#pragma once

#include <cstdint>

#include "base/Func.h"

namespace base {

struct EventCore;
struct EventSlot;

// Keeps a handler subscribed for as long as it lives. It may outlive the event.
class [[nodiscard]] Subscription {
 public:
  Subscription() noexcept = default;
  explicit Subscription(EventSlot* slot) noexcept : slot_(slot) {}
  Subscription(Subscription&& other) noexcept : slot_(other.slot_) { other.slot_ = nullptr; }
  Subscription& operator=(Subscription&& other) noexcept {
    EventSlot* slot = other.slot_;
    other.slot_ = nullptr;
    End();
    slot_ = slot;
    return *this;
  }
  ~Subscription() { End(); }

  // Unsubscribes now.
  void End() noexcept;
  // Leaves the handler subscribed for the rest of the event's life.
  void Detach() noexcept;
  explicit operator bool() const noexcept { return slot_; }

 private:
  EventSlot* slot_ = nullptr;
};

// A handler, held by the event's list and by its subscription.
struct EventSlot {
  virtual ~EventSlot() = default;
  EventCore* core = nullptr;
  EventSlot* nextDead = nullptr;
  uint32_t refs = 0;
  bool ended = false;
};

class EventBase {
 public:
  EventBase(const EventBase&) = delete;
  EventBase& operator=(const EventBase&) = delete;

  // Ends all subscriptions.
  void Clear() noexcept {
    if (core_) EndAll();
  }
  // Whether anybody ever subscribed.
  bool IsUsed() const noexcept { return __atomic_load_n(&core_, __ATOMIC_ACQUIRE); }

 protected:
  constexpr EventBase() noexcept = default;
  ~EventBase() {
    if (core_) Close();
  }
  Subscription Add(EventSlot* slot);

  // The handlers as they stand now. An event that dies during a raise ends it.
  class Snapshot {
   public:
    explicit Snapshot(const EventBase& event) noexcept;
    ~Snapshot();
    Snapshot(const Snapshot&) = delete;
    // The next live handler, or null.
    EventSlot* Next() noexcept {
      while (at_ != end_) {
        EventSlot* slot = *at_++;
        if (!__atomic_load_n(&slot->ended, __ATOMIC_ACQUIRE)) return slot;
      }
      return nullptr;
    }

   private:
    EventCore* core_;
    EventSlot **at_, **end_;
  };

 private:
  void Close() noexcept;
  void EndAll() noexcept;

  EventCore* core_ = nullptr;
};

template <class... Args>
class Event : public EventBase {
 public:
  using Handler = Func<void(Args...)>;

  // An empty handler subscribes nothing.
  [[nodiscard]] Subscription Subscribe(Handler handler) {
    if (!handler) return {};
    return Add(new Slot(static_cast<Handler&&>(handler)));
  }
  // For handlers that live as long as the event.
  void SubscribeForever(Handler handler) { Subscribe(static_cast<Handler&&>(handler)).Detach(); }

  void Raise(const std::type_identity_t<Args>&... args) const {
    if (IsUsed()) Run(args...);
  }
  void operator()(const std::type_identity_t<Args>&... args) const {
    if (IsUsed()) Run(args...);
  }

 private:
  struct Slot final : EventSlot {
    explicit Slot(Handler&& h) : handler(static_cast<Handler&&>(h)) {}
    const Handler handler;
  };

  // By value: a handler may destroy what the arguments were taken from.
  void Run(Args... args) const {
    Snapshot handlers(*this);
    while (auto* slot = static_cast<Slot*>(handlers.Next())) slot->handler(args...);
  }
};

}  // namespace base

using namespace base;
