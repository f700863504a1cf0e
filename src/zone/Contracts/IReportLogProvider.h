// The module that collects what happens between the start and the stop of a test run.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ZoneServerLib::Contracts {

struct ReportLogData {
  Str type, arg;
  Seq<Str> logs{empty};
};

class IReportLogProvider {
 public:
  // Drops a log that is still open.
  virtual void LogStart(const Str& type, const Str& arg) {}
  virtual Ref<ReportLogData> LogStop() { return {}; }
  virtual Seq<Ref<ReportLogData>> GetLogDataList() { return {}; }
  // One line of the three texts; none if no log is open.
  virtual void Log(std::string_view msg1, std::string_view msg2, std::string_view msg3) {}

 protected:
  ~IReportLogProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
