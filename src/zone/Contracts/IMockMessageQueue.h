// Messages within the program by routing key, one delivered in each frame.
#pragma once

#include <any>

#include "base/Func.h"
#include "base/Str.h"

namespace ZoneServerLib::Contracts {

class IMockMessageQueue {
 public:
  using Callback = Func<void(std::string_view message, const std::any& obj)>;

  virtual void Update() {}
  // From any thread. The object belongs to the queue then; a message whose key nobody has is dropped.
  virtual void SendMessage(std::string_view routing_key, std::string_view message, std::any obj = {}) {}
  // The first callback of a key stays until the key is removed.
  virtual void EnrollRoutingKey(std::string_view routing_key, const Callback& callback) {}
  virtual void RemoveRoutingKey(std::string_view routing_key) {}
  virtual bool ContainRoutingKey(std::string_view routing_key) { return {}; }

 protected:
  ~IMockMessageQueue() = default;
};

}  // namespace ZoneServerLib::Contracts
