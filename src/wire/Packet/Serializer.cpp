/*
 * Turns packet objects into message bodies and back. The packet's class supplies the field table
 * for MessagePack, and the encoded bytes are XORed with a repeating key. Serialize looks the class
 * up, encodes and scrambles; both forms of Parse end in Decode, which undoes the two steps in
 * reverse. The working buffers belong to their thread, so calls on different threads don't share
 * them.
 */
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

// The key so often that it fills whole blocks.
struct Key {
  using Block = uint64_t __attribute__((vector_size(16)));
  // 37 blocks of 16 bytes are 592 bytes, exactly 16 runs of the key, so the key is in step again
  // when the blocks start over.
  Block blocks[Serializer::KeySize];

  explicit Key(std::string_view key) {
    char bytes[sizeof blocks];
    for (size_t i = 0; i < sizeof bytes; ++i) bytes[i] = key[i % Serializer::KeySize];
    std::memcpy(blocks, bytes, sizeof blocks);
  }
};

const Key theKey(
    "\x5B\xC7\x1E\x92\x3D\xE8\x74\x09\xB6\x4F\xD1\x2A\x87\xF3\x60\x1C\xA9\x35\xEE\x58"
    "\x03\x9F\x72\xC4\x4B\xD6\x18\xAD\x61\xFA\x27\x8E\x50\xBB\x0D\x96\xE3");

void Decode(std::string_view body, const PacketClass& type, void* packet) {
  // Into a place of its own: others may hold the body too.
  thread_local std::string plain;
  // The buffer only grows and may be longer than this body, so the reader gets body.size() instead
  // of plain.size().
  if (plain.size() < body.size()) plain.resize(body.size());
  Serializer::Scramble(body.data(), plain.data(), body.size());
  MsgPack::Reader reader(plain.data(), body.size());
  MsgPack::Decode(reader, *type.Fields, packet);
}

}  // namespace

void Serializer::Scramble(const void* from, void* to, size_t size) {
  auto* in = static_cast<const char*>(from);
  auto* out = static_cast<char*>(to);
  auto combine = [&](const Key::Block& key, size_t count) {
    Key::Block block;
    std::memcpy(&block, in, count);
    block ^= key;
    std::memcpy(out, &block, count);
    in += count, out += count, size -= count;
  };
  // A body of 600 bytes uses all 37 blocks for the first 592, starts again at block 0 and leaves
  // the last 8 to the short combine.
  while (true)
    for (const Key::Block& key : theKey.blocks) {
      if (size < sizeof key) return combine(key, size);
      combine(key, sizeof key);
    }
}

SocketLib::SocketData Serializer::Serialize(const void* packet, const std::type_info& type) {
  const PacketClass* known = PacketList::Find(type);
  if (!known) return SocketLib::SocketData(0);
  if (EnablePacketLog) Logger::Log::Info("Packet", "Send: {0}", known->Name);
  thread_local MsgPack::Writer writer;
  writer.Clear();
  MsgPack::Encode(writer, *known->Fields, packet);
  SocketLib::SocketData data(known->Id, writer.size());
  Scramble(writer.data(), data.data(), writer.size());
  return data;
}

void Serializer::Parse(std::string_view body, void* packet, const std::type_info& type) {
  const PacketClass* known = PacketList::Find(type);
  if (!known) throw ArgumentError("No packet class.", "type");
  Decode(body, *known, packet);
}

Ref<PKS_BASE> Serializer::Parse(std::string_view body, const PacketClass& type) {
  Ref<PKS_BASE> packet = type.Make();
  // The cast to void* gives the start of the whole object, not of its PKS_BASE part, just as the
  // typed Parse passes the address of a T.
  Decode(body, type, dynamic_cast<void*>(packet.get()));
  if (EnablePacketLog) Logger::Log::Info("Packet", "{0}", packet->ToString());
  return packet;
}

}  // namespace Packet
