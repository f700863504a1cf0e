/*
 * Gathers formatted lines in one open log at a time and keeps each log that was stopped.
 */
#include "zone/Engine/ReportLogProvider.h"

#include <utility>

#include "base/Format.h"

namespace ReportLogger::TestMode {

using ZoneServerLib::ReportLogData;

void ReportLogProvider::LogStart(const Str& type, const Str& arg) {
  open_ = Ref<ReportLogData>::New();
  open_->type = type;
  open_->arg = arg;
}

Ref<ReportLogData> ReportLogProvider::LogStop() {
  // The list and the caller share this log. Without an open one, nothing is added and the result
  // is null.
  if (open_) closed_.Add(open_);
  return std::exchange(open_, nullptr);
}

void ReportLogProvider::Log(std::string_view msg1, std::string_view msg2, std::string_view msg3) {
  if (open_) open_->logs.Add(Format("{0}/{1}/{2}", msg1, msg2, msg3));
}

}  // namespace ReportLogger::TestMode
