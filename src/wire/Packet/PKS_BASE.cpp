/*
 * Derives a packet's name and copy from its run-time type, so most classes need no code of their
 * own.
 */
#include "wire/Packet/PKS_BASE.h"

#include <cxxabi.h>

#include <cstdlib>
#include <string_view>

#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"

namespace Packet {

Str PKS_BASE::ToString() const {
  char* full = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr);
  std::string_view name = full ? full : "";
  constexpr std::string_view scope = "Packet::Message::";
  if (name.starts_with(scope)) {
    name.remove_prefix(scope.size());
    // "PKS_ZC_X::Item" becomes "PKS_ZC_X"; without a colon, find gives npos and the whole name
    // stays.
    name = name.substr(0, name.find(':'));
  }
  // name points into full, so the text must be taken before the free.
  const Str text = name;
  std::free(full);
  return text;
}

Ref<PKS_BASE> PKS_BASE::Clone() {
  const PacketClass* known = PacketList::Find(typeid(*this));
  return known ? known->Copy(*this) : nullptr;
}

}  // namespace Packet
