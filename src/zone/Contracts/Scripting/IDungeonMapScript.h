// The script of a dungeon. Times are in seconds.
#pragma once

#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Contracts/Scripting/IQuestClearReceiver.h"

namespace ZoneServerLib::Scripting {

class IDungeonMapScript : public IFieldMapScript, public IQuestClearReceiver {
 public:
  // How long the dungeon has run.
  virtual double Dungeon_age() { return {}; }
  virtual void Dungeon_age(double value) {}

  virtual void OnStart(Ptr<FieldMap_Dungeon> self) {}
  virtual void OnEnd(Ptr<FieldMap_Dungeon> self, DungeonClearReason reason) {}
  // In place of OnUpdate once it has ended.
  virtual void OnAfterEndUpdate(Ptr<FieldMap_Dungeon> self, double elapsedTime) {}
  // The message is one of FieldMapMsg.
  virtual void OnRecv(Ptr<FieldMap> self, Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // True if the player got what it asked for, a row of the shop.
  virtual bool SanctumWar_ShopBuy(Ptr<FieldMap> self, Ptr<FieldObject> pc, int32_t sanctumWarShopClassId) { return {}; }
};

}  // namespace ZoneServerLib::Scripting
