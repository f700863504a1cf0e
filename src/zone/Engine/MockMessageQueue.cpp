#include "zone/Engine/MockMessageQueue.h"

namespace ZoneServerLib {

void MockMessageQueue::SendMessage(std::string_view routing_key, std::string_view message, std::any obj) {
  const std::lock_guard guard(lock_);
  messages_.push_back({std::string(routing_key), std::string(message), std::move(obj)});
}

void MockMessageQueue::Update() {
  MockMsg next;
  {
    const std::lock_guard guard(lock_);
    if (messages_.empty()) return;
    next = std::move(messages_.front());
    messages_.pop_front();
  }
  const Callback* found = callbacks_.Find(next.routing_key);
  if (!found) return;
  const Callback callback = *found;  // it may remove its key
  callback(next.message, next.obj);
}

}  // namespace ZoneServerLib
