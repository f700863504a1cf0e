// Packets as lines of text: the wire name, a separator, and the fields as a JSON object.
#pragma once

#include "base/Errors.h"
#include "base/Func.h"
#include "base/Json.h"
#include "base/Text.h"

namespace ClientLib::Sockets {

template <class Packet>
std::string WriteLine(const Packet& packet, char separator) {
  return std::string(Packet::WireName) + separator + Json::Encode(packet);
}

// Reads a line as one of the packets. Gives the call of the receiver's
// OnPacketReceive with it, for later, or nothing when no packet has that name.
// Throws FormatError if the line or its JSON isn't well formed.
template <class Receiver, class... Packets>
Func<void(Receiver&)> ReadLine(std::string_view line, char separator) {
  line = TrimStart(line);
  const size_t end = line.find(separator);
  if (end == line.npos) return {};
  const std::string_view name = line.substr(0, end), body = line.substr(end + 1);
  Func<void(Receiver&)> call;
  const auto read = [&]<class Packet>(const Packet*) {
    if (name != Packet::WireName) return false;
    Packet packet;
    Json::Decode(body, packet);
    call = [packet](Receiver& receiver) mutable { receiver.OnPacketReceive(packet); };
    return true;
  };
  (void)(read(static_cast<const Packets*>(nullptr)) || ...);
  return call;
}

}  // namespace ClientLib::Sockets
