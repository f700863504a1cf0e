// A sink that writes to the console, in a colour for each level.
#pragma once

#include "foundation/Logger/ILogger.h"

namespace Logger {

class ConsoleLogger : public DefaultLogger {
 public:
  void Debug(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Error(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Fatal(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Info(std::string_view loggerName, std::string_view format, LogArgs args) override;
  void Warn(std::string_view loggerName, std::string_view format, LogArgs args) override;
};

}  // namespace Logger
