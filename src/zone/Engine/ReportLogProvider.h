// Collects tagged log lines during test runs.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

// The log between the start and the stop of a test run.
struct ReportLogData {
  Str type, arg;
  Seq<Str> logs{empty};
};

}  // namespace ZoneServerLib

namespace ReportLogger::TestMode {

class ReportLogProvider final : public ZoneServerLib::IServerModule {
 public:
  // Drops a log that is still open.
  void LogStart(const Str& type, const Str& arg);
  Ref<ZoneServerLib::ReportLogData> LogStop();
  Seq<Ref<ZoneServerLib::ReportLogData>> GetLogDataList() { return closed_; }
  // Adds a line of the three texts if a log is open.
  void Log(std::string_view msg1, std::string_view msg2, std::string_view msg3);

 private:
  Ref<ZoneServerLib::ReportLogData> open_;
  Seq<Ref<ZoneServerLib::ReportLogData>> closed_{empty};
};

}  // namespace ReportLogger::TestMode
