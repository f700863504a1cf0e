// Which parts of each zone the player has seen.
#pragma once

#include "base/Dict.h"
#include "base/Event.h"
#include "client/Fwd.h"

namespace ClientLib {

class MapFogInventory {
 public:
  explicit MapFogInventory(Client& client) : client_(client) {}

  int32_t CurrentZoneId = 0;
  base::Event<int32_t> OnMapFogChanged;  // the zone's id

  void LoadMapFog(int32_t zoneId, bool isComplete, const Dict<int32_t, bool>& groupState) {}
  void InitCurMapFog(int32_t zoneId, bool isComplete, const Dict<int32_t, bool>& groupState) {}
  void OpenMapFogState(int32_t groupId) {}
  void UpdateCompleteMapFog(int32_t zoneId) {}
  void TurnOnUpdateFlag() {}
  void UpdateMapFogCollision(int32_t zoneId) {}
  void Clear() {}

 private:
  Client& client_;
};

}  // namespace ClientLib
