// Counts of the packets that servers sent through their sockets, for the operator's console.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace SocketLib::StreamSocket {

struct PacketStatInfo {
  std::string Name;
  int64_t Count = 0, TotalSize = 0;  // frames and bytes of their bodies
};

namespace PacketStatistics {
void Add(uint16_t msg, std::string_view name, size_t size);
// As it stands now, in the order of the ids.
std::vector<PacketStatInfo> PacketStats();
}  // namespace PacketStatistics

}  // namespace SocketLib::StreamSocket
