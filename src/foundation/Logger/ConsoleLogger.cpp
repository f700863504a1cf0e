#include "foundation/Logger/ConsoleLogger.h"

#include <unistd.h>

#include <cstdio>

namespace Logger {

namespace {

// `colour` are the codes of background and foreground.
void Write(const char* colour, std::string_view loggerName, std::string_view format, LogArgs args) {
  static const bool hasColours = isatty(STDOUT_FILENO);
  const std::string text = FormatV(format, args.begin(), args.size());
  const std::string line = Format("[{0}] {1}", loggerName, text);
  if (hasColours && *colour)
    std::printf("\033[%sm%s\033[0m\n", colour, line.c_str());
  else
    std::puts(line.c_str());
}

}  // namespace

void ConsoleLogger::Debug(std::string_view name, std::string_view format, LogArgs args) { Write("102;32", name, format, args); }
void ConsoleLogger::Info(std::string_view name, std::string_view format, LogArgs args) { Write("", name, format, args); }
void ConsoleLogger::Warn(std::string_view name, std::string_view format, LogArgs args) { Write("103;33", name, format, args); }
void ConsoleLogger::Error(std::string_view name, std::string_view format, LogArgs args) { Write("101;31", name, format, args); }
void ConsoleLogger::Fatal(std::string_view name, std::string_view format, LogArgs args) { Write("107;31", name, format, args); }

}  // namespace Logger
