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

  // ZoneReactions.cpp
  REACTS_TO(PKS_ZC_ENTER_ZONE)
  REACTS_TO(PKS_ZC_ZONE_READY)
  REACTS_TO(PKS_ZC_FIELDOBJECT_WARP)
  REACTS_TO(PKS_ZC_FADE_IN_OUT)
  REACTS_TO(PKS_ZC_PRIVATE_CHANNEL_ONLY)
  REACTS_TO(PKS_ZC_LEAVE_WORLD)
  REACTS_TO(PKS_ZC_SERVER_EXIT)
  REACTS_TO(PKS_ZC_EXIT_DUNGEON_ZONE)
  REACTS_TO(PKS_ZC_FAMILY_MAPFOG_LIST)
  REACTS_TO(PKS_ZC_MAPFOG_UPDATE)
  REACTS_TO(PKS_CC_REFRESH_QUEST_UI)
  REACTS_TO(PKS_CC_LOCAL_PROGRESSCHECKER_CLEAR)

  // SkillReactions.cpp
  REACTS_TO(PKS_ZC_SKILLOBJECT_SPAWNED)
  REACTS_TO(PKS_ZC_SKILLOBJECT_DESPAWNED)
  REACTS_TO(PKS_CC_SKILL_AREA_SHOW)
  REACTS_TO(PKS_CC_SKILL_RANGE_SHOW)

 private:
  ClientLib::Client& client_;
};

#undef REACTS_TO
