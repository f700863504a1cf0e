// Collects the tagged lines of test runs.
#pragma once

#include "zone/Contracts/IReportLogProvider.h"
#include "zone/Contracts/IServerModule.h"

namespace ReportLogger::TestMode {

class ReportLogProvider final : public ZoneServerLib::IServerModule, public ZoneServerLib::IReportLogProvider {
 public:
  void LogStart(const Str& type, const Str& arg) override;
  Ref<ZoneServerLib::ReportLogData> LogStop() override;
  Seq<Ref<ZoneServerLib::ReportLogData>> GetLogDataList() override { return closed_; }
  void Log(std::string_view msg1, std::string_view msg2, std::string_view msg3) override;

 private:
  Ref<ZoneServerLib::ReportLogData> open_;
  Seq<Ref<ZoneServerLib::ReportLogData>> closed_{empty};
};

}  // namespace ReportLogger::TestMode
