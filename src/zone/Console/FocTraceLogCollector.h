// The last lines of an object's trace: calls of its movement and its
// navigator. Only objects that an operator watches have one.
#pragma once

#include <deque>
#include <string>

#include "foundation/Logger/ILogger.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocTraceLogCollector : public FOComponent {
 public:
  static constexpr size_t MAX_EVENT_SIZE = 50;

  void Log(std::string_view msg);
  // The oldest first.
  const std::deque<std::string>& EventMessages() const { return eventMessage_; }
  // Replaces the file. A failure is logged.
  void DumpToFile(const std::string& filePath) const;

 private:
  std::deque<std::string> eventMessage_;
};

// A line for the object's trace, if it has one.
void Trace(Ptr<FieldObject> fo, std::string_view format, Logger::LogArgs args = {});

}  // namespace ZoneServerLib::Components::Basic
