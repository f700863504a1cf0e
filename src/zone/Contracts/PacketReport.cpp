/*
 * Collects packet names by client state and turns them into text. DumpReport first records through
 * MemoryReport, which fills two indexes, and then writes both if enough time has passed. The
 * shared report at the end is a NothingReport, so StateHistory is empty.
 */
#include "zone/Contracts/PacketReport.h"

#include <cstdio>
#include <string>

#include "base/EnumInfo.h"
#include "foundation/Logger/Log.h"

namespace ZoneServerLib::Contracts {

Seq<Str> NormalReport::History() const {
  std::string text;
  for (auto& [state, names] : packets_) {
    (text += EnumName(state)) += '\n';
    for (auto& name : names) ((text += '\t') += name.view()) += '\n';
    text += "-------------\n";
  }
  return {text};
}

void MemoryReport::Report(ClientState state, std::string_view packetName) {
  packets_[state].Add(packetName);
  states_[packetName].Add(state);
}

void DumpReport::Report(ClientState state, std::string_view packetName) {
  MemoryReport::Report(state, packetName);
  const DateTime now = DateTime::UtcNow();
  // The clock starts at construction, so nothing is written in the first ten seconds. Packets that
  // arrive meanwhile stay in the indexes and appear in the next dump.
  if (now - lastDump_ <= TimeSpan(0, 0, 10)) return;
  lastDump_ = now;

  std::string text;
  for (auto& [each, names] : packets_) {
    (text += EnumName(each)) += " : \n";
    for (auto& name : names) (text += name.view()) += '\n';
  }
  text += "----------------------------\n";
  for (auto& [name, states] : states_) {
    (text += name.view()) += " : \n";
    for (auto each : states) (text += EnumName(each)) += '\n';
  }
  std::FILE* file = std::fopen("report.txt", "w");
  const bool written = file && std::fwrite(text.data(), 1, text.size(), file) == text.size();
  // An opened file is closed even after a short write, and a failed close counts too, since
  // buffered text may reach the disk only then.
  if (!file || std::fclose(file) != 0 || !written) Logger::Log::Warn("DumpReport", "report.txt could not be written");
}

namespace PacketReport {

IReport& Report() {
  static NothingReport report;
  return report;
}

Seq<Str> StateHistory() { return Report().History(); }

}  // namespace PacketReport

}  // namespace ZoneServerLib::Contracts
