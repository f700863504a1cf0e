// The engine's message queue. Each frame delivers one message, in the order
// in which they were sent.
#pragma once

#include <any>
#include <deque>
#include <mutex>
#include <string>

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class MockMessageQueue final {
 public:
  using Callback = Func<void(std::string_view message, const std::any& obj)>;

  void Update();
  // From any thread. The object belongs to the queue then; a message whose key nobody has is dropped.
  void SendMessage(std::string_view routing_key, std::string_view message, std::any obj = {});
  // The first callback of a key stays until the key is removed.
  void EnrollRoutingKey(std::string_view routing_key, const Callback& callback) { callbacks_.TryAdd(routing_key, callback); }
  void RemoveRoutingKey(std::string_view routing_key) { callbacks_.Remove(routing_key); }
  bool ContainRoutingKey(std::string_view routing_key) { return callbacks_.contains(routing_key); }

 private:
  struct MockMsg {
    std::string routing_key, message;
    std::any obj;
  };

  std::mutex lock_;  // of the messages alone; the callbacks belong to the engine's thread
  std::deque<MockMsg> messages_;
  OrderedMap<Str, Callback> callbacks_;
};

}  // namespace ZoneServerLib
