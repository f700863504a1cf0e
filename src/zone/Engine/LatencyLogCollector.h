// Collects the durations of calls, by name, and writes them to a file when a server exits.
#pragma once

#include <mutex>
#include <string>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Engine/PerformanceCollector.h"

namespace ZoneServerLib::Modules {

class LatencyLogCollector final : public IServerModule {
 public:
  explicit LatencyLogCollector(std::string_view logfile_prefix = {}) : prefix_(logfile_prefix) {}
  void OnAdded(GameEngine& engine) override;

  // From any thread.
  void Collect(std::string_view name, TimeSpan elapsed);
  // Records a call that began at `startTime`, in UTC, and ends now.
  void Collect(std::string_view name, DateTime startTime);
  OrderedMap<std::string, TimeStatistics> CollectData() const;
  // Writes a CSV file, in seconds, to the working folder, and forgets the durations.
  void DumpToFile();

 private:
  const std::string prefix_;
  mutable std::mutex lock_;
  OrderedMap<std::string, TimeStatistics> statistics_;
  Subscription beforeExit_;
};

}  // namespace ZoneServerLib::Modules
