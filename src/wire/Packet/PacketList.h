// The packet classes by their ids. It fills itself with the catalogue on first use
// and never changes afterwards, so any thread may read it.
#pragma once

#include <cstdint>
#include <typeinfo>
#include <vector>

namespace Packet {

struct PacketClass;

namespace PacketList {

// An id that is taken keeps its class, with a line in the log.
void Add(uint16_t id, const PacketClass& type);
// Null for an unknown id.
const PacketClass* Get(uint16_t id);
// Null for a type that is no packet class.
const PacketClass* Find(const std::type_info& type);
// 0 for a type that is no packet class.
uint16_t Get(const std::type_info& type);
template <class T>
uint16_t Get() {
  return Get(typeid(T));
}
// In the order in which they were added; each knows its id.
const std::vector<const PacketClass*>& PacketTypes();
int32_t Count();

// Packets that the client raises for its own handlers: no server may send them.
bool IsClientInternal(uint16_t id);

// Changes whenever the catalogue does: two sides with different ones don't understand each other.
inline constexpr int32_t PacketHashCode = 258150345;

}  // namespace PacketList

namespace MessagePack::PacketListInitializer {
// Fills the list unless that is done; returns its size.
int32_t Init();
}  // namespace MessagePack::PacketListInitializer

}  // namespace Packet
