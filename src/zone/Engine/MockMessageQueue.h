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
  // From any thread. The queue then owns the object. A message whose key has no callback is dropped.
  void SendMessage(std::string_view routing_key, std::string_view message, std::any obj = {});
  // A second callback for a key is ignored until the key is removed.
  void EnrollRoutingKey(std::string_view routing_key, const Callback& callback) { callbacks_.TryAdd(routing_key, callback); }
  void RemoveRoutingKey(std::string_view routing_key) { callbacks_.Remove(routing_key); }
  bool ContainRoutingKey(std::string_view routing_key) { return callbacks_.contains(routing_key); }

 private:
  struct MockMsg {
    std::string routing_key, message;
    std::any obj;
  };

  std::mutex lock_;  // guards the messages; the callbacks belong to the engine's thread
  std::deque<MockMsg> messages_;
  OrderedMap<Str, Callback> callbacks_;
};

}  // namespace ZoneServerLib
