/*
 * Keeps running totals for each message id under one mutex. Readers get a copy and need no lock of
 * their own.
 */
#include "wire/SocketLib/PacketStatistics.h"

#include <map>
#include <mutex>

namespace SocketLib::StreamSocket::PacketStatistics {
namespace {

std::mutex lock;
std::map<uint16_t, PacketStatInfo> stats;

}  // namespace

void Add(uint16_t msg, std::string_view name, size_t size) {
  std::lock_guard guard(lock);
  PacketStatInfo& info = stats[msg];
  // Count is 0 only in a new entry, so the name is stored with the first packet and then kept.
  if (!info.Count++) info.Name = name;
  info.TotalSize += static_cast<int64_t>(size);
}

std::vector<PacketStatInfo> PacketStats() {
  std::lock_guard guard(lock);
  std::vector<PacketStatInfo> all;
  for (const auto& [msg, info] : stats) all.push_back(info);
  return all;
}

}  // namespace SocketLib::StreamSocket::PacketStatistics
