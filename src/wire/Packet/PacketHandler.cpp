/*
 * Keeps one handler for each packet id and calls it with the packet. Registration fills the table;
 * dispatch checks both types, calls, then raises one of the two events.
 */
#include "wire/Packet/PacketHandler.h"

#include <algorithm>

#include "base/Errors.h"
#include "foundation/Logger/Log.h"

namespace Packet {

bool PacketHandler::AddClass(const std::type_info& type) {
  if (std::find(classes_.begin(), classes_.end(), &type) != classes_.end()) return false;
  classes_.push_back(&type);
  return true;
}

void PacketHandler::Add(uint16_t id, const Handler& handler) {
  // Adding id 7 to an empty table makes eight slots; 0 to 6 have a null call, which dispatch
  // ignores.
  if (handlers_.size() <= id) handlers_.resize(id + 1);
  if (handlers_[id].call) throw ArgumentError(Format("The packet with the id {0} has a handler already.", id));
  handlers_[id] = handler;
}

void PacketHandler::DispatchPacket(Caller caller, uint16_t id, PKS_BASE& pks) {
  if (id >= handlers_.size() || !handlers_[id].call) return;
  const Handler& handler = handlers_[id];
  try {
    // The id may come from outside, and the packet with it.
    if (*caller.Class != *handler.type || typeid(pks) != *handler.packet) throw InvalidCastError();
    handler.call(caller.Object, pks);
    PacketHandled(*this, {.Packet = &pks});
  } catch (const std::exception& error) {
    Logger::Log::Error("PacketParser", "{0}, {1}", error.what(), pks.ToString());
    PacketHandlingFailed(*this, {error});
  }
}

}  // namespace Packet
