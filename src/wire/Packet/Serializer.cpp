#include "wire/Packet/Serializer.h"

#include <cstring>

#include "base/Errors.h"
#include "base/MsgPack.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"

namespace Packet {

bool Serializer::EnablePacketLog = false;

namespace {

// The key so often that it fills whole words: the byte at i is combined with the key's byte at i % KeySize.
struct Key {
  uint64_t words[Serializer::KeySize];

  explicit Key(std::string_view key) {
    char bytes[sizeof words];
    for (size_t i = 0; i < sizeof bytes; ++i) bytes[i] = key[i % Serializer::KeySize];
    std::memcpy(words, bytes, sizeof words);
  }

  void Scramble(const uint8_t* from, uint8_t* to, size_t size) const {
    size_t word = 0;
    for (; size >= 8; size -= 8, from += 8, to += 8) {
      uint64_t block;
      std::memcpy(&block, from, 8);
      block ^= words[word];
      std::memcpy(to, &block, 8);
      if (++word == Serializer::KeySize) word = 0;
    }
    uint8_t last[8];
    std::memcpy(last, &words[word], 8);
    for (size_t i = 0; i < size; ++i) to[i] = from[i] ^ last[i];
  }
};

Key theKey(
    "\x5B\xC7\x1E\x92\x3D\xE8\x74\x09\xB6\x4F\xD1\x2A\x87\xF3\x60\x1C\xA9\x35\xEE\x58"
    "\x03\x9F\x72\xC4\x4B\xD6\x18\xAD\x61\xFA\x27\x8E\x50\xBB\x0D\x96\xE3");

void Decode(std::string_view body, const PacketClass& type, void* packet) {
  // Into a place of its own: others may hold the body too.
  thread_local std::string plain;
  if (plain.size() < body.size()) plain.resize(body.size());
  theKey.Scramble(reinterpret_cast<const uint8_t*>(body.data()), reinterpret_cast<uint8_t*>(plain.data()), body.size());
  MsgPack::Reader reader(plain.data(), body.size());
  MsgPack::Decode(reader, *type.Fields, packet);
}

}  // namespace

void Serializer::SetKey(std::string_view key) {
  if (key.size() != KeySize) throw ArgumentError(Format("The key takes {0} bytes.", KeySize), "key");
  theKey = Key(key);
}

SocketLib::SocketData Serializer::Serialize(const void* packet, const std::type_info& type) {
  const PacketClass* known = PacketList::Find(type);
  if (!known) return SocketLib::SocketData(0);
  if (EnablePacketLog) Logger::Log::Info("Packet", "Send: {0}", known->Name);
  thread_local MsgPack::Writer writer;
  writer.Clear();
  MsgPack::Encode(writer, *known->Fields, packet);
  SocketLib::SocketData data(known->Id, writer.size());
  theKey.Scramble(reinterpret_cast<const uint8_t*>(writer.data()), data.data(), writer.size());
  return data;
}

void Serializer::Parse(std::string_view body, void* packet, const std::type_info& type) {
  const PacketClass* known = PacketList::Find(type);
  if (!known) throw ArgumentError("No packet class.", "type");
  Decode(body, *known, packet);
}

Ref<PKS_BASE> Serializer::Parse(std::string_view body, const PacketClass& type) {
  Ref<PKS_BASE> packet = type.Make();
  Decode(body, type, dynamic_cast<void*>(packet.get()));
  if (EnablePacketLog) Logger::Log::Info("Packet", "{0}", packet->ToString());
  return packet;
}

}  // namespace Packet
