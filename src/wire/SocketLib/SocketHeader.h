// The six bytes before each message body, little-endian, and the limits of both
// sides.
#pragma once

#include <cstdint>

namespace SocketLib {

namespace SocketHeader {
inline constexpr uint32_t Size = 6;
// Bodies are shorter than this (a decimal million), sent or received.
inline constexpr uint32_t LimitByteSize_1mb = 1000000;

// length counts the body alone; msg is its packet's id.
inline void Serialize(uint8_t* bytes, uint32_t length, uint16_t msg) {
  for (int i = 0; i < 4; ++i) bytes[i] = static_cast<uint8_t>(length >> 8 * i);
  bytes[4] = static_cast<uint8_t>(msg);
  bytes[5] = static_cast<uint8_t>(msg >> 8);
}

inline void Parse(const uint8_t* bytes, uint32_t& length, uint16_t& msg) {
  length = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24;
  msg = static_cast<uint16_t>(bytes[4] | bytes[5] << 8);
}
}  // namespace SocketHeader

namespace SocketInfo {
// The largest frame of a client; a server warns above it.
inline constexpr uint32_t DefaultSendBufferSize = 8192 + 4;
// The most that is received at once.
inline constexpr uint32_t DefaultReceiveBufferSize = 65536 + 4;
inline constexpr int32_t DefaultBacklog = 10;
}  // namespace SocketInfo

}  // namespace SocketLib
