// What the dungeon screens show: groups, fees, scores.
#pragma once

#include "client/PropertyChanged.h"
#include "client/Session/Client.h"

namespace ClientLib {

class Client::DungeonModel : public PropertyChanged {
 public:
  void UpdateFeeList(int32_t dungeonType, int32_t usedFee) {}
  void AddClearedDungeon(int32_t classId) {}
  void SetBossPoint(int32_t damage) {}
  void InitBossPoint() {}
};

namespace Models {

ENUM(DungeonPopUpType, int32_t, None, StartInfo, EndInfo, Failed, Waiting, QuestClear);
struct DungeonPopUpSequence {
  bool isUsed = false;  // it was shown
  DungeonPopUpType type{};
};

}  // namespace Models
}  // namespace ClientLib
