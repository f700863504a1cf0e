// Collects the log's lines while it lives, from any thread: "E Logger: text".
#pragma once

#include <mutex>
#include <sstream>
#include <string>
#include <utility>

#include "foundation/Logger/Log.h"

class LogLines : public Logger::DefaultLogger {
 public:
  LogLines() { Logger::Log::logger(this); }
  ~LogLines() override { Logger::Log::logger(nullptr); }

  void Info(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('I', name, format, args); }
  void Warn(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('W', name, format, args); }
  void Error(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('E', name, format, args); }
  void Fatal(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('F', name, format, args); }

  // What came since the last call.
  std::string Take() {
    std::lock_guard guard(lock_);
    return std::exchange(text_, "");
  }
  // Only what has gone wrong since then, but for a line that is to be expected.
  std::string TakeErrors(std::string_view expected = {}) {
    std::string errors;
    std::istringstream lines(Take());
    for (std::string line; std::getline(lines, line);)
      if ((line.starts_with("F ") || line.starts_with("E ")) && line != expected) errors += line + '\n';
    return errors;
  }

 private:
  void Add(char level, std::string_view name, std::string_view format, Logger::LogArgs args) {
    std::lock_guard guard(lock_);
    text_ += level + (' ' + std::string(name)) + ": " + FormatV(format, args.begin(), args.size()) + '\n';
  }

  std::mutex lock_;
  std::string text_;
};
