// Packets as message bodies: their fields in MessagePack, scrambled with a key that
// both sides share.
#pragma once

#include <string_view>
#include <typeinfo>

#include "wire/Packet/PKS_BASE.h"
#include "wire/SocketLib/SocketData.h"

namespace Packet {

struct PacketClass;

namespace Serializer {

inline constexpr size_t KeySize = 37;
// The byte at i is combined with the key's byte at i % KeySize: once scrambles, twice gives the bytes back.
void Scramble(const void* from, void* to, size_t size);

// Each packet that is written or read gives a line in the log.
extern bool EnablePacketLog;

SocketLib::SocketData Serialize(const void* packet, const std::type_info& type);
void Parse(std::string_view body, void* packet, const std::type_info& type);

// The packet as a T: name its own class. For a class without an id the result is empty and has the id 0, which
// sockets refuse.
template <class T>
SocketLib::SocketData Serialize(const T& packet) {
  return Serialize(&packet, typeid(T));
}

// Throws Error if the body doesn't decode. It isn't changed.
template <class T>
T Parse(std::string_view body) {
  T packet;
  Parse(body, &packet, typeid(T));
  return packet;
}
Ref<PKS_BASE> Parse(std::string_view body, const PacketClass& type);

}  // namespace Serializer
}  // namespace Packet
