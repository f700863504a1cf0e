// The one way to log: Logger::Log::Error("LoggerName", "text {0}", arg). Lines go to
// the installed sink; until there is one, nowhere.
#pragma once

#include "foundation/Logger/ILogger.h"

namespace Logger::Log {

ILogger& logger() noexcept;
// The sink must stay until another one takes its place; null brings back the one that
// drops everything. Install it before other threads log. It also gets the rejections of
// promises that nobody handles.
void logger(ILogger* sink) noexcept;

// True while fewer than maxCount lines of that logger name and format were counted.
bool EvaluateLoggingAttempt(int32_t maxCount, std::string_view loggerName, std::string_view format);
void CountLogged(std::string_view loggerName, std::string_view format);

// Debug, Info, Warn, Error and Fatal. ErrorN and its siblings log a pair of logger name
// and format at most maxCount times, whatever the level and the arguments; main thread only.
#define LOGGER_LEVEL(Level)                                                                                    \
  template <class... Args>                                                                                     \
  void Level(std::string_view loggerName, std::string_view format, const Args&... args) {                      \
    logger().Level(loggerName, format, {args...});                                                             \
  }                                                                                                            \
  template <class... Args>                                                                                     \
  void Level##N(std::string_view loggerName, int32_t maxCount, std::string_view format, const Args&... args) { \
    if (!EvaluateLoggingAttempt(maxCount, loggerName, format)) return;                                         \
    Level(loggerName, format, args...);                                                                        \
    CountLogged(loggerName, format);                                                                           \
  }                                                                                                            \
  static_assert(true)

LOGGER_LEVEL(Debug);
LOGGER_LEVEL(Info);
LOGGER_LEVEL(Warn);
LOGGER_LEVEL(Error);
LOGGER_LEVEL(Fatal);

#undef LOGGER_LEVEL

void SetGlobalContent(std::string_view key, std::string_view property);
void SetLogicalContent(std::string_view key, std::string_view property);
void ClearLogicalContext();

// The agreed names of logical context properties.
namespace LogicalPropertyKey {
inline constexpr char FamIdx[] = "famIdx", WorldState[] = "worldState", ChannelCode[] = "channelCode", CharIdx[] = "charIdx";
}

}  // namespace Logger::Log
