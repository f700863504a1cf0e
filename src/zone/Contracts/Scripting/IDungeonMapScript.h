// The script of a dungeon. Times are in seconds.
#pragma once

#include "zone/Contracts/Scripting/IFieldMapScript.h"

namespace ZoneServerLib::Scripting {

class IDungeonMapScript : public IFieldMapScript {
 public:
  // Seconds since the dungeon began.
  virtual double Dungeon_age() { return {}; }
  virtual void Dungeon_age(double value) {}

  virtual void OnStart(Ptr<FieldMap_Dungeon> self) {}
  virtual void OnEnd(Ptr<FieldMap_Dungeon> self, DungeonClearReason reason) {}
  // Replaces OnUpdate once the dungeon has ended.
  virtual void OnAfterEndUpdate(Ptr<FieldMap_Dungeon> self, double elapsedTime) {}
  // A player has completed a quest in the dungeon.
  virtual void CompleteQuest(Ptr<FieldMap_Dungeon> self, Ptr<FieldObject> pc, std::string_view questName) {}
  // The message is one of FieldMapMsg.
  virtual void OnRecv(Ptr<FieldMap> self, Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // A player's request for a row of the shop. True if the player got it.
  virtual bool SanctumWar_ShopBuy(Ptr<FieldMap> self, Ptr<FieldObject> pc, int32_t sanctumWarShopClassId) { return {}; }
};

}  // namespace ZoneServerLib::Scripting
