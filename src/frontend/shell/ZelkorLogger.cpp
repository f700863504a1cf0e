#include "frontend/shell/ZelkorLogger.h"

#include "base/Errors.h"
#include "base/Text.h"

namespace Logger {

using engine::Log::Severity;

void ZelkorLogger::LoggerSettings(const Str& loggerName, bool isOn) {
  const std::lock_guard guard(lock_);
  loggers_[loggerName] = isOn;
}

OrderedMap<Str, bool> ZelkorLogger::LoggerSettings() const {
  const std::lock_guard guard(lock_);
  return loggers_;
}

void ZelkorLogger::Write(bool isEnabled, Severity severity, std::string_view loggerName, std::string_view format, LogArgs args) {
  {
    const std::lock_guard guard(lock_);
    const bool* isOn = loggers_.Find(loggerName);
    if (!isOn) isOn = loggers_.TryAdd(loggerName, true).first;
    if (!isEnabled || !*isOn) return;
  }
  const Str line = Format("[{0}] {1}", loggerName, FormatV(format, args.begin(), args.size()));
  if (Contains(line, LogFilterText)) engine::Log::Write(severity, line);
}

void ZelkorLogger::Debug(std::string_view name, std::string_view format, LogArgs args) {
  Write(IsDebugEnabled, Severity::Message, name, format, args);
}
void ZelkorLogger::Info(std::string_view name, std::string_view format, LogArgs args) {
  Write(IsInfoEnabled, Severity::Message, name, format, args);
}
void ZelkorLogger::Warn(std::string_view name, std::string_view format, LogArgs args) {
  Write(IsWarnEnabled, Severity::Warning, name, format, args);
}
void ZelkorLogger::Error(std::string_view name, std::string_view format, LogArgs args) {
  Write(IsErrorEnabled, Severity::Error, name, format, args);
}
void ZelkorLogger::Fatal(std::string_view name, std::string_view format, LogArgs args) {
  Write(IsFatalEnabled, Severity::Error, name, format, args);
}
void ZelkorLogger::ClearLogicalContextProperty() { throw NotImplementedError(); }

}  // namespace Logger
