#include "base/Event.h"

#include <sched.h>

namespace base {

// The common state of an event, its subscriptions and its running raises; everything in
// it and every count is guarded by the lock. Slots are only taken out of the
// list while no raise runs, and a list that was outgrown during a raise is kept
// until then, so a raise can walk its part of the list without the lock.
// User code (the handlers' destructors) runs outside the lock.
struct EventCore {
  bool locked = false;
  bool dirty = false;  // there are ended slots or outgrown lists
  uint32_t refs = 1;   // the event, subscriptions, running raises
  uint32_t raising = 0;
  uint32_t size = 0, capacity = 0;
  EventSlot** slots = nullptr;
  EventSlot** outgrown = nullptr;  // linked through the word before the first slot

  ~EventCore() { FreeList(slots); }

  void Lock() noexcept {
    while (__atomic_exchange_n(&locked, true, __ATOMIC_ACQUIRE)) sched_yield();
  }
  void Unlock() noexcept { __atomic_store_n(&locked, false, __ATOMIC_RELEASE); }

  static EventSlot**& LinkOf(EventSlot** list) noexcept { return reinterpret_cast<EventSlot**&>(list[-1]); }
  static void FreeList(EventSlot** list) noexcept {
    if (list) ::operator delete(list - 1);
  }

  void Grow() {
    const uint32_t larger = capacity ? capacity * 2 : 3;
    auto** list = static_cast<EventSlot**>(::operator new((larger + size_t{1}) * sizeof(EventSlot*))) + 1;
    for (uint32_t i = 0; i < size; ++i) list[i] = slots[i];
    if (raising) {
      LinkOf(slots) = outgrown;
      outgrown = slots;
      dirty = true;
    } else {
      FreeList(slots);
    }
    slots = list;
    capacity = larger;
  }

  // Chains the slot to `dead` when this was its last holder.
  static void Drop(EventSlot* slot, EventSlot*& dead) noexcept {
    if (--slot->refs) return;
    slot->nextDead = dead;
    dead = slot;
  }

  // Gives up one reference and the lock, and tidies up if nothing is running.
  void Leave(EventSlot* dead = nullptr) noexcept {
    if (dirty && !raising) {
      dirty = false;
      const uint32_t all = size;
      size = 0;
      for (uint32_t i = 0; i < all; ++i) {
        if (slots[i]->ended) {
          Drop(slots[i], dead);
        } else {
          slots[size++] = slots[i];
        }
      }
      while (outgrown) {
        EventSlot** list = outgrown;
        outgrown = LinkOf(list);
        FreeList(list);
      }
    }
    const bool last = --refs == 0;
    Unlock();
    while (dead) {
      EventSlot* slot = dead;
      dead = slot->nextDead;
      delete slot;
    }
    if (last) delete this;
  }

  void End(EventSlot* slot) noexcept {
    __atomic_store_n(&slot->ended, true, __ATOMIC_RELEASE);
    dirty = true;
  }
};

void Subscription::End() noexcept {
  if (!slot_) return;
  EventSlot* slot = slot_;
  slot_ = nullptr;
  EventCore* core = slot->core;
  core->Lock();
  core->End(slot);
  EventSlot* dead = nullptr;
  core->Drop(slot, dead);
  core->Leave(dead);
}

void Subscription::Detach() noexcept {
  if (!slot_) return;
  EventSlot* slot = slot_;
  slot_ = nullptr;
  EventCore* core = slot->core;
  core->Lock();
  EventSlot* dead = nullptr;
  core->Drop(slot, dead);
  core->Leave(dead);
}

Subscription EventBase::Add(EventSlot* slot) {
  EventCore* core = __atomic_load_n(&core_, __ATOMIC_ACQUIRE);
  try {
    if (!core) {
      auto* fresh = new EventCore;
      if (__atomic_compare_exchange_n(&core_, &core, fresh, false, __ATOMIC_ACQ_REL, __ATOMIC_ACQUIRE)) {
        core = fresh;
      } else {
        delete fresh;
      }
    }
    core->Lock();
    if (core->size == core->capacity) core->Grow();
  } catch (...) {
    if (core) core->Unlock();
    delete slot;
    throw;
  }
  slot->core = core;
  slot->refs = 2;  // the list and the subscription
  core->slots[core->size++] = slot;
  ++core->refs;
  core->Unlock();
  return Subscription(slot);
}

void EventBase::Close() noexcept {
  core_->Lock();
  for (uint32_t i = 0; i < core_->size; ++i) core_->End(core_->slots[i]);
  core_->Leave();
}

void EventBase::EndAll() noexcept {
  core_->Lock();
  ++core_->refs;  // which Close gives back
  core_->Unlock();
  Close();
}

EventBase::Snapshot::Snapshot(const EventBase& event) noexcept : core_(__atomic_load_n(&event.core_, __ATOMIC_ACQUIRE)) {
  core_->Lock();
  ++core_->raising;
  ++core_->refs;
  at_ = core_->slots;
  end_ = at_ + core_->size;
  core_->Unlock();
}

EventBase::Snapshot::~Snapshot() {
  core_->Lock();
  --core_->raising;
  core_->Leave();
}

}  // namespace base
