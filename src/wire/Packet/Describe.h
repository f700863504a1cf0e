// For the source files of Message/ only: makes the descriptions of packet classes.
#pragma once

#include "base/Reflect.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Fwd.h"
#include "wire/Packet/PacketClass.h"

namespace Packet {

// For Clone: a record of the copy's own.
template <class T>
Ref<T> CopyOf(const Ref<T>& record) {
  return record ? Ref<T>::New(*record) : nullptr;
}

// For Clone: copies made from now on see each other's changes.
template <class List>
void ShareList(List& list) {
  if (!list.IsNull()) list.Share();
}

template <class T>
PacketClass DescribeClass(uint16_t id, std::string_view name) {
  return {id,
          name,
          &typeid(T),
          &TypeOf<T>,
          []() -> Ref<PKS_BASE> { return Ref<T>::New(); },
          [](const PKS_BASE& packet) -> Ref<PKS_BASE> { return Ref<T>::New(static_cast<const T&>(packet)); }};
}

template <Subject S>
void Describe(PacketClass* classes) {
#define PACKET(id, subject, name) \
  if constexpr (S == Subject::subject) classes[id] = DescribeClass<Message::name>(id, #name);
#include "wire/Packet/Packets.def"
#undef PACKET
}

}  // namespace Packet
