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

  virtual void OnStart(Ptr<IDungeonMap> self) {}
  virtual void OnEnd(Ptr<IDungeonMap> self, DungeonClearReason reason) {}
  // In place of OnUpdate once it has ended.
  virtual void OnAfterEndUpdate(Ptr<IDungeonMap> self, double elapsedTime) {}
  // One of FieldMapMsg.
  virtual void OnRecv(Ptr<IFieldMap> self, Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // True if the player got what it asked for, a row of the shop.
  virtual bool SanctumWar_ShopBuy(Ptr<IFieldMap> self, Ptr<IPC> pc, int32_t sanctumWarShopClassId) { return {}; }
};

}  // namespace ZoneServerLib::Scripting
