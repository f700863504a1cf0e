// Brings the log's lines to the program's own log, without those of levels and loggers that are switched off.
#pragma once

#include <mutex>

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "engine/Log.h"
#include "foundation/Logger/ILogger.h"

namespace Logger {

class ZelkorLogger final : public ILogger {
 public:
  bool IsDebugEnabled = true, IsInfoEnabled = true, IsWarnEnabled = true, IsErrorEnabled = true, IsFatalEnabled = true;
  Str LogFilterText = "";  // only lines that contain it are written

  // On at first. Every logger that was ever used is in the list.
  void LoggerSettings(const Str& loggerName, bool isOn);
  OrderedMap<Str, bool> LoggerSettings() const;

  void Debug(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Info(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Warn(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Error(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Fatal(std::string_view loggerName, std::string_view format, LogArgs args) override;
  // This log has no context.
  void SetGlobalContextProperty(std::string_view, std::string_view) override {}
  void SetLogicalContextProperty(std::string_view, std::string_view) override {}
  void RemoveLogicalContextProperty(std::string_view) override {}
  void ClearLogicalContextProperty() override;

 private:
  void Write(bool isEnabled, engine::Log::Severity severity, std::string_view loggerName, std::string_view format, LogArgs args);

  mutable std::mutex lock_;  // any thread may use a logger for the first time
  OrderedMap<Str, bool> loggers_;
};

}  // namespace Logger
