// What the player sees of the zone's packets. The client's own handlers have taken them over before. Each subject has a file of its own:
// a new reaction is a line here and its body there.
#pragma once

#include "wire/Packet/Fwd.h"

namespace ClientLib {
class Client;
}

#define REACTS_TO(Name) void OnPacketReceive(const Packet::Message::Name& packet);

class ZelkorNetworkHandler {
 public:
  // Reacts as long as it lives.
  explicit ZelkorNetworkHandler(ClientLib::Client& client);
  ZelkorNetworkHandler(const ZelkorNetworkHandler&) = delete;
  ~ZelkorNetworkHandler();

  // FamilyReactions.cpp
  REACTS_TO(PKS_ZC_FAMILY_STORAGE_STATUS_CODE)

  // ItemReactions.cpp
  REACTS_TO(PKS_ZC_ITEM_EQUIP)
  REACTS_TO(PKS_ZC_ITEM_UNEQUIP)
  REACTS_TO(PKS_ZC_GAME_MONEY)

  // ObjectReactions.cpp
  REACTS_TO(PKS_ZC_IESOBJECT_ADD)
  REACTS_TO(PKS_ZC_IESOBJECT_UPDATE)
  REACTS_TO(PKS_ZC_IESOBJECT_REMOVE)
  REACTS_TO(PKS_ZC_IESOBJECT_ADD_LIST)
  REACTS_TO(PKS_ZC_IESOBJECT_UPDATE_LIST)
  REACTS_TO(PKS_ZC_IESOBJECT_REMOVE_LIST)

 private:
  ClientLib::Client& client_;
};

#undef REACTS_TO
