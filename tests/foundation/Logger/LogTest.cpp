#include <gtest/gtest.h>

#include "foundation/Logger/Log.h"

namespace Log = Logger::Log;

namespace {

// Collects the lines while it lives.
class Lines : public Logger::DefaultLogger {
 public:
  Lines() { Log::logger(this); }
  ~Lines() override { Log::logger(nullptr); }
  void Info(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('I', name, format, args); }
  void Warn(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('W', name, format, args); }
  void Error(std::string_view name, std::string_view format, Logger::LogArgs args) override { Add('E', name, format, args); }
  std::string text;

 private:
  void Add(char level, std::string_view name, std::string_view format, Logger::LogArgs args) {
    text += level + std::string(name) + ": " + FormatV(format, args.begin(), args.size()) + "\n";
  }
};

TEST(Log, ForwardsToTheInstalledSink) {
  Log::Info("Nobody", "hears this");
  {
    Lines lines;
    Log::Error("Door", "{0} of {1} {2}", 3, Str("keys"), 1.5);
    Log::Info("Door", "braces {0} stay");
    EXPECT_EQ(lines.text, "EDoor: 3 of keys 1.5\nIDoor: braces {0} stay\n");
  }
  Log::Info("Nobody", "hears this");
}

TEST(Log, CountedLinesStopAtTheirMaximum) {
  Lines lines;
  for (int i = 0; i < 3; ++i) Log::WarnN("Counted", 2, "line {0}", i);
  Log::ErrorN("Counted", 3, "line {0}", 5);  // the same pair at another level
  Log::ErrorN("Counted", 3, "line {0}", 6);
  Log::InfoN("Other", 1, "line {0}", 7);
  Log::InfoN("Never", 0, "line {0}", 8);
  EXPECT_EQ(lines.text, "WCounted: line 0\nWCounted: line 1\nECounted: line 5\nIOther: line 7\n");
}

}  // namespace
