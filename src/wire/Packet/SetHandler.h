// Registers a handler class: include it where SetHandler is called, with the headers
// of the packets that the class handles.
#pragma once

#include "wire/Packet/Fwd.h"
#include "wire/Packet/PacketHandler.h"

namespace Packet {

// A packet for which the class has no method may be only declared here.
template <class C, class P>
void PacketHandler::AddMethod(uint16_t id) {
  constexpr bool plain = requires { static_cast<void (C::*)(P&)>(&C::OnPacketReceive); };
  constexpr bool constant = requires { static_cast<void (C::*)(const P&)>(&C::OnPacketReceive); };
  if constexpr (plain || constant)
    Add(id, {[](void* object, PKS_BASE& pks) { static_cast<C*>(object)->OnPacketReceive(static_cast<P&>(pks)); }, &typeid(C), &typeid(P)});
}

template <class C>
bool PacketHandler::SetHandler() {
  if (!AddClass(typeid(C))) return false;
#define PACKET(id, subject, name) AddMethod<C, Message::name>(id);
#include "wire/Packet/Packets.def"
#undef PACKET
  return true;
}

}  // namespace Packet
