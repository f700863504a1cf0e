// How requests to the zone are written: SendRequest<PKS_CZ_ITEM_EQUIP>(client, itemHandle, slotId) makes the packet,
// fills its fields in their order and sends it. Fields that aren't given keep their defaults.
#pragma once

#include <tuple>

#include "client/Session/Client.h"

namespace ClientLib {

template <class Packet, class... Values>
void SendRequest(Client& client, const Values&... values) {
  const auto packet = Ref<Packet>::New();
  const auto fill = [&]<class... Members>(const char*, Members&... members) {
    static_assert(sizeof...(Values) <= sizeof...(Members));
    const std::tuple<Members&...> fields(members...);
    const std::tuple<const Values&...> given(values...);
    [&]<size_t... I>(std::index_sequence<I...>) { ((std::get<I>(fields) = std::get<I>(given)), ...); }
    (std::index_sequence_for<Values...>());
  };
  packet->fields(fill);
  client.Send(packet);
}

}  // namespace ClientLib
