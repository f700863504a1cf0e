#include "foundation/Logger/Log.h"

#include "base/OrderedMap.h"
#include "base/Promise.h"

namespace Logger::Log {

namespace {

ILogger* _logger;

// By logger name and format.
OrderedMap<std::pair<Str, Str>, int32_t>& LogCounts() {
  static auto& counts = *new OrderedMap<std::pair<Str, Str>, int32_t>;
  return counts;
}

void LogUnhandled(const std::exception_ptr& error, const Str& name) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    Error("Promise", "Unhandled rejection of \"{0}\": {1}", name, e.what());
  } catch (...) {
    Error("Promise", "Unhandled rejection of \"{0}\"", name);
  }
}

}  // namespace

ILogger& logger() noexcept {
  static DefaultLogger& none = *new DefaultLogger;
  return _logger ? *_logger : none;
}

void logger(ILogger* sink) noexcept {
  _logger = sink;
  PromiseBase::OnUnhandled = sink ? LogUnhandled : nullptr;
}

bool EvaluateLoggingAttempt(int32_t maxCount, std::string_view loggerName, std::string_view format) {
  return LogCounts()[std::pair<Str, Str>(loggerName, format)] < maxCount;
}

void CountLogged(std::string_view loggerName, std::string_view format) { ++LogCounts()[std::pair<Str, Str>(loggerName, format)]; }

void SetGlobalContent(std::string_view key, std::string_view property) { logger().SetGlobalContextProperty(key, property); }
void SetLogicalContent(std::string_view key, std::string_view property) { logger().SetLogicalContextProperty(key, property); }
void ClearLogicalContext() { logger().ClearLogicalContextProperty(); }

}  // namespace Logger::Log
