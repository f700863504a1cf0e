#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Promise.h"
#include "foundation/Logger/ConsoleLogger.h"
#include "foundation/Logger/LatencyLogger.h"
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

TEST(Log, GetsRejectionsThatNobodyHandles) {
  Lines lines;
  Promise<int>::Rejected(InvalidOperationError("no way"));
  EXPECT_EQ(lines.text, "EPromise: Unhandled rejection of \"\": no way\n");
}

TEST(LatencyLogger, WritesOneLinePerCall) {
  Lines lines;
  const DateTime start(2024, 5, 1, 10, 0, 0), end = start.AddMilliseconds(250);
  Logger::LatencyLogger::Log(start, end, 200, "Login");
  EXPECT_EQ(lines.text, "");
  Logger::LatencyLogger::EnableLatencyLog(true);
  Logger::LatencyLogger::Log(start, end, 204, "Login");
  Logger::LatencyLogger::Log(start, end, 300);
  Logger::LatencyLogger::EnableLatencyLog(false);
  EXPECT_EQ(lines.text,
            "ILatencyLogger: 2024-05-01T10:00:00.000,2024-05-01T10:00:00.250,Login,True,250000\n"
            "ILatencyLogger: 2024-05-01T10:00:00.000,2024-05-01T10:00:00.250,,False,250000\n");
}

TEST(ConsoleLogger, NamesTheLogger) {
  testing::internal::CaptureStdout();
  Logger::ConsoleLogger().Warn("Door", "{0} {{locked}}", {3});
  Logger::ConsoleLogger().Info("Door", "{open}", {});
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "[Door] 3 {locked}\n[Door] {open}\n");
}

}  // namespace
