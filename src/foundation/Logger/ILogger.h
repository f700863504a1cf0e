// Where log lines go: the program installs one sink (see Log.h), which applies the
// arguments to the format.
#pragma once

#include <initializer_list>

#include "base/Format.h"

namespace Logger {

using LogArgs = std::initializer_list<FormatArg>;

class ILogger {
 public:
  virtual ~ILogger() = default;
  virtual void Debug(std::string_view loggerName, std::string_view format, LogArgs args) = 0;
  virtual void Error(std::string_view loggerName, std::string_view format, LogArgs args) = 0;
  virtual void Fatal(std::string_view loggerName, std::string_view format, LogArgs args) = 0;
  virtual void Info(std::string_view loggerName, std::string_view format, LogArgs args) = 0;
  virtual void Warn(std::string_view loggerName, std::string_view format, LogArgs args) = 0;
  virtual void SetGlobalContextProperty(std::string_view key, std::string_view property) = 0;
  virtual void SetLogicalContextProperty(std::string_view key, std::string_view property) = 0;
  virtual void RemoveLogicalContextProperty(std::string_view key) = 0;
  virtual void ClearLogicalContextProperty() = 0;
};

// Drops everything. A sink that needs only some of the operations derives from it.
class DefaultLogger : public ILogger {
 public:
  void Debug(std::string_view, std::string_view, LogArgs) override {}
  void Error(std::string_view, std::string_view, LogArgs) override {}
  void Fatal(std::string_view, std::string_view, LogArgs) override {}
  void Info(std::string_view, std::string_view, LogArgs) override {}
  void Warn(std::string_view, std::string_view, LogArgs) override {}
  void SetGlobalContextProperty(std::string_view, std::string_view) override {}
  void SetLogicalContextProperty(std::string_view, std::string_view) override {}
  void RemoveLogicalContextProperty(std::string_view) override {}
  void ClearLogicalContextProperty() override {}
};

}  // namespace Logger
