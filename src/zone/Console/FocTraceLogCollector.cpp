/*
 * Keeps a short trace in memory until someone reads it or writes it out. Trace is the way in for
 * callers that don't know whether an object is being watched.
 */
#include "zone/Console/FocTraceLogCollector.h"

#include "base/DateTime.h"
#include "base/Files.h"
#include "foundation/Logger/Log.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

void FocTraceLogCollector::Log(std::string_view msg) {
  if (eventMessage_.size() == MAX_EVENT_SIZE) eventMessage_.pop_front();
  eventMessage_.push_back(Format("{0} / {1:F3}] - {2}", DateTime::Now().ToString("HH:mm:ss"), GetEngine()->Timestamp(), msg));
}

void FocTraceLogCollector::DumpToFile(const std::string& filePath) const {
  std::string lines;
  for (const std::string& line : eventMessage_) lines += line + "\n";
  try {
    WriteFile(filePath, lines);
  } catch (const std::exception& error) {
    Logger::Log::Error("FocTraceLogCollector", "Dump to fail. {0}", error.what());
  }
}

void Trace(Ptr<FieldObject> fo, std::string_view format, Logger::LogArgs args) {
  // The text is formatted only if there is a collector, so unwatched objects cost little.
  if (auto tracer = fo->TraceLog()) tracer->Log(FormatV(format, args.begin(), args.size()));
}

}  // namespace ZoneServerLib::Components::Basic
