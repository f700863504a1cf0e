// A map made for one group of players.
#pragma once

#include "zone/Contracts/Enums.h"
#include "zone/Contracts/IFieldMap.h"

namespace ZoneServerLib::Contracts {

class IDungeonMap : public IFieldMap {
 public:
  virtual Ptr<IESClass> DungeonClass() { return {}; }
  virtual Ptr<Scripting::IDungeonMapScript> m_dungeonScript() { return {}; }
  virtual void BroadcastSanctumWarStartInfo() {}
  virtual void OnSanctumWarShopBuy(Ptr<IPC> pc, int32_t classId) {}
  // A step of the dungeon's sequence.
  virtual void NextAction(std::string_view actionName) {}
  virtual void FailedDungeon(DungeonEndType type, bool sendMsg = true) {}
  virtual void ClearDungeon(DungeonClearReason reason = DungeonClearReason::Normal, int32_t raidPoint = 0, bool sendMsg = true) {}
  // Sends the players out.
  virtual void ExitDungeon() {}
};

}  // namespace ZoneServerLib::Contracts
