// The body of a message between entities, and the way to tell what it is:
//
//   struct HitMessage : Message<HitMessage, DamageMessage> { ... };
//   if (auto hit = As<HitMessage>(msgBody)) hit->damage *= 2;
//
// A body lives with its sender while the message is handled; handlers may change it.
#pragma once

#include "base/Ptr.h"

namespace IES {

struct MessageTag {
  const MessageTag* base;
};

class MessageBase {
 public:
  static constexpr MessageTag kTag{nullptr};
  bool Is(const MessageTag& tag) const noexcept {
    for (const MessageTag* own = tag_; own; own = own->base)
      if (own == &tag) return true;
    return false;
  }

 protected:
  MessageBase() = default;
  // A copy is what it was declared as, even if it was copied from more.
  MessageBase(const MessageBase&) noexcept {}
  MessageBase& operator=(const MessageBase&) noexcept { return *this; }
  ~MessageBase() = default;

  const MessageTag* tag_ = &kTag;
};

template <class Self, class Base = MessageBase>
struct Message : Base {
  static constexpr MessageTag kTag{&Base::kTag};

  Message() { this->tag_ = &kTag; }
  Message(const Message& other) : Base(other) { this->tag_ = &kTag; }
  Message& operator=(const Message&) = default;
};

// The body as a T, null if it is absent or something else.
template <class T>
Ptr<T> As(MessageBase* body) {
  return body && body->Is(T::kTag) ? static_cast<T*>(body) : nullptr;
}
template <class T, class Holder>
requires requires(const Holder& body) { body.get(); }
Ptr<T> As(const Holder& body) { return As<T>(body.get()); }

}  // namespace IES
