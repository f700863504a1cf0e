#include "zone/Engine/LatencyLogCollector.h"

#include <cstdio>

#include "base/Format.h"
#include "foundation/Logger/LatencyLogger.h"
#include "foundation/Logger/Log.h"
#include "zone/Engine/GameEngine.h"

namespace ZoneServerLib::Modules {

void LatencyLogCollector::OnAdded(GameEngine& engine) {
  beforeExit_ = engine.BeforeExit.Subscribe([this] { DumpToFile(); });
}

void LatencyLogCollector::Collect(std::string_view name, DateTime startTime) {
  const DateTime now = DateTime::UtcNow();
  Logger::LatencyLogger::Log(startTime, now, 200, name);
  Collect(name, now - startTime);
}

void LatencyLogCollector::Collect(std::string_view name, TimeSpan elapsed) {
  const std::lock_guard guard(lock_);
  statistics_[name].Add(elapsed);
}

OrderedMap<std::string, TimeStatistics> LatencyLogCollector::CollectData() const {
  const std::lock_guard guard(lock_);
  return statistics_;
}

void LatencyLogCollector::DumpToFile() {
  const std::lock_guard guard(lock_);
  if (statistics_.empty()) return;
  std::string text = "name,count,timeMin,timeMax,timeAvg\r\n";
  for (auto& [name, times] : statistics_)
    text += Format("{0},{1},{2},{3},{4}\n", name, times.Count, times.TimeMin.TotalSeconds(), times.TimeMax.TotalSeconds(),
                   times.TimeAvg.TotalSeconds());

  const std::string path = Format("{0}-{1:MMdd-HHmmss}.csv", prefix_.empty() ? "latencylog" : prefix_, DateTime::Now());
  std::FILE* file = std::fopen(path.c_str(), "w");
  const bool isWritten = file && std::fwrite(text.data(), 1, text.size(), file) == text.size();
  if (!file || std::fclose(file) != 0 || !isWritten) {
    Logger::Log::Error("LatencyLogCollector", "{0} could not be written", path);
    return;
  }
  statistics_.clear();
}

}  // namespace ZoneServerLib::Modules
