// The engine's message queue. One message is delivered in each frame, in the order
// in which they were sent.
#pragma once

#include <deque>
#include <mutex>
#include <string>

#include "base/OrderedMap.h"
#include "zone/Contracts/IMockMessageQueue.h"

namespace ZoneServerLib {

class MockMessageQueue final : public Contracts::IMockMessageQueue {
 public:
  void Update() override;
  void SendMessage(std::string_view routing_key, std::string_view message, std::any obj = {}) override;
  void EnrollRoutingKey(std::string_view routing_key, const Callback& callback) override { callbacks_.TryAdd(routing_key, callback); }
  void RemoveRoutingKey(std::string_view routing_key) override { callbacks_.Remove(routing_key); }
  bool ContainRoutingKey(std::string_view routing_key) override { return callbacks_.contains(routing_key); }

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
